/*
 * Draws the page where the salesman sees what a voucher has earned: a list of head rows and output
 * rows, and a foot with one figure and the keys. Nothing is changed here: rows, folding and the
 * keys of an output are read from the page, and taps on the list and the foot go back to its
 * handlers. Row by row, the sign in front, the goods, the amounts and the state are each worked
 * out afresh from the output.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../../base/arrays.ts';
import type { Text } from '../../../base/translations.ts';
import { icon } from '../../../kit/icon.ts';
import { label } from '../../../kit/label.ts';
import { list } from '../../../kit/list.ts';
import { blank, tick } from '../../../kit/parts.ts';
import { amountOf } from '../../model/computeVoucher.ts';
import { givenView, unitsOf } from '../../promotion-editor/givenView.ts';
import {
  EarnedPromotion,
  outputsOf,
  type PromotionOutput,
  ProType,
} from '../../promotions/engine/EarnedPromotion.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import type { PromotionPage } from './PromotionPage.ts';
import texts from './texts.ts';

/**
 * Both kinds stand in one list and are told apart by `instanceof`, so `EarnedPromotion` has to be
 * imported as a value and not as a type.
 */
type Row = EarnedPromotion | PromotionOutput;

export function promotionPageView(page: PromotionPage): TemplateResult {
  const { tolka } = page.screen;
  return html`
    <div class="body">
      ${list<Row>({
        rows: page.rows,
        row: (row) => (row instanceof EarnedPromotion ? headRow(page, row) : outputRow(page, row)),
        seek: page.seek,
        tap: page.onPromotionListItemTap,
        // A download has brought other promotions: they are calculated with the next step.
        blank: blank('gift', page.text(texts.changed), page.text(texts.goOn)),
      })}
    </div>
    <footer class="foot" ${label({ tap: page.onPromotionLabelTap })}>
      ${figure(page)}
      <div class="acts">
        ${
          tolka.isOwnerType(tolka.POS)
            ? nothing
            : html`<button class="btn" key="CustomerInfo" aria-label=${page.text(texts.customer)}>${icon('user')}</button>`
        }
        <button class="btn main" key="Next">${page.text(texts.next)}</button>
      </div>
    </footer>`;
}

/** The number over the keys: what is left to choose, and then what the customer pays. */
function figure(page: PromotionPage): TemplateResult {
  const { utils, voucher } = page.screen;
  // The first output with something left decides. With 0, 3 and 2 left the figure is 3, then 2
  // once those are chosen, and then the total. Too much chosen is negative and does not count as
  // open here; the row itself tells it.
  const open = outputsOf(page.earned).find(({ leftDiscount, leftQty }) => leftQty > 0 || leftDiscount > 0);
  const [name, value] = open
    ? [texts.leftToChoose, leftView(page, open)]
    : [texts.total, utils.money(amountOf(voucher.kind, voucher.totals))];
  return html`<div class="figure" role="status"><span>${page.text(name)}</span><b>${value}</b></div>`;
}

/**
 * Asks for no more than the screen, so that `giftView` can use it without a page.
 */
const amountView = (
  { screen }: Pick<PromotionPage, 'screen'>,
  output: PromotionOutput,
  quantity: number,
  discount = 0,
) => givenView(screen.app, unitsOf(screen.voucher, output), quantity, discount);

/**
 * The sign is dropped, as the words beside it tell too much from too little: -2 is shown as 2.
 * Money is shown only when no quantity is left over.
 */
const leftView = (page: PromotionPage, output: PromotionOutput) =>
  output.leftQty === 0
    ? page.screen.utils.money(Math.abs(output.leftDiscount))
    : amountView(page, output, Math.abs(output.leftQty));

function headRow(page: PromotionPage, promotion: EarnedPromotion): TemplateResult {
  const name = page.screen.lan(promotion.proData, 'ProDesc');
  return html`<div class="branch" style="--depth: 0">
    ${mark(page, promotion, name)}
    <button class="row ${promotion.ProChecked ? '' : 'past'}" key="fold" aria-expanded=${!page.folded.has(promotion)}>
      <span class="name">${name}</span>${icon('next', 'end')}
    </button>
  </div>`;
}

function outputRow(page: PromotionPage, output: PromotionOutput): TemplateResult {
  const { parentData, ProChecked } = output;
  const { proData, ProOutputList } = parentData;
  // The only output of a promotion bears the promotion's name at depth 0, with its goods below.
  // One of several is indented and named by its own goods, points or discount.
  const isAlone = ProOutputList.length === 1;
  const promotion = page.screen.lan(proData, 'ProDesc');
  const name = isAlone ? promotion : nameOf(page, output);
  const given = html`
    <span class="name">${isAlone ? promotion : isOfGoods(output) ? goodsView(page, output) : name}</span>
    <span class="end ${ProChecked ? 'entered' : ''}">${amountView(page, output, output.EnteredProQty, output.EnteredProDiscount)}</span>
    <span class="meta">${isAlone ? html`<span>${goodsView(page, output)}</span>` : nothing}${state(page, output)}</span>`;
  // Without a main key the row is a plain block that cannot be pressed; the side key is
  // independent of it.
  const [main, side] = page.keysOf(output);
  const look = `row ${ProChecked ? '' : 'past'} ${output === page.seek.record ? 'on' : ''}`;
  return html`<div class="branch" style=${`--depth: ${isAlone ? 0 : 1}`}>
    ${mark(page, output, name)}
    ${main ? html`<button class=${look} key=${main}>${given}</button>` : html`<div class=${look}>${given}</div>`}
    ${
      side
        ? html`<button class="tool" key=${side} aria-label=${page.text(side === 'less' ? texts.giveLess : texts.spread, name)}>
            ${icon(side === 'less' ? 'edit' : 'list')}
          </button>`
        : nothing
    }
  </div>`;
}

