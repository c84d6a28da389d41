/**
 * Two salesmen exchange goods who are not together: one sends them through the company, the other answers when he likes. The company moves the
 * stock of both vans when he accepts, and each phone takes its own anew: nothing moves here.
 */
import { sumOf } from '../../base/arrays.ts';
import { addDays, getEndOfDayDate, toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { fold } from '../../base/fold.ts';
import { namesFrom, namesOf } from '../../base/names.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import type { Right } from '../../core/product/privileges.ts';
import { DocumentSave } from '../../core/product/saveDocument.ts';
import { addItemUnitQty, type UnitTotals } from '../../core/utils/units.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { type Failure, tellWhy } from '../../data/outcomes.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { ExchangeStatus } from '../../data/tables/itemExchanges.ts';
import { placeKey } from '../../documents/places.ts';
import { quantityAt } from '../../documents/vanPlaces.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { expectStock, isStockOld, refreshStock } from '../../ui/synchronization/stockRefresh.ts';
import { type EnteredExchange, ExchangeController } from './ExchangeController.ts';
import { AutoAdjustment, type ExchangeLine, exchangeRows, goodsOf } from './exchange.ts';
import {
  actionsOf,
  type ExchangeAction,
  type KeptExchange,
  type KeptLine,
  readExchanges,
  readItemsOf,
  readLines,
  stateTexts,
} from './keptExchanges.ts';
import { noteOffer, settleOffers } from './openOffers.ts';
import texts from './texts.ts';

/** So many days are listed at first. */
const DAYS = 7;

/**
 * What a draft must hold beyond the goods so that sending can go on after a restart: `entries`
 * gathers it and `goOnWith` spreads it over the fields again.
 */
interface EnteredAgain extends EnteredExchange {
  /** The known one that is entered again. */
  again: KeptExchange | undefined;
  /**
   * Set once a number has been taken for sending; the next try uses it again instead of taking
   * another.
   */
  sending: NumberedVoucher | undefined;
  /**
   * Partner, form and goods as one JSON text from the last try. `send` compares it to see whether
   * anything was changed since.
   */
  said: string | undefined;
}

/** Goods of an exchange, with what the van holds of them now and afterwards. */
export interface ExpectedLine extends KeptLine {
  /**
   * Counted over the places with the line's own state, whatever their batch.
   */
  OnHandQTY: number;
  NewStockQTY: number;
}

/**
 * From the list one way leads to a single exchange and its actions, the other through partner and
 * goods to `send`. Both end in `startSync`, which fetches the stock and rebuilds the list.
 * `#sending` and `#said` outlive a failed try, and the draft carries them over a restart.
 */
export class ItemExchangeV2Controller extends ExchangeController {
  readonly itemExchangeStore = new RecordStore<KeptExchange>();
  readonly ItemExchangeDetailStore = new RecordStore<ExpectedLine>();
  /**
   * With seven days, a screen opened on the 15th lists from the 8th to the end of the 15th.
   */
  fromFilterDate = toToday(addDays(this.core.getDate(), -DAYS));
  toFilterDate = getEndOfDayDate(this.core.getDate());
  /**
   * Stays 1 until he picks a day himself; the company is told which of the two it is.
   */
  isDefaultDate: 0 | 1 = 1;
  isLoading = false;
  /** Why the list could not be read. */
  failure: Failure | undefined;
  /**
   * `#show` writes the newest state into this very object, so keep a copy of the old state before
   * calling it.
   */
  selectedRecord: KeptExchange | undefined;
  /** A known exchange is entered again. */
  isReSend = false;
  /**
   * Items the chosen partner carries. Undefined means that it is not known, and then nothing is
   * refused.
   */
  #carried: ReadonlySet<number> | undefined;
  /** The number of one of which nobody knows whether it has arrived. */
  #sending: NumberedVoucher | undefined;
  /** What that one says. */
  #said: string | undefined;

  right = (): Right => ({ makes: ['ITEMEXCHANGE'] });

  async initPanel(): Promise<unknown> {
    if (!(await this.readVan())) return this.refuse();
    this.openPage({ name: 'list', titlebar: this.definition.titlebar });
    const kept = this.unsaved.takeUp();
    const refresh = async () => {
      await this.refreshItemExchangeScreen();
      // An acceptance without an answer or a failed download can leave the stock old from an
      // earlier visit; opening the screen makes up for it.
      if (isStockOld(this.app)) await this.startSync();
    };
    // Without a draft the opening does not wait for the company: the list page is there already
    // and fills when the answer comes.
    if (!kept) this.run(refresh);
    else {
      // New stock leads back to the list: it comes first.
      await refresh();
      await this.goOnWith(kept as EnteredAgain);
    }
    return true;
  }

  override get entries(): EnteredAgain {
    // An exchange he has merely looked at is selected too. Without this test the draft would take
    // it for one that is entered again.
    const again = this.isReSend ? this.selectedRecord : undefined;
    return { ...super.entries, again, sending: this.#sending, said: this.#said };
  }
  /** What was sent without an answer may have arrived: it is asked for before it goes out again. */
  override async goOnWith({ again, said, sending, ...entered }: EnteredAgain): Promise<void> {
    this.isReSend = again !== undefined;
    this.selectedRecord = again;
    this.#sending = sending;
    this.#said = said;
    // The partner's items are not part of the draft and are asked for anew. For an exchange
    // entered again they are not asked.
    if (!again && entered.partnerId) this.#carried = await readItemsOf(this.app, entered.partnerId);
    await super.goOnWith(entered);
  }

  // Those that there are ----------------------------------------------------------------------------------------------

  async refreshItemExchangeScreen(): Promise<void> {
    const { app, core, fromFilterDate, isDefaultDate, toFilterDate } = this;
    this.isLoading = true;
    const range = { fromDate: toTolkaString(fromFilterDate), toDate: toTolkaString(toFilterDate) };
    const read = await readExchanges(app, { ...range, isDefaultDate });
    this.isLoading = false;
    this.failure = read.ok ? undefined : read;
    // A failed reading empties the list, so that old rows do not stand beside the failure.
    this.itemExchangeStore.load(read.ok ? read.value : []);
    core.setSetting('STOCTRANLastUpdate', toTolkaString(core.getDate()));
    core.redraw();
    // The list shows which noted offers have been answered. If that calls for new stock,
    // `startSync` fetches it and comes back here through `reloadScreen`; the circle ends as soon
    // as `settleOffers` has nothing more to report.
    if (read.ok && (await settleOffers(app, read.value))) await this.startSync();
  }
  get STOCTRANLastUpdate(): Date | undefined {
    return toTolkaDate(this.core.getSetting('STOCTRANLastUpdate'));
  }

  async onItemExchangeHeaderLabelTap({ element, key }: KeyTap): Promise<void> {
    if (key === 'Refresh') await this.refreshItemExchangeScreen();
    else if (key === 'filterDate' || key === 'toFilterDate') await this.#askDay(key, element);
  }

  async #askDay(key: 'filterDate' | 'toFilterDate', dom: Element | undefined): Promise<void> {
    const name = key === 'filterDate' ? 'fromFilterDate' : 'toFilterDate';
    const chosen = await this.tolka.showDatePicker({ dateValue: this[name], dom });
    if (!chosen) return;
    // The choice is tried on a copy: if the range is the wrong way round, the old days and the old
    // list stay.
    const days = { fromFilterDate: this.fromFilterDate, toFilterDate: this.toFilterDate };
    // The first day counts from its beginning and the last to its end, so the same day chosen
    // twice is a valid range of one day.
    days[name] = name === 'fromFilterDate' ? toToday(chosen) : getEndOfDayDate(chosen);
    if (days.fromFilterDate > days.toFilterDate) return this.core.showMessage('invalidSelectedDate');
    Object.assign(this, days, { isDefaultDate: 0 });
    await this.refreshItemExchangeScreen();
  }

  override geTitlebarSearchData(text: string): void {
    const wanted = fold(text);
    // Both sides are folded before they are compared, and a missing value counts as empty text,
    // not as the word null.
    const has = (...values: unknown[]) => values.some((value) => fold(String(value ?? '')).includes(wanted));
    super.geTitlebarSearchData(text);
    this.itemExchangeStore.clearFilter(true);
    this.itemExchangeStore.filter((one) =>
      has(this.lan(one, 'TransferorOwnerDesc'), this.lan(one, 'RecipientOwnerDesc'), one.ItemExchangeNumber),
    );
    this.ItemExchangeDetailStore.clearFilter(true);
    this.ItemExchangeDetailStore.filter((line) => has(line.ItemNumber, ...namesOf(line, 'ItemName')));
  }

  // One of them -------------------------------------------------------------------------------------------------------

  async onItemExchangeListItemTap({ record }: RecordTap<KeptExchange>): Promise<void> {
    // The lines are read before the page opens. If that fails he has been told why and stays on
    // the list.
    const lines = await this.#read(record);
    if (!lines) return;
    this.#show(record, lines);
    this.openPage({
      name: 'detail',
      titlebar: { title: texts.one, subtitle: record.ItemExchangeNumber, option2: 'titlebarSearch' },
    });
  }

  /**
   * Undefined means a failure he has already been told of; an exchange without lines gives an
   * empty array instead. Callers need only stop.
   */
  async #read({ ItemExchangeID }: KeptExchange): Promise<KeptLine[] | undefined> {
    const read = await this.core.busy('Loading', () => readLines(this.app, ItemExchangeID));
    if (!read.ok) return tellWhy(this.core, read);
    return read.value;
  }

  /** The company's state takes the place of the listed one. */
  #show(listed: KeptExchange, lines: readonly KeptLine[]): void {
    const [first] = lines;
    // State and side come with the lines. Without any line the listed state has to do.
    if (first) {
      const { isSender, ItemExchangeStatusID } = first;
      Object.assign(listed, { isSender, ItemExchangeStatusID });
    }
    this.selectedRecord = listed;
    // Must follow the assignment above, since `#expected` reckons with the state and side of
    // `listed`.
    this.ItemExchangeDetailStore.load(lines.map((line) => this.#expected(listed, line)));
    // What the van holds least of stands first.
    this.ItemExchangeDetailStore.sort((one, other) => one.OnHandQTY - other.OnHandQTY);
  }

  #expected({ isSender, ItemExchangeStatusID }: KeptExchange, line: KeptLine): ExpectedLine {
    const places = (this.van.van.get(line.ItemID) ?? []).filter(
      ({ ItemStatusID }) => ItemStatusID === line.ItemStatusID,
    );
    const OnHandQTY = quantityAt(places);
    const isOpen = ItemExchangeStatusID === ExchangeStatus.offered;
    // Only an open offer still changes anything. With 38 in the van and 24 offered, the giver
    // reads 14 and the receiver 62; once it is answered, both columns show the same.
    const change = isOpen ? (isSender ? -line.ItemQty : line.ItemQty) : 0;
    return { ...line, OnHandQTY, NewStockQTY: OnHandQTY + change };
  }

  get itemCount(): number {
    // Adds up quantities, not different items: 24 of one and 3 of another make 27.
    return sumOf(this.ItemExchangeDetailStore.allRows, ({ ItemQty }) => ItemQty);
  }
  get actions(): readonly ExchangeAction[] {
    return this.selectedRecord ? actionsOf(this.selectedRecord) : [];
  }

  async onItemListLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'Print') return this.#print();
    // The key is looked up among the actions allowed in the present state, so a tap on another one
    // does nothing.
    const action = this.actions.find((one) => one.key === key);
    if (action) await (action.key === 'ReSend' ? this.#enterAgain() : this.#act(action));
  }

  /** Two devices may act on the same exchange: it is looked at again, before he is asked and afterwards. */
  async #isAsShown(exchange: KeptExchange): Promise<boolean> {
    // Kept first, because `#show` overwrites the state in the same object and there would be
    // nothing left to compare.
    const before = exchange.ItemExchangeStatusID;
    const lines = await this.#read(exchange);
    if (!lines) return false;
    this.#show(exchange, lines);
    if (exchange.ItemExchangeStatusID === before) return true;
    await this.core.showMessage('updateStatus');
    return false;
  }

  async #act(action: ExchangeAction): Promise<void> {
    const { app, asker, core } = this;
    const exchange = this.selectedRecord!;
    // He may have accepted it without an answer.
    if (!(await this.#isAsShown(exchange))) return isStockOld(app) ? this.startSync() : undefined;
    const yesText = this.text(action.text);
    const asked = [yesText, exchange.ItemExchangeNumber];
    // Only a clear yes goes on; a question closed in another way counts as no.
    if ((await core.showConfirmMessage('CompleteOperation', asked, { yesText })) !== true) return;
    // The question may have stood open for long, and the other one may have acted meanwhile.
    if (!(await this.#isAsShown(exchange))) return;
    if (action.key === 'Confirm' && !(await agree([isTaken], { screen: this }, asker))) return;
    // Noted before the request goes out. If the answer is lost or the app is killed, the phone
    // still knows that its stock must be fetched.
    if (action.key === 'Confirm') expectStock(app);
    if (!(await this.#update(exchange, action.status))) return;
    core.tell('exchangeChanged', [exchange.ItemExchangeNumber, this.text(stateTexts[action.status]!)]);
    await this.startSync();
  }

  /**
   * Brings the exchange into state `statusID`. The data stays empty for a plain answer and is
   * filled only when the goods themselves are sent again. False means that the failure has been
   * told.
   */
  async #update(exchange: KeptExchange, statusID: string, ItemExchangeDataJson = ''): Promise<boolean> {
    const { core, sync } = this;
    const fields = { statusID, exchangeID: exchange.ItemExchangeID, ItemExchangeDataJson };
    const answer = await core.busy('Loading', () =>
      sync.request('UpdateItemExchange', fields, { silent: true }),
    );
    if (!answer.ok) await this.#tellRefusal(answer);
    return answer.ok;
  }

  /** The company may say why. */
  async #tellRefusal(failure: Failure): Promise<void> {
    // The company's words are shown only if they name a text the app has; anything else gets the
    // general explanation.
    const isSaid = failure.reason === 'refused' && this.core.locale.findText(failure.message) !== undefined;
    await (isSaid ? this.core.showMessage(failure.message) : tellWhy(this.core, failure));
  }

  /** What has changed in the van comes from the company. */
  async startSync(): Promise<void> {
    const { app, core } = this;
    // Tries until the stock has come or he declines another attempt. The screen is rebuilt either
    // way, with the old stock if need be.
    for (;;) {
      const fetched = await refreshStock(app);
      if (fetched.ok) break;
      const answer = await core.showNewMessageBox({
        tplMessage: 'InvalidExchangeConnectionRetryMessage',
        LabelData: {},
      });
      if (answer?.key !== 'button1') break;
    }
    await this.reloadScreen();
  }

  async reloadScreen(): Promise<void> {
    await this.readVan();
    // The pages passed through are dropped with the current one, so that the way back does not
    // lead to an exchange whose state is out of date.
    this.containerList = [];
    this.page = undefined;
    this.selectedRecord = undefined;
    this.openPage({ name: 'list', titlebar: this.definition.titlebar });
    await this.refreshItemExchangeScreen();
  }

  // A new one ---------------------------------------------------------------------------------------------------------

  async onItemExchangeBottomLabelTap({ key }: KeyTap): Promise<void> {
    if (key !== 'AddExchange' || !(await this.mayExchange())) return;
    // What is left of an earlier exchange goes first. With the old `#sending` the new goods would
    // go out under the number of the former ones.
    this.isReSend = false;
    this.partner = undefined;
    this.#sending = undefined;
    this.#said = undefined;
    this.openPage({ name: 'partners', titlebar: { title: texts.newOne, option2: 'titlebarSearch' } });
  }

  async onItemExchangeToOwnerBottomLabelTap(): Promise<void> {
    const { app, core, partner } = this;
    if (!partner) return core.showMessage('SelectOwner');
    // A failure here stops nobody: without an answer `#carried` is undefined and the partner
    // counts as carrying everything.
    this.#carried = await core.busy('LoadingItem', () => readItemsOf(app, partner.ToOwnerID));
    await this.showItems();
  }

  /**
   * The values returned fill the refusal's message; undefined lets the line pass.
   */
  override refusalOf(line: ExchangeLine): readonly unknown[] | undefined {
    const isCarried = this.#carried?.has(line.ItemID) ?? true;
    return isCarried ? undefined : [this.firstName, this.lan(line, 'ItemName')];
  }

  /** Goods may have gone as sound ones meanwhile that are to be given in another state. */
  async #enterAgain(): Promise<void> {
    const { core, ToOwnersData } = this;
    const exchange = this.selectedRecord!;
    if (!(await this.#isAsShown(exchange))) return;
    // He must still be among the partners that can be chosen now, otherwise the exchange cannot be
    // entered again.
    this.partner = ToOwnersData.allRows.find(({ ToOwnerID }) => ToOwnerID === exchange.RecipientOwnerID);
    if (!this.partner) return core.showMessage('SelectOwner');
    const lines = this.ItemExchangeDetailStore.allRows;
    this.isReSend = true;
    this.#said = undefined;
    await this.showItems(AutoAdjustment.always);
    // The filter does the entering as well: `#restore` puts each line back into the goods, and
    // those it cannot put back in full are counted.
    const gone = lines.filter((line) => !this.#restore(line)).length;
    Object.assign(this.form.values, { Note: exchange.ItemExchangeNote, RefNo: exchange.ItemExchangeRefNo });
    this.items.showEntered();
    if (gone > 0) await core.showMessage('ExchangeGoodsGone', [gone]);
  }

  #restore({ ItemBatch, ItemID, ItemQty, ItemStatusID }: KeptLine): boolean {
    const line = this.goods.line(ItemID);
    const inState = line?.places.filter((place) => place.ItemStatusID === ItemStatusID) ?? [];
    // The same batch is wanted first. Another batch is taken only if it is the sole place in that
    // state; among several it would be a guess.
    const place =
      inState.find((one) => one.ItemBatch === ItemBatch) ?? (inState.length === 1 ? inState[0] : undefined);
    if (!line || !place) return false;
    this.goods.enterAt(line, place, { ItemQty });
    // Looks at what really stands there after entering. If 24 were wanted and the place shows 20,
    // the line counts as gone.
    return line.places.some((one) => placeKey(one) === placeKey(place) && one.ItemQty === ItemQty);
  }

  async send(): Promise<void> {
    const { core, firstName, form, goods, isReSend, partner, selectedRecord } = this;
    // The order in the array must stay the same, since the texts of two tries are compared as they
    // are.
    const said = JSON.stringify([partner!.ToOwnerID, form.values, goodsOf(goods.entered)]);
    // Unchanged goods skip this: `#insert` asks for their arrival itself.
    if (this.#said !== undefined && this.#said !== said && !(await this.#mayChange())) return;
    // Read only now, because `#mayChange` may have given up `#sending`. An exchange sent again
    // keeps its number, an unanswered one the number it took, and a new one shows the next.
    const number = isReSend ? selectedRecord!.ItemExchangeNumber : (this.#sending ?? this.vou).VouNumber;
    if ((await core.showConfirmMessage('SendItemExchange', [number, firstName])) !== true) return;
    this.#said = said;
    // Kept before anything goes out, so that a restart in the middle still knows what was said.
    this.unsaved.keep();
    const isSent = isReSend ? await this.#sendAgain() : await this.#insert();
    // After a failure `#sending`, `#said` and the draft stay as they are; the next try builds on
    // them.
    if (!isSent) return;
    this.#sending = undefined;
    this.#said = undefined;
    this.unsaved.clear();
    core.tell('exchangeSent', [number]);
    await this.startSync();
  }

  /** What was sent without an answer may have arrived as it was then. The company would take the changed one for the same. */
  async #mayChange(): Promise<boolean> {
    const { isReSend, selectedRecord } = this;
    const sending = this.#sending;
    // If the sending did arrive, the company's state differs from the one shown. He is told so,
    // and the change is not sent.
    if (isReSend) return this.#isAsShown(selectedRecord!);
    // Without a number nothing has gone out yet, so it may be changed freely.
    if (!sending) return true;
    const hasArrived = await this.#hasArrived(sending);
    // Nobody could say whether it is there. The number is kept and he can try again later.
    if (hasArrived === undefined) return false;
    this.#sending = undefined;
    // It may still come, under its own number.
    if (!hasArrived) return this.readVan();
    this.#said = undefined;
    await this.core.showMessage('exchangeSentBefore', [sending.VouNumber]);
    await this.startSync();
    return false;
  }

  /** As it would be saved here, for the company to keep. */
  #described(vou: Parameters<typeof exchangeRows>[1]): Promise<string> {
    const { app, data, goods } = this;
    return data.transaction(async (tx) => {
      const save = new DocumentSave(app, tx);
      const { header, lines } = exchangeRows(save, vou, this.record(), goodsOf(goods.entered));
      return JSON.stringify({ ItemExchangeHeader: header, ItemExchangeDetail: lines });
    });
  }

  async #sendAgain(): Promise<boolean> {
    const exchange = this.selectedRecord!;
    const { ItemExchangeNumber: VouNumber, ItemExchangeType: VouTypeID } = exchange;
    // Noted before it is sent, so that its acceptance is recognised even if this sending gets no
    // answer.
    await this.data.transaction(async (tx) => this.#note(tx, { VouNumber, VouTypeID }));
    // The old number serves as barcode too, and the serial is 0 because no new number is taken.
    const described = await this.#described({
      VouTypeID,
      VouNumber,
      VouBarcode: VouNumber,
      CurrentSerial: 0,
    });
    return this.#update(exchange, ExchangeStatus.offered, described);
  }

  /** Its number is taken before it is sent: a later exchange must not have the same, which the company would take for this one. */
  async #insert(): Promise<boolean> {
    const { core, sync, vou } = this;
    const hasArrived = this.#sending ? await this.#hasArrived(this.#sending) : false;
    // Three answers: true means it is there and counts as sent, undefined that nobody knows, so
    // the try ends as failed. Only a plain false lets it go out.
    if (hasArrived !== false) return hasArrived === true;
    // A repeated try keeps the number it has; only the first takes one.
    this.#sending ??= await this.#takeNumber(vou);
    if (!this.#sending) return false;
    // Kept a second time, now with the number in it: the draft written by `send` did not have it
    // on the first try.
    this.unsaved.keep();
    const fields = { ItemExchangeDataJson: await this.#described(this.#sending) };
    const answer = await core.busy('Loading', () =>
      sync.request('InsertItemExchange', fields, { silent: true }),
    );
    if (!answer.ok) await this.#tellRefusal(answer);
    return answer.ok;
  }

  #takeNumber(shown: NumberedVoucher): Promise<NumberedVoucher | undefined> {
    const { asker, tolka } = this;
    return tolka.saveDocument(async (tx, save) => {
      // Number, supervisor's leave and noted offer are saved in one transaction: either all of
      // them stand or none.
      const vou = await save.takeNumber(shown);
      // The leave is tied to this number, so the next exchange needs one of its own.
      await asker.approvals.save(tx, { type: vou.VouTypeID, number: vou.VouNumber, date: save.date });
      this.#note(tx, vou);
      // From now on it comes back with its number, or not at all: sent under another one it would be two.
      this.unsaved.saved(tx);
      return vou;
    });
  }

  /**
   * The shortages wait with the noted offer: goods given in a state the van lacks are adjusted
   * only after the partner has accepted.
   */
  #note(tx: Transaction, { VouNumber, VouTypeID }: DocumentName): void {
    const { app, draft } = this;
    const { StoreID } = this.record();
    noteOffer(
      app,
      tx,
      { ItemExchangeType: VouTypeID, ItemExchangeNumber: VouNumber, StoreID },
      draft.shortages,
    );
  }

  /** Nothing when nobody can say, which he is told. */
  async #hasArrived({ VouNumber }: NumberedVoucher): Promise<boolean | undefined> {
    const { app, core } = this;
    const today = core.getDate();
    const range = { fromDate: toTolkaString(toToday(today)), toDate: toTolkaString(getEndOfDayDate(today)) };
    const read = await core.busy('Loading', () => readExchanges(app, { ...range, isDefaultDate: 1 }));
    // Only what he gave himself counts; one that he received does not prove that his own has
    // arrived.
    const isIt = (one: KeptExchange) => one.isSender === 1 && one.ItemExchangeNumber === VouNumber;
    if (!read.ok) return tellWhy(core, read);
    return read.value.some(isIt);
  }

  // Its paper ---------------------------------------------------------------------------------------------------------

  async #print(): Promise<void> {
    const { app, core, ItemExchangeDetailStore, tolka, utils } = this;
    const exchange = this.selectedRecord!;
    // There is a paper only for what was accepted, as nothing has changed vans before.
    if (exchange.ItemExchangeStatusID !== ExchangeStatus.accepted) return core.showMessage('CantPrint');
    if (!(await tolka.getVouPri('STOCKTRANSFER', tolka.VouPrivilegPrintDraft)))
      return core.showMessage('NoPrivilegeToAccess');
    const lines = ItemExchangeDetailStore.allRows.filter(({ ItemQty }) => ItemQty > 0);
    const unitsOf = (line: ExpectedLine) => {
      // New totals for each line, because `addItemUnitQty` adds to what is in them.
      const totals: UnitTotals = [0, 0, 0, 0];
      addItemUnitQty(line, totals, 'ItemQty');
      return utils.toItemUnitQtyString(totals);
    };
    await app.printing.printPaper({
      layout: 56,
      needs: ['ItemExchangeHeader', 'ItemExchangeDetail'],
      // On the paper `ItemQty` is the text by units, and `ItemQtyInt` keeps the bare number. In
      // the header `ItemExchangeType` is likewise the name of the type, while its number goes
      // under `ItemExchangeTypeID`.
      read: async () => ({
        ItemExchangeHeader: [
          {
            ItemExchangeTypeID: exchange.ItemExchangeType,
            ItemExchangeNumber: exchange.ItemExchangeNumber,
            ...inFields(exchange, 'RecipientOwnerDesc', 'RecipientName'),
            ...inFields(exchange, 'TransferorOwnerDesc', 'SenderName'),
            ...inFields(exchange, 'VouTypeName', 'ItemExchangeType'),
            ItemExchangeDateTime: toTolkaDate(exchange.ItemExchangeDate),
            ItemExchangeNote: exchange.ItemExchangeNote,
            PrintStatus: '',
            SenderID: exchange.TransferorOwnerID,
            RecipientID: exchange.RecipientOwnerID,
          },
        ],
        ItemExchangeDetail: lines.map((line) => ({
          ...line,
          ItemName: line.ItemNameLan1,
          ...inFields(line, 'ItemStatusDesc', 'ItemStatus'),
          ItemQtyInt: line.ItemQty,
          ItemQty: unitsOf(line),
        })),
      }),
      log: {
        saved: 'itemExchange',
        type: 'ItemExchangeTypeID',
        number: 'ItemExchangeNumber',
        date: 'ItemExchangeDateTime',
      },
    });
  }
}

/** A text in all languages under another name, and once without a language. */
const inFields = (row: object, from: string, to: string): Record<string, string | null> => {
  // From `ItemStatusDesc` to `ItemStatus`, for example, it gives `ItemStatusLan1` and its fellows,
  // and `ItemStatus` itself with the text of the first language.
  const names = namesFrom(row, from, to);
  return { [to]: names[`${to}Lan1`]!, ...names };
};

interface Taking {
  screen: ItemExchangeV2Controller;
}

/** He takes goods in one state only. */
const isTaken: Check<Taking> = ({ screen }) => {
  // Gives only the message; `agree` in `#act` deals with it before the acceptance goes out. One
  // line in another state is enough to raise it.
  const { accepted, states } = screen.van;
  const state = states.find(({ ItemStatusID }) => ItemStatusID === accepted);
  const isOther = screen.ItemExchangeDetailStore.allRows.some(
    ({ ItemStatusID }) => ItemStatusID !== accepted,
  );
  // If the accepted state is not among the known ones there is no name to show, and the check
  // raises nothing.
  return state && isOther
    ? { message: 'statusNotMatched', params: [screen.lan(state, 'ItemStatusDesc')] }
    : undefined;
};
