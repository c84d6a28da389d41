/** The counter itself: the goods to tap, the invoice beside them, and the keys below it. On a phone the goods are a tap away. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import { MoreKeys } from '../../documents/MoreKeys.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { acceptTap, type KeyTap, type LabelChange, type LabelKeyup, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import type { Line } from '../model/lines.ts';
import { sumName, totalView } from '../voucher/list/lineView.ts';
import VoucherItemsPage from '../voucher/pages/ItemsPage.ts';
import { goOn } from '../voucher/wayToSummary.ts';
import { chooseCustomer, counterActions, hold, takeUp } from './counterActions.ts';
import { goodsView } from './goodsView.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';
import type { Refusal } from './Refusals.ts';
import returnTexts from './returns/texts.ts';
import texts from './texts.ts';

/**
 * ConfirmPayment tapped again within this span is turned away in #pay. AdvancePayment is not held
 * to it.
 */
const SECONDS_BETWEEN_PAYMENTS = 2;

/**
 * Draws what the controller holds and hands each key back to it: typed codes go to its scans,
 * quantities to its keypad, and what was refused lies in its refusals until it is seen or left
 * behind. The page itself keeps little more than the mode of the entry field and the half-typed
 * code.
 */
export class CounterPage extends VoucherItemsPage {
  /** Whether the field takes names in place of codes. */
  isSearch: 0 | 1 = 0;
  /** A code that is being typed. */
  typed = '';
  /**
   * Fields are set up right after the base constructor, so that one must already have set the
   * screen: counter reads it here.
   */
  readonly #more = new MoreKeys<POSInvoiceController>(this.counter, counterActions);

  /**
   * A cast without a check: the page works on the screen of the counter alone, as it uses goods,
   * scans, keypad and refusals.
   */
  get counter(): POSInvoiceController {
    return this.screen as POSInvoiceController;
  }

  override titlebar(): Titlebar {
    const { length } = this.counter.held.waiting;
    const { rfi } = this.counter.voucher;
    // A title is given just for the return of an invoice; otherwise the spread adds nothing. With
    // nobody waiting the length is 0, which becomes undefined so that no badge says 0.
    return {
      ...(rfi && { title: this.text(returnTexts.returnOf, rfi.InvoiceHeader.InvoiceNumber) }),
      option2: 'ShowInProcessInvoices',
      option3: 'selectCustomer',
      icons: { ShowInProcessInvoices: 'hold', selectCustomer: 'user' },
      badges: { ShowInProcessInvoices: length || undefined },
    };
  }

  onTitlebarButtonTap(key: string): unknown {
    if (key === 'selectCustomer') return chooseCustomer(this.counter);
    return key === 'ShowInProcessInvoices' ? takeUp(this.counter) : undefined;
  }

  /** Whatever is left at the counter waits on hold. */
  override async confirmLeave(): Promise<boolean> {
    return true;
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onItemListItemTap = ({ record }: RecordTap<Line>): unknown => {
    // Remembered before the keypad opens, as #row marks the latest line.
    this.counter.goods.latest = record;
    return this.counter.keypad.show(record);
  };

  /** It was seen, or what is missing is told. */
  onRefusalTap = ({ key }: KeyTap): unknown => {
    const { keypad, refusals, voucher } = this.counter;
    // The key carries the position that #refused gave it: refusal0 is the first in the list. A
    // position that is no longer there gives undefined, and the tap does nothing.
    const refusal = refusals.all[Number(key.replace('refusal', ''))];
    // Just an open refusal whose line is still on offer leads to the keypad. If the line is gone
    // it is dropped like the others, so it can't stay on the screen for good.
    const line = refusal?.isOpen && voucher.line(refusal.ItemID!);
    if (line) return keypad.show(line);
    if (refusal) refusals.drop(refusal);
    return undefined;
  };

  /**
   * Takes the keys of the whole foot. What it doesn't know belongs to the further keys, so a new
   * key needs a branch here or an action among those.
   */
  onItemLabelTap = async (tap: KeyTap): Promise<void> => {
    const { key } = tap;
    if (key === 'ItemSearch' || key === 'ItemCode') this.#searches(key === 'ItemSearch');
    else if (key === 'DeviceBarcode') await this.screen.device.showBarcodeScanner();
    else if (key === 'Goods') this.screen.show('goods');
    else if (key === 'InProcessInvoiceAdd') await hold(this.counter);
    else if (key === 'ConfirmPayment' || key === 'AdvancePayment') await this.#pay(key === 'ConfirmPayment');
    else await this.#more.tap(tap);
  };

  /**
   * Both texts are emptied on each change: a half-typed code would otherwise wait for the next
   * Enter, and an old search would go on narrowing the goods.
   */
  #searches(isSearch: boolean): void {
    this.isSearch = isSearch ? 1 : 0;
    this.typed = '';
    this.counter.goods.searchText = '';
  }

