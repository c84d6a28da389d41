/** The account of the visited customer over some days, as the company has it: to look at together, and to print. */
import { html, type TemplateResult } from 'lit';
import {
  getDateMonth,
  toDMYString,
  toToday,
  toTolkaDate,
  toTolkaString,
  toYMDHMSString,
  toYMDString,
} from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import type { Failure } from '../../data/outcomes.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { dateTime, decimal, inLanguages, type Row, table, text } from '../../data/tables/table.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, ghosts } from '../../kit/parts.ts';
import texts from './texts.ts';

const LAYOUT = 41;

/** What the account was moved by, in the order in which it happened. */
const transaction = table('CustomerCreditTransaction', {
  DocumentNumber: text,
  ...inLanguages('DocumentType'),
  DocumentDate: dateTime,
  /** Below 0 where the customer owes less by it. */
  TotalAmount: decimal,
  /** What he owes after it. */
  RunningTotal: decimal,
  /** What he owed before the first one. */
  OpeningBalance: decimal,
  FromDate: dateTime.null,
  ToDate: dateTime.null,
});
type Transaction = Row<typeof transaction>;

/**
 * These names are at once fields of the controller, keys of the chips and keys of the texts, so
 * they can only be renamed together.
 */
type Day = 'FromDate' | 'ToDate';
type Period = 'MTD' | 'Today';

/**
 * Holds the chosen days and the answer for them; the view draws from these fields alone. A new
 * choice of days goes through #refresh, which empties the list and starts #read. #show is the one
 * place that sets the rows and both balances, so that they belong together.
 */
export class CustomerCreditTransactionController extends ScreenController {
  /**
   * Both days are strings such as '20260302000000000', year first and of equal length, so
   * comparing them as text compares the days. They are empty until initPanel chooses a period.
   */
  FromDate = '';
  ToDate = '';
  /** The key of the period, unless its days were chosen. */
  period: Period | undefined;

  OpeningBalance = 0;
  ClosingBalance = 0;
  /** With whatever else the company's paper shows of them. */
  TransDetail: Transaction[] = [];
  isLoading = false;
  failure: Failure | undefined;
  /**
   * Number of the newest request. An answer to an older one is dropped.
   */
  #asked = 0;

  initPanel(): void {
    this.#choosePeriod('MTD');
  }

  // The period ------------------------------------------------------------------------------------------------------

  #choosePeriod(period: Period): void {
    // On 2 March 'MTD' gives 1 to 2 March, and 'Today' gives 2 March for both days.
    const today = toToday(this.now());
    this.period = period;
    this.FromDate = toTolkaString(period === 'MTD' ? getDateMonth(today) : today);
    this.ToDate = toTolkaString(today);
    this.#refresh();
  }

  async #chooseDay(name: Day, dom: Element | undefined): Promise<void> {
    // Closing the picker without a day changes nothing and asks for nothing.
    const chosen = await this.tolka.showDatePicker({ dateValue: toTolkaDate(this[name]), dom });
    if (!chosen) return;
    // The chosen day comes last, so it replaces the one of the same name. The pair is tried out
    // here first, and the fields change only if it is in order: with FromDate 1 February, a ToDate
    // of 2 January is refused and both days stay. The same day twice is allowed.
    const days = { FromDate: this.FromDate, ToDate: this.ToDate, [name]: toTolkaString(toToday(chosen)) };
    // Without a period the two day chips are shown as pressed instead of 'MTD' or 'Today'.
    if (days.FromDate <= days.ToDate) Object.assign(this, days, { period: undefined });
    else void this.core.showMessage('invalidSelectedDate');
    this.#refresh();
  }

  // What the company knows ------------------------------------------------------------------------------------------

  /** Nobody has to wait for it: he may choose other days meanwhile, or leave. */
  #refresh(): void {
    // Rows of the former days must not stand under the new ones. The empty list also lets #read
    // show a failure, which it keeps quiet while there are rows.
    this.#show([]);
    this.failure = undefined;
    this.isLoading = true;
    this.run(() => this.#read());
  }

  /** What he has read stays until the company tells more. */
  onPanelChange(): Promise<void> {
    // Unlike #refresh this neither empties the list nor shows that it is loading, and if no answer
    // comes the rows remain.
    return this.#read();
  }

  async #read(): Promise<void> {
    // Taken before the wait. If request 1 is still under way when request 2 starts, the answer to
    // 1 finds 2 here and returns, leaving isLoading on for the newer one.
    const asked = ++this.#asked;
    const answer = await this.sync.request<{ data?: unknown }>(
      'GetCustomerCreditTransaction',
      {
        customerId: this.core.getIntSetting('VisitCustomerID', 0),
        fromDate: this.FromDate,
        toDate: this.ToDate,
      },
      { silent: true },
    );
    if (asked !== this.#asked) return; // other days have been chosen since
    this.isLoading = false;
    if (answer.ok) this.#show(this.#readRows(answer.reply.data));
    else if (this.TransDetail.length === 0) this.failure = answer;
  }

  /**
   * Anything but a list counts as no rows. Each row is read by itself, so that its result can be
   * laid over the very row it came from: fields the table does not know are kept for the paper,
   * while known ones take the converted value. The amounts are then brought to money.
   */
  #readRows(sent: unknown): Transaction[] {
    const { utils } = this;
    return (Array.isArray(sent) ? sent : []).flatMap((row) =>
      asRows(transaction, [row], ['DocumentDate', 'TotalAmount', 'RunningTotal']).map((read) => ({
        ...row,
        ...read,
        OpeningBalance: utils.toMoney(read.OpeningBalance),
        TotalAmount: utils.toMoney(read.TotalAmount),
        RunningTotal: utils.toMoney(read.RunningTotal),
      })),
    );
  }

  /**
   * Relies on the order of the rows: the first tells the opening balance, the last the closing
   * one. With 100 owed before, then +50 and -30, the running totals are 150 and 120, so it shows
   * 100 and 120. Without rows both are 0.
   */
  #show(rows: Transaction[]): void {
    this.TransDetail = rows;
    this.OpeningBalance = rows[0]?.OpeningBalance ?? 0;
    this.ClosingBalance = rows.at(-1)?.RunningTotal ?? 0;
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onTransactionLabelTap({ element, key }: KeyTap): unknown {
    if (key === 'FromDate' || key === 'ToDate') return this.#chooseDay(key, element);
    if (key === 'MTD' || key === 'Today') return this.#choosePeriod(key);
    if (key === 'Refresh') return this.#refresh();
    if (key === 'Print') return this.#print();
    return undefined;
  }

  /**
   * The key is the option2 of the title bar, in small letters; the button after a failure sends
   * 'Refresh'.
   */
  onTitlebarButtonTap(key: string): void {
    if (key === 'refresh') this.#refresh();
  }

  /**
   * Prints the rows on the screen without asking the company again, so paper and screen agree.
   * Dates become text here: the document's with its time, the days of the period without, as in
   * 2026/02/01.
   */
  #print(): Promise<void> {
    const CustomerCreditTransaction = this.TransDetail.map((row) => ({
      ...row,
      DocumentDate: toYMDHMSString(row.DocumentDate),
      FromDate: toYMDString(row.FromDate),
      ToDate: toYMDString(row.ToDate),
    }));
    return this.app.printing.printPaper({
      layout: LAYOUT,
      needs: ['CustomerCreditTransaction'],
      read: async () => ({ CustomerCreditTransaction }),
    });
  }
}

