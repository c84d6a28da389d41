/** Draws what promotions offer a customer, the free goods of one of them, and what has earned it. */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../../base/arrays.ts';
import { icon } from '../../../kit/icon.ts';
import { label } from '../../../kit/label.ts';
import { list } from '../../../kit/list.ts';
import { code, num } from '../../../kit/number.ts';
import { blank, pick, tabs, tick, tickKey } from '../../../kit/parts.ts';
import { figures } from '../../../ui/payment/figures.ts';
import type { CollectionController as Screen } from '../CollectionController.ts';
import {
  type BonusItem,
  type BonusOption,
  type BonusType,
  goodsOf,
  isFilled,
  isFixed,
  leftOf,
  type SoldLine,
  shortItems,
  type Taken,
  typeOf,
} from './offers.ts';
import { GivenItem, type GoodsRow } from './PromotionPages.ts';
import texts from './texts.ts';

/**
 * Three lists share this one: the promotions, the free goods, and the lines that earned a
 * promotion when lines are known. It is built on each drawing, whether or not the list has rows.
 */
const notFound = (screen: Screen) => blank('search', screen.text(texts.noneFound));

// All of them ---------------------------------------------------------------------------------------------------------

export function promotionsPage(screen: Screen): TemplateResult {
  // The rows are keyed by offer.name, which readOffers builds from the invoice, ProID and
  // BonusSchemID. The same promotion on two invoices thus makes two rows that do not mix.
  const { collection, promotions } = screen;
  return html`<div class="body">
      ${list({
        rows: promotions.offers,
        key: ({ offer }) => offer.name,
        row: (taken) => offerRow(screen, taken),
        tap: promotions.onPromotionListTap,
        blank: notFound(screen),
      })}
    </div>
    <footer class="foot" ${label({ tap: promotions.onPromotionBottomLabelTap })}>
      ${figures(screen, [[texts.off, -offered(collection.ticked), offered(collection.ticked) > 0]])}
      <div class="acts"><button class="btn main" key="Next">${screen.text(texts.next)}</button></div>
    </footer>`;
}

/**
 * Adds up what is noted on the ticked invoices, not the discounts of the offers listed above the
 * footer. Invoices with 5 and 7 give 12, which the footer shows as -12.
 */
const offered = (invoices: readonly { promotionDiscount: number }[]): number =>
  sumOf(invoices, ({ promotionDiscount }) => promotionDiscount);

/**
 * Draws a heading, then one line for the money and one for the goods, each where the offer has it.
 * readOffers leaves out an offer with neither, so an offer from there has at least one line below
 * its heading.
 */
function offerRow(screen: Screen, taken: Taken): TemplateResult {
  const { bonusTypes, discount, InvoiceNumber, PayPeriod } = taken.offer;
  // Handed on to both lines below, because their own words are the same for each promotion and a
  // screen reader needs the name to tell them apart.
  const promotion = screen.lan(taken.offer, 'ProDesc');
  return html`
    <div class="branch" style="--depth: 0">
      <div class="row">
        <b class="name">${promotion}</b>
        <span class="meta"><span>${code(InvoiceNumber)}</span>${
          PayPeriod ? html`<span>${screen.text(texts.within, PayPeriod)}</span>` : nothing
        }</span>
      </div>
      <button class="tool" key="NetSalesDetails" aria-label=${screen.text(texts.about, promotion)}>${icon('info')}</button>
    </div>
    ${discount > 0 ? discountLine(screen, taken, promotion) : nothing}
    ${bonusTypes.length > 0 ? goodsLine(screen, taken, promotion) : nothing}`;
}

/**
 * The discount is kept as a positive amount and turned negative just for display: 15 is written as
 * the money text of -15.
 */
function discountLine(screen: Screen, { choice, offer }: Taken, promotion: string): TemplateResult {
  return html`<button class="row" role="checkbox" aria-checked=${choice.CheckedDiscount} key="CheckedDiscount">
    ${tick(choice.CheckedDiscount)}<span class="name"><span class="spoken">${promotion}: </span>${screen.text(texts.off)}</span><span class="end">${screen.utils.money(-offer.discount)}</span>
  </button>`;
}