/** What a promotion gives as a whole, before anything of it is chosen. */
export const giftView = (screen: InvoiceController, { ProOutputList }: EarnedPromotion): TemplateResult[] =>
  ProOutputList.map(
    (output) => html`<span>${goodsView({ screen }, output)}</span>
      <span>${amountView({ screen }, output, output.ProQty, output.ProDiscount)}</span>`,
  );

/** At the head of a row: whether it is given, which the salesman may have a say in. */
function mark(page: PromotionPage, row: Row, name: string): TemplateResult {
  // An output asks by its parent, so head and outputs get the same answer. Where switching is
  // allowed the checkbox takes the place of the sign. Otherwise a head warns as soon as one of its
  // outputs is not filled.
  const { proData } = row instanceof EarnedPromotion ? row : row.parentData;
  if (page.maySwitchOff(proData)) {
    return html`<button class="tool" role="checkbox" aria-checked=${row.ProChecked} key="switch"
      aria-label=${page.text(texts.switchOn, name)}>${tick(row.ProChecked)}</button>`;
  }
  const isOpen =
    row instanceof EarnedPromotion ? row.ProOutputList.some(({ isFilled }) => !isFilled) : !row.isFilled;
  return html`<span class="tool ${isOpen ? 'warn' : 'quiet'}">${icon(isOpen ? 'warn' : 'check')}</span>`;
}

/**
 * The quantity alone does not decide: points may have one too, and are no goods.
 */
const isOfGoods = ({ ProQty, ProType: type }: PromotionOutput): boolean =>
  ProQty > 0 && type !== ProType.Points;

/** What one of several outputs is about. */
function nameOf({ screen }: PromotionPage, output: PromotionOutput): string {
  if (output.ProType === ProType.Points) return screen.text(texts.points);
  // Items for which the voucher has no line drop out with the empty array, and the Set names a
  // line once even if several items lead to it.
  const lines = output.promotionItemList.flatMap(({ ItemID }) => screen.voucher.line(ItemID) ?? []);
  const names = [...new Set(lines)].map((line) => screen.lan(line, 'ItemName')).join(' · ');
  return isOfGoods(output) ? names : screen.text(texts.discountOn, names);
}

/** The goods that are given, or those to choose among. A discount is told by its promotion. */
function goodsView({ screen }: Pick<PromotionPage, 'screen'>, output: PromotionOutput) {
  const { app, voucher } = screen;
  const items = output.ProQty > 0 ? output.promotionItemList : [];
  const chosen = items.filter(({ ItemQty }) => ItemQty > 0);
  // Once something is chosen the rest is hidden: of A with 0 and B with 3 only B is shown. Before
  // that all are shown, as what there is to choose among.
  const shown = chosen.length > 0 ? chosen : items;
  const names = new Map(shown.map((item) => [item.ItemID, item]));
  return [...names.values()].map((item, index) => {
    // An item may be listed more than once. The Map shows it once, so its quantities are added up:
    // 2 and 3 become 5.
    const quantity = sumOf(shown, (one) => (one.ItemID === item.ItemID ? one.ItemQty : 0));
    // A single item needs no amount of its own. The condition then gives false, which lit would
    // print as a word, hence `|| nothing` below.
    const amount = names.size > 1 && givenView(app, unitsOf(voucher, output, item), quantity);
    const line = voucher.line(item.ItemID);
    return html`${index > 0 ? ' · ' : nothing}${line && screen.lan(line, 'ItemName')} ${amount || nothing}`;
  });
}

function state(page: PromotionPage, output: PromotionOutput): TemplateResult | typeof nothing {
  const { isFilled, parentData, ProChecked, ProDiscount, ProQty, RequiredProDiscount, RequiredProQty } =
    output;
  // The order matters, as only the first state that holds is told: what is not given has none, and
  // an open choice comes before a lowered quantity or a credit note.
  if (!ProChecked) return nothing;
  const told = (text: Text, amount: unknown, look = '') =>
    html`<span class="state ${look}"><span>${page.text(text)} ${amount}</span></span>`;
  if (!isFilled) {
    const isTooMuch = output.leftQty < 0 || output.leftDiscount < 0;
    return told(isTooMuch ? texts.tooMuch : texts.choose, leftView(page, output), isTooMuch ? 'bad' : 'warn');
  }
  // Filled, but less is asked than was earned: with a `ProQty` of 10 and a `RequiredProQty` of 6
  // the 10 is told here, while the end of the row shows what was entered.
  if (ProQty !== RequiredProQty || ProDiscount !== RequiredProDiscount) {
    return told(texts.insteadOf, amountView(page, output, ProQty, ProDiscount));
  }
  return parentData.proData.ProApplyDiscountAsCreditNote ? told(texts.byCreditNote, nothing) : nothing;
}