  onItemLabelChange = ({ input, key, value }: LabelChange): unknown => {
    if (key === 'Search') this.counter.goods.searchText = value;
    if (key !== 'ItemBarcode') return undefined;
    // No code begins with a point: it leads to the quantity of the open line.
    const isPoint = /^[.,٫]$/.test(value);
    // Only a point that stands alone counts; "12." is kept as typed. The input is emptied by hand
    // because typed does not change here, and lit writes a bound value only when it differs from
    // the one it wrote last.
    if (isPoint) input.value = '';
    else this.typed = value;
    return isPoint ? this.counter.openQuantity() : undefined;
  };

  /** Some scanners end a code twice: Enter alone does nothing. */
  onItemLabelKeyup = async ({ event, key }: LabelKeyup): Promise<void> => {
    const code = this.typed.trim();
    if (event.key !== 'Enter' || key !== 'ItemBarcode' || !code) return;
    // Emptied before the wait below. A second Enter then finds no code and returns above, and the
    // next code starts afresh while this one is still being looked up.
    this.typed = '';
    // At once, not with the next drawing: a scanner is faster, and its next code would be added to this one.
    (event.target as HTMLInputElement).value = '';
    await this.counter.scans.take(code);
  };

  /**
   * The order matters: the scans under way come in first, then the keypad is left with what was
   * typed, and only then is the voucher judged empty or not. Checked earlier, an item still in the
   * queue would be missing from the sale, or the cashier would be told that there are no goods.
   */
  async #pay(isDirect: boolean): Promise<void> {
    const { core, keypad, scans } = this.counter;
    // acceptTap works on this small copy, so its date has to be written back to the page
    // afterwards. A tap that is turned away returns before that and leaves the page's date as it
    // was.
    const guard = { lastTapDate: this.lastTapDate, now: () => this.screen.now() };
    if (isDirect && !acceptTap(guard, SECONDS_BETWEEN_PAYMENTS)) return;
    this.lastTapDate = guard.lastTapDate;
    await scans.settled();
    // When the keypad can't be left, it stays open and the payment ends here.
    if (!(await keypad.leave())) return;
    keypad.close();
    if (this.counter.voucher.filled.length === 0) return core.showMessage('InsertInvoiceItem');
    if (!(await this.#goesWithout())) return;
    // Set before goOn, which gets nothing but the counter. It is written on each payment, so the
    // choice made for an earlier one does not linger.
    this.counter.DirectPayment = isDirect;
    await goOn(this.counter);
  }

  /** What was scanned in vain may lie in the customer's bag. Asked once: nobody sees it on the way to the money. */
  async #goesWithout(): Promise<boolean> {
    const { core, refusals } = this.counter;
    if (refusals.all.length === 0) return true;
    // One line for each refusal, such as "999: Nothing here has this code".
    const refused = refusals.all.map((one) => `${this.#nameOf(one)}: ${this.text(one.why, ...one.params)}`);
    // Anything but a clear yes means no. The refusals then stay in sight, and the next try asks
    // again; after a yes they are gone.
    const isMeant = (await core.showConfirmMessage('GoOnWithout', [refused.join('\n')])) === true;
    if (isMeant) refusals.all = [];
    return isMeant;
  }