type Screen = CustomerCreditTransactionController;

function statementView(screen: Screen): TemplateResult {
  const { TransDetail, failure, isLoading } = screen;
  const tap = label({ tap: screen.onTransactionLabelTap });
  // After a failure there is nothing to print, so the main button asks again instead. While
  // loading the list is empty, which keeps Print disabled.
  const next = failure
    ? html`<button class="btn main" key="Refresh">${icon('sync')}${screen.text(texts.again)}</button>`
    : html`<button class="btn main" key="Print" ?disabled=${TransDetail.length === 0}>${icon('print')}${screen.text('print')}</button>`;
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.period)} ${tap}>${periodChips(screen)}</div>
    <div class="body" style=${screen.utils.amountsStyle(TransDetail, ({ TotalAmount }) => TotalAmount)}>
      ${isLoading ? ghosts(screen.text('GetReportData')) : TransDetail.length > 0 ? account(screen) : empty(screen)}
    </div>
    <footer class="foot" ${tap}><div class="acts">${next}</div></footer>`;
}

function periodChips(screen: Screen): TemplateResult[] {
  const chip = (key: Day | Period, isOn: boolean, day = '') =>
    html`<button class="chip" key=${key} aria-pressed=${isOn}>${screen.text(texts[key], day)}</button>`;
  // Once a day was chosen by hand both day chips are pressed, even if only one was changed.
  const isOwn = screen.period === undefined;
  return [
    chip('MTD', screen.period === 'MTD'),
    chip('Today', screen.period === 'Today'),
    chip('FromDate', isOwn, toDMYString(screen.FromDate)),
    chip('ToDate', isOwn, toDMYString(screen.ToDate)),
  ];
}

const account = (screen: Screen): TemplateResult =>
  html`<div class="pack">
      <div class="figure hero">
        <span>${screen.text(texts.closing, toDMYString(screen.ToDate))}</span>${screen.utils.money(screen.ClosingBalance)}
      </div>
    </div>
    <div class="row past">
      <span class="name">${screen.text(texts.opening, toDMYString(screen.FromDate))}</span>
      <span class="end">${screen.utils.money(screen.OpeningBalance)}</span>
    </div>
    ${list({ rows: screen.TransDetail, row: (one) => transactionRow(screen, one) })}`;

/**
 * A document type without a description is named by its document number.
 */
const transactionRow = (screen: Screen, one: Transaction): TemplateResult =>
  html`<div class="row">
    <span class="name">${screen.lan(one, 'DocumentType') || code(one.DocumentNumber)}</span>
    <span class="end">${screen.utils.money(one.TotalAmount)}</span>
    <span class="meta">
      <span>${code(one.DocumentNumber)} · ${toDMYString(one.DocumentDate)}</span>
      <span>${screen.text(texts.balance, screen.utils.moneyText(one.RunningTotal))}</span>
    </span>
  </div>`;

/** The account may be quiet in these days, or nobody can know. */
function empty(screen: Screen): TemplateResult {
  const { failure } = screen;
  if (!failure) return blank('invoice', screen.text('NoData'), screen.text('NoData.more'));
  // Only this failure brings words of its own. For others the user reads that the server cannot be
  // reached and that the company makes the statement.
  const isForeign = failure.reason === 'notAssigned';
  return blank(
    'offline',
    isForeign ? screen.text(failure.message, ...(failure.params ?? [])) : screen.text('ServerNotAvailable'),
    isForeign ? undefined : screen.text(texts.needsCompany),
  );
}

declare global {
  interface Screens {
    'sales-customercredittransaction': CustomerCreditTransactionController;
  }
}

/**
 * The view names its handlers by key, and 'refresh' here is what onTitlebarButtonTap waits for.
 */
export default screen({
  type: 'customercredittransaction',
  controller: CustomerCreditTransactionController,
  view: statementView,
  titlebar: { title: texts.title, isForVisit: true, option2: 'refresh' },
});