/** The box takes the goods or leaves them; the words behind it lead to what there is to choose. */
function goodsLine(screen: Screen, taken: Taken, promotion: string): TemplateResult {
  const { CheckedBonus, isOrdered } = taken.choice;
  // The warning needs both: the goods are taken and the choice is not complete. Goods that are
  // left out may stay unchosen without a warning.
  const isOpen = CheckedBonus && !isFilled(taken);
  const name = screen.text(texts.goods);
  // The box and the words are two buttons side by side, since HTML does not allow a button within
  // a button.
  return html`<div class="branch" style="--depth: 0">
    ${tickKey('CheckedBonus', CheckedBonus, `${promotion}: ${name}`)}
    <button class="row" key="Details">
      <span class="name">${name}</span>${icon('next', 'end')}
      <span class="meta"><span class=${isOpen ? 'state warn' : ''}>${isOpen ? screen.text(texts.chooseGoods) : goodsText(screen, taken)}</span>${
        CheckedBonus && isOrdered ? html`<span class="state">${screen.text(texts.ordered)}</span>` : nothing
      }</span>
    </button>
  </div>`;
}

/** What he gets; before he has chosen, what there is. */
function goodsText(screen: Screen, taken: Taken): string {
  const goods = goodsOf(taken);
  const type = typeOf(taken);
  // A kind is settled but its quantities are not, so the text tells what the kind consists of
  // rather than a half-made choice.
  if (type && !isFilled(taken)) return typeText(screen, type);
  // Without a settled kind there is nothing to describe, so the kinds are counted: three of them
  // read "3 kinds to choose from".
  if (!type) return screen.text(texts.kinds, taken.offer.bonusTypes.length);
  return goods
    .map(({ item, ItemQty }) => `${piecesText(screen, item, ItemQty)} ${screen.lan(item, 'ItemName')}`)
    .join(' · ');
}

/** Free goods are counted in the smallest unit, so that everybody sees how they add up. */
const piecesText = ({ utils }: Screen, { ItemUnitID1 }: Pick<BonusItem, 'ItemUnitID1'>, quantity: number) =>
  utils.unitText({ NumberOfUnits: 1, ItemUnitID1 }, quantity);

// The goods of one ----------------------------------------------------------------------------------------------------

export function bonusPage(screen: Screen): TemplateResult {
  const { promotions } = screen;
  const { left, shown } = promotions;
  // The page can be drawn when there is no promotion to show. Returning here keeps the code below
  // free to use shown without checks.
  if (!shown)
    return html`<div class="body">${blank('gift', screen.text(texts.noGoods), screen.text(texts.noGoodsMore))}</div>`;
  // The sign of left picks the words: zero is complete, above zero is still to choose, below zero
  // is too much. Without a settled kind the figure is not drawn, so the name then does not matter.
  const name = left === 0 ? texts.allChosen : left > 0 ? texts.leftToChoose : texts.leftToTakeOff;
  const type = typeOf(shown);
  const options = type?.options ?? [];
  // A finished choice shows the whole quantity instead of a bare 0: options of 6 and 4 show 10.
  // Otherwise the size of the difference is shown, so -2 becomes 2 beside "Too much".
  const quantity = left === 0 ? sumOf(options, ({ OptionQty }) => OptionQty) : Math.abs(left);
  return html`<div class="body">
      ${list<GoodsRow>({
        rows: promotions.goods,
        key: keyOf,
        row: (row) => goodsRow(screen, shown, row),
        seek: promotions.keypad.seek as object,
        tap: promotions.onBonusOptionItemsListTap,
        blank: notFound(screen),
      })}
    </div>
    <footer class="foot" ${label({ tap: promotions.onBonusOptionDetailsLabelTap })}>
      ${
        promotions.maySayWhence
          ? tabs(screen.text(texts.whence), shown.choice.isOrdered ? 'GiftVouChecked' : 'FreeVouChecked', [
              { key: 'FreeVouChecked', text: screen.text(texts.fromVan) },
              { key: 'GiftVouChecked', text: screen.text(texts.order) },
            ])
          : nothing
      }
      <div class="acts">
        ${type ? html`<div class="figure" role="status"><span>${screen.text(name)}</span><b>${quantityOf(screen, options, quantity)}</b></div>` : nothing}
        ${promotions.isBegun ? html`<button class="btn" key="Reset" aria-label=${screen.text(texts.chooseAnew)}>${icon('undo')}</button>` : nothing}
        <button class="btn main" key="Ok">${screen.text(texts.done)}</button>
      </div>
    </footer>`;
}

