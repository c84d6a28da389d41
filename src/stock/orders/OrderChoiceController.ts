/** The salesmen whose vans a supervisor decides about: those who wait for a load, all of them, or those whose orders have come back. */
import { keepLoads } from '../../core/product/pendingRequests.ts';
import { type OrderKind, type OrderKindName, orderKinds } from './orderKinds.ts';
import type { OrderOwner } from './orderRows.ts';
import { SalesmenController } from './SalesmenController.ts';

export abstract class OrderChoiceController extends SalesmenController {
  abstract readonly kindName: OrderKindName;

  get kind(): OrderKind {
    return orderKinds[this.kindName];
  }
  override get list(): string {
    return this.kind.list;
  }
  override get nothing(): OrderKind['nothing'] {
    return this.kind.nothing;
  }

  override async initPanel(): Promise<unknown> {
    return this.app.survey.hasClockedIn ? super.initPanel() : this.refuse('DoClockIn');
  }

  /** It could not be read again. Who was decided about meanwhile is still on it, and may be locked by now. */
  #isOld = false;

  override async reload(): Promise<boolean> {
    const isTold = await super.reload();
    this.#isOld = !isTold;
    if (isTold && this.kindName === 'autoload') await keepLoads(this.app, this.salesmen.allRows.length);
    return isTold;
  }

  /** The order above may be decided. */
  onDialogClose(): Promise<boolean> {
    return this.reload();
  }
  pushNotification(): Promise<boolean> {
    return this.reload();
  }

  async choose({ OwnerID, SRNumber }: OrderOwner): Promise<unknown> {
    if (this.#isOld && !(await this.reload())) return undefined;
    const owner = this.salesmen.allRows.find((one) => one.OwnerID === OwnerID && one.SRNumber === SRNumber);
    if (!owner) return this.core.showMessage('OrderIsDealtWith');
    return owner.LockUnload
      ? this.core.showMessage('OwnerUnloadIsLocked', [this.lan(owner, 'OwnerDesc')])
      : this.core.addPanel('store-teamorder', { kind: this.kindName, owner });
  }
}
