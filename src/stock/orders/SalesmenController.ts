/** The salesmen of a supervisor's team, from whom she chooses one: the company says who is on the list. */
import type { Text } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { IconName } from '../../kit/icon.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { type OrderOwner, orderOwner } from './orderRows.ts';
import { tellFailure } from './sendOrder.ts';
import texts from './texts.ts';

export abstract class SalesmenController extends ScreenController {
  readonly salesmen = this.data.createStore<OrderOwner>();
  /**
   * The search text is kept here so that `reload` can apply it again to the fresh rows.
   */
  typed = '';

  /** The operation that lists them: the whole team, unless said otherwise. */
  get list(): string {
    return 'GetSupervisorUnloadOwner';
  }
  /** What stands there when nobody is on the list. */
  get nothing(): readonly [icon: IconName, text: Text, hint: Text] {
    return ['user', texts.noSalesmen, texts.noSalesmenHint];
  }
  abstract choose(salesman: OrderOwner): unknown;

  async initPanel(): Promise<unknown> {
    // Only a failed request refuses the panel. A list with nobody on it opens, and `nothing` says
    // what stands there.
    return (await this.reload()) ? true : this.refuse();
  }

  async reload(): Promise<boolean> {
    const { app, salesmen, sync } = this;
    const told = await sync.request<{ data?: unknown }>(this.list);
    // The rows from before stay in the store. The answer false tells the caller so:
    // `OrderChoiceController` then reads the list again before anyone is chosen from it.
    if (!told.ok) {
      await tellFailure(app, told);
      return false;
    }
    salesmen.load(asRows({ columns: orderOwner }, told.reply.data, ['OwnerID']));
    // Loading brings in new rows, so the search she had typed is run again over them.
    this.geTitlebarSearchData(this.typed);
    return true;
  }

  onFootTap = ({ key }: KeyTap): unknown => (key === 'Refresh' ? this.reload() : undefined);
  onSalesmanListTap = ({ record }: RecordTap<OrderOwner>): unknown => this.choose(record);

  geTitlebarSearchData(text: string): void {
    this.typed = text;
    // The earlier filter goes first. With an empty text nothing follows it, and the whole list is
    // shown.
    this.salesmen.clearFilter(text !== '');
    const { LangTag } = this.core;
    // The name is looked up in the language in use. The order number counts as well, so an order
    // that came back can be found by it.
    const search = searchBy<OrderOwner>((owner) => [
      owner[`OwnerDesc${LangTag}`],
      owner.OwnerNumber,
      owner.SRNumber,
    ]);
    if (text) this.salesmen.search(search(text));
  }
}
