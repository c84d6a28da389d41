/** Draws an order for a salesman's van: its goods, and what it comes to before it counts. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { marked } from '../../kit/search.ts';
import { formFields } from '../../ui/form/formFields.ts';
import { stateChips } from '../document/stateChips.ts';
import type { OrderLine } from './readOrder.ts';
import type { TeamOrderController as Screen } from './TeamOrderController.ts';
import texts from './texts.ts';

export const teamOrderView = (screen: Screen): TemplateResult =>
  screen.page?.name === 'summary'
    ? summaryPage(screen)
    : screen.page?.name === 'about' && screen.about
      ? aboutPage(screen, screen.about)
      : screen.items.view({
          above: html`${
            screen.form.fields.length > 0
              ? html`<div class="pack" ${label({ tap: screen.onHeaderTap })}>${formFields(screen.form)}</div>`
              : nothing
          }${stateChips(screen)}`,
        });

/** What speaks for more or for less of it. */
function aboutPage(screen: Screen, line: OrderLine): TemplateResult {
  const { utils } = screen;
  const facts = [
    [texts.standard, line.StandardStockQty],
    [texts.byVan, line.OwnerVanQty],
    [texts.sold, line.SalesOutQty],
    [texts.inWarehouse, line.WHAvailableQty - line.WHReservedQty],
  ] as const;
  return html`<div class="body"><div class="pack"><dl class="fields facts">
    ${facts.map(([name, quantity]) => html`<div><dt>${screen.text(name)}</dt><dd>${utils.unitText(line, quantity) || '0'}</dd></div>`)}
    <div><dt>${screen.text(texts.price)}</dt><dd>${utils.money(line.ItemPrice)}</dd></div>
  </dl></div></div>`;
}

function summaryPage(screen: Screen): TemplateResult {
  const { availableValue, config, form, goods, kind, moreOfSummary, OrderStockValue, utils, vanValue } =
    screen;
  const isIn = kind.way === 'in';
  const date = toDMYString(form.values.LoadDate ?? config.owner.AutoSRLoadDate);
  return html`<div class="body">
      <div class="pack"><div class="figure hero"><span>${date || screen.text(texts.value)}</span>${utils.money(OrderStockValue)}</div></div>
      ${list({
        rows: screen.summaryRows,
        key: ({ ItemID }) => ItemID,
        row: (line) => summaryRow(screen, line),
        tap: screen.onSummaryItemTap,
        blank: screen.items.nothingFound,
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onSummaryTap })}>
      <dl class="facts">
        <div><dt>${screen.text('itemCount', goods.entered.length)}</dt></div>
        <div><dt>${screen.text(isIn ? texts.canTake : texts.staysOnVan)}</dt>
          <dd>${utils.money((isIn ? availableValue : vanValue) - OrderStockValue)}</dd></div>
      </dl>
      ${moreOfSummary.tiles()}
      <div class="acts">${moreOfSummary.moreKey()}
        <button class="btn main" key="Confirm">${screen.text(kind.entered)}</button>
      </div>
    </footer>`;
}

/** What goes, in which states, and what his van holds then. */
function summaryRow(screen: Screen, line: OrderLine): TemplateResult {
  const { kind, utils } = screen;
  const NetQty = line.OwnerVanQty + (kind.way === 'in' ? line.ItemQty : -line.ItemQty);
  const states = line.places
    .filter(({ ItemQty, ItemStatusID }) => ItemQty > 0 && ItemStatusID !== 0)
    .map((place) => `${utils.unitText(line, place.ItemQty)} ${screen.lan(place, 'ItemStatusDesc')}`);
  const objection = screen.objectionTo(line);
  return html`<button class="row" key="item">
    <span class="name">${marked(screen.lan(line, 'ItemName'), screen.typed)}</span>
    <span class="end entered">${utils.unitCounts(line, line.ItemQty)}</span>
    <span class="meta"><span>${states.join(' · ') || line.ItemNumber}</span>
      ${screen.text(texts.thenOnVan, utils.unitText(line, NetQty) || 0)}</span>
    ${objection ? html`<span class="meta"><span class="state warn">${objection}</span></span>` : nothing}
  </button>`;
}
