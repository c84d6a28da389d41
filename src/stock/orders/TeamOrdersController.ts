/** The salesmen whose vans a supervisor decides about: those who wait for a load, all of them, or those whose orders have come back. */
import { keepLoads } from '../../core/product/pendingRequests.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { type OrderKind, type OrderKindName, orderKinds } from './orderKinds.ts';
import { type OrderOwner, orderOwner } from './orderRows.ts';
import { tellFailure } from './sendOrder.ts';

/**
 * A subclass names the kind, and everything else follows from it: which operation lists the
 * salesmen, and which kind the next panel opens with.
 */
export abstract class TeamOrdersController extends ScreenController {
  abstract readonly kindName: OrderKindName;
  readonly salesmen = this.data.createStore<OrderOwner>();
  typed = '';

  /**
   * Looked up at each use, because a subclass fills kindName only after the fields of this class
   * have been set.
   */
  get kind(): OrderKind {
    return orderKinds[this.kindName];
  }

  async initPanel(): Promise<unknown> {
    if (!this.app.survey.hasClockedIn) return this.refuse('DoClockIn');
    // reload has already told the failure, so this refusal carries no message of its own.
    return (await this.reload()) ? true : this.refuse();
  }

  /**
   * A failed request returns before the store is touched, so the rows of the last good answer stay
   * on the list.
   */
  async reload(): Promise<boolean> {
    const { app, kind, salesmen, sync } = this;
    const told = await sync.request<{ data?: unknown }>(kind.list);
    if (!told.ok) {
      await tellFailure(app, told);
      return false;
    }
    salesmen.load(asRows({ columns: orderOwner }, told.reply.data, ['OwnerID']));
    // The new rows have to pass the text that is still typed in the title bar.
    this.geTitlebarSearchData(this.typed);
    if (this.kindName === 'autoload') await keepLoads(app, salesmen.allRows.length);
    return true;
  }

  /** The order above may be decided. */
  onDialogClose(): Promise<boolean> {
    return this.reload();
  }
  pushNotification(): Promise<boolean> {
    return this.reload();
  }
  onFootTap = ({ key }: KeyTap): unknown => (key === 'Refresh' ? this.reload() : undefined);

  /**
   * The text is kept for the next reload. An empty one ends after the filter is cleared, which
   * leaves the whole list.
   */
  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.salesmen.clearFilter(text !== '');
    const { LangTag } = this.core;
    const search = searchBy<OrderOwner>((owner) => [
      owner[`OwnerDesc${LangTag}`],
      owner.OwnerNumber,
      owner.SRNumber,
    ]);
    if (text) this.salesmen.search(search(text));
  }

  /**
   * A locked salesman gets a message and no panel, whatever the kind.
   */
  onSalesmanListTap = ({ record }: RecordTap<OrderOwner>): unknown =>
    record.LockUnload
      ? this.core.showMessage('OwnerUnloadIsLocked', [this.lan(record, 'OwnerDesc')])
      : this.core.addPanel('store-teamorder', { kind: this.kindName, owner: record });
}
