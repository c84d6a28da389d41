/**
 * How values are rounded and written, after the company's settings and the user's language (`this.utils`). In a view:
 *
 *   ${utils.money(total)}                                    38.50 SAR
 *   ${utils.unitPrice(5.25, 'pc')}                           5.25 /pc
 *   ${utils.quantity(item, line.InvoiceItemQty)}             2/0/5
 *   ${utils.unitCounts(item, line.InvoiceItemQty)}           2 ct 5 pc
 *   ${utils.number(metres / 1000, 1, 'km')}                  0.4 km
 *   ${toDMYString(line.ExpiryDate)}                          05/03/2025
 *   ${utils.toLocalizationString(visit.Date)}                05/03/2025 9:07 AM
 *   ${utils.getTimeStamp(lastSync)}                          Today 9:07 AM
 *
 * Messages take texts: `utils.moneyText(total)`, `utils.toUnitQty(item, quantity)`. Prints and documents have the same
 * form in every language: `utils.toMoneyStr(total)`.
 *
 * What needs neither settings nor a language is plain functions, to be imported where they are used: dates in
 * `src/base/dates.ts`, numbers, units, distances and other helpers in the modules beside this one.
 */
import { dateText } from './dateText.ts';
import './texts.ts';
import { html, nothing, type TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import {
  AGE,
  type Age,
  ageOf,
  diffDays,
  type Moment,
  toDMYString,
  toToday,
  toTolkaDate,
  toTolkaString,
} from '../../base/dates.ts';
import { num } from '../../kit/number.ts';
import { LangList, type LangTag } from '../locale/Locale.ts';
import { getMoneyText } from './moneyText.ts';
import { formatNumber, numberParts, round } from './numbers.ts';
import { qrPayload } from './qrPayload.ts';
import { type Id, imageName, onlineImageAddress } from './recordPictures.ts';
import {
  catchWeightUnits,
  MinIntValue,
  normalUnits,
  policyPack,
  type QuantityKind,
  readUnitQty,
  splitUnits,
  totalLoadQtyCalculation,
  totalSellQtyCalculation,
  type UnitItem,
  type UnitTotals,
  unitQtyText,
  unitTotalsText,
} from './units.ts';

export interface CountedUnit {
  ItemUnitID: number;
  /** In the user's language. */
  name: string;
  short: string;
  /** Smallest units in one of it. */
  pack: number;
  count: number;
}

/** The value of `ItemUnitUsedInTotalQTYCalculation` with which goods are counted as they are loaded. */
const IN_LOAD_UNITS = 1;

export class UtilsController {
  /** How long a search waits for the next keystroke, in milliseconds. */
  readonly DeferTime = 300;

  #app: App;
  #times = new Map<string, Intl.DateTimeFormat>();
  #days = new Map<string, Intl.RelativeTimeFormat>();
  #shortNumbers = new Map<string, Intl.NumberFormat>();

  constructor(app: App) {
    this.#app = app;
  }

  // Money and numbers -----------------------------------------------------------------------------------------------

  /** The decimals of money. */
  get moneyRound(): number {
    return this.#decimals('MoneyRound', 3);
  }

  /**
   * Amounts pass through here before they are stored, printed or compared: less than half of the company's smallest coin is nothing. Queries
   * have `asMoney` for it.
   */
  toMoney(value: number): number {
    return round(value, this.moneyRound);
  }

  toMoneyStr(
    value: number,
    decimals = this.moneyRound,
    thousandSeparator = ',',
    decimalSeparator = '.',
  ): string {
    return formatNumber(value, decimals, thousandSeparator, decimalSeparator);
  }

  /** An amount with the company's currency, for views. */
  money(value: number): TemplateResult {
    return num(this.moneyText(value), this.#app.core.getSetting('CurrencySymbol'));
  }
  /** The same in a sentence. */
  amountText(value: number): string {
    return `${this.moneyText(value)}\u00a0${this.#app.core.getSetting('CurrencySymbol', '')}`;
  }

  /** What one of a unit costs, for views. */
  unitPrice(price: number, unit: string): TemplateResult {
    return num(this.priceText(price), `/${unit}`);
  }

  /** What a gram costs has more decimals than money: rounded, it would be nothing, or twice as much. */
  priceText(price: number): string {
    let decimals = this.moneyRound;
    while (decimals < 6 && Math.abs(price) < 10 ** (1 - decimals) && round(price, decimals) !== price)
      decimals++;
    return this.numberText(price, decimals);
  }

  /** The style of a list of amounts: with room for the widest one, digits stand under digits in Arabic too. */
  amountsStyle<Row>(rows: readonly Row[], amount: (row: Row) => number): string {
    let [least, most] = [0, 0];
    for (const row of rows) {
      const value = amount(row);
      if (value > most) most = value;
      else if (value < least) least = value;
    }
    // Signs and points are half as wide as digits.
    const widths = [least, most].map((value) => {
      const text = this.moneyText(value);
      return (text.length + text.replace(/\D/g, '').length) / 2;
    });
    return `--end: calc(${Math.max(...widths)}ch + 1.875rem)`;
  }

  /** Any other number, for views. */
  number(value: number, decimals: number, unit?: string): TemplateResult {
    return num(this.numberText(value, decimals), unit);
  }

  /** An amount for messages. */
  moneyText(value: number): string {
    return this.numberText(value, this.moneyRound);
  }

  /** A number as the user reads it: French writes 12 000,5. Prints and documents have the company's form. */
  numberText(value: number, decimals: number): string {
    return formatNumber(value, decimals, ...this.separators);
  }

  /** A large one in thousands, millions or billions: 1.2 M SAR. */
  shortNumber(value: number, decimals: number, unit = ''): TemplateResult {
    const text = this.shortNumberText(value, decimals);
    const [word = ''] = text.match(/\p{L}+$/u) ?? [];
    return num(text.slice(0, text.length - word.length).trim(), `${word} ${unit}`.trim());
  }

  /** The same for sentences: "1.2M". */
  shortNumberText(value: number, decimals: number): string {
    const { LangCode } = this.#app.core;
    const name = `${LangCode} ${decimals}`;
    let format = this.#shortNumbers.get(name);
    if (!format) {
      const fraction = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
      format = new Intl.NumberFormat(`${LangCode}-u-nu-latn`, { notation: 'compact', ...fraction });
      this.#shortNumbers.set(name, format);
    }
    return format.format(value);
  }

  /** Names one after another, as in "Water, juice, milk". */
  series(names: readonly string[]): string {
    return names.join(this.#app.core.LangCode === 'ar' ? '، ' : ', ');
  }

  /** What stands between thousands, and before the decimals. */
  get separators(): readonly [thousands: string, decimal: string] {
    return this.#app.core.LangCode === 'fr' ? ['\u202f', ','] : [',', '.'];
  }

  /** An amount in words, "en" or "ar", for printed papers. */
  getMoneyText(value: number, language: string): string {
    return getMoneyText(value, language, this.#app.tolka.getSetting('MoneyText', 1));
  }

  /** An amount for views in large digits, its decimals small and raised. */
  toMoneyStyle(
    value: number,
    decimals = this.moneyRound,
    thousandSeparator = ',',
    decimalSeparator = '.',
  ): TemplateResult {
    const { sign, digits, decimals: fraction } = numberParts(value, decimals, thousandSeparator);
    const raised = fraction ? html`<sup>${decimalSeparator}${fraction}</sup>` : nothing;
    return html`<span class="num"><b>${sign}${digits}${raised}</b></span>`;
  }

  toFloatFormat(
    value: number,
    decimals = Math.max(6, this.#decimals('FloatRound', 6)),
    thousandSeparator = ',',
    decimalSeparator = '.',
  ): string {
    return formatNumber(value, decimals, thousandSeparator, decimalSeparator);
  }

  /** A rate as a percentage with the decimals of money; limits are compared in this form. */
  toMoneyPercent(rate: number): number {
    return this.toMoney(rate * 100);
  }

  toPercentStr(rate: number): string {
    return `${this.toMoneyPercent(rate)}%`;
  }

  /** A rate as the user reads it. */
  percentText(rate: number): string {
    const percent = String(this.toMoneyPercent(rate)).replace('.', this.separators[1]);
    return this.#app.core.LangCode === 'fr' ? `${percent}\u202f%` : `${percent}%`;
  }

  /** A setting that is no count of decimals must not spoil every amount. */
  #decimals(code: string, otherwise: number): number {
    const decimals = this.#app.tolka.getSetting(code, otherwise);
    return Number.isInteger(decimals) && decimals >= 0 && decimals <= 15 ? decimals : otherwise;
  }

  // Quantities ------------------------------------------------------------------------------------------------------

  /** A quantity in smallest units, written unit by unit. */
  toUnitQty(item: UnitItem, quantity: number | null | undefined): string {
    return this.#unitQty(normalUnits(item), quantity);
  }

  /** What another device of the company has written so. */
  readUnitQty(item: UnitItem, text: string): number | undefined {
    return readUnitQty(normalUnits(item), text, this.#unitSeparator);
  }

  /** A quantity for views, where it reads alike in every language. */
  quantity(item: UnitItem, quantity: number | null | undefined): TemplateResult {
    return num(this.toUnitQty(item, quantity));
  }

  /**
   * A quantity by the units of its item, the smallest first, for what shows or asks for them one by one. Without a
   * quantity, the units alone.
   */
  splitUnits(item: UnitItem, quantity = 0, isCatchWeight = false): CountedUnit[] {
    const { core, tolka } = this.#app;
    const units = isCatchWeight ? catchWeightUnits(item) : normalUnits(item);
    return splitUnits(units, quantity)
      .slice(0, Math.max(1, units.count))
      .map((count, index) => {
        const unit = tolka.itemUnits.get(units.ids[index] ?? 0);
        const name = unit ? core.locale.lan(unit, 'ItemUnitDesc') : '';
        // The short names are in Latin letters.
        const short = (core.LangDir === 'LTR' && unit?.ItemUnitShort) || name;
        return {
          ItemUnitID: units.ids[index] ?? 0,
          name,
          short,
          pack: units.packs[index]!,
          count,
        };
      });
  }

  /** A quantity for lists, whose items have different units: the largest first, and none of which there is nothing. */
  unitCounts(item: UnitItem, quantity: number, isCatchWeight = false): TemplateResult | undefined {
    const units = this.splitUnits(item, quantity, isCatchWeight).filter(({ count }) => count !== 0);
    if (units.length === 0) return undefined;
    return html`${units.reverse().map(({ count, short }, index) => html`${index > 0 ? ' ' : nothing}${num(count, short)}`)}`;
  }

  /** The counts of units as a text. */
  unitText(item: UnitItem, quantity: number, isCatchWeight = false): string {
    const units = this.splitUnits(item, quantity, isCatchWeight).filter(({ count }) => count !== 0);
    return units
      .reverse()
      .map(({ count, short }) => `${count} ${short}`)
      .join(' ');
  }

  /**
   * Goods of different units together: 2 cartons of one item and 3 boxes of another are 5. They count in the units in which they are loaded, or
   * in those in which they are sold, as the company wants it; what is sold by weight, by its pieces.
   */
  wholeUnits<Item extends UnitItem>(
    items: readonly Item[],
    quantity: (item: Item) => number,
    pieces: (item: Item) => number,
  ): number {
    const unit = this.#app.tolka.getSetting('ItemUnitUsedInTotalQTYCalculation', IN_LOAD_UNITS);
    const count = unit === IN_LOAD_UNITS ? totalLoadQtyCalculation : totalSellQtyCalculation;
    return sumOf(items, (item) => count(item, item.IsCWItem ? pieces(item) : quantity(item)));
  }

  /**
   * Goods of different items together, each unit for itself, the largest first: 2 ct 7 pk 3 pc. Nothing is rounded. What is sold by weight is
   * weighed, or counted in pieces where `isCounted` says so.
   */
  unitSums<Item extends UnitItem>(
    items: readonly Item[],
    quantity: (item: Item) => number,
    isCounted = false,
  ): { count: number; short: string }[] {
    const units = items.map((item) =>
      this.splitUnits(item, quantity(item), isCounted && Boolean(item.IsCWItem)),
    );
    const sums = new Map<string, number>();
    for (const place of [3, 2, 1, 0])
      for (const { count, short } of units.flatMap((ofItem) => ofItem[place] ?? []))
        sums.set(short, (sums.get(short) ?? 0) + count);
    return [...sums].flatMap(([short, count]) => (count === 0 ? [] : { count, short }));
  }

  /** The same as a text, which is empty where there is nothing. */
  unitSumText<Item extends UnitItem>(...goods: Parameters<typeof this.unitSums<Item>>): string {
    return this.unitSums(...goods)
      .map(({ count, short }) => `${count} ${short}`)
      .join(' ');
  }

  toCWUnitQty(item: UnitItem, quantity: number | null | undefined): string {
    return this.#unitQty(catchWeightUnits(item), quantity);
  }

  toUnitQuantity<Item extends UnitItem>(item: Item, field: keyof Item): string {
    return this.toUnitQty(item, item[field] as number | null | undefined);
  }

  #unitQty(units: ReturnType<typeof normalUnits>, quantity: number | null | undefined): string {
    if (quantity === null || quantity === undefined) return '-';
    if (quantity === MinIntValue) return this.#app.core.getText('unlimited');
    return unitQtyText(units, quantity, this.#unitSeparator);
  }

  /** Totals filled with `addItemUnitQty`. The unit count of a line writes all its units, zeros included. */
  toItemUnitQtyString(totals: UnitTotals, unitCount?: number): string {
    return unitTotalsText(totals, this.#unitSeparator, unitCount);
  }

  get #unitSeparator(): string {
    return this.#app.tolka.getSetting('UnitSeparator', '/');
  }

  /** False for a quantity of which the company allows only whole packs; shown as "EnforceMinUnit" with the item's name. */
  checkEnforceMinUnitPolicy(item: UnitItem, quantity: number, kind?: QuantityKind): boolean {
    return quantity % this.#policyPack(item, kind) === 0;
  }

  /** The quantity moved to whole packs. */
  getEnforceMinUnitPolicy(item: UnitItem, quantity: number, kind?: QuantityKind, roundDown = false): number {
    const pack = this.#policyPack(item, kind);
    return (roundDown ? Math.floor(quantity / pack) : Math.ceil(quantity / pack)) * pack + 0;
  }

  #policyPack(item: UnitItem, kind: QuantityKind | undefined): number {
    const policy = this.#app.tolka.getSetting('EnforceMinUnitPolicy', 0);
    return policy === 1 || policy === 2 ? policyPack(item, kind) : 1;
  }

  // Dates -----------------------------------------------------------------------------------------------------------

  /** Today at 00:00, by the corrected clock. */
  getToday(): Date {
    return toToday(this.#app.core.getDate());
  }

  /**
   * The business date of a moment, at 00:00: until the working day is closed, work after midnight still belongs to the
   * day on which it was opened.
   */
  toFiscDate(moment: Date): Date {
    const { core, tolka } = this.#app;
    const day = tolka.workingDay;
    const time = toTolkaString(moment);
    const isOfOpenDay = day && time >= day.WorkingDayOpenDate && time <= toTolkaString(core.getDate());
    return toToday((isOfOpenDay && toTolkaDate(day.WorkingDayDate)) || moment);
  }

  /** The time of day as the user's language writes it, with the day in front unless only the time is asked for. */
  toLocalizationString(moment: Moment, timeOnly = false): string {
    const date = toTolkaDate(moment);
    if (!date) return '';
    const { LangCode } = this.#app.core;
    let format = this.#times.get(LangCode);
    if (!format) {
      format = new Intl.DateTimeFormat(LangCode, {
        hour: 'numeric',
        minute: '2-digit',
        numberingSystem: 'latn',
      });
      this.#times.set(LangCode, format);
    }
    return (timeOnly ? '' : `${toDMYString(date)} `) + format.format(date);
  }

  /** A day without its time: "Today", "Yesterday", or its date. */
  dayText(moment: Moment): string {
    const date = toTolkaDate(moment);
    if (!date) return '';
    const { core } = this.#app;
    const age = diffDays(this.getToday(), date);
    if (age === 0) return core.getText('todayTimeStamp');
    return age === 1 ? core.getText('yesterdayTimeStamp') : toDMYString(date);
  }

  /** A date in words, of the parts that are asked for: "Monday 2 March" with `{ weekday: 'long', day: 'numeric', month: 'long' }`. */
  dateText(date: Date, parts: Intl.DateTimeFormatOptions): string {
    return dateText(this.#app.core.LangCode, date, parts);
  }

  /** "today", "yesterday", "5 days ago", "tomorrow": how long ago a day was, told by its date or in days. */
  daysAgo(day: Moment | number): string {
    const date = typeof day === 'number' ? undefined : toTolkaDate(day);
    const days = typeof day === 'number' ? day : date && diffDays(this.getToday(), date);
    if (days === undefined) return '';
    const { LangCode } = this.#app.core;
    let format = this.#days.get(LangCode);
    if (!format) {
      format = new Intl.RelativeTimeFormat(`${LangCode}-u-nu-latn`, { numeric: 'auto' });
      this.#days.set(LangCode, format);
    }
    return format.format(-days, 'day');
  }

  /** The name of a month, 0 to 11, in the language of a column of master data. */
  getMonthDescriptionTranslations(langTag: LangTag, month: number): string {
    return new Date(2000, month).toLocaleString(LangList[langTag], { month: 'long' });
  }

  /** "Today 8:15 AM": how old the data of a label is. */
  getTimeStamp(moment: Moment): string {
    const { core } = this.#app;
    const date = toTolkaDate(moment);
    if (!date) return core.getText('PleaseRefresh');
    switch (ageOf(date, core.getDate())) {
      case AGE.now:
        return core.getText('nowTimeStamp');
      case AGE.today:
        return `${core.getText('todayTimeStamp')} ${this.toLocalizationString(date, true)}`;
      case AGE.yesterday:
        return `${core.getText('yesterdayTimeStamp')} ${this.toLocalizationString(date, true)}`;
      case AGE.thisWeek:
        return core.getText('thisWeekTimeStamp');
      case AGE.date:
        return toDMYString(date);
    }
  }

  /** The time for labels that choose the wording themselves: the class of the time, and the text that goes with it. */
  RefreshOldDate(moment: Date | string): { text: string; age: Age } {
    const date = toTolkaDate(moment);
    if (!date) return { text: '', age: AGE.date };
    const age = ageOf(date, this.#app.core.getDate());
    if (age === AGE.date) return { text: toDMYString(date), age };
    const hasTime = age === AGE.today || age === AGE.yesterday;
    return { text: hasTime ? this.toLocalizationString(date, true) : '', age };
  }

  // Papers and pictures ---------------------------------------------------------------------------------------------

  /** What the QR code of a document says, as the company wants it; nothing where it wants none. */
  getQRCodeTLV(template: string | undefined, record: Readonly<Record<string, unknown>>): string | null {
    const { tolka } = this.#app;
    const form = tolka.getSetting('QRCodeValue', 3);
    return qrPayload(template ?? '', record, form, tolka.getSetting('QRCodeLengthPadding', 0));
  }

  /**
   * The file that shows a record, for `picture()`; empty when there is none. Kind -1 is a picture that was taken on this
   * device, whose id stands in the field; the others are the company's, named by their ids.
   */
  getImageURL(
    record: object | undefined,
    fieldName: string,
    mediaType?: number,
    mediaId?: Id,
    secondId?: Id,
  ): string {
    return imageName(this.#app, record, fieldName, mediaType, mediaId, secondId);
  }

  /**
   * The address of a picture at the company service, for showing it without a download. The last key makes each address a
   * new one: a view that is drawn again and again gives its own.
   */
  getOnlineRecordImage(
    typeId: Id = 1,
    key1: Id = 1,
    key2: Id = 2,
    key3: Id = 3,
    key4: Id = crypto.randomUUID(),
  ): string {
    return onlineImageAddress(this.#app, { typeId, key1, key2, key3, key4 });
  }
}
