/** What narrows a list of earlier invoices. The company is asked for the same. */
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { ListedInvoice } from '../model/returns/readSoldBefore.ts';
import './texts.ts';

export class InvoiceFilter {
  /** The first and the last day, as 17 digits. */
  filterDate: string | null = null;
  toFilterDate: string | null = null;
  filterText = '';
  /** Whether only the company can help: 2 where the device knows no invoice of the customer. */
  online: 0 | 2 = 0;

  /**
   * The question that the company has answered with what is listed. It knows more of an invoice than its number and day, such as its
   * barcode.
   */
  #answered: string | undefined;
  get #wanted(): string {
    return JSON.stringify([this.filterText, this.filterDate, this.toFilterDate]);
  }
  /** Notes whether the company has found what is listed now by what the filter says. */
  noteAnswer(isFound: boolean): void {
    this.#answered = isFound ? this.#wanted : undefined;
  }

  /** What is listed has come from the company. */
  get isAnswered(): boolean {
    return this.#answered !== undefined;
  }

  get isEmpty(): boolean {
    return !this.filterText.trim() && !this.filterDate && !this.toFilterDate;
  }

  /** Whether an invoice is listed: any of the typed words is in its number, and it is of these days. */
  shows = ({ InvoiceDate, InvoiceNumber }: Pick<ListedInvoice, 'InvoiceDate' | 'InvoiceNumber'>): boolean => {
    if (this.#answered === this.#wanted) return true;
    const words = this.filterText.toLowerCase().split(' ').filter(Boolean);
    const number = InvoiceNumber.toLowerCase();
    return (
      (words.length === 0 || words.some((word) => number.includes(word))) &&
      (!this.filterDate || dayOf(InvoiceDate) >= dayOf(this.filterDate)) &&
      (!this.toFilterDate || dayOf(InvoiceDate) <= dayOf(this.toFilterDate))
    );
  };

  /** Takes the taps on the keys of the two days. */
  async onTap(screen: ScreenController, key: string, element: Element | undefined): Promise<void> {
    if (key === 'filterDate' || key === 'toFilterDate') await this.#askDay(screen, key, element);
    if (key === 'clearFromDate') this.filterDate = null;
    if (key === 'clearToDate') this.toFilterDate = null;
  }

  async #askDay(
    { core, tolka }: ScreenController,
    name: 'filterDate' | 'toFilterDate',
    dom: Element | undefined,
  ): Promise<void> {
    const chosen = await tolka.showDatePicker({ dateValue: toTolkaDate(this[name]) ?? core.getDate(), dom });
    if (!chosen) return;
    const day = toTolkaString(chosen);
    const from = name === 'filterDate' ? day : this.filterDate;
    const to = name === 'toFilterDate' ? day : this.toFilterDate;
    if (from && to && dayOf(from) > dayOf(to)) await core.showMessage('invalidSelectedDate');
    else this[name] = day;
  }
}

const dayOf = (date: string): string => date.slice(0, 8);
