/**
 * Where a voucher begins for a customer whose requests wait to be fulfilled. The salesman ticks those that he takes in, and the
 * voucher is filled with them. What the kinds of requests do differently is in the pages that extend this one.
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../../base/translations.ts';
import type { DocumentSave } from '../../../core/product/saveDocument.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import type { RecordStore } from '../../../data/RecordStore.ts';
import { type IconName, icon } from '../../../kit/icon.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import { code } from '../../../kit/number.ts';
import { blank, tick } from '../../../kit/parts.ts';
import { marked, searchBy } from '../../../kit/search.ts';
import { Approvals } from '../../../ui/access-card/Approvals.ts';
import { VoucherPage } from '../VoucherPage.ts';
import texts from './texts.ts';

/** What is ruled by settings and approvals of their own. */
export interface RequestRules {
  /** 1: the voucher begins here. */
  opens: string;
  /** 1: it may also be entered without a request; 2: only with the approval. */
  without: { setting: string; approval: string };
  /** 2: rejecting needs the approval. */
  reject: { setting: string; approval: string; key: string; question: string; nothingTicked: string };
  refreshKey: string;
}

/** The values of these settings. */
const OPENS = 1;
const Without = { allowed: 1, approved: 2 };
const REJECT_APPROVED = 2;

/** What the page shows of a request. */
export interface ShownRequest {
  number: string;
  /** In its 17 digits. */
  date: string;
  about: string;
  value: number;
}

export abstract class RequestsPage<Request extends { items: readonly object[] } = never> extends VoucherPage {
  abstract readonly title: Text;
  /** He has opened a voucher, and sees this first. */
  abstract readonly why: Text;
  abstract readonly rules: RequestRules;

  readonly store: RecordStore<Request> = this.screen.data.createStore<Request>();
  /** The numbers of the ticked requests. */
  ticked: ReadonlySet<string> = new Set();
  /** 0: only those that are ticked. */
  showAllRequest: 0 | 1 = 1;
  searchtext = '';

  /** Whether vouchers of this kind fulfil such requests. */
  abstract get isTaken(): boolean;
  /** The numbers of the requests that the voucher has been filled with. */
  abstract get selected(): readonly string[];
  abstract shown(request: Request): ShownRequest;
  abstract read(tx: Transaction, customerId: number): Promise<Request[]>;
  /** Fills the voucher. Answers whether it holds anything then; the user knows what does not fit. */
  abstract fill(requests: readonly Request[]): Promise<boolean>;
  /** Answers the number of a request that does not wait any more, where there is one. */
  abstract reject(
    tx: Transaction,
    save: DocumentSave,
    requests: readonly Request[],
  ): Promise<string | undefined>;

  // What is listed --------------------------------------------------------------------------------------------------

  async comesFirst(): Promise<boolean> {
    const { tolka } = this.screen;
    const { opens, without } = this.rules;
    if (!this.isTaken || tolka.getSetting(opens, 0) !== OPENS) return false;
    this.ticked = new Set(this.selected);
    await this.reload();
    return (
      this.store.totalCount > 0 || tolka.getSetting(without.setting, Without.allowed) !== Without.allowed
    );
  }

  async reload(): Promise<void> {
    const { data, voucher } = this.screen;
    this.store.load(await data.transaction((tx) => this.read(tx, voucher.terms.CustomerID)));
    const numbers = this.store.allRows.map((request) => this.shown(request).number);
    this.#tick(numbers.filter((number) => this.ticked.has(number)));
  }

  titlebar(): Titlebar {
    return { title: this.title, option2: 'titlebarSearch' };
  }

  geTitlebarSearchData(text: string): void {
    this.searchtext = text;
    this.#filter();
  }

  #filter(): void {
    this.store.clearFilter(true);
    if (!this.showAllRequest) this.store.filter((request) => this.isTicked(request));
    if (this.searchtext) this.store.search(this.#search(this.searchtext));
  }
  readonly #search = searchBy<Request>((request) => [this.shown(request).number, this.shown(request).about]);

  // What is ticked --------------------------------------------------------------------------------------------------

  isTicked(request: Request): boolean {
    return this.ticked.has(this.shown(request).number);
  }
  get chosen(): Request[] {
    return this.store.rows.filter((request) => this.isTicked(request));
  }
  get areAllTicked(): boolean {
    return this.store.rows.length > 0 && this.chosen.length === this.store.rows.length;
  }

