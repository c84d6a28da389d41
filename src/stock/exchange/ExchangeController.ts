/**
 * The goods of an exchange are entered alike, whether the colleague stands beside him or gets them through the company: what goes, in which
 * state, and all of it once more. How it is sent is the matter of the screen.
 */
import { type InLanguages, namesFrom } from '../../base/names.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { DocumentSave } from '../../core/product/saveDocument.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { normalPack } from '../../core/utils/units.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import {
  type ExchangePartner,
  ExchangeStatus,
  type ItemExchangeLine,
} from '../../data/tables/itemExchanges.ts';
import { SOUND } from '../../data/tables/stock.ts';
import type { Goods, GoodsPlace, KeptGoods } from '../../documents/Goods.ts';
import { GoodsPlaces } from '../../documents/GoodsPlaces.ts';
import { colleagueSearch, talkTitle } from '../../documents/handshake/talkParts.ts';
import words from '../../documents/handshake/texts.ts';
import { ItemList, itemsWithCode, listKeys } from '../../documents/ItemList.ts';
import { isNotTooMuch } from '../../documents/itemChecks.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { isToldOneByOne } from '../../documents/places.ts';
import { operation } from '../../documents/serials.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import type { Figures } from '../../ui/access-card/Approvals.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { Form } from '../../ui/form/Form.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { StockItem } from '../document/queries.ts';
import { stockOrders } from '../document/stockOrders.ts';
import stockTexts from '../document/texts.ts';
import {
  AutoAdjustment,
  type Colleague,
  type ExchangeHeader,
  type ExchangeLine,
  type ExchangeRecord,
  type ExchangeTerms,
  exchangedGoods,
  fitsVan,
  goodsOf,
  insertExchange,
  mostAt,
  type Shortage,
  shortagesOf,
} from './exchange.ts';
import { type ExchangeData, readExchange } from './queries.ts';
import texts from './texts.ts';

/** What is to be sent, for the checks before it. */
interface ExchangeDraft {
  /**
   * The whole screen is handed over, so that a check can read its terms and settings and put item
   * names into its message.
   */
  screen: ExchangeController;
  lines: readonly ExchangeLine[];
  shortages: readonly Shortage[];
}

/**
 * A check gives undefined when nothing stands in the way, and a message otherwise.
 */
const isEntered: Check<ExchangeDraft> = ({ lines }) =>
  lines.length === 0 ? { message: 'EnterQty' } : undefined;

/** The state of one place may have been entered before that of another. */
const isHeld: Check<ExchangeDraft> = ({ lines, screen }) => {
  // Two limits count here: the total of the line against the van, and each place against what
  // `mostAt` grants it under the current terms. A total that fits can still fail on one place.
  const short = lines.find(
    (line) =>
      line.ItemQty > line.VanQty ||
      line.places.some((place) => place.ItemQty > mostAt(line, place, screen.terms)),
  );
  // When no line is short, `find` gives undefined, which is passed on and means that the check
  // holds.
  return short && { message: 'QtyNotEnough', params: [screen.lan(short, 'ItemName')] };
};

/**
 * He is asked once, and only the item of the first shortage is named, however many there are.
 * Without a shortage `first` is undefined and nothing is asked.
 */
const mayAdjust: Check<ExchangeDraft> = ({ screen, shortages: [first] }) =>
  first && { message: 'proceedAutoAdj', isQuestion: true, params: [screen.lan(first.line, 'ItemName')] };

/** What a supervisor allows: so much of each item in each state, or less. */
function quantities(
  goods: readonly Pick<ItemExchangeLine, 'ItemID' | 'ItemStatusID' | 'ItemQty'>[],
): Figures {
  // Places of the same item in the same state, such as two batches, fall under one name and are
  // added up: 3 and 2 of item 7 in state 0 become `7/0: 5`.
  const figures: Record<string, number> = {};
  for (const { ItemID, ItemQty, ItemStatusID } of goods) {
    const name = `${ItemID}/${ItemStatusID}`;
    figures[name] = (figures[name] ?? 0) + ItemQty;
  }
  return figures;
}

/**
 * This applies only where the terms say `approved`. The approval covers what is lacking and not
 * what was entered: with 10 entered in a state and a lack of 4, it is for 4.
 */
