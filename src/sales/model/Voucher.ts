/**
 * A voucher that is being made. It knows no screen and no database:
 *
 *   const voucher = new Voucher(kindOf('I'), terms);
 *   const [water] = voucher.offer(items);
 *   voucher.enter(water, 'Invoice', { ItemQty: 24 });
 *   water.InvoiceItemTotalVal;            // 34.5
 *   voucher.totals.InvoiceItemTotalVal;   // 34.5
 *
 * It holds what was entered, on its lines and for the whole, and nothing else. Values are computed from that when they are
 * read, once after each change (`computeVoucher.ts`). `save/saveVoucher.ts` stores it, with the rows that `save/rows/` makes of `filled`.
 */
import { sumOf } from '../../base/arrays.ts';
import type { UnitNumber } from '../../core/utils/units.ts';
import type { ItemUnit } from '../../data/tables/items.ts';
import { byItem, type Chosen, type Pieces, type StockPlace, type Taken } from '../../documents/places.ts';
import type { SettlementTerms } from '../../ui/payment/settlement.ts';
import type { OutputChoice, PromotionOutput } from '../promotions/engine/EarnedPromotion.ts';
import type { Promised } from '../promotions/promised.ts';
import {
  type Computed,
  type ComputedBefore,
  computeVoucher,
  costOf,
  distributionLine,
  ownValue,
  type Places,
  partLine,
  type Totals,
  type VoucherInputs,
} from './computeVoucher.ts';
import {
  type Entered,
  EnteredLines,
  type EnteredPart,
  type EntriesOf,
  hasQuantity,
  isFilled,
} from './EnteredLines.ts';
import { type Header, lasting, PAPERWORK, startHeaderOf } from './header.ts';
import type { ItemCodes } from './itemCodes.ts';
import {
  type FoundCount,
  type Line,
  lineMaker,
  type OfferedItem,
  type PartEntries,
  type PartLine,
  type ToldOfItem,
} from './lines.ts';
import {
  fitIn,
  type KeptChoices,
  type PromotedLines,
  type Promotions,
  promotedLines,
  VoucherPromotions,
} from './promotions/VoucherPromotions.ts';
import type { State } from './queries.ts';
import { serialInState, withoutSerial } from './returns/returnPlaces.ts';
import type { ChosenSales, EarlierSale, ReferencedInvoice } from './returns/soldBefore.ts';
import { type DiscountedInvoice, takeConversion } from './sources/giftDelivery.ts';
import type { OrderDelivery } from './sources/orderDelivery.ts';
import { type OpenQuotation, promisedBy, quotedHeader } from './sources/quotedOrder.ts';
import { type Terms, withPlainTaxes } from './terms.ts';
import { type Part, PRICED_PARTS, type PricedPart, type VoucherKind } from './voucherKinds.ts';

/** What outlives a killed app. */
export interface KeptVoucher {
  /** Tells it from others. One that is made of a saved document gets its own. */
  id?: string;
  header: Partial<Header>;
  lines: [ItemID: number, entered: Entered][];
  /** What was decided about promotions. */
  choices?: KeptChoices | undefined;
  rfi?: ReferencedInvoice | undefined;
  delivery?: OrderDelivery | undefined;
  quotation?: OpenQuotation | undefined;
}

/** A line of the order that a delivery brings. */
export interface OrderedGoods {
  OrderItemQty: number;
  OrderItemBonusCustomCWQty: number;
}