/** With its unit, where all of them have the same. */
function quantityOf({ utils }: Screen, options: readonly BonusOption[], quantity: number) {
  // Gathers the smallest units over the items of all options, as the figure is one sum for them
  // together.
  const units = new Set(options.flatMap(({ items }) => items.map(({ ItemUnitID1 }) => ItemUnitID1)));
  // Takes the first unit of the set. It is used below just when the set has exactly one, which is
  // why the assertion there holds; an empty set leaves it undefined.
  const [ItemUnitID1] = units;
  // Mixed units have no common name, so the sum is then a bare number. Zero is also written bare,
  // as in the item rows.
  return units.size === 1 && quantity > 0
    ? utils.unitCounts({ NumberOfUnits: 1, ItemUnitID1: ItemUnitID1! }, quantity)
    : num(quantity);
}

function keyOf(row: GoodsRow): string {
  // The option comes first in the key because the same item may stand under two options, and its
  // ID alone would then give two rows one key.
  if (row instanceof GivenItem) return `${row.option.BonusSchemOptionID} ${row.item.ItemID}`;
  // A kind is told from an option by its options property. goodsRow uses the same test, so both
  // have to change together if the shape of the rows does.
  return 'options' in row ? row.BonusSchemOptionGroup : String(row.BonusSchemOptionID);
}

function goodsRow(screen: Screen, shown: Taken, row: GoodsRow): TemplateResult {
  if (row instanceof GivenItem) return itemRow(screen, shown, row);
  if (!('options' in row)) return optionHead(screen, shown, row);
  // Compares objects, not group names: the row has to be the very object that typeOf returns. A
  // copy of the kind would show as not chosen.
  const isOn = row === typeOf(shown);
  return html`<button class="row" role="radio" aria-checked=${isOn} key="Select">
    <span class="name">${row.BonusSchemOptionGroup}</span>${pick(isOn)}
    <span class="meta"><span>${typeText(screen, row)}</span></span>
  </button>`;
}

/**
 * The plus joins options that belong together, while optionText puts "or" between the items within
 * one option. A kind may thus read as 6 of A or B + 2 of C.
 */
const typeText = (screen: Screen, { options }: BonusType): string =>
  options.map((option) => optionText(screen, option)).join(' + ');

/** More names than these nobody reads. */
const NAMED = 3;

function optionText(screen: Screen, option: BonusOption): string {
  const { items, OptionQty } = option;
  // The unit of the first item speaks for the whole option. There is a first item in what
  // readOffers returns, because it drops a kind if one of its options has no item that can be
  // given.
  const quantity = piecesText(screen, items[0]!, OptionQty);
  const names = items.map((item) => screen.lan(item, 'ItemName'));
  // Three names are still written out; four items give the quantity "of 4 items".
  if (names.length > NAMED) return screen.text(texts.someOf, quantity, names.length);
  // Without a starting value, reduce needs at least one name and returns a single one unchanged.
  // Three names are nested: "A or B" is made first and then joined with C.
  return `${quantity} ${names.reduce((all, name) => screen.text(texts.or, all, name))}`;
}

/** Above the items of one of several options. */
function optionHead(screen: Screen, { choice }: Taken, option: BonusOption): TemplateResult {
  // Counts for this option alone, whereas the figure in the footer is for the whole promotion. One
  // option can be complete while another still asks for goods.
  const left = leftOf(choice, option);
  const pieces = (quantity: number) => piecesText(screen, option.items[0]!, quantity);
  // An option without a label is headed by its quantity. At zero left there is a check mark; 2
  // asks to choose that many, and -2 says that 2 are too much.
  return html`<div class="head"><span>${option.BonusSchemOptionLabel || pieces(option.OptionQty)}</span>${
    left === 0
      ? icon('check')
      : html`<span class="state warn">${screen.text(left > 0 ? texts.choose : texts.tooMuch, pieces(Math.abs(left)))}</span>`
  }</div>`;
}

