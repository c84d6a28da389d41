/** The loads and unloads that were ordered for a salesman's van in the last weeks: in whose hands each is, and what it is about. */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { RecordTap } from '../../kit/list.ts';
import { type OrderOwner, type ReportedLine, type ReportedOrder, reportedLine } from './orderRows.ts';
import { askReport, tellFailure } from './sendOrder.ts';

export class LoadReportController extends ScreenController<{ owner: OrderOwner }> {
  orders: readonly ReportedOrder[] = [];
  lines: readonly ReportedLine[] = [];

  async initPanel({ owner }: { owner: OrderOwner }): Promise<unknown> {
    const orders = await askReport(this.app, owner);
    // Without an answer the panel is refused. An empty list of orders is still an answer and opens
    // the page with nothing on it.
    if (!orders) return this.refuse();
    this.orders = orders;
    // The owner's name is set once here for the page of orders; the page of lines puts the order's
    // number in its place.
    this.titlebar = { ...this.definition.titlebar, subtitle: this.lan(owner, 'OwnerDesc') };
    this.openPage({ name: 'orders', titlebar: this.titlebar });
    return true;
  }

  refreshPanel(config: { owner: OrderOwner }): Promise<void> {
    return this.openAnew(config);
  }

  onOrderTap = async ({ record }: RecordTap<ReportedOrder>): Promise<void> => {
    const { app, config, sync } = this;
    // The lines are asked for at each tap and not kept by order, so a second tap on the same order
    // asks the company again.
    const told = await sync.request<{ data?: unknown }>('GetSupervisorReportLoadDetails', {
      selectedSalesman: config.owner.OwnerID,
      srTypeID: record.SRTypeID,
      srNumber: record.SRNumber,
      whID: record.WHID,
    });
    // After a failure `lines` still holds the order that was tapped before, and the page of orders
    // stays open.
    if (!told.ok) return tellFailure(app, told);
    this.lines = asRows({ columns: reportedLine }, told.reply.data, ['ItemID']);
    this.openPage({ name: 'lines', titlebar: { ...this.definition.titlebar, subtitle: record.SRNumber } });
  };
}