  #tick(numbers: Iterable<string>): void {
    this.ticked = new Set(numbers);
    this.#filter();
  }

  onListItemTap = ({ record }: RecordTap<Request>): void => {
    const { number } = this.shown(record);
    this.#tick(
      this.isTicked(record) ? [...this.ticked].filter((one) => one !== number) : [...this.ticked, number],
    );
  };

  // What is done with them ------------------------------------------------------------------------------------------

  onLabelTap = async ({ key }: KeyTap): Promise<void> => {
    const { refreshKey, reject } = this.rules;
    if (key === 'SelectAll') this.#tickAll();
    if (key === 'ItemToggle') {
      this.showAllRequest = this.showAllRequest ? 0 : 1;
      this.#filter();
    }
    if (key === 'ok') await this.#goOn();
    if (key === reject.key) await this.#reject();
    if (key === refreshKey) await this.#refresh();
  };

  /** Ticks all that are listed, or none of them. */
  #tickAll(): void {
    const listed = this.store.rows.map((request) => this.shown(request).number);
    const others = [...this.ticked].filter((number) => !listed.includes(number));
    this.#tick(this.areAllTicked ? others : [...others, ...listed]);
  }

  async #goOn(): Promise<void> {
    const { itemList, pages } = this.screen;
    const { chosen } = this;
    if (!(await (chosen.length > 0 ? this.fill(chosen) : this.#mayDoWithout()))) return;
    pages.items.noteFilled();
    itemList.showAll();
    if (chosen.length > 0) itemList.showEntered();
    this.screen.show('items');
  }

  async #mayDoWithout(): Promise<boolean> {
    const { asker, core, tolka } = this.screen;
    const { approval, setting } = this.rules.without;
    const mode = tolka.getSetting(setting, Without.allowed);
    if (mode === Without.allowed) return true;
    if (mode === Without.approved) {
      return (await asker.approvals.ask(approval, { messageCode: approval })) !== undefined;
    }
    await core.showMessage('TickRequests');
    return false;
  }

  async #reject(): Promise<void> {
    const { app, core, tolka } = this.screen;
    const { approval, nothingTicked, question, setting } = this.rules.reject;
    const { chosen } = this;
    if (chosen.length === 0) return core.showMessage(nothingTicked);
    // It has nothing to do with the voucher that may follow.
    const approvals = new Approvals(app);
    const isApproved = tolka.getSetting(setting, 0) === REJECT_APPROVED;
    if (isApproved && !(await approvals.ask(approval, { messageCode: approval }))) return;
    if ((await core.showConfirmMessage(question)) !== true) return;
    await core.busy('RejectVoucher', () =>
      tolka.saveDocument(async (tx, save) => {
        const gone = await this.reject(tx, save, chosen);
        if (gone) save.refuse('RequestIsClosed', gone);
        await approvals.save(tx);
        return true;
      }),
    );
    await this.reload();
  }

  async #refresh(): Promise<void> {
    if (await this.fetchDocuments(this.screen.customerData)) await this.reload();
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const { chosen, rules, store } = this;
    const isEmpty = store.totalCount === 0;
    const key = (name: string, image: IconName, text: Text, isOn?: boolean) =>
      html`<button class="key" key=${name} aria-pressed=${isOn ?? nothing}>${icon(image)}${this.text(text)}</button>`;
    return html`
      ${isEmpty ? nothing : html`<div class="strip"><span>${this.text(this.why)}</span></div>`}
      <div class="body">
        ${store.totalCount > 1 ? this.#allRow() : nothing}
        ${list({
          store,
          row: (request) => this.#row(request),
          key: (request) => this.shown(request).number,
          tap: this.onListItemTap,
          blank: isEmpty
            ? blank('box', this.text(texts.none), this.text(texts.noneMore))
            : blank('search', this.text(texts.notFound)),
        })}
      </div>
      <footer class="foot" ${label({ tap: this.onLabelTap })}>
        <div class="tiles">
          ${
            isEmpty
              ? nothing
              : html`${key('ItemToggle', 'filter', texts.onlyTicked, this.showAllRequest === 0)}
                ${key(rules.reject.key, 'ban', texts.reject)}`
          }
          ${key(rules.refreshKey, 'sync', texts.refresh)}
        </div>
        <div class="acts">
          <button class="btn main" key="ok">
            ${chosen.length > 0 ? this.text(texts.goOn, chosen.length) : this.text(texts.without)}
          </button>
        </div>
      </footer>`;
  }

  #allRow(): TemplateResult {
    return html`<div ${label({ tap: this.onLabelTap })}>
      <button class="row" key="SelectAll" role="checkbox" aria-checked=${this.areAllTicked}>
        ${tick(this.areAllTicked)}<b class="name">${this.text(texts.all)}</b>
      </button>
    </div>`;
  }

  #row(request: Request): TemplateResult {
    const { utils } = this.screen;
    const { about, date, number, value } = this.shown(request);
    const isTicked = this.isTicked(request);
    return html`<button class="row" key="request" role="checkbox" aria-checked=${isTicked}>
      ${tick(isTicked)}<span class="name">${code(number)}</span>
      <span class="end">${value > 0 ? utils.money(value) : nothing}</span>
      <span class="meta">
        <span>${utils.getTimeStamp(date)}${about ? html` · ${marked(about, this.searchtext)}` : nothing}</span>
        <span>${this.text('itemCount', request.items.length)}</span>
      </span>
    </button>`;
  }
}
