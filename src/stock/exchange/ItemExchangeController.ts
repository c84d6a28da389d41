/**
 * Two salesmen stand together, and one hands goods to the other. Both open this screen: one enters what he gives, the other sees it and accepts.
 * `Handshake` sees to it that the goods end up in exactly one van; here stands what the two of them see meanwhile.
 */
import type { Transaction } from '../../data/database/Transaction.ts';
import { MUST_STOP } from '../../data/sync/schedule.ts';
import { ExchangeStatus, type ItemExchange } from '../../data/tables/itemExchanges.ts';
import { companyMailbox, namesOf } from '../../documents/handshake/companyMailbox.ts';
import { Handshake, type Unfinished } from '../../documents/handshake/Handshake.ts';
import { Talk } from '../../documents/handshake/Talk.ts';
import { colleagueOf, talkTitle } from '../../documents/handshake/talkParts.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { StockItem } from '../document/queries.ts';
import { loadValue } from '../document/writeLoad.ts';
import { ExchangeController } from './ExchangeController.ts';
import { goodsOf, insertExchange, moveOut } from './exchange.ts';
import { goodsLedger, goodsMailbox, type HandedGoods, partnerOf, unfinishedWith } from './goodsLedger.ts';
import { openExchanges } from './queries.ts';

/** Goods in one state as both phones show them. */
export interface ShownGoods extends Omit<HandedGoods, 'ItemTypeID'> {
  /** Nothing of what only the other van carries. */
  item: StockItem | undefined;
  ItemTypeID: number;
}

export class ItemExchangeController extends ExchangeController {
  readonly talk = new Talk<HandedGoods>(this, {
    messages: {
      takes: 'ConfirmExchange',
      rejects: 'RejectExchange',
      withdraws: 'CancelExchange',
      given: 'ExchangeSenderInformativeMessage',
      taken: 'ExchangeReceiverInformativeMessage',
      notTaken: 'rejectionByRecMsg',
      cancelled: 'canceledBySenMsg',
      withdrawn: 'exchangeWithdrawn',
      rejected: 'rejectionMsg',
    },
    name: () => this.firstName,
    total: () => this.countText(this.shown),
    event: 'ITEMEXCHANGE',
    keys: { button1: () => this.core.addPanel('store-mystock') },
    titlebar: (isSender) => talkTitle(this, isSender),
    forget: () => {
      this.partner = undefined;
    },
  });

  async initPanel(): Promise<unknown> {
    if (!(await this.data.transaction((tx) => this.#mayOpen(tx)))) return this.refuse('NoPrivilegeToAccess');
    const event = await this.sync.checkSyncEvent('BEFOREITEMEXCHANGE');
    if (!event.ok && event.mode === MUST_STOP) return this.refuse();
    if (!(await this.mayExchange())) return this.refuse();
    if (!(await this.readVan())) return this.refuse();
    this.openPage({ name: 'partners', titlebar: this.definition.titlebar });
    const first = await this.data.transaction((tx) => this.#underWay(tx));
    const kept = this.unsaved.takeUp();
    if (first) await this.#goOn(first);
    else if (kept) await this.goOnWith(kept);
    return true;
  }

  /** Whoever has lost the right meanwhile can still end what he has begun: else its goods would stay in no van. */
  async #mayOpen(tx: Transaction): Promise<boolean> {
    const mayBegin = await this.tolka.hasRight(tx, { makes: ['ITEMEXCHANGE'] }, this.isBegun);
    return mayBegin || (await this.#underWay(tx)) !== undefined;
  }

  async #underWay(tx: Transaction): Promise<ItemExchange | undefined> {
    const open = await openExchanges(this.app, tx);
    // What is in the van again can wait until the two meet.
    return open.find(({ ItemExchangeStatusID }) => ItemExchangeStatusID !== ExchangeStatus.withdrawn);
  }

  async #goOn(exchange: ItemExchange): Promise<void> {
    const ToOwnerID = partnerOf(exchange);
    const isSender = exchange.IsSender === 1;
    const party = isSender ? 'RecipientOwner' : 'TransferorOwner';
    this.partner = colleagueOf(this, ToOwnerID, {
      ToOwnerDescLan1: exchange[`${party}DescLan1`],
      ToOwnerDescLan2: exchange[`${party}DescLan2`],
      ToOwnerDescLan3: exchange[`${party}DescLan3`],
      ToOwnerDescLan4: exchange[`${party}DescLan4`],
    });
    this.talk.answer = isSender ? undefined : 'taken';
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
      await this.showItems();
    } else if (key === 'GoodsReceiving' && (await this.talk.isConnected())) await this.#talk(false);
  }

  #unfinished(partnerId: number): Promise<Unfinished<HandedGoods>> {
    return this.data.transaction((tx) => unfinishedWith(this.app, tx, partnerId));
  }

