/*
 * Renders the special discount screen with lit: the tabs, the body of the current page and a
 * footer with its sums and the confirm button. Everything is read from the controller and its
 * pages at each rendering, and nothing is stored here. Taps travel the other way by name: buttons
 * carry a key, and the handlers given to the surrounding label or list decide by that key what to
 * do. A key changed here therefore has to change in the handler too.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { exact } from '../../core/utils/numbers.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, cells, fact, tabs } from '../../kit/parts.ts';
import type { PromotionsPage } from './GrantPage.ts';
import { CountedItem, type ItemQuantities } from './ItemQuantities.ts';
import { PAGES, type SpecialDiscountController as Screen } from './SpecialDiscountController.ts';
import type { SpecialPromotion } from './SpecialPromotion.ts';
import texts from './texts.ts';

export function specialDiscountView(screen: Screen): TemplateResult {
  const choices = PAGES.map((key) => ({ key, text: screen.text(texts[key]) }));
  // Only the view of the current page is called. The invoice page returns no sums, so its footer
  // holds just the button.
  const { body, sums } = views[screen.current](screen);
  return html`<div ${label({ tap: screen.onPageLabelTap })}>${tabs(screen.text(texts.kinds), screen.current, choices)}</div>
    <div class="body">${body}</div>
    <footer class="foot" ${label({ tap: screen.onConfirmLabelTap })}>
      ${sums ? html`<div role="status">${sums}</div>` : nothing}
      <button class="btn main" key="Confirm">${screen.text(texts.confirm)}</button>
    </footer>`;
}

/**
 * The Record type demands a view for each page name, so a page added to PAGES does not compile
 * until it has one here.
 */
const views: Record<Screen['current'], (screen: Screen) => { body: TemplateResult; sums?: TemplateResult }> =
  {
    // Promotions and their covering items come as one flat list, so the class of each row picks
    // its template. The items get the quantities object of this page, not that of the item page,
    // as its keypad marks the active row.
    Promotion: (screen) => ({
      body: html`${screen.pages.Promotion.promotions.length > 0 ? html`<h2 class="head">${screen.text(texts.howMany)}</h2>` : nothing}
      ${list({
        rows: screen.pages.Promotion.promotionRows,
        row: (row) =>
          row instanceof CountedItem
            ? itemRow(screen, screen.pages.Promotion.quantities, row, true)
            : promotionRow(screen, row),
        tap: screen.pages.Promotion.onPromotionListItemTap,
        seek: screen.pages.Promotion.keypad.seek,
        blank: blank('gift', screen.text(texts.noPromotions), screen.text(texts.noPromotionsHint)),
      })}`,
      sums: sums(screen, [
        [texts.cost, screen.pages.Promotion.TotalProCost],
        covered(screen.pages.Promotion),
      ]),
    }),
    Invoice: (screen) => ({ body: invoicePage(screen) }),
    // The second sum is the invoice value at which the discount stays within the customer's share:
    // at 5 percent, a discount of 5 needs an invoice of 100.
    Item: (screen) => ({
      body: html`${list({
        rows: screen.pages.Item.items,
        row: (item) => itemRow(screen, screen.pages.Item.quantities, item),
        key: ({ ItemID }) => ItemID,
        tap: screen.pages.Item.quantities.onItemListItemTap,
        seek: screen.pages.Item.quantities.keypad.seek,
        blank: blank('price', screen.text(texts.noItems)),
      })}`,
      sums: sums(screen, [
        [texts.discount, screen.pages.Item.ItemDiscTotal],
        [texts.onInvoiceOf, screen.pages.Item.ItemMinInvVal],
      ]),
    }),
  };

const sums = (screen: Screen, all: readonly (readonly [Text, number])[]): TemplateResult =>
  cells(all.map(([name, value]) => [screen.text(name), screen.utils.money(value)]));

/** What is still to cover of the cost; once nothing is missing, what is covered. */
function covered({ TotalProCost, TotalProCoveredVal }: PromotionsPage): readonly [Text, number] {
  // With a cost of 10 and 4 covered, 6 is shown as still to cover; with 12 covered, the 12 is
  // shown. At exactly 0 missing the cost counts as covered, which matches the check in grant().
  const missing = exact(TotalProCost - TotalProCoveredVal);
  return missing > 0 ? [texts.stillToCover, missing] : [texts.covered, TotalProCoveredVal];
}

interface Keys {
  minus: string;
  value: string;
  plus: string;
}

/**
 * The quantity only decides whether minus is disabled; what the middle button displays comes
 * separately, as items show their count in units.
 */
function stepper(screen: Screen, name: string, keys: Keys, quantity: number, shown: unknown): TemplateResult {
  return html`<span class="end stepper" role="group" aria-label=${name}>
    <button class="tool" key=${keys.minus} aria-label=${screen.text(texts.less)} ?disabled=${quantity === 0}>${icon('minus')}</button>
    <button key=${keys.value}>${shown}</button>
    <button class="tool" key=${keys.plus} aria-label=${screen.text(texts.more)}>${icon('plus')}</button>
  </span>`;
}

/**
 * These names have to match the entries in the key table of PromotionsPage, and those below the
 * table of ItemQuantities. An unmatched key is ignored without an error.
 */
