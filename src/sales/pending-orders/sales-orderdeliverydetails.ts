import { html, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { type ListGroup, list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { blank, initials, tabs } from '../../kit/parts.ts';
import { OrderDeliveryDetailsController } from './OrderDeliveryDetailsController.ts';
import type { PendingItem } from './queries.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-orderdeliverydetails': OrderDeliveryDetailsController;
  }
}

type Screen = OrderDeliveryDetailsController;

export default screen({
  type: 'orderdeliverydetails',
  controller: OrderDeliveryDetailsController,
  titlebar: { title: texts.title },
  view,
});

function view(pending: Screen): TemplateResult {
  const isByOrder = pending.shown === 'byOrder';
  const choices = (['byOrder', 'byItem'] as const).map((key) => ({ key, text: pending.text(texts[key]) }));
  const shared = {
    row: (item: PendingItem) => itemRow(pending, item),
    blank: blank('box', pending.text(texts.nothing)),
  };
  return html`
    <div ${label({ tap: pending.onOrderDeliveryDetailsHeaderTap })}>
      ${tabs(pending.text(texts.shown), pending.shown, choices)}
    </div>
    <div class="body">
      ${
        isByOrder
          ? list({
              ...shared,
              rows: pending.items,
              key: ({ ItemID, OrderNumber }) => `${OrderNumber} ${ItemID}`,
              groups: { by: ({ OrderNumber }) => OrderNumber, head: (group) => orderRow(pending, group) },
            })
          : list({ ...shared, rows: pending.totals, key: ({ ItemID }) => ItemID })
      }
    </div>
    <footer class="foot">
      <div class="figure"><span>${pending.text(texts.total)}</span><b>${num(pending.unitsIn(pending.items))}</b></div>
    </footer>`;
}

const orderRow = (pending: Screen, { isOpen, rows }: ListGroup<PendingItem>): TemplateResult =>
  html`<button class="row" key="order" aria-expanded=${isOpen}>
    <span class="name">${code(rows[0]!.OrderNumber)}</span>${icon('next', 'end')}
    <span class="meta"><span>${toDMYString(rows[0]!.OrderDate)}</span>${num(pending.unitsIn(rows))}</span>
  </button>`;

function itemRow(pending: Screen, item: PendingItem): TemplateResult {
  const name = pending.lan(item, 'ItemName');
  return html`<div class="row">
    <span class="lead" aria-hidden="true">${initials(name)}</span>
    <span class="name">${name}</span>
    <span class="end">${pending.utils.unitCounts(item, pending.quantityOf(item), Boolean(item.IsCWItem))}</span>
    <span class="meta">${code(item.ItemNumber)}</span>
  </div>`;
}
