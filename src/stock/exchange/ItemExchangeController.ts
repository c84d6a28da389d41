/**
 * Two salesmen stand together, and one hands goods to the other. Both open this screen: one enters what he gives, the other sees it and accepts.
 * `Handshake` sees to it that the goods end up in exactly one van; here stands what the two of them see meanwhile.
 */
import { tellWhy } from '../../data/outcomes.ts';
import { MUST_STOP } from '../../data/sync/schedule.ts';
import { ExchangeStatus, type ItemExchange } from '../../data/tables/itemExchanges.ts';
import { piecesOf } from '../../documents/Goods.ts';
import { companyMailbox } from '../../documents/handshake/companyMailbox.ts';
import {
  type Answered,
  Handshake,
  type Offer,
  type Unfinished,
} from '../../documents/handshake/Handshake.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { StockItem } from '../document/queries.ts';
import { loadValue } from '../document/writeLoad.ts';
import { ExchangeController } from './ExchangeController.ts';
import { goodsOf, insertExchange, moveOut } from './exchange.ts';
import {
  goodsLedger,
  goodsMailbox,
  type HandedGoods,
  inStates,
  partnerOf,
  unfinishedWith,
} from './goodsLedger.ts';
import { exchangedLines, openExchanges } from './queries.ts';
import texts from './texts.ts';

/** Goods in one state as both phones show them. */
export interface ShownGoods extends Omit<HandedGoods, 'ItemTypeID'> {
  /** Nothing of what only the other van carries. */
  item: StockItem | undefined;
  ItemTypeID: number;
}

export class ItemExchangeController extends ExchangeController {
  /** Since he has handed something over, or waits for it. */
  handshake: Handshake<HandedGoods> | undefined;
  isSender = false;
  /** What he has said to the goods of the other one, who may not know yet. */
  answer: Answered | undefined;
  #isTelling = false;
  #isAsked = false;
  /** He has taken it back himself. */
  #isWithdrawn = false;

  async initPanel(): Promise<unknown> {
    const event = await this.sync.checkSyncEvent('BEFOREITEMEXCHANGE');
    if (!event.ok && event.mode === MUST_STOP) return this.refuse();
    if (!(await this.readVan())) return this.refuse();
    this.openPage({ name: 'partners', titlebar: this.definition.titlebar });
    const open = await this.data.transaction((tx) => openExchanges(this.app, tx));
    // What is in the van again can wait until the two meet.
    const first = open.find((exchange) => exchange.ItemExchangeStatusID !== ExchangeStatus.withdrawn);
    if (first) await this.#goOn(first);
    return true;
  }

