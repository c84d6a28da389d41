/** How much of an item comes back from which of the customer's invoices. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../../base/dates.ts';
import { type Text, texts as textsOf } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { trackingOf } from '../../../documents/places.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, type LabelChange, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import { code } from '../../../kit/number.ts';
import { blank, rangeEntry } from '../../../kit/parts.ts';
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import { InvoiceFilter } from '../../earlier-invoices/InvoiceFilter.ts';
import { dayChips } from '../../earlier-invoices/InvoicePickingView.ts';
import { changeReturnedState, enterReturnedSale, returnedOf } from '../../model/entries/returnedQuantity.ts';
import type { Line } from '../../model/lines.ts';
import { type EarlierSale, invoiceKeyOf } from '../../model/returns/soldBefore.ts';
import { getPListReturnUnitQty } from '../../model/unitPrices.ts';
import texts from '../texts.ts';
import { VoucherPage } from '../VoucherPage.ts';

declare global {
  interface VoucherPages {
    selectInvoice: SelectInvoicePage;
  }
}

const names = textsOf({
  title: ['From which invoices?', 'من أي الفواتير؟', 'De quelles factures ?'],
  state: ['Status', 'الحالة', 'État'],
  less: ['Less from {0}', 'أقل من {0}', 'Moins de {0}'],
  more: ['More from {0}', 'أكثر من {0}', 'Plus de {0}'],
  fromPrice: ['Lowest price', 'أدنى سعر', 'Prix minimum'],
  toPrice: ['Highest price', 'أعلى سعر', 'Prix maximum'],
  none: [
    'No invoice of these days and prices',
    'لا فواتير ضمن هذه التواريخ والأسعار',
    'Aucune facture pour ces dates et prix',
  ],
  comesBack: ['Comes back', 'المرتجع', 'Retourné'],
  done: ['Done', 'تم', 'Terminer'],
  invoiceDateNewest: ['Newest first', 'الأحدث أولًا', "Les plus récentes d'abord"],
  invoiceDateOldest: ['Oldest first', 'الأقدم أولًا', "Les plus anciennes d'abord"],
  sellingPriceHigher: ['Highest price first', 'الأعلى سعرًا أولًا', 'Prix décroissant'],
  sellingPriceLower: ['Lowest price first', 'الأقل سعرًا أولًا', 'Prix croissant'],
});

/**
 * Opened for one line of the voucher by showSelectInvoiceScreen, which makes a record for each
 * earlier sale of the item. The quantities are not kept on this page: buttons and keypad enter
 * them through confirmReturnMIItemQty, and the records read them back from the line. Filter, price
 * range and order only decide which records are shown and in what sequence, so a sale that is
 * filtered out keeps its quantity.
 */
export default class SelectInvoicePage extends VoucherPage {
  /**
   * Has no value until showSelectInvoiceScreen sets it, and the title bar, the view and the
   * handlers all read it. That method therefore has to come first.
   */
  line!: Line;
  sales: readonly ReturnedSale[] = [];
  filter = new InvoiceFilter();
  /**
   * Both ends of the price range count as inside it.
   */
  minPrice = 0;
  maxPrice = 0;
  /**
   * Also the position in saleOrders, where shown looks the order up directly.
   */
  OrderID = 0;