const isAdjustmentAllowed: Check<ExchangeDraft> = ({ screen, shortages }) =>
  shortages.length > 0 && screen.terms.adjusts === AutoAdjustment.approved
    ? {
        message: 'ALLOWAUTOADJ',
        approval: 'ALLOWAUTOADJ',
        covers: quantities(
          shortages.map(({ lack, line, place }) => ({
            ItemID: line.ItemID,
            ItemStatusID: place.ItemStatusID,
            ItemQty: lack,
          })),
        ),
        details: { ACCustomField9: JSON.stringify(screen.proposal(shortages)) },
      }
    : undefined;

/** The value of `ItemExchangeMode` with which a supervisor allows each exchange. */
const APPROVED = 3;

/**
 * This approval covers all the goods of the exchange and not just a shortage, and it tells the
 * supervisor the total of pieces over all lines. It is asked for at `Send`, while the one for an
 * adjustment is asked for before the summary as well.
 */
const isExchangeAllowed: Check<ExchangeDraft> = ({ lines, screen }) =>
  screen.tolka.getSetting('ItemExchangeMode', 1) === APPROVED
    ? {
        message: 'ALLWITEMXCHANGE',
        approval: 'ALLWITEMXCHANGE',
        covers: quantities(goodsOf(lines)),
        details: {
          ACCustomField4: screen.core.getIntSetting('HHUserID', 0),
          ACCustomField8: lines.reduce((sum, { ItemQty }) => sum + ItemQty, 0),
          ACCustomField9: JSON.stringify(screen.describe(lines)),
        },
      }
    : undefined;

/** What a killed app has left of an exchange that was not sent. */
export interface EnteredExchange {
  /**
   * Only the id is kept. `goOnWith` looks the colleague up again among those the van was last read
   * with.
   */
  partnerId: number | undefined;
  /**
   * The adjustment mode is kept with the goods, so that the exchange goes on under the mode it was
   * begun with, even if the setting reads differently by then.
   */
  adjusts: number;
  goods: KeptGoods;
  header: ExchangeHeader;
}

/**
 * Holds the state of one exchange and the steps that both ways of sending share; a subclass adds
 * `send`. The fields marked with `!` are empty at first: `readVan` sets `van` and `vou`,
 * `showItems` makes the form, and `#offer` makes `terms`, `goods`, `places` and `items`. These
 * four belong together and are replaced together, so none of them should be held on to across a
 * fresh reading of the van.
 */
export abstract class ExchangeController<Config extends object = object> extends ScreenController<Config> {
  readonly asker = new UserAsker(this.app);
  readonly ToOwnersData = new RecordStore<ExchangePartner>();
  /** With whom he exchanges goods. */
  partner: ExchangePartner | undefined;
  /**
   * Replaced as a whole by each `readVan`; the goods on the screen follow only when `#offer` runs
   * after it.
   */
  van!: ExchangeData;
  vou!: NumberedVoucher;
  terms!: ExchangeTerms;
  goods!: Goods<StockItem>;
  places!: GoodsPlaces<StockItem>;
  items!: ItemList<ExchangeLine, ExchangeController>;
  form!: Form<ExchangeHeader>;
  /**
   * Both functions read the current fields when they are called, since `goods`, `terms` and `form`
   * are replaced during the life of the screen.
   */
  readonly unsaved = new UnsavedWork<EnteredExchange>(this, {
    entered: () => this.entries,
    isMissed: () => this.goods.entered.length > 0,
  });
  /**
   * The actions are given by a function because `summaryActions` is declared below the class.
   */
  readonly moreOfSummary = new MoreKeys<ExchangeController>(this, () => summaryActions);

  /** Sends what was entered, when nothing stands in the way any more. */
  abstract send(): Promise<unknown>;

  /** At a counter goods are exchanged in an open working day. Where there is none, he knows why. */
  async mayExchange(): Promise<boolean> {
    // On a device other than a desktop this is true without a look at the working day.
    return this.core.deviceType !== 'Desktop' || this.tolka.isInWorkingDay();
  }

  /** What is in the van now. False when he cannot exchange anything, which he knows. */
  async readVan(): Promise<boolean> {
    // Items, colleagues and the voucher number come out of one transaction. When no number can be
    // given, he is told why, and `vou` and the list of colleagues stay as they were.
    const { app, core, data } = this;
    this.van = await core.busy('LoadingItem', () => data.transaction((tx) => readExchange(app, tx)));
    const { colleagues, numbered } = this.van;
    if (!numbered.ok) {
      await core.showMessage(numbered.message);
      return false;
    }
    this.vou = numbered.vou;
    this.ToOwnersData.load([...colleagues]);
    return true;
  }