  async #goOn(exchange: ItemExchange): Promise<void> {
    const ToOwnerID = partnerOf(exchange);
    const [party, isSender] = exchange.IsSender
      ? (['RecipientOwner', true] as const)
      : (['TransferorOwner', false] as const);
    this.partner = this.ToOwnersData.allRows.find((one) => one.ToOwnerID === ToOwnerID) ?? {
      ToOwnerID,
      ToOwnerDescLan1: exchange[`${party}DescLan1`],
      ToOwnerDescLan2: exchange[`${party}DescLan2`],
      ToOwnerDescLan3: exchange[`${party}DescLan3`],
      ToOwnerDescLan4: exchange[`${party}DescLan4`],
      ...{ DeviceSerial: null, DeviceIrAddress: null, DeviceBTAddress: null, DeviceWiFiAddress: null },
      ...{ AllowItemExchange: 1, ToOwnerItemStatusID: null },
    };
    const lines = await this.data.transaction((tx) => exchangedLines(tx, exchange));
    this.#list(inStates(lines));
    this.answer = isSender ? undefined : 'taken';
    await this.#talk(isSender);
  }

  // The two -----------------------------------------------------------------------------------------------------------

  async onOptionsLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'Cancel') return void (await this.onBackButtonTap());
    if (!this.partner) return this.core.showMessage('SelectOwner');
    if (key === 'GoodsIssuing') {
      // One after the other: what he has handed over already comes first.
      const { own = [] } = await this.#unfinished(this.partner.ToOwnerID);
      if (own.some(({ standing }) => standing !== 'released')) return this.#talk(true);
      this.isSender = true;
      await this.showItems();
    } else if (key === 'GoodsReceiving' && (await this.#isConnected())) await this.#talk(false);
  }

  async #isConnected(): Promise<boolean> {
    const connected = await this.sync.connect();
    if (!connected.ok) await tellWhy(this.core, connected);
    return connected.ok;
  }

  #unfinished(partnerId: number): Promise<Unfinished<HandedGoods>> {
    return this.data.transaction((tx) => unfinishedWith(this.app, tx, partnerId));
  }

  /** From now on the two phones hear of each other. */
  async #talk(isSender: boolean): Promise<void> {
    const { app, core, own, partner, van } = this;
    const { ToOwnerID } = partner!;
    const StoreID = van.standing.owner?.StoreID ?? null;
    this.isSender = isSender;
    const unfinished = await this.#unfinished(ToOwnerID);
    const giver = isSender ? own : partner!;
    const mailbox = companyMailbox(app, goodsMailbox, {
      ...{ own: own.ToOwnerID, partner: ToOwnerID, storeID: StoreID ?? -1 },
      giver: () => ({
        ...{ Lan1: giver.ToOwnerDescLan1, Lan2: giver.ToOwnerDescLan2 },
        ...{ Lan3: giver.ToOwnerDescLan3, Lan4: giver.ToOwnerDescLan4 },
      }),
    });
    const ledger = goodsLedger(app, { own, partner: partner!, StoreID });
    this.handshake = new Handshake({ ledger, mailbox }, unfinished);
    // A killed app comes back here.
    core.addRuntime(this, 'talks', {});
    const [title, whom] = isSender ? [texts.youGive, texts.to] : [texts.youReceive, texts.from];
    this.openPage({ name: 'talk', titlebar: this.titlebarOf(title, whom) });
  }

  /** Both ask the company for news as long as they are here. */
  async refreshIntervalPerSecound(): Promise<void> {
    const { handshake } = this;
    if (!handshake) return;
    await handshake.turn();
    this.core.redraw();
    this.run(() => this.#tellEnd());
  }

  /** The other one may end it before he has answered. */
  async #asks(question: string, params: readonly unknown[] = []): Promise<boolean> {
    this.#isAsked = true;
    const answer = await this.core.showConfirmMessage(question, params);
    this.#isAsked = false;
    return answer === true;
  }

  /** Tells how it has ended, once, and closes. */
  async #tellEnd(): Promise<unknown> {
    const { core, handshake } = this;
    if (!handshake || this.#isTelling) return undefined;
    const isAnswered = this.answer !== undefined && !handshake.hasToAnswer;
    // Nothing is left to be asked.
    if (this.#isAsked && (isAnswered || handshake.end)) core.removePanelModal();
    if (isAnswered) {
      if (this.answer === 'taken') return this.#finish('ExchangeReceiverInformativeMessage');
      core.tell('rejectionMsg');
      return core.removePanel(this);
    }
    const { end } = handshake;
    if (!end) return undefined;
    this.#isTelling = true;
    handshake.end = undefined;
    if (end === 'given') return this.#finish('ExchangeSenderInformativeMessage');
    if (end === 'left') await core.showMessage('canceledBySenMsg', [this.firstName]);
    else if (this.#isWithdrawn) core.tell('exchangeWithdrawn');
    else await core.showMessage('rejectionByRecMsg', [this.firstName]);
    return core.removePanel(this);
  }

  /** Until he has read it, the phone answers the other one, who may not have heard everything. */
  async #finish(tplMessage: string): Promise<void> {
    const { core, sync } = this;
    this.#isTelling = true;
    core.onPanelChange('voucherSaved', {});
    const LabelData = { goods: this.countText(this.#lastShown), name: this.firstName };
    const answer = await core.showNewMessageBox({ tplMessage, LabelData });
    core.removePanel(this);
    if (answer?.key === 'button1') await core.addPanel('store-mystock');
    core.run(() => sync.checkSyncEvent('ITEMEXCHANGE'));
  }

  // What is handed over -----------------------------------------------------------------------------------------------

  #lastShown: readonly ShownGoods[] = [];
  #lastOffer: Offer<HandedGoods> | undefined;
  /** Both phones list the same, so that the two can be compared. */
  get shown(): readonly ShownGoods[] {
    const { handshake } = this;
    const offer = this.isSender ? handshake?.own : handshake?.theirs;
    if (offer && offer !== this.#lastOffer) this.#list(offer.lines);
    this.#lastOffer = offer;
    return this.#lastShown;
  }
  #list(lines: readonly HandedGoods[]): void {
    const itemOf = (id: number) => this.van.items.find(({ ItemID }) => ItemID === id);
    this.#lastShown = lines.map((line) => ({ ...line, item: itemOf(line.ItemID) }));
  }
  countText(goods: readonly ShownGoods[]): string {
    return this.text('itemCount', new Set(goods.map(({ ItemID }) => ItemID)).size);
  }
  packsOf(goods: readonly ShownGoods[]): number {
    const known = goods.flatMap(({ item, ItemQty }) => (item ? [{ ...item, ItemQty }] : []));
    return this.utils.wholeUnits(
      known,
      ({ ItemQty }) => ItemQty,
      (item) => piecesOf(item, item.ItemQty),
    );
  }
  /** What the van could still take with these goods in it. */
  get roomLeft(): number {
    const { owner, CurrentVanValue } = this.van.standing;
    const coming = this.shown.flatMap(({ item, ItemQty }) => (item ? [{ ...item, ItemQty }] : []));
    return (owner?.OwnerMaxStockVal ?? 0) - CurrentVanValue - loadValue(coming as never);
  }

  async send(): Promise<void> {
    const { app, asker, core, goods, tolka, vou } = this;
    const record = this.record(crypto.randomUUID());
    if ((record.StoreID ?? -1) === -1) return core.showMessage('SomeDetailsNotFound');
    // Nothing is set aside for a colleague who cannot be reached.
    if (!(await this.#isConnected())) return;
    const lines = goods.entered;
    const isNoted = await tolka.saveDocument(async (tx, save) => {
      const numbered = await save.takeNumber(vou);
      await insertExchange(save, numbered, record, goodsOf(lines));
      await moveOut(app, tx, save, numbered, lines);
      const name = { type: numbered.VouTypeID, number: numbered.VouNumber, date: save.date };
      await asker.approvals.save(tx, name);
      return true;
    });
    if (!isNoted) return;
    core.onPanelChange('voucherSaved', {});
    await this.#talk(true);
  }

  async onTalkTap({ key }: KeyTap): Promise<void> {
    if (key === 'Confirm') await this.#confirm();
    else if (key === 'Reject') await this.#reject();
    else await this.onBackButtonTap();
  }

  async #confirm(): Promise<void> {
    const { core, firstName, shown } = this;
    const handshake = this.handshake!;
    // It is in his books: only the other one has to hear of it.
    if (this.answer) {
      await core.busy('Loading', () => handshake.turn());
      return void (await this.#tellEnd());
    }
    const seen = handshake.theirs?.id;
    if (!(await this.#asks('ConfirmExchange', [this.countText(shown), firstName]))) return;
    const end = await core.busy('Loading', () => handshake.accept(seen));
    if (end === 'taken') this.answer = end;
    if (end === 'offline') await core.showMessage('exchangeOffline');
    else await this.#tellEnd();
  }

  async #reject(): Promise<void> {
    const { core, firstName, handshake } = this;
    const seen = handshake!.theirs?.id;
    if (!(await this.#asks('RejectExchange', [firstName])) || handshake!.theirs?.id !== seen) return;
    await core.busy('Loading', () => handshake!.refuse(seen));
    this.answer = 'refused';
    await this.#tellEnd();
  }

  // The way out -------------------------------------------------------------------------------------------------------

  async onBackButtonTap(): Promise<boolean> {
    const { firstName, handshake, page } = this;
    if (page?.name !== 'talk' || !handshake) return false;
    if (handshake.own) await this.#withdraw(handshake);
    else if (handshake.theirs) await this.#reject();
    else if (!this.answer || (await this.#asks('leaveUntold', [firstName]))) this.#leave();
    return true;
  }

  /** What is open between the two stays so. Meanwhile he can exchange goods with others. */
  #leave(): void {
    this.handshake = undefined;
    this.answer = undefined;
    this.partner = undefined;
    this.#lastShown = [];
    this.#isWithdrawn = false;
    this.core.addRuntime(this, 'talks');
    this.containerList = [];
    this.page = undefined;
    this.openPage({ name: 'partners', titlebar: this.definition.titlebar });
  }

  async #withdraw(handshake: Handshake<HandedGoods>): Promise<void> {
    const { core, firstName } = this;
    if (handshake.own?.standing === 'withdrawn') {
      if (await this.#asks('leaveExchange', [firstName])) this.#leave();
      return;
    }
    if (!(await this.#asks('CancelExchange')) || !handshake.own) return;
    this.#isWithdrawn = true;
    await core.busy('Loading', () => handshake.withdraw());
    await this.#tellEnd();
  }
}