  /**
   * The keypad works on the same records as the list and confirms through the same method as the
   * plus and minus buttons, so a quantity is entered in one way whichever is used.
   */
  readonly #keypad = new UnitQuantity<ReturnedSale>(this.screen, {
    fieldList: [
      {
        fieldName: 'ReturnMIItemQty',
        fieldType: 'unitQty',
        title: texts.returned,
        focusUnitFieldName: 'DefaultReturnUnit',
        // What was sold on that invoice is the amount offered, not the sum over all the invoices.
        available: ({ sale }) => sale.ItemQty,
        confirm: (sale, quantity) => this.confirmReturnMIItemQty(sale, quantity),
      },
    ],
    about: ({ sale }) => `${sale.InvoiceNumber} · ${toDMYString(sale.InvoiceDate)}`,
  });

  titlebar(): Titlebar {
    return {
      title: names.title,
      subtitle: this.screen.lan(this.line, 'ItemName'),
      option2: 'titlebarSearch',
    };
  }

  /**
   * The sales come before the prices, because #prices is worked out from them. Filter, order and
   * range start afresh, so nothing chosen for the former item hides sales of this one.
   */
  showSelectInvoiceScreen(line: Line): void {
    this.line = line;
    this.sales = returnedSales(line);
    this.filter = new InvoiceFilter();
    this.OrderID = 0;
    [this.minPrice, this.maxPrice] = this.#prices;
    this.screen.show('selectInvoice');
  }

  /**
   * Makes the records anew from the line, while the filter, the range and the order stay as they
   * were chosen.
   */
  reload(): void {
    this.sales = returnedSales(this.line);
  }

  /** The lowest and the highest price, as whole numbers around all of them. */
  get #prices(): [lowest: number, highest: number] {
    // Prices of 2.30 and 4.75 give 2 and 5, so rounding never shuts out the cheapest or the
    // dearest sale. Without sales the result is Infinity and -Infinity; #filters then shows no
    // range, as the difference is not above 1.
    const prices = this.sales.map(({ sale }) => sale.ItemPrice);
    return [Math.floor(Math.min(...prices)), Math.ceil(Math.max(...prices))];
  }

  /** Invoices are looked for by their numbers. */
  geTitlebarSearchData(text: string): void {
    this.filter.filterText = text;
  }

  /**
   * Worked out anew at each reading, so a changed filter needs no further step. The sort works in
   * place, but on the array that filter has made, and sales keeps its own sequence.
   */
  get shown(): ReturnedSale[] {
    const { compare } = saleOrders[this.OrderID]!;
    return this.sales
      .filter(({ sale }) => this.filter.shows(sale))
      .filter(({ sale }) => sale.ItemPrice >= this.minPrice && sale.ItemPrice <= this.maxPrice)
      .sort(compare);
  }

  // Quantities ------------------------------------------------------------------------------------------------------

  confirmReturnMIItemQty({ sale }: ReturnedSale, quantity: number): Promise<boolean> {
    // The quantity is the new total for this sale, not the difference: both the keypad and the
    // buttons have to pass it that way.
    const { line, screen } = this;
    return enterReturnedSale({ ...screen.entry(line, quantity), sale }, screen.asker);
  }

  /** The keys count in the unit in which the item usually comes back. */
  onItemInvoiceListItemTap = async ({ key, record }: RecordTap<ReturnedSale>): Promise<void> => {
    const step = getPListReturnUnitQty(this.line);
    const { ReturnMIItemQty } = record;
    // Minus stops at zero: with a step of 12 and 5 coming back, it enters 0 and not -7. Plus adds
    // a whole step to what is there. A tap with another key, such as the quantity between the two,
    // opens the keypad.
    if (key === 'ReturnMIItemQtyMinus') {
      await this.confirmReturnMIItemQty(record, Math.max(0, ReturnMIItemQty - step));
    } else if (key === 'ReturnMIItemQtyAdd')
      await this.confirmReturnMIItemQty(record, ReturnMIItemQty + step);
    else await this.#keypad.show(record);
  };

  // Handlers --------------------------------------------------------------------------------------------------------

  onItemInvoiceLabelTap = async ({ key, element }: KeyTap): Promise<void> => {
    // None of these branches returns, so the key also reaches the filter, which has its day chips
    // in the same label.
    if (key === 'OrderBy') await this.#chooseOrder(element);
    if (key === 'ReturnStatusID') await this.#chooseState(element);
    if (key === 'done') await this.screen.closePage();
    await this.filter.onTap(this.screen, key, element);
  };

  onItemInvoiceLabelChange = ({ key, value }: LabelChange): void => {
    // The two ends never pass each other.
    if (key === 'minPrice') this.minPrice = Math.min(Number(value), this.maxPrice);
    // With the lowest price at 3, pulling the upper end down to 1 leaves it at 3. The value goes
    // through Number first, so that numbers are compared and not texts.
    if (key === 'maxPrice') this.maxPrice = Math.max(Number(value), this.minPrice);
  };

  /**
   * The anchor is left out altogether when the tap brought no element, rather than passed as
   * undefined.
   */
  async #chooseOrder(anchor: HTMLElement | undefined): Promise<void> {
    const chosen = await this.screen.core.showMenuList({
      ...(anchor && { anchor }),
      rows: saleOrders.map(({ OrderID, name }) => ({ OrderID, OrderDesc: this.text(name) })),
      value: this.OrderID,
      valueField: 'OrderID',
      displayField: 'OrderDesc',
      title: this.text(texts.sortBy),
    });
    // What comes back is the row and not its id, so the order with OrderID 0 passes this test as
    // well. Without a choice the order stays.
    if (chosen) this.OrderID = chosen.OrderID;
  }

  async #chooseState(anchor: HTMLElement | undefined): Promise<void> {
    const { core, voucher } = this.screen;
    const chosen = await core.showMenuList({
      ...(anchor && { anchor }),
      rows: voucher.states,
      value: this.#state?.ItemStatusID,
      valueField: 'ItemStatusID',
      displayField: 'ItemStatusDesc',
      title: this.text(names.state),
    });
    // The state is changed for the voucher, not for this line alone: #state reads it back from the
    // header.
    if (chosen) changeReturnedState(voucher, chosen.ItemStatusID);
  }

  /**
   * The place whose state is the one in the header, or else the line's first place. It is
   * undefined when the line has no places, and then #filters leaves the chip out.
   */
  get #state() {
    const { header } = this.screen.voucher;
    const { places } = this.line.Return;
    return places.find(({ ItemStatusID }) => ItemStatusID === header.ReturnStatusID) ?? places[0];
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const { line, screen } = this;
    const { utils } = screen;
    // These are the figures of the whole line, so the foot shows what comes back from all invoices
    // together, including those that the filter hides.
    const { ItemPriceUnit1, ItemQty } = line.Return;
    const tap = { tap: this.onItemInvoiceLabelTap };
    // Only the filters get the input handler, since the two price ends are there; the foot needs
    // no more than taps.
    return html`
      <div ${label({ ...tap, input: this.onItemInvoiceLabelChange })}>${this.#filters()}</div>
      <div class="body">
        ${list({
          rows: this.shown,
          row: (sale) => this.#row(sale),
          key: ({ sale }) => invoiceKeyOf(sale),
          seek: this.#keypad.seek,
          tap: this.onItemInvoiceListItemTap,
          blank: blank('invoice', this.text(names.none)),
        })}
      </div>
      <footer class="foot" ${label(tap)}>
        <div class="acts">
          <div class="figure">
            <span>${this.text(names.comesBack)}${ItemQty > 0 ? html` · ${utils.money(ItemPriceUnit1)}` : nothing}</span>
            <b>${ItemQty > 0 ? utils.unitCounts(line, ItemQty) : '0'}</b>
          </div>
          <button class="btn main" key="done">${this.text(names.done)}</button>
        </div>
      </footer>`;
  }

  #filters(): TemplateResult {
    const sortBy = this.text(texts.sortBy);
    // Taken from all the sales and not from those shown. Otherwise the ends of the range would
    // move while it is being narrowed.
    const [min, max] = this.#prices;
    // The state can be chosen only for an item tracked by 'Status'. The price range appears when
    // its whole ends are more than 1 apart: 2.30 and 2.80 give 2 and 3 and show none, while 2.30
    // and 3.10 give 2 and 4 and do.
    return html`<div class="chips" role="group" aria-label=${sortBy}>
        <button class="chip" key="OrderBy" aria-label=${sortBy} title=${sortBy}>${icon('sort')}</button>
        ${
          trackingOf(this.line) === 'Status' && this.#state
            ? html`<button class="chip" key="ReturnStatusID" aria-haspopup="listbox">${this.text(names.state)}: ${this.screen.lan(this.#state, 'ItemStatusDesc')}</button>`
            : nothing
        }
        ${dayChips(this.screen, this.filter)}
      </div>
      ${
        max - min > 1
          ? html`<div class="pack">${rangeEntry({
              keys: ['minPrice', 'maxPrice'],
              names: [this.text(names.fromPrice), this.text(names.toPrice)],
              min,
              max,
              from: this.minPrice,
              to: this.maxPrice,
            })}</div>`
          : nothing
      }`;
  }

  #row(returned: ReturnedSale): TemplateResult {
    const { line, screen } = this;
    const { ReturnMIItemQty, sale } = returned;
    const { InvoiceDate, InvoiceNumber, ItemPrice, ItemQty } = sale;
    // The row of the keypad is found by identity, so it is marked only while the list holds the
    // very record that the keypad was opened with. Minus is off at zero, and plus is off once
    // everything sold on the invoice comes back.
    return html`<div class="row ${returned === this.#keypad.itemRecord ? 'on' : ''}">
      <span class="name">${code(InvoiceNumber)}</span>
      <span class="end stepper" role="group" aria-label=${InvoiceNumber}>
        <button class="tool" key="ReturnMIItemQtyMinus" aria-label=${this.text(names.less, InvoiceNumber)}
          ?disabled=${ReturnMIItemQty === 0}>${icon('minus')}</button>
        <button key="ReturnMIItemQty">${ReturnMIItemQty > 0 ? screen.utils.unitCounts(line, ReturnMIItemQty) : '0'}</button>
        <button class="tool" key="ReturnMIItemQtyAdd" aria-label=${this.text(names.more, InvoiceNumber)}
          ?disabled=${ReturnMIItemQty >= ItemQty}>${icon('plus')}</button>
      </span>
      <span class="meta">
        <span>${toDMYString(InvoiceDate)} · ${screen.utils.money(ItemPrice)}</span>
        <span class="state">${icon('invoice')}${screen.utils.unitCounts(line, ItemQty)}</span>
      </span>
    </div>`;
  }
}

// The sales of an item that it may come back from ------------------------------------------------------------------

/** What the keypad has to know of the item, to count in its units. */
const UNITS = [
  'ItemNumber',
  'ItemNameLan1',
  'ItemNameLan2',
  'ItemNameLan3',
  'ItemNameLan4',
  'NumberOfUnits',
  'ItemPackSize12',
  'ItemPackSize23',
  'ItemPackSize34',
  'DefaultReturnUnit',
  'ItemUnitID1',
  'ItemUnitID2',
  'ItemUnitID3',
  'ItemUnitID4',
] as (
  | `ItemNameLan${1 | 2 | 3 | 4}`
  | `ItemUnitID${1 | 2 | 3 | 4}`
  | `ItemPackSize${12 | 23 | 34}`
  | 'ItemNumber'
  | 'NumberOfUnits'
  | 'DefaultReturnUnit'
)[];

/** A sale of the item, with the units in which it is counted. */
interface ReturnedSale extends Pick<Line, (typeof UNITS)[number]> {
  readonly sale: EarlierSale;
  /** How much of it comes back. */
  readonly ReturnMIItemQty: number;
}

/**
 * A line without earlier sales gives an empty list. The fields for the units are copied from the
 * line when the record is made, and stay as they were until returnedSales runs again.
 */
const returnedSales = (line: Line): ReturnedSale[] =>
  (line.rfmi ?? []).map((sale) => ({
    ...(Object.fromEntries(UNITS.map((name) => [name, line[name]])) as Pick<Line, (typeof UNITS)[number]>),
    sale,
    // A getter, so that each reading asks the line and a confirmed quantity shows without new
    // records. Spreading a record into another object would freeze the number at that moment.
    get ReturnMIItemQty() {
      return returnedOf(line, sale);
    },
  }));

type Compare = (a: ReturnedSale, b: ReturnedSale) => number;
/**
 * The dates are compared as texts, earliest first, which holds as long as they are written with
 * the year first. The newest-first order just swaps the two sides.
 */
const byDate: Compare = (a, b) => a.sale.InvoiceDate.localeCompare(b.sale.InvoiceDate);
const byPrice: Compare = (a, b) => a.sale.ItemPrice - b.sale.ItemPrice;

/**
 * Each OrderID has to equal its position, because shown uses it as the index. The list may stand
 * below the class, as it is read only when the page is in use, after the whole module has run.
 */
const saleOrders: readonly { OrderID: number; name: Text; compare: Compare }[] = [
  { OrderID: 0, name: names.invoiceDateNewest, compare: (a, b) => byDate(b, a) },
  { OrderID: 1, name: names.invoiceDateOldest, compare: byDate },
  { OrderID: 2, name: names.sellingPriceHigher, compare: (a, b) => byPrice(b, a) },
  { OrderID: 3, name: names.sellingPriceLower, compare: byPrice },
];