export class Voucher {
  id: string = crypto.randomUUID();
  readonly kind: VoucherKind;
  #terms: Terms;
  #units: ReadonlyMap<number, ItemUnit>;
  /** Where the goods of each item lie, in the order in which they are taken. */
  readonly places: Places = { Invoice: new Map(), Return: new Map(), Order: new Map() };
  /** How much of each gift the customer may still get. */
  gifts: ReadonlyMap<number, number> = new Map();
  /** The order that is delivered, and what it says of each item. */
  delivery: OrderDelivery | undefined;
  delivered: ReadonlyMap<number, OrderedGoods> = new Map();
  /** What the company has told since it was opened, by the items' ids. */
  readonly told: Partial<Record<keyof ToldOfItem, ReadonlyMap<number, number>>> = {};
  /** The quotation that an order comes from. */
  quotation: OpenQuotation | undefined;
  /** What was ordered of each item before, and the company's figures do not know of. */
  orderedBefore: ReadonlyMap<number, number> = new Map();
  /** The dates that each item had in the customer's shop the last time. */
  foundBefore: ReadonlyMap<number, readonly FoundCount[]> = new Map();
  /** What holds until somebody enters something else. */
  start: Partial<Header> = {};
  /** The states that goods may come back in. */
  states: readonly State[] = [];
  /** The serials in the van, by the items' ids. */
  vanSerials: ReadonlyMap<number, ReadonlySet<string>> = new Map();
  /** How serials are written, of the items for which the company says so. */
  serialFormats: ReadonlyMap<number, readonly RegExp[]> = new Map();
  /** The codes of its items, where each scan adds one of them. */
  codes: ItemCodes = new Map();
  /** How the value of goods that come back is settled; nothing where the company does that. */
  settlesBy: Omit<SettlementTerms, 'sold' | 'toMoney'> | undefined;
  /** Money off an earlier invoice stands on a note beside the voucher. */
  discounted: DiscountedInvoice | undefined;
  /** "Return from invoice": the one that goods come back from, where it was picked. */
  rfi: ReferencedInvoice | undefined;

  #lines = new Map<number, Line>();
  #lineOf: (item: OfferedItem) => Line;
  #entered = new EnteredLines();
  #header: Partial<Header> = {};
  #earned = new VoucherPromotions();
  #promoted: PromotedLines | undefined;
  #computed: Computed | undefined;
  /** What holds of it for all lines but the one that was entered on since. */
  #before: ComputedBefore | undefined;
  /** The device refused to store it: what it knows of the van and the customer holds no more. */
  isOutdated = false;
  /** It knows better since it was looked at on the way to its summary. */
  isRenewed = false;
  /** Told of everything that is entered, so that it can be kept. */
  onChange: () => void = () => {};