  /** From now on the two phones hear of each other. Of an offer that was noted just now his partner cannot have read anything. */
  async #talk(isSender: boolean, newOffer?: string): Promise<void> {
    const { app, own, partner, van } = this;
    const { ToOwnerID } = partner!;
    const StoreID = van.standing.owner?.StoreID ?? null;
    const unfinished = await this.#unfinished(ToOwnerID);
    const giver = isSender ? own : partner!;
    const mailbox = companyMailbox(app, goodsMailbox, {
      own: own.ToOwnerID,
      partner: ToOwnerID,
      storeID: StoreID ?? -1,
      giver: () => namesOf(giver),
    });
    const ledger = goodsLedger(app, { own, partner: partner!, StoreID });
    const { own: offers = [], taken } = unfinished;
    const before = offers.filter(({ id }) => id !== newOffer);
    const handshake = new Handshake({ ledger, mailbox }, { own: before, taken });
    for (const offer of offers) if (offer.id === newOffer) handshake.offer(offer);
    this.talk.begin(handshake, isSender, unfinished);
  }

  /** Both ask the company for news as long as they are here. */
  refreshIntervalPerSecound(): Promise<void> {
    return this.talk.turn();
  }

  // What is handed over -----------------------------------------------------------------------------------------------

  #lastShown: readonly ShownGoods[] = [];
  #lastLines: readonly HandedGoods[] = [];
  get shown(): readonly ShownGoods[] {
    const { lines } = this.talk;
    if (lines !== this.#lastLines) this.#list(lines);
    this.#lastLines = lines;
    return this.#lastShown;
  }
  #list(lines: readonly HandedGoods[]): void {
    const itemOf = (id: number) => this.van.items.find(({ ItemID }) => ItemID === id);
    this.#lastShown = lines.map((line) => ({ ...line, item: itemOf(line.ItemID) }));
  }
  countText(goods: readonly ShownGoods[]): string {
    return this.text('itemCount', new Set(goods.map(({ ItemID }) => ItemID)).size);
  }
  /** Each unit for itself: both must mean the same goods. */
  sumText(goods: readonly ShownGoods[]): string {
    const known = goods.flatMap(({ item, ItemQty }) => (item ? [{ ...item, ItemQty }] : []));
    return this.utils.unitSumText(known, ({ ItemQty }) => ItemQty);
  }
  /** What the van could still take with these goods in it. */
  get roomLeft(): number {
    const { owner, CurrentVanValue } = this.van.standing;
    const coming = this.shown.flatMap(({ item, ItemQty }) => (item ? [{ ...item, ItemQty }] : []));
    return (owner?.OwnerMaxStockVal ?? 0) - CurrentVanValue - loadValue(coming as never);
  }

  async send(): Promise<void> {
    const { app, asker, core, goods, tolka, vou } = this;
    const id = crypto.randomUUID();
    const record = this.record(id);
    if ((record.StoreID ?? -1) === -1) return core.showMessage('SomeDetailsNotFound');
    // Nothing is set aside for a colleague who cannot be reached.
    if (!(await this.talk.isConnected())) return;
    const lines = goods.entered;
    const isNoted = await tolka.saveDocument(async (tx, save) => {
      const numbered = await save.takeNumber(vou);
      await insertExchange(save, numbered, record, goodsOf(lines));
      await moveOut(app, tx, save, numbered, lines);
      const name = { type: numbered.VouTypeID, number: numbered.VouNumber, date: save.date };
      await asker.approvals.save(tx, name);
      this.unsaved.saved(tx);
      return true;
    });
    if (!isNoted) return;
    await this.#talk(true, id);
  }

  onTalkTap({ key }: KeyTap): Promise<void> {
    return this.talk.onTap(key);
  }

  async onBackButtonTap(): Promise<boolean> {
    if (this.page?.name !== 'talk') return false;
    await this.talk.back();
    return true;
  }
}