  /**
   * A code that nothing has carries no ItemID and is shown as it was scanned. Refused three times,
   * it reads "999 × 3".
   */
  #nameOf({ code, count, ItemID }: Refusal): string {
    const line = ItemID === undefined ? undefined : this.counter.voucher.line(ItemID);
    return `${line ? this.counter.lan(line, 'ItemName') : code}${count > 1 ? ` × ${count}` : ''}`;
  }

  // View ------------------------------------------------------------------------------------------------------------

  override view(): TemplateResult {
    const { core, refusals } = this.counter;
    return html`
      ${core.deviceType === 'Phone' ? nothing : html`<section class="stock">${goodsView(this.counter)}</section>`}
      <div class="body">${refusals.all.length > 0 ? this.#refused() : nothing}${this.#lines()}</div>
      ${this.#foot()}`;
  }

  #refused(): TemplateResult {
    // The position in each key is what onRefusalTap reads back, so both have to count over the
    // same list.
    return html`<div role="alert" ${label({ tap: this.onRefusalTap })}>${this.counter.refusals.all.map(
      (refusal, index) => html`<button class="strip warn" key=${`refusal${index}`}>
          ${icon('warn')}<span><b>${this.#nameOf(refusal)}</b>
            <small>${this.text(refusal.why, ...refusal.params)}</small></span>
          ${refusal.isOpen ? html`<b>${this.text(texts.tell)}</b>` : html`<i class="spoken">${this.text(texts.seen)}</i>${icon('close')}`}
        </button>`,
    )}</div>`;
  }

  /** The newest on top. */
  #lines(): unknown {
    // toReversed makes a copy, so the voucher keeps its own order. The hint for an empty invoice
    // is left out while something refused is shown above.
    const { keypad, refusals, voucher } = this.counter;
    return list({
      rows: voucher.filled.toReversed(),
      row: (line) => this.#row(line),
      key: ({ ItemID }) => ItemID,
      seek: keypad.seek,
      tap: this.onItemListItemTap,
      ...(refusals.all.length === 0 && {
        blank: blank(
          'scan',
          this.text(voucher.kind.isInvoice ? texts.nothingYet : returnTexts.whatComesBack),
          this.text(texts.nothingYetHint),
        ),
      }),
    });
  }

  #row(line: Line): TemplateResult {
    const { goods, utils, voucher } = this.counter;
    const { ItemTotalVal, TotalQty } = line[voucher.kind.parts[0] === 'Return' ? 'Return' : 'Invoice'];
    // Units with a count of 0 fall away, which also keeps the division below from dividing by
    // zero. Two boxes of water leave one unit: the row leads with 2 and gives 25.42 / 2 = 12.71
    // for a box. Twenty-five pieces leave boxes and pieces, so the row leads with 25 and lists
    // both.
    const units = utils.splitUnits(line, TotalQty).filter(({ count }) => count > 0);
    const [only, another] = units;
    const about =
      only && !another
        ? html`${only.short} · ${utils.moneyText(voucher.terms.toMoney(ItemTotalVal / only.count))}`
        : utils.unitCounts(line, TotalQty);
    return html`<button class="row ${line === goods.latest ? 'on' : ''}" key="InvoiceItemQty">
      <span class="lead">${only && !another ? only.count : TotalQty}</span>
      <span class="name">${this.counter.lan(line, 'ItemName')}</span>
      <span class="end">${utils.money(ItemTotalVal)}</span>
      <span class="meta"><span>${about}</span></span>
    </button>`;
  }

  #foot(): TemplateResult {
    const { core, config, voucher } = this.counter;
    const isPhone = core.deviceType === 'Phone';
    // One label listens for everything inside the footer, and the handlers tell the fields and
    // buttons apart by their key. The tiles and the key for more have to stay inside it to be
    // heard.
    return html`<footer class="foot" ${label({
      tap: this.onItemLabelTap,
      input: this.onItemLabelChange,
      keyup: this.onItemLabelKeyup,
    })}>
      <div class="acts">${this.#entry()}
        <button class="btn ${isPhone ? '' : 'if-narrow'}" key="Goods">${icon('goods')}${this.text(texts.goods)}</button>
      </div>
      ${this.#more.tiles()}
      <div class="sum">
        <div class="figure hero"><span>${sumName(this.counter)}</span>${totalView(this.counter)}</div>
        <div class="acts if-narrow">
          ${config.isHoldingVoucher ? nothing : html`<button class="btn" key="InProcessInvoiceAdd" aria-label=${this.text(texts.hold)}>${icon('hold')}</button>`}
          ${this.#more.moreKey()}
        </div>
      </div>
      <div class="acts">${voucher.kind.isInvoice ? this.#payKeys() : html`<button class="btn main" key="ConfirmPayment">${this.text(returnTexts.takeBack)}</button>`}</div>
    </footer>`;
  }

  /**
   * The keys stay the same and just their words change: ConfirmPayment is cash on most invoices
   * and credit on a credit invoice. In #pay it is the direct way, AdvancePayment the other.
   */
  #payKeys(): TemplateResult {
    const isOnCredit = this.counter.voucher.header.invoiceType === 'creditInvoice';
    return html`<button class="btn" key="AdvancePayment">${this.text(isOnCredit ? texts.payNow : texts.otherWays)}</button>
      <button class="btn main" key="ConfirmPayment">${this.text(isOnCredit ? texts.onCredit : texts.payCash)}</button>`;
  }

  #entry(): TemplateResult {
    const { core, goods } = this.counter;
    const isPhone = core.deviceType === 'Phone';
    const name = this.text(this.isSearch ? texts.search : isPhone ? texts.code : texts.scanOrType);
    const tool = (key: string, lead: IconName, words: Text) =>
      html`<button type="button" class="tool" key=${key} aria-label=${this.text(words)}>${icon(lead)}</button>`;
    // Leads to the mode that is not on. A phone leaves it out, as its goods have a page with a
    // search of their own.
    const other = this.isSearch
      ? tool('ItemCode', 'scan', texts.scanOrType)
      : tool('ItemSearch', 'search', texts.search);
    // The value is bound as a property, since an attribute no longer changes what a field shows
    // once somebody has typed in it. The code field takes the focus on a desktop alone, where
    // codes can then be typed straight away.
    return html`<div class="entry">
      ${icon(this.isSearch ? 'search' : 'scan')}
      ${
        this.isSearch
          ? html`<input type="search" key="Search" autofocus .value=${goods.searchText} placeholder=${name} aria-label=${name} />`
          : html`<input key="ItemBarcode" ?autofocus=${core.deviceType === 'Desktop'} .value=${this.typed} autocomplete="off"
              placeholder=${name} aria-label=${name} enterkeyhint="done" />`
      }
      ${isPhone ? nothing : other}
      ${core.deviceType === 'Desktop' ? nothing : tool('DeviceBarcode', 'camera', texts.camera)}
    </div>`;
  }
}