  constructor(kind: VoucherKind, terms: Terms, units: ReadonlyMap<number, ItemUnit> = new Map()) {
    this.kind = kind;
    this.#terms = kind.hasPlainTaxes ? withPlainTaxes(terms) : terms;
    this.#units = units;
    this.#lineOf = lineMaker({
      partOf: (line, part) => this.#partOf(line, part),
      toldOf: ({ ItemID }, field) => this.told[field]?.get(ItemID) ?? 0,
      distributionOf: (line) => distributionLine(line, this.#inputs),
      findsDates: () => this.header.DistItemIsBatch,
      terms: () => this.terms,
      unitOf: (id) => this.#units.get(id),
    });
  }

  /** The rules that hold for it. They are others each time that it is renewed. */
  get terms(): Terms {
    return this.#terms;
  }

  /**
   * Takes over what a voucher knows that was opened just now: other prices, another stock. Each line stays the object that it was, with
   * what is entered on it, so that whoever holds it enters the next quantity there too. What is no longer offered leaves the voucher.
   */
  renew(fresh: Voucher): void {
    const { kept } = this;
    const { codes, foundBefore, gifts, rfi, serialFormats, settlesBy, start, states, vanSerials } = fresh;
    Object.assign(this, {
      codes,
      foundBefore,
      gifts,
      rfi,
      serialFormats,
      settlesBy,
      start,
      states,
      vanSerials,
    });
    this.orderedBefore = fresh.orderedBefore;
    Object.assign(this.places, fresh.places);
    Object.assign(this.told, fresh.told);
    this.#terms = fresh.terms;
    this.#units = fresh.#units;
    this.#lines = new Map([...fresh.lines].map((line) => [line.ItemID, this.#renewed(line)]));
    this.isOutdated = false;
    this.isRenewed = true;
    this.restore(kept);
  }
  #renewed(line: Line): Line {
    const known = this.#lines.get(line.ItemID);
    return known ? Object.assign(known, { ordered: undefined }, line) : this.#lineOf({ ...line });
  }

  // Lines -----------------------------------------------------------------------------------------------------------

  /** The lines of these items. An item that was offered before keeps its line, with what was entered on it. */
  offer(items: readonly OfferedItem[]): Line[] {
    return items.map((item) => {
      const line = this.#lines.get(item.ItemID) ?? this.#lineOf(item);
      this.#lines.set(item.ItemID, line);
      return line;
    });
  }

  get lines(): Iterable<Line> {
    return this.#lines.values();
  }
  line(ItemID: number): Line | undefined {
    return this.#lines.get(ItemID);
  }
  /** The lines with a code, each with the unit that bears it. */
  linesWithCode(code: string): { line: Line; unit: UnitNumber }[] {
    return (this.codes.get(code) ?? []).flatMap(({ ItemID, unit }) => {
      const line = this.#lines.get(ItemID);
      return line ? { line, unit } : [];
    });
  }
  /** Adds what the company knows more of what the customer has bought before. */
  refer(sales: readonly EarlierSale[]): void {
    for (const [ItemID, rfmi] of byItem(sales)) {
      const line = this.#lines.get(ItemID);
      if (line) Object.assign(line, { rfmi });
    }
    this.#changed();
  }

  /** Makes it deliver an order, at the prices that were agreed: what is changed of it costs what it does today. */
  deliver(delivery: OrderDelivery): void {
    const isOther = delivery.lines !== this.delivery?.lines || delivery.holds !== this.delivery.holds;
    if (isOther) this.#earned.outdate();
    this.delivery = delivery;
    this.delivered = new Map(delivery.lines.map((ordered) => [ordered.ItemID, ordered]));
    if (this.kind.isOrderDelivery) {
      const invoiceType = delivery.order.IsCashOnDelivery ? 'cashInvoice' : 'creditInvoice';
      this.start = { ...this.start, invoiceType };
    }
    for (const ordered of delivery.lines) {
      const line = this.#lines.get(ordered.ItemID);
      const isRepriced = delivery.holds === 'changed' && (line?.selling?.PListSellPrice1 ?? -1) >= 0;
      if (line) Object.assign(line, { ordered: isRepriced ? undefined : ordered });
    }
    this.#changed();
  }

  /** Makes it the order that comes from a quotation. It costs what was offered, also when it is changed. */
  quote(quotation: OpenQuotation): void {
    this.quotation = quotation;
    this.start = { ...this.start, ...quotedHeader(quotation) };
    for (const ordered of quotation.lines) {
      const line = this.#lines.get(ordered.ItemID);
      if (line) Object.assign(line, { ordered });
    }
    this.#earned.outdate();
    this.#changed();
  }

  /** Offers other goods than before: where they come from is chosen anew. Nobody has counted their pieces. */
  restock(places: Places['Invoice'], quantityOf: (ItemID: number) => number): void {
    this.places.Invoice = places;
    this.#entered.forgetPlaces();
    for (const line of this.#lines.values()) {
      const stock = { VanQty: quantityOf(line.ItemID), VanCWQty: Number.POSITIVE_INFINITY };
      if (!line.ItemIsService) Object.assign(line, stock);
    }
    this.#changed();
  }

  /** The lines with a quantity, in the order in which they got it. */
  get filled(): readonly Line[] {
    return this.#values.filled;
  }
  get totals(): Totals {
    return this.#values.totals;
  }
  /** The filled lines that somebody has entered: others are given by promotions. */
  get entered(): Line[] {
    return this.filled.filter((line) => isFilled(this.#entered.of(line)));
  }
  /** What a line comes to before promotions and discounts on the whole. Without a price there is nothing that it could. */
  valueAlone(line: Line): number | undefined {
    const parts = PRICED_PARTS.filter((part) => hasQuantity(this.#entered.of(line), part));
    if (parts.some((part) => line[part].ItemPriceUnit1 < 0)) return undefined;
    const sign = { Invoice: 1, Order: 1, Return: -1 };
    return this.terms.toMoney(
      sumOf(parts, (part) => sign[part] * sumOf(this.#values.alone[part].get(line)!.parts, ownValue)),
    );
  }
  /** What so many of the smallest unit of an item would cost by themselves, with their tax. Without a price it is not known. */
  costOf(line: Line, part: PricedPart, ItemQty: number): number | undefined {
    return line[part].ItemPriceUnit1 < 0 ? undefined : costOf(line, part, ItemQty, this.#inputs);
  }
  /** What the totals would be with these entries, such as a quantity that is still being typed. */
  totalsWith(line: Line, part: PricedPart, entries: Partial<PartEntries>): Totals {
    const entered = this.#entered.allWith(line, part, entries);
    return computeVoucher({ ...this.#inputs, entered }, { computed: this.#values, line }).totals;
  }
  /** What they would be with another header, such as a discount on the whole. */
  totalsUnder(header: Partial<Header>): Totals {
    return computeVoucher({ ...this.#inputs, header: { ...this.header, ...header } }).totals;
  }

  // What is entered -------------------------------------------------------------------------------------------------

  /** Takes what it is given: whoever enters has checked it. */
  enter<P extends Part>(line: Line, part: P, entries: Partial<EntriesOf[P]>): void {
    this.#earned.forget();
    this.#entered.enter(line, part, entries);
    this.#changed(line);
  }

  /** Takes so much of one place. The quantity of the line stays, unless it follows. */
  take(
    line: Line,
    part: PricedPart,
    place: StockPlace,
    taken: Partial<Chosen>,
    following: Partial<Taken & Pieces> = {},
  ): void {
    if (Object.keys(following).length > 0) this.#earned.forget();
    this.#entered.take(line, part, place, taken, following);
    this.#changed(line);
  }

  #changeReturn(line: Line, change: (entered: EnteredPart | undefined) => EnteredPart): void {
    this.#entered.setPart(line, 'Return', change(this.#entered.of(line)?.Return));
    this.#changed(line);
  }
  /** A serial comes back in another state than was known. */
  putInState(line: Line, serial: StockPlace, state: State): void {
    this.#changeReturn(line, (entered) => serialInState(entered, serial, state));
  }
  /** Says how much comes back from which earlier invoice. */
  chooseSales(line: Line, chosenSales: ChosenSales): void {
    this.#changeReturn(line, (entered) => ({ ...entered, chosenSales }));
  }
  /** Takes a serial out again that does not come back after all. */
  remove(line: Line, serial: StockPlace): void {
    this.#changeReturn(line, (entered) => withoutSerial(entered, serial));
  }

  note(line: Line, ItemNote: string | undefined): void {
    this.#entered.set(line, { ...this.#entered.of(line), ItemNote });
    this.#changed(line);
  }
  noteOf(line: Line): string | undefined {
    return this.#entered.of(line)?.ItemNote;
  }

  get header(): Readonly<Header> {
    return { ...startHeaderOf(this.kind, this.terms), ...this.start, ...this.#header };
  }
  change(header: Partial<Header>): void {
    this.#header = { ...this.#header, ...header };
    if (Object.keys(header).some((name) => !PAPERWORK.includes(name))) this.#earned.outdate();
    this.#changed();
  }

  /** Forgets what was entered on a line; without one, everything but how the voucher is made. */
  clear(line?: Line): void {
    this.#entered.clear(line);
    if (!line) this.#header = lasting(this.#header);
    this.#earned.forget();
    this.#changed();
  }

  // Promotions ------------------------------------------------------------------------------------------------------

  /**
   * What the voucher has earned, part by part. There is nothing before it is calculated, nor once something is entered that it
   * depends on: the way to the summary leads through a new calculation then.
   */
  get promotions(): Promotions | undefined {
    return this.#earned.promotions;
  }
  /** Stays the same for as long as nothing is entered that promotions depend on. */
  get earnedBy(): object {
    return this.#earned.basis;
  }
  /** What the quotation promises; what the order gives that it delivers, as long as that is not changed. */
  get promised(): Promised | undefined {
    if (this.quotation) return promisedBy(this.quotation);
    return this.delivery?.holds === 'whole' ? this.delivery.promised : undefined;
  }
  earn(promotions: Promotions | undefined): void {
    const isAsBefore = this.#earned.take(promotions, () => this.#fitIn());
    if (!isAsBefore) this.#entered.replaceFreeGoods();
    this.#changed();
  }
  /** The salesman switches an output off, asks for less of it, or chooses its items. */
  choose(output: PromotionOutput, choice: Partial<OutputChoice>): void {
    this.#earned.choose(output, choice);
    if (choice.ProChecked !== undefined) this.#fitIn();
    this.#entered.replaceFreeGoods();
    this.#changed();
  }
  /** A discount that is switched off leaves room for others, and one that is switched on needs some. */
  #fitIn(): void {
    this.#earned.setAside((promotions) => {
      this.#recompute();
      for (const part of PRICED_PARTS) fitIn(promotions[part] ?? [], part, this);
    });
    this.#recompute();
  }
  /** What was decided before holds for what is calculated next, unless something else is entered. */
  recall(choices: KeptChoices | undefined): void {
    this.#earned.restore(choices);
    this.earn(undefined);
  }

  /** Has all values computed anew. Of a line that was changed alone only its own are, unless promotions may have changed others with it. */
  #changed(line?: Line): void {
    const isAlone = PRICED_PARTS.every((part) => this.#promoted?.[part].size === 0);
    const before = line && isAlone && this.#computed ? { computed: this.#computed, line } : undefined;
    this.#recompute(before);
    this.onChange();
  }
  #recompute(before?: ComputedBefore): void {
    this.#before = before;
    this.#computed = undefined;
    this.#promoted = undefined;
  }

  // Over a restart --------------------------------------------------------------------------------------------------

  get kept(): KeptVoucher {
    const { delivery, id, quotation, rfi } = this;
    const lines = this.#entered.kept;
    return { id, header: this.#header, lines, choices: this.#earned.kept, rfi, delivery, quotation };
  }

  /** Takes up again what is still offered. */
  restore({ choices, header, id = this.id, lines, delivery, quotation }: KeptVoucher): void {
    this.id = id;
    if (quotation) this.quote(quotation);
    if (delivery) {
      this.deliver(delivery);
      for (const conversion of delivery.conversions) takeConversion(this, conversion);
    }
    this.#header = header;
    this.#earned.restore(choices);
    this.#entered.restore(lines, (ItemID) => this.#lines.get(ItemID));
    this.#changed();
  }

  // What follows ----------------------------------------------------------------------------------------------------

  get #inputs(): VoucherInputs {
    this.#promoted ??= promotedLines(this.promotions ?? {}, (ItemID) => this.#lines.get(ItemID));
    const { foundBefore, header, places, terms } = this;
    return { entered: this.#entered.all, foundBefore, header, places, terms, promoted: this.#promoted };
  }

  get #values(): Computed {
    this.#computed ??= computeVoucher(this.#inputs, this.#before);
    this.#before = undefined;
    return this.#computed;
  }

  /** Lines without a quantity are only looked at one by one. */
  #partOf(line: Line, part: PricedPart): PartLine {
    const lines = this.#values.parts[part];
    const known = lines.get(line) ?? partLine(line, part, this.#inputs);
    lines.set(line, known);
    return known;
  }
}