/**
 * The option decides the form of the row: fixed goods can just be read, goods that may not be
 * mixed are picked like a radio button, and the others get a stepper. The fixed case is tested
 * first, so it wins whatever CanMixItems says.
 */
function itemRow(screen: Screen, shown: Taken, given: GivenItem): TemplateResult {
  const { promotions, utils } = screen;
  const { item, ItemQty, option, units } = given;
  const name = screen.lan(item, 'ItemName');
  // Shortage matters for goods that come from the van and have a quantity; the earlier tests spare
  // the call to shortItems otherwise. The search is by object, so shortItems has to return the
  // same item objects as the rows hold.
  const isShort =
    !shown.choice.isOrdered && ItemQty > 0 && shortItems([...screen.collection.taken], shown).includes(item);
  // A service has no stock, and ordered goods do not come from the van, so neither shows it. Zero
  // or less is written as 0; readOffers also sets 0 for items that are told one by one.
  const stock =
    item.ItemIsService || shown.choice.isOrdered
      ? nothing
      : html`<span class="meta"><span class="state ${isShort ? 'bad' : ''}">${icon('truck')}<span class="spoken">${screen.text(texts.inVan)}</span>${
          item.VanQty > 0 ? utils.unitCounts(item, item.VanQty) : num(0)
        }</span></span>`;
  if (isFixed(option))
    return html`<div class="row"><span class="name">${name}</span><span class="end">${utils.unitCounts(units, ItemQty)}</span>${stock}</div>`;
  // One item takes the place of the others here, so the row shows whether it is chosen and leaves
  // out the quantity.
  if (!option.CanMixItems)
    return html`<button class="row" role="radio" aria-checked=${ItemQty > 0} key="ChooseItem"><span class="name">${name}</span>${pick(ItemQty > 0)}${stock}</button>`;
  // Minus stops at zero and plus stops when roomFor finds no room. The quantity between them is a
  // button too, and the row is marked while the keypad holds this same given object.
  return html`<div class="row ${given === promotions.keypad.itemRecord ? 'on' : ''}">
    <span class="name">${name}</span>
    <span class="end stepper" role="group" aria-label=${name}>
      <button class="tool" key="Minus" aria-label=${screen.text(texts.less, name)} ?disabled=${ItemQty === 0}>${icon('minus')}</button>
      <button key="ItemQty">${ItemQty > 0 ? utils.unitCounts(units, ItemQty) : num(0)}</button>
      <button class="tool" key="Plus" aria-label=${screen.text(texts.more, name)}
        ?disabled=${promotions.roomFor(given) === 0}>${icon('plus')}</button>
    </span>
    ${stock}
  </div>`;
}

// What has earned it --------------------------------------------------------------------------------------------------

export function earnedByPage(screen: Screen): TemplateResult {
  const { promotions } = screen;
  // An empty list has two meanings. If the offer has sold lines, nothing matched; if it has none,
  // or no promotion is shown, the page says that the goods are not on this device.
  const isKnown = (promotions.shown?.offer.sold.length ?? 0) > 0;
  return html`<div class="body">${list({
    rows: promotions.earnedBy,
    key: ({ ItemID }) => ItemID,
    row: (line) => soldRow(screen, line),
    tap: () => {},
    blank: isKnown ? notFound(screen) : blank('box', screen.text(texts.notListed)),
  })}</div>`;
}

function soldRow(screen: Screen, line: SoldLine): TemplateResult {
  const { utils } = screen;
  const { InvoiceQty, ReturnQty } = line;
  // What the customer kept: 10 sold and 4 returned leave 6. Returns can reach or pass the sold
  // quantity, and the row then shows 0, not a negative count.
  const net = InvoiceQty - ReturnQty;
  // The second line appears once something came back, and gives both quantities so that the net
  // figure can be followed.
  return html`<div class="row">
    <span class="name">${screen.lan(line, 'ItemName')}</span>
    <span class="end">${net > 0 ? utils.unitCounts(line, net) : num(0)}</span>
    ${
      ReturnQty > 0
        ? html`<span class="meta"><span>${screen.text(texts.soldAndBack, utils.unitText(line, InvoiceQty), utils.unitText(line, ReturnQty))}</span></span>`
        : nothing
    }
  </div>`;
}
