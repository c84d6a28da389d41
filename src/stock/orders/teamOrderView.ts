/** Draws an order for a salesman's van: its goods, and what it comes to before it counts. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { label } from '../../kit/label.ts';
import { fact } from '../../kit/parts.ts';
import { formFields } from '../../ui/form/formFields.ts';
import { stateChips } from '../document/stateChips.ts';
import stockTexts from '../document/texts.ts';
import type { OrderLine } from './readOrder.ts';
import type { TeamOrderController as Screen } from './TeamOrderController.ts';
import texts from './texts.ts';

/**
 * The page about an item also needs screen.about; without it the list of goods is drawn. The form
 * above the list appears only when it has fields.
 */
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
  // With 40 available and 15 reserved, the warehouse shows 25. Unlike MostQty, this does not add
  // back what an order that came back has reserved itself.
  const facts = [
    [texts.standard, line.StandardStockQty],
    [texts.byVan, line.OwnerVanQty],
    [texts.sold, line.SalesOutQty],
    [texts.inWarehouse, line.WHAvailableQty - line.WHReservedQty],
  ] as const;
  return html`<div class="body"><div class="pack"><dl class="fields facts">
    ${facts.map(([name, quantity]) => fact(screen.text(name), utils.unitText(line, quantity) || '0'))}
    ${fact(screen.text(texts.price), utils.money(line.ItemPrice))}
  </dl></div></div>`;
}

function summaryPage(screen: Screen): TemplateResult {
  const { config, form, kind, order, summary } = screen;
  // A LoadDate in the form goes before the date of the owner's order. If neither gives a text, the
  // summary is named after the value instead.
  const date = toDMYString(form.values.LoadDate ?? config.owner.AutoSRLoadDate);
  // What is left of a load is money: 500 available less an order of 120 leaves 380, and a dearer
  // order makes it negative. An unload shows order.thenOnVan instead.
  return summary.view({
    name: date || screen.text(stockTexts.value),
    value: order.value,
    left: kind.way === 'in' ? order.availableValue - order.value : order.thenOnVan,
    act: kind.entered,
  });
}
