/*
 * Shows the orders of a salesman and, on a second page, the goods of one of them. The controller
 * holds the orders, the lines and the current page; the functions here only read them and turn
 * them into rows. A tap on an order goes to report.onOrderTap, while the rows of goods take no
 * tap.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { screen } from '../../core/screens/screen.ts';
import { PreparedKind } from '../../data/tables/preparedLoads.ts';
import { SOUND } from '../../data/tables/stock.ts';
import { icon } from '../../kit/icon.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import { LoadReportController } from './LoadReportController.ts';
import type { ReportedLine, ReportedOrder } from './orderRows.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'store-loadreport': LoadReportController;
  }
}

/** How the company calls the hands that an order is in. */
const STATES = {
  S: texts.isOrdered,
  P: texts.isPicked,
  R: texts.isReady,
  A: texts.isTaken,
  B: texts.isBack,
  D: texts.isDropped,
} as const;

/**
 * Any page not named 'lines' shows the orders. An item may be listed once for each state, so its
 * key needs ItemStatusID too; the key of an order joins its type and number.
 */
const loadReportView = (report: LoadReportController): TemplateResult =>
  html`<div class="body">${
    report.page?.name === 'lines'
      ? list({
          rows: report.lines,
          key: ({ ItemID, ItemStatusID }) => `${ItemID} ${ItemStatusID}`,
          row: (line) => lineRow(report, line),
          blank: blank('box', report.text(texts.noGoods)),
        })
      : list({
          rows: report.orders,
          key: ({ SRNumber, SRTypeID }) => `${SRTypeID} ${SRNumber}`,
          row: (order) => orderRow(report, order),
          tap: report.onOrderTap,
          blank: blank('truck', report.text(texts.noOrders), report.text(texts.noOrdersHint)),
        })
  }</div>`;

function orderRow(report: LoadReportController, order: ReportedOrder): TemplateResult {
  // Any type other than a load is drawn as an unload.
  const isLoad = order.SRTypeID === PreparedKind.load;
  // The cast does not check anything: a status that is not in STATES, or an empty one, gives
  // undefined, and the end of the row then stays empty.
  const state = STATES[order.SRStatusID as keyof typeof STATES];
  return html`<button class="row" key="order">
    ${icon(isLoad ? 'down' : 'up', 'lead')}
    <span class="name">${report.text(isLoad ? texts.load : texts.unload)} ${code(order.SRNumber)}</span>
    <span class="end">${state ? report.text(state) : nothing}</span>
    <span class="meta"><span>${toDMYString(order.SRDate)} · ${report.lan(order, 'StoreDesc')}</span>
      ${report.text('itemCount', order.ItemCount)}</span>
  </button>`;
}

/**
 * The state is named only where the goods are not sound.
 */
const lineRow = (report: LoadReportController, line: ReportedLine): TemplateResult => html`<div class="row">
  <span class="name">${report.lan(line, 'ItemName')}</span>
  <span class="end">${report.utils.unitCounts(line, line.ItemQty)}</span>
  <span class="meta"><span>${line.ItemNumber}</span>${line.ItemStatusID === SOUND ? nothing : report.lan(line, 'ItemStatusDesc')}</span>
</div>`;

export default screen({
  type: 'loadreport',
  controller: LoadReportController,
  view: loadReportView,
  titlebar: { title: texts.report },
});