const PROMOTION_KEYS = { minus: 'PromotionQtyMinus', value: 'ProQty', plus: 'PromotionQtyAdd' };
const ITEM_KEYS = { minus: 'ItemQtyMinus', value: 'ItemQty', plus: 'ItemQtyAdd' };

function promotionRow(screen: Screen, row: SpecialPromotion): TemplateResult {
  const { CoveringPoint, IsExpand, isWorthless, ProCost, ProQty, specialProData, specialProList, standard } =
    row;
  const { pages, utils } = screen;
  const name = screen.lan(specialProData, 'ProDesc');
  // Without isOpen the aria-expanded attribute is left out altogether, while false is still
  // written, so only the chip that opens something announces a state.
  const chip = (key: string, text: Text, isOpen?: boolean) =>
    html`<button class="chip" key=${key} aria-label=${`${screen.text(text)}: ${name}`} aria-expanded=${isOpen ?? nothing}>${screen.text(text)}</button>`;
  // A worthless promotion shows a warning in place of its cost and cover, and at quantity 0
  // neither amount appears. The chip for choosing a variant needs at least two of them, whereas
  // the one for the items is there even at 0, where a tap asks for a quantity.
  return html`<div>
    <div class="row ${row === pages.Promotion.keypad.itemRecord ? 'on' : ''}">
      <span class="name">${name}<small>${screen.text(texts.insteadOf, screen.lan(standard, 'ProDesc'))}</small></span>
      ${stepper(screen, name, PROMOTION_KEYS, ProQty, num(ProQty))}
      ${isWorthless ? html`<span class="meta"><span class="state warn">${screen.text(texts.nothingMore)}</span></span>` : nothing}
      ${
        ProQty > 0 && !isWorthless
          ? cells([
              [screen.text(texts.cost), utils.money(ProCost)],
              [screen.text(texts.covered), utils.money(CoveringPoint)],
            ])
          : nothing
      }
    </div>
    <div class="chips">
      ${specialProList.length > 1 ? chip('SelectSpecialPro', texts.choose) : nothing}
      ${chip('SelectProItem', IsExpand ? texts.hideItems : texts.coveredBy, IsExpand)}
    </div>
  </div>`;
}

/**
 * Serves two lists: with isPart the row is indented under its promotion and the rate reads as the
 * share that covers, otherwise as the discount.
 */
function itemRow(
  screen: Screen,
  { keypad }: ItemQuantities,
  item: CountedItem,
  isPart = false,
): TemplateResult {
  const { utils } = screen;
  const name = screen.lan(item, 'ItemName');
  // A quantity of 0 is shown as a plain number instead of being split into units.
  const shown = item.ItemQty > 0 ? utils.unitCounts(item, item.ItemQty) : num(0);
  // Compares by identity, so the row is marked only if the keypad holds this very object.
  return html`<div class="row ${item === keypad.itemRecord ? 'on' : ''}">
    ${isPart ? html`<span class="lead"></span>` : nothing}<span class="name">${name}</span>
    ${stepper(screen, name, ITEM_KEYS, item.ItemQty, shown)}
    <span class="meta">
      <span>${screen.text(isPart ? texts.covers : texts.off, utils.percentText(item.rate))}</span>
      ${item.rateValue > 0 ? utils.money(item.rateValue) : nothing}
    </span>
  </div>`;
}

function invoicePage(screen: Screen): TemplateResult {
  const { customerSpecialDiscInfo: most, pages, utils } = screen;
  const { budgets, onInvoiceLabelTap: tap, specialDiscountInvoiceData: data } = pages.Invoice;
  // The first budget is also the one that grant() draws on, so the facts below describe the budget
  // that will be charged. Without one there are no fields to tap.
  const [budget] = budgets;
  if (!budget) return blank('money', screen.text(texts.noBudget));
  // The key serves three times: as the id of the name, as the reference that labels the button,
  // and as the field that the tap opens. It therefore has to be a field of the discount.
  const entry = (key: keyof typeof data, name: Text, value: TemplateResult, limit: string) =>
    html`<div class="field short"><span id=${key}>${screen.text(name)}</span>
      <div class="entry"><button key=${key} aria-labelledby=${key}>${value}</button></div>
      <span class="quiet">${screen.text(texts.atMost, limit)}</span></div>`;
  // One tap handler serves both fields. The rest of the budget shown here does not yet subtract
  // the amount being entered.
  return html`<div class="pack" ${label({ tap })}>
    <div class="fields">
      ${entry(
        'SpecialDiscountInvoiceDiscountPer',
        texts.percent,
        num(utils.percentText(data.SpecialDiscountInvoiceDiscountPer)),
        utils.percentText(most.SpecialDiscountInvoiceDiscountPer),
      )}
      ${entry(
        'SpecialDiscountInvoiceDiscountVal',
        texts.amount,
        utils.money(data.SpecialDiscountInvoiceDiscountVal),
        utils.moneyText(most.SpecialDiscountInvoiceDiscountVal),
      )}
    </div>
    <dl class="facts">
      ${fact(screen.text(texts.budget), screen.lan(budget, 'SpecialDiscountInvoiceBudgetDesc'))}
      ${fact(screen.text(texts.leftInBudget), utils.money(budget.DiscountBudget - budget.IssuedDiscount))}
      ${fact(screen.text(texts.until), toDMYString(budget.ToDate))}
    </dl>
  </div>`;
}