  /**
   * The owner's names are put under the names that a colleague's record uses, so that giver and
   * taker have the same shape in the record and in what a supervisor sees.
   */
  get own(): Colleague {
    const { owner } = this.van.standing;
    return {
      ToOwnerID: this.van.ownerId,
      ...namesFrom(owner, 'OwnerDesc', 'ToOwnerDesc'),
    };
  }
  get partnerName(): string {
    return this.partner ? this.lan(this.partner, 'ToOwnerDesc') : '';
  }
  /** As one speaks of him. */
  get firstName(): string {
    // `split` gives at least one part, so this is an empty text as long as no colleague is chosen.
    // "Sami Haddad" becomes "Sami".
    return this.partnerName.split(' ')[0]!;
  }

  /**
   * The choice has to be made before the goods are offered, because `#offer` takes the state that
   * the colleague accepts from `partner`.
   */
  onToOwnerListTap({ record }: RecordTap<ExchangePartner>): void {
    this.partner = record;
  }

  geTitlebarSearchData(text: string): void {
    this.ToOwnersData.clearFilter(true);
    this.ToOwnersData.search(colleagueSearch(text));
  }

  // What goes -------------------------------------------------------------------------------------------------------

  /** Begins afresh, with nothing of an exchange before. */
  async showItems(
    adjusts = this.tolka.getSetting('AllowAutoAdjustment', AutoAdjustment.never),
  ): Promise<void> {
    const { asker } = this;
    // If the van cannot be read for an exchange, the page stays where it is and no goods are
    // offered.
    if (!(await this.readVan())) return;
    // Each exchange is allowed by itself.
    asker.approvals.restore();
    // The form starts with nulls each time. An exchange that is gone on with gets its header only
    // afterwards, in `goOnWith`.
    this.form = new Form<ExchangeHeader>(
      this,
      [
        { name: 'RefNo', type: 'text', label: texts.reference, isNullable: true, isShort: true },
        { name: 'Note', type: 'text', label: texts.note, isNullable: true, isShort: true },
      ],
      { Note: null, RefNo: null },
    );
    // The list of items has to exist and be loaded before the page that shows it opens.
    await this.#offer(adjusts);
    this.openPage({
      name: 'items',
      titlebar: talkTitle(this, true),
      confirmContainer: () => this.#mayLeave(),
    });
  }

  /**
   * `terms`, `goods` and `form` must exist here, so it can be read only after `showItems` has
   * built them.
   */
  get entries(): EnteredExchange {
    const { form, goods, partner, terms } = this;
    return {
      partnerId: partner?.ToOwnerID,
      adjusts: terms.adjusts,
      goods: goods.kept,
      header: form.values,
    };
  }
  async goOnWith({ adjusts, goods, header, partnerId }: EnteredExchange): Promise<void> {
    // The colleagues must have been loaded by `readVan` before this. If the colleague is no longer
    // among them, nothing is opened and nothing is restored.
    this.partner = this.ToOwnersData.allRows.find(({ ToOwnerID }) => ToOwnerID === partnerId);
    if (!this.partner) return;
    // `showItems` makes empty goods and an empty form, so what was kept can only be put back after
    // it. The other way round it would be lost.
    await this.showItems(adjusts);
    this.goods.restore(goods);
    Object.assign(this.form.values, header);
  }
  /** Whoever goes back to choose a colleague begins afresh. */
  async #mayLeave(): Promise<boolean> {
    // If he does not want to give up what he entered, the page stays and the kept work is not
    // touched. It is cleared only once he agrees.
    if (!(await this.unsaved.mayGiveUp())) return false;
    this.unsaved.clear();
    return true;
  }

  /** What was entered stays. What the van does not hold any more he is told before he sends it. */
  async onPanelChange(): Promise<void> {
    // The van is read on every page, and this has to come first in the condition. Only the two
    // pages that show entered goods need them built anew.
    if (!(await this.readVan()) || !['items', 'summary'].includes(this.page?.name ?? '')) return;
    // The keypad belongs to the list that `#offer` is about to replace, so it is closed while that
    // list is still at hand.
    this.items.keypad.close();
    // Both arguments are read from the old terms and goods before `#offer` puts new ones in their
    // place. That is how the entries survive.
    await this.#offer(this.terms.adjusts, this.goods.kept);
  }

  /**
   * Builds all that depends on what the van holds, in the order of need: the terms, the goods
   * under these terms, the places of the goods, and last the list that shows them.
   */
  async #offer(adjusts: number, kept: KeptGoods = []): Promise<void> {
    const { asker, tolka } = this;
    const { items, states, van } = this.van;
    // A colleague without a state of his own leaves `accepted` undefined, and `#usualState` then
    // falls back on the setting. State 0 counts as a state and is kept.
    this.terms = {
      adjusts,
      states,
      van,
      accepted: this.partner?.ToOwnerItemStatusID ?? undefined,
      noBatch: tolka.getSetting('ItemBatchStaticValue', ''),
    };
    // Items of which the van holds nothing are not offered at all.
    const held = items.filter(({ VanQty }) => VanQty > 0);
    // Each change of the goods is kept for the case that the app is killed, and the screen is
    // drawn again.
    this.goods = exchangedGoods(held, this.terms, () => {
      this.unsaved.keep();
      this.core.redraw();
    });
    this.goods.restore(kept);
    this.places = new GoodsPlaces(this, this.goods, {
      asker,
      quantity: texts.given,
      operation: operation('Goods exchange', 'تبادل بضاعة'),
      checks: [isNotTooMuch, fitsVan(() => this.terms)],
    });
    // `#list` takes `goods` and `places` as they are at this moment, so it must come after both,
    // and new goods need a new list.
    this.items = this.#list();
    await this.items.load();
  }

  #list(): ItemList<ExchangeLine, ExchangeController> {
    const { goods, places, utils } = this;
    return new ItemList<ExchangeLine, ExchangeController>(this, {
      all: () => goods.lines,
      isEntered: ({ ItemQty }) => ItemQty > 0,
      entered: () => goods.entered,
      keypad: {
        fieldList: [
          places.field({
            focusUnitFieldName: 'DefaultUnloadUnitID',
            available: ({ VanQty }) => VanQty,
            confirm: this.confirmItemQty,
          }),
        ],
      },
      orders: () => stockOrders,
      firstOrder: 1,
      // The row shows what would be left: with 38 in the van and 24 entered it says 14 in the
      // units of the item. When nothing is left the unit text is empty, and '0' stands there.
      row: (line) => ({
        quantity: utils.unitCounts(line, line.ItemQty),
        stock: this.text(stockTexts.onVan, utils.unitText(line, line.VanQty - line.ItemQty) || '0'),
      }),
      open: (line) => this.openKeypad(line),
      step: (line, way) => this.step(line, way),
      figure: (entered) => [this.text(words.youGive), num(entered.length)],
      next: () => this.showSummary(),
      actions: () => itemActions,
    });
  }

  /** Why an item cannot go to this colleague. */
  refusalOf(_line: ExchangeLine): readonly unknown[] | undefined {
    // Nothing is refused here; a subclass may override it. What it returns fills the message
    // `itemCantSend`, and even an empty array refuses, since only undefined lets the item go.
    return undefined;
  }
  /**
   * Both ways of entering from the list, the keypad and the step, ask this first.
   */
  async #mayGo(line: ExchangeLine): Promise<boolean> {
    const refusal = this.refusalOf(line);
    if (refusal) await this.core.showMessage('itemCantSend', refusal);
    return refusal === undefined;
  }

  async openKeypad(line: ExchangeLine): Promise<unknown> {
    return (await this.#mayGo(line)) && this.items.keypad.show(line);
  }

  /** The state that his colleague takes, or the one that the company exchanges. */
  get #usualState(): number {
    // The colleague's state comes first, then the setting, then a default: -1 where nothing is
    // adjusted, and 0 otherwise.
    const { accepted, adjusts } = this.terms;
    // Where anything can go as damaged, all that is said of no state is sound.
    const usual = adjusts === AutoAdjustment.never ? -1 : 0;
    return accepted ?? this.tolka.getSetting('DefaultExchangeStatus', usual);
  }
  #usualPlace(line: ExchangeLine): GoodsPlace | undefined {
    // Goods that are told piece by piece have no usual place, because a bare quantity does not say
    // which pieces are meant.
    const isUsual = ({ ItemStatusID }: GoodsPlace) => ItemStatusID === this.#usualState;
    return isToldOneByOne(line) ? undefined : line.places.find(isUsual);
  }

  /** One pack more or less. */
  async step(line: ExchangeLine, way: 1 | -1): Promise<unknown> {
    if (!(await this.#mayGo(line))) return false;
    // The change is signed and in pieces: with a pack of 12, one step down is -12.
    const change = way * normalPack(line, line.DefaultUnloadUnitID);
    const place = this.#usualPlace(line);
    // Without a usual place the step changes the total of the line, and `confirmItemQty` checks
    // its limits. With one, only that place changes, and a step below zero does nothing: 5 pieces
    // less a pack of 12 would be -7.
    if (!place) return this.confirmItemQty(line, line.ItemQty + change);
    return place.ItemQty + change >= 0 && this.places.enter(line, place, place.ItemQty + change);
  }

  /** Who types a quantity means the goods that he has spoken of, else those in the usual state, as long as there are enough. */
  async confirmItemQty(line: ExchangeLine, value: number): Promise<Answer> {
    const { app, asker, goods, places, terms } = this;
    // `value` is the new total of the line and not a change to it. It has to lie between 0 and
    // what the van holds.
    if (value < 0) return false;
    if (value > line.VanQty) return this.refuse('OverCurrentQty', this.utils.unitText(line, line.VanQty));
    // Places with a quantity are those he has spoken of. If there is exactly one, or the item has
    // just one place, the total can only mean that one; otherwise the usual place is tried.
    const told = line.places.filter(({ ItemQty }) => ItemQty > 0);
    const [only] = told.length > 0 ? told : line.places;
    const isOnly = told.length === 1 || line.places.length === 1;
    const place = isOnly && !isToldOneByOne(line) ? only : this.#usualPlace(line);
    // The total goes to one place only if no other place has an entry and it fits there. With
    // nothing entered and 4 possible in the usual state, 3 goes to that place, while 6 is entered
    // for the line without a state.
    if (place && (isOnly || told.length === 0) && value <= mostAt(line, place, terms))
      return places.enter(line, place, value);
    if (!(await agree([isNotTooMuch], { app, value }, asker))) return false;
    // Which places this total comes from is left open here; `showSummary` has `askAll` run before
    // the goods are looked at again.
    goods.enter(line, { ItemQty: value });
    return true;
  }

  /** The number of a piece is read as well. */
  async readBarcode(code: string): Promise<void> {
    const { app, core, goods, items, page, places } = this;
    // A code is tried as the number of a piece while places are being asked for, on whichever
    // page, or when no listed item has it. `places` is still empty before the goods are offered,
    // hence the `?.`.
    if (
      places?.isAsking ||
      (page?.name === 'items' && !(await itemsWithCode(app, code, goods.lines)).length)
    ) {
      if (!(await places.readSerials(code, items.keypad))) await core.showMessage('InvalidBarcode', [code]);
    } else if (page?.name === 'items') await items.readBarcode(code);
  }

  // All of it once more ---------------------------------------------------------------------------------------------

  get draft(): ExchangeDraft {
    // Worked out anew at each reading, so a draft held in a variable does not follow later
    // entries.
    const lines = this.goods.entered;
    return { screen: this as unknown as ExchangeController, lines, shortages: shortagesOf(lines) };
  }

  async showSummary(): Promise<void> {
    const { asker, draft, places } = this;
    // An empty exchange is turned away before he is asked for the places of anything.
    if (!(await agree([isEntered], draft, asker)) || !(await places.askAll())) return;
    // `askAll` may have changed the goods, so `this.draft` is read again; the `draft` from above
    // still has the lines and shortages from before the questions.
    if (!(await agree([isHeld, mayAdjust, isAdjustmentAllowed], this.draft, asker))) return;
    this.openPage({ name: 'summary', titlebar: talkTitle(this, true) });
  }

  onSummaryChange(change: LabelChange): void {
    this.form.onChange(change);
    this.unsaved.keep();
  }

  async onItemSummaryLabelTap(tap: KeyTap): Promise<void> {
    if (tap.key !== 'Send') return void (await this.moreOfSummary.tap(tap));
    const { asker, draft } = this;
    // The checks run again because the van may have been read anew while the summary was open. The
    // question whether to adjust is not repeated, as he answered it on the way here.
    if (await agree([isEntered, isHeld, isAdjustmentAllowed, isExchangeAllowed], draft, asker))
      await this.send();
  }

  /** What is said of the whole. Both phones know it by the id, where no company stands between them. */
  record(id = ''): ExchangeRecord {
    // A colleague must have been chosen, as the taker is taken for granted. The id is left out for
    // a draft on paper.
    const { form, own, partner, van } = this;
    return {
      id,
      status: ExchangeStatus.offered,
      ...form.values,
      giver: own,
      taker: partner!,
      isSender: true,
      StoreID: van.standing.owner?.StoreID ?? null,
    };
  }

  async printDraft(): Promise<void> {
    const { app, core, goods, tolka, vou } = this;
    if (!(await tolka.getVouPri('ITEMEXCHANGE', tolka.VouPrivilegPrintDraft)))
      return core.showMessage('NoPrivilegeToAccess');
    const name = { VoucherCode: 'ITEMEXCHANGE', VoucherType: vou.VouTypeID, VoucherNumber: vou.VouNumber };
    // The draft goes through the same `insertExchange` with the goods as they stand now, inside
    // the transaction that the printing hands in.
    await app.printing.printDraft(name, (tx) =>
      insertExchange(new DocumentSave(app, tx), vou, this.record(), goodsOf(goods.entered)),
    );
  }

  // What a supervisor sees ------------------------------------------------------------------------------------------

  describe(lines: readonly ExchangeLine[]): object {
    // Places without a quantity are left out, so an item appears once for each place from which
    // something goes.
    const { own, partner } = this;
    return {
      SenderNumber: own.ToOwnerID,
      ...namesFrom(own, 'ToOwnerDesc', 'senderDesc'),
      ReceiverNumber: partner?.ToOwnerID,
      ...namesFrom(partner, 'ToOwnerDesc', 'receiverDesc'),
      items: lines.flatMap((line) =>
        line.places.filter(({ ItemQty }) => ItemQty > 0).map((place) => seen(line, place, place.ItemQty)),
      ),
    };
  }

  /** Goods that change their state: 1 comes into one, and 0 leaves the sound ones. */
  proposal(shortages: readonly Shortage[]): object {
    const { core, utils, van, vou } = this;
    // Each shortage gives two entries of the same quantity. A lack of 3 in state 2 is 3 coming
    // into state 2 and 3 leaving the sound ones. If the van's states do not include the sound one,
    // only the first entry is given.
    const sound = van.states.find(({ ItemStatusID }) => ItemStatusID === SOUND);
    return {
      ...Object.fromEntries([1, 2, 3, 4].map((n) => [`VouStatusLan${n}`, 'Confirmed'])),
      ...namesFrom(this.own, 'ToOwnerDesc', 'HHUserDesc'),
      VoucherNumber: vou.VouNumber,
      VoucherDate: utils.toLocalizationString(core.getDate()),
      items: shortages.flatMap(({ lack, line, place }) => [
        { ...seen(line, place, lack), adjustmentType: 1 },
        ...(sound ? [{ ...seen(line, sound, lack), adjustmentType: 0 }] : []),
      ]),
    };
  }
}

/**
 * The shape that a place of the goods and a state of the van have in common, so that `seen` takes
 * either.
 */
type State = { ItemStatusID: number } & Partial<InLanguages<'ItemStatusDesc'>>;
/**
 * The quantity is passed in because it differs by use: what is given from a place, or what is
 * lacking there. The pack sizes go along so that pieces can be read as units.
 */
const seen = (line: ExchangeLine, state: State, ItemQty: number): object => ({
  ItemID: line.ItemID,
  ItemNumber: line.ItemNumber,
  ItemQty,
  ...namesFrom(line, 'ItemName'),
  NumberOfUnits: line.NumberOfUnits,
  ItemPackSize12: line.ItemPackSize12,
  ItemPackSize23: line.ItemPackSize23,
  ItemPackSize34: line.ItemPackSize34,
  ItemStatusID: state.ItemStatusID,
  ...namesFrom(state, 'ItemStatusDesc'),
});

/**
 * The list is looked up through the screen at each use, since `#offer` replaces it.
 */
const keys = listKeys<ExchangeController>(({ items }) => items);

const itemActions: readonly ScreenAction<ExchangeController>[] = [
  keys.entered,
  keys.categories,
  keys.orderBy,
  {
    key: 'Reset',
    icon: 'undo',
    text: stockTexts.reset,
    // The key is there only while something is entered.
    isOffered: ({ goods }) => goods.entered.length > 0,
    // The goods are emptied first, so that the list starts again from lines without quantities.
    async tap({ goods, items }) {
      goods.clear();
      await items.startAgain();
    },
  },
];
const summaryActions: readonly ScreenAction<ExchangeController>[] = [
  { key: 'Print', icon: 'print', text: stockTexts.draft, tap: (screen) => screen.printDraft() },
];
