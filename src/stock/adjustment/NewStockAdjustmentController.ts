/**
 * An adjustment that is being made: the salesman says of each item how much has left the van, or has turned up there, and in which state. He can
 * keep it as a draft, which changes nothing yet.
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { LangTag } from '../../core/locale/Locale.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import type { Right } from '../../core/product/privileges.ts';
import { DocumentSave } from '../../core/product/saveDocument.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { sql } from '../../data/sql.ts';
import type { ItemStatus } from '../../data/tables/stock.ts';
import { confirmDocument } from '../../documents/confirmDocument.ts';
import { GoodsPlaces } from '../../documents/GoodsPlaces.ts';
import {
  byName,
  byNumber,
  ItemList,
  type ItemOrder,
  itemsWithCode,
  listKeys,
} from '../../documents/ItemList.ts';
import { isNotTooMuch } from '../../documents/itemChecks.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { isToldOneByOne } from '../../documents/places.ts';
import { whyClosed } from '../../documents/saved/whyClosed.ts';
import { operation } from '../../documents/serials.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import { type PlacesOfItems, readVanPlaces, readVanSerials } from '../../documents/vanPlaces.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { Form } from '../../ui/form/Form.ts';
import type { Answer, EntryList, KeypadField, NewEntry } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import * as limits from '../document/limits.ts';
import { readStockItems, type StockItem } from '../document/queries.ts';
import stockTexts from '../document/texts.ts';
import { loadSize, loadValue } from '../document/writeLoad.ts';
import {
  AdjustedGoods,
  type AdjustedItem,
  type AdjustedLine,
  type AdjustedPlace,
  type AdjustmentDraft,
  type AdjustmentHeader,
  readDraft,
  Status,
  WAYS,
  type Way,
  writeAdjustment,
} from './adjustment.ts';
import texts from './texts.ts';

/** The draft that he goes on with; else it is a new one. */
interface NewStockAdjustmentConfig {
  /**
   * Counts only together with a number: without one a new adjustment is begun, and a number
   * without a type is looked up with type 0.
   */
  StockAdjustmentType?: number;
  StockAdjustmentNumber?: string;
}

/** What the van holds, and how it may be told. */
interface VanNow {
  /**
   * The part of what `#read` brings that `#offer` needs, both on opening and on each renewal.
   */
  items: readonly StockItem[];
  van: PlacesOfItems;
  states: readonly ItemStatus[];
  standing: limits.VanStanding;
  /** Numbered pieces, by the ids of their items. */
  pieces: ReadonlyMap<number, ReadonlySet<string>>;
}

/**
 * The id settles the order of states that share a sequence, so that it is the same each time.
 */
const STATES = sql<ItemStatus>`SELECT * FROM bfrdItemStatus ORDER BY ItemStatusSequence, ItemStatusID`;

/** The value of `StockAdjustmentRestrictions` with which nobody begins one. */
const NONE_NEW = 2;

const byStock: Pick<ItemOrder<StockItem>, 'name' | 'compare'> = {
  name: texts.byStock,
  compare: () => (a, b) => a.VanQty - b.VanQty,
};
const upwards = [byNumber, byName, byStock];
/**
 * Matched by index with `upwards`, so these names have to stay in the order number, name, stock.
 */
const downwards = [texts.byNumberDown, texts.byNameDown, texts.byStockDown].map((name, index) => ({
  name,
  // Swapping the two items turns the order round, so each comparison is written once.
  compare: (tag: LangTag) => (a: StockItem, b: StockItem) => upwards[index]!.compare(tag)(b, a),
}));
/**
 * An order's id is its place here: 0 to 2 go upwards, 3 to 5 downwards. One put in between would
 * shift the ids behind it.
 */
const orders: readonly ItemOrder<StockItem>[] = [...upwards, ...downwards].map((order, OrderID) => ({
  OrderID,
  ...order,
}));

const isAdjusted: Check<AdjustmentDraft> = ({ goods }) =>
  goods.places.length === 0 ? { message: 'stockAdjustmentItemsMessage' } : undefined;

/** Some may have been sold since the draft was kept. */
const isThere: Check<AdjustmentDraft> = ({ app: { core, utils }, goods: { missing } }) =>
  missing && {
    message: 'QtyOverVan',
    params: [
      `${utils.unitText(missing.item, missing.place.ExistQty) || 0} ${core.lan(missing.item, 'ItemName')}`,
    ],
  };

/** What a van may hold matters where it holds more afterwards. */
const whereMoreComes =
  (check: Check<limits.LoadDraft>): Check<AdjustmentDraft> =>
  (draft) =>
    draft.OrderStockValue > 0 || draft.OrderStockSize > 0 ? check(draft) : undefined;
/**
 * The sums are what comes in less what goes out. With 60 in and 50 out the value is 10 and the
 * checks run; with 50 in and 60 out it is -10, and they are skipped unless the size has grown.
 */
const vanLimits = [
  limits.isWithinStockValue,
  limits.isWithinVanSize,
  limits.isWithinCredit,
  limits.isWithinComprehensiveCredit,
].map(whereMoreComes);

/**
 * `initPanel` reads the van and builds goods, places, form and list; entering changes `goods`, and
 * the summary leads to `confirm`. As the van may change meanwhile, `#renew` rebuilds goods, places
 * and list around what was entered, so no other object should hold on to an older `goods`.
 */
export class NewStockAdjustmentController extends ScreenController<NewStockAdjustmentConfig> {
  readonly asker = new UserAsker(this.app);
  goods!: AdjustedGoods;
  places!: Record<Way, GoodsPlaces<StockItem>>;
  items!: ItemList<AdjustedItem, NewStockAdjustmentController>;
  form!: Form<AdjustmentHeader>;
  vou!: NumberedVoucher;
  van!: limits.VanStanding;
  isDraft = false;
  readonly moreOfSummary = new MoreKeys<NewStockAdjustmentController>(this, () => summaryActions);
  readonly unsaved = new UnsavedWork(this, {
    // `initPanel` takes the same three parts back from `takeUp`, so a change of shape here has to
    // be made there too.
    entered: () => ({ out: this.goods.out.kept, into: this.goods.into.kept, header: this.form.values }),
    // Of a draft he may have taken everything off.
    isMissed: (isChanged) => isChanged && (this.goods.entered.length > 0 || this.isDraft),
  });
  /** The van may hold something else than this screen was opened with. */
  #isOutdated = false;

  right = (): Right => ({ makes: ['STOCKADJUSTMENT'] });

  async initPanel({
    StockAdjustmentNumber,
    StockAdjustmentType = 0,
  }: NewStockAdjustmentConfig): Promise<unknown> {
    const kept = this.unsaved.takeUp();
    // An empty number counts as none, and a new adjustment is begun.
    const draft = StockAdjustmentNumber
      ? { VouTypeID: StockAdjustmentType, VouNumber: StockAdjustmentNumber }
      : undefined;
    // The setting stops new ones only: a draft that was begun before can still be finished.
    if (!draft && this.tolka.getSetting('StockAdjustmentRestrictions', 1) === NONE_NEW)
      return this.refuse('stockAdjustmentNewVoucherMessage');
    const read = await this.#read(draft);
    const { numbered, saved } = read;
    // Has to come before the question about the draft. Without a number `#read` does not look for
    // it, and `saved` would be missing for another reason than that it is closed.
    if (!numbered.ok) return this.refuse(numbered.message);
    // Entries kept for this draft go too, as there is nothing left to continue them in.
    if (draft && !saved) {
      await this.unsaved.forget();
      return this.refuse(...(await whyClosed(this.app, draft)));
    }
    this.isDraft = saved !== undefined;
    // A draft keeps the number it was saved under; the one just fetched serves new adjustments.
    this.vou = saved?.vou ?? numbered.vou;
    this.#offer(read);
    // Entries kept from an interrupted session come before those of the saved draft, on which they
    // build. The header below follows the same order.
    if (kept) for (const way of WAYS) this.goods[way].restore(kept[way]);
    else if (saved) this.goods.restore(saved.lines);
    this.form = new Form<AdjustmentHeader>(
      this,
      [
        { name: 'reason', type: 'text', label: texts.reason, isNullable: true },
        { name: 'LoadRefNumber', type: 'text', label: texts.reference, isNullable: true, isShort: true },
        { name: 'PaymentNote', type: 'text', label: texts.note, isNullable: true, isShort: true },
      ],
      kept?.header ?? saved?.header ?? { reason: null, LoadRefNumber: null, PaymentNote: null },
    );
    // Comes after `#offer`, as the keypad fields take their lists from `places`.
    this.items = this.#list();
    await this.items.load();
    this.openPage({ name: 'items', titlebar: this.definition.titlebar });
    return true;
  }

  refreshPanel(config: NewStockAdjustmentConfig): Promise<void> {
    // Type and number together say whether another document is asked for than the one that is
    // open.
    return this.unsaved.giveWay(config, (one) => [one.StockAdjustmentType, one.StockAdjustmentNumber]);
  }

  #read(draft?: DocumentName) {
    const { app, core, data, tolka } = this;
    // One transaction for everything, so that stock, places, states and pieces belong to the same
    // moment.
    return core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        // Stays first, because the stock items are read with these places.
        const van = await readVanPlaces(tx);
        const numbered = await tolka.getOwnerVou(tx, 'STOCKADJUSTMENT');
        // `saved` stays undefined for a new adjustment and on a renewal, which passes no draft:
        // there the entries come from memory.
        return {
          numbered,
          van,
          standing: await limits.readVanStanding(app, tx),
          items: await readStockItems(app, tx, van),
          states: await tx.getKept(STATES),
          pieces: await readVanSerials(tx),
          saved: draft && numbered.ok ? await readDraft(tx, draft, numbered.vou) : undefined,
        };
      }),
    );
  }

  #offer({ items, pieces, standing, states, van }: VanNow): void {
    const { tolka } = this;
    this.van = standing;
    // Starts without entries. Whoever calls this puts them back afterwards, from the draft or from
    // the goods before.
    this.goods = new AdjustedGoods(items, {
      van,
      states,
      usualOut: tolka.getSetting('DefaultStockAdjustmentOutStatus', 1),
      noBatch: tolka.getSetting('ItemBatchStaticValue', ''),
      onChange: this.unsaved.keep,
    });
    // Last, since the places are built around the new goods.
    this.#askPlaces(pieces);
  }

  /** Who is asked something answers that first. */
  async onPanelChange(): Promise<void> {
    // Nothing to renew while the screen is still being opened, or when it was refused.
    if (!this.items) return;
    this.#isOutdated = true;
    // With a question open the mark stays set, and `showSummary` or `confirm` catches up on it.
    if (!this.core.getActiveModal()) await this.#renew();
  }

  /** What was entered stays. What does not lie any more where that says, has to be told anew. */
  async #renew(): Promise<void> {
    // Makes a call cheap when nothing has changed, so each step that relies on the stock can begin
    // with one.
    if (!this.#isOutdated) return;
    // Cleared before reading, not after: a change that arrives during the read sets it again and
    // is not lost.
    this.#isOutdated = false;
    const read = await this.#read();
    // Taken before `#offer`, which replaces `this.goods`; afterwards the entries could not be
    // reached through it.
    const { into, out } = this.goods;
    this.#offer(read);
    this.goods.out.restore(out.kept);
    this.goods.into.restore(into.kept);
    // The old list holds on to the old goods and to the places made for them, so it cannot be
    // kept.
    this.items = this.#list();
    await this.items.load();
  }

  /**
   * The two ways share one asker. The pieces on the van are given to the incoming way alone, which
   * also asks for states.
   */
  #askPlaces(onVan: ReadonlyMap<number, ReadonlySet<string>>): void {
    const { asker, goods } = this;
    const common = { asker, operation: operation('Stock adjustment', 'تسوية مخزون') };
    this.places = {
      out: new GoodsPlaces(this, goods.out, { ...common, quantity: texts.out }),
      into: new GoodsPlaces(this, goods.into, {
        ...common,
        quantity: texts.into,
        onVan,
        comesInStates: true,
      }),
    };
  }

  // The items ---------------------------------------------------------------------------------------------------------

  #list(): ItemList<AdjustedItem, NewStockAdjustmentController> {
    // Caught once: the functions below go on using these goods, even after `this.goods` is
    // replaced.
    const { goods } = this;
    return new ItemList<AdjustedItem, NewStockAdjustmentController>(this, {
      all: () => goods.items,
      // An item may go both ways at once, as when 3 leave in one state and 2 come in another.
      isEntered: ({ into, out }) => out.ItemQty > 0 || into.ItemQty > 0,
      entered: () => goods.entered,
      keypad: { fieldList: [this.#field('out'), this.#field('into')] },
      orders: () => orders,
      row: (item) => ({
        quantity: this.changeOf(item),
        stock:
          item.VanQty > 0
            ? this.text(stockTexts.onVan, this.held(item, item.VanQty))
            : this.text(stockTexts.noneOnVan),
      }),
      figure: (entered) => [this.text(texts.adjusted), num(entered.length)],
      next: () => this.showSummary(),
      actions: () => itemActions,
    });
  }

  #field(way: Way): KeypadField<AdjustedItem> {
    // Only what leaves is bounded by the stock of the van, so the incoming field has no
    // `available`.
    const isOut = way === 'out';
    return {
      fieldData: way,
      fieldName: 'ItemQty',
      itemData: way,
      fieldType: 'unitQty',
      title: texts[way],
      ...(isOut && { available: ({ VanQty }: AdjustedItem) => VanQty }),
      confirm: (item: AdjustedItem, value: number) => this.confirmItemQty(way, item, value),
      list: sideOf(this.places[way].list(), way),
    };
  }

  /** What leaves the van and what comes into it are told apart by their signs. */
  changeOf({ into, out }: AdjustedItem): TemplateResult {
    const { utils } = this;
    // Both parts may show: 3 out and 2 in are told as − 3 and + 2, not as a difference of 1.
    return html`${out.ItemQty > 0 ? html`<span>− ${utils.unitCounts(out, out.ItemQty)}</span> ` : nothing}
      ${into.ItemQty > 0 ? html`<span>+ ${utils.unitCounts(into, into.ItemQty)}</span>` : nothing}`;
  }

  async confirmItemQty(way: Way, item: AdjustedItem, value: number): Promise<Answer> {
    const { app, asker, goods } = this;
    // With 10 on the van, 12 out is refused and the message says what is there; 12 in goes on to
    // the next check.
    if (way === 'out' && value > item.VanQty)
      return this.refuse('EnteredItems', this.held(item, item.VanQty));
    if (!(await agree([isNotTooMuch], { app, value }, asker))) return false;
    // Reached only after both checks, so a refused quantity leaves the earlier entry as it was.
    goods.enter(way, item, value);
    return true;
  }

  held(item: AdjustedItem, quantity: number): string {
    // Without the 0 a message about an item that the van lacks would have a gap.
    return this.utils.unitText(item, quantity) || '0';
  }

  // Scans -------------------------------------------------------------------------------------------------------------

  /** The number of a piece is read as well: on the keypad of its item it says which one is meant, elsewhere it leaves the van. */
  async readBarcode(code: string): Promise<void> {
    const { app, core, goods, items, places } = this;
    const { itemRecord: open, target } = items.keypad;
    // A question about places comes first: while one is open, the scan is offered to it alone.
    const asking = WAYS.find((way) => places[way].isAsking);
    // Codes of items go before numbers of pieces, so a code that could be both is read as that of
    // the item.
    const isItem = (await itemsWithCode(app, code, goods.items)).length > 0;
    if (asking) {
      // The code of an item is turned down here, as it does not answer the question.
      if (isItem || !(await places[asking].readSerials(code)))
        await core.showMessage('InvalidBarcode', [code]);
    } else if (isItem) await items.readBarcode(code);
    else if (open && isToldOneByOne(open)) {
      // The field's index is used as an index into `WAYS`, so the keypad's `fieldList` has to keep
      // the same order, out before into.
      const way = WAYS[target!.fieldIndex]!;
      await places[way].addPieces(open[way], code);
      // The piece has changed the quantity behind the field, which has to show the new one.
      items.keypad.resetFieldValue();
    } else {
      // Without an open item that is told piece by piece, the number itself has to lead to its
      // line on the van.
      const line = places.out.lineWith(code);
      if (!line) return items.refuseScan(code);
      await places.out.addPieces(line, code);
      items.keypad.seek = { record: goods.item(line.ItemID) };
    }
  }

  // The end -----------------------------------------------------------------------------------------------------------

  get draft(): Omit<AdjustmentDraft, 'status'> {
    const { app, form, goods, isDraft, van, vou } = this;
    // Positive where the van holds more afterwards, which is what the van limits ask about.
    const more = (measure: (lines: AdjustedGoods['into']['entered']) => number) =>
      measure(goods.into.entered) - measure(goods.out.entered);
    // Built anew on each call from the current goods, form and van. The status is missing, as each
    // caller sets its own.
    return {
      app,
      goods,
      header: form.values,
      isSaved: isDraft,
      van,
      vou,
      OrderStockValue: more(loadValue),
      OrderStockSize: more(loadSize),
    };
  }

  /** All that was entered has its state. */
  async #isComplete(): Promise<boolean> {
    const { places } = this;
    // What comes in is asked about only after all that leaves is settled; giving up the first
    // question ends both.
    return (await places.out.askAll()) && (await places.into.askAll());
  }

  async showSummary(): Promise<void> {
    // Renewing before the check lets places that no longer hold be asked for at once, not after
    // the summary has been shown.
    await this.#renew();
    if (await this.#isComplete())
      this.openPage({ name: 'summary', titlebar: { title: texts.summary, option3: 'barcode' } });
  }

  async onSummaryTap(tap: KeyTap): Promise<void> {
    if (tap.key === 'Confirm') await this.confirm(Status.confirmed);
    else if (tap.key === 'Save') await this.confirm(Status.draft);
    else await this.moreOfSummary.tap(tap);
  }
  onChangeNewStockAdjustmentListTap(change: LabelChange): void {
    // The form takes the change first, because what is kept is read from its values.
    this.form.onChange(change);
    this.unsaved.keep();
  }
  onPlaceTap({ record }: RecordTap<AdjustedPlace>): unknown {
    return this.items.keypad.show(record.item);
  }

  async confirm(status: AdjustmentDraft['status']): Promise<void> {
    // The van may have changed while the summary was open, and the checks below need its present
    // stock.
    await this.#renew();
    if (!(await this.#isComplete())) return;
    const { asker, isDraft, vou } = this;
    // Put together after the renewal, which replaces `goods`; an earlier copy would save the old
    // ones.
    const draft: AdjustmentDraft = { ...this.draft, status };
    const items = this.text('itemCount', draft.goods.entered.length);
    // A draft changes no stock, so it is saved without the van limits and without a question.
    const isLast = status === Status.confirmed;
    const saved = await confirmDocument<AdjustmentDraft>(this, {
      vou,
      asker,
      facts: draft,
      // Replaces the standing in `draft`, which was read before the user answered.
      readAgain: async (tx) => ({ van: await limits.readVanStanding(this.app, tx) }),
      menuCode: 'store-stockadjustment',
      // A draft has its number already.
      ...(isDraft && { isNumbered: true }),
      total: () => items,
      checks: [isAdjusted, isThere, ...(isLast ? vanLimits : [])],
      question: isLast ? { message: 'ConfirmStockAdjustment', params: [items] } : 'none',
      write: (tx, save, document) => {
        // Set before writing. If nothing is saved in the end, the `#renew` below then really reads
        // again and does not return at once.
        this.#isOutdated = true;
        return writeAdjustment(tx, save, draft, document);
      },
    });
    // What has kept it from being saved is seen.
    if (!saved) await this.#renew();
  }

  async printDraft(): Promise<void> {
    const { app, core, tolka, vou } = this;
    // Goes before the privilege: a printed draft needs its places and states just as a saved one
    // does.
    if (!(await this.#isComplete())) return;
    if (!(await tolka.getVouPri('STOCKADJUSTMENT', tolka.VouPrivilegPrintDraft)))
      return core.showMessage('NoPrivilegeToAccess');
    const record = {
      VoucherCode: 'STOCKADJUSTMENT',
      VoucherType: vou.VouTypeID,
      VoucherNumber: vou.VouNumber,
    };
    // Printed through the same `writeAdjustment` as a saved one, with the status of a draft and no
    // signatures.
    const draft: AdjustmentDraft = { ...this.draft, status: Status.draft };
    await app.printing.printDraft(record, (tx) =>
      writeAdjustment(tx, new DocumentSave(app, tx), draft, { vou, signed: {} }),
    );
  }

  async clear(): Promise<void> {
    const { core, goods, items } = this;
    // Anything but a clear yes, such as closing the question, keeps the entries.
    if ((await core.showConfirmMessage('stockAdjustmentCancellationDraftMessage')) !== true) return;
    // Both ways are emptied before the list starts again, so it finds no entries. `isDraft` stays,
    // so an emptied draft still counts as changed.
    for (const way of WAYS) goods[way].clear();
    await items.startAgain();
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}

/** The lists of a keypad's field are about one way; its rows have both. */
function sideOf({ feature, ...lists }: EntryList<AdjustedLine>, way: Way): EntryList<AdjustedItem> {
  // `feature` is no list and is passed on as it is. Each of the others gets its handlers wrapped.
  const sided = Object.entries(lists).map(([type, handlers]) => [
    type,
    {
      ...handlers,
      // The keypad hands over the whole item, while the handlers know lines: for `out` they get
      // `item.out`, with the rest of the entry unchanged. `add` is set only where the list has it.
      confirm: (item: AdjustedItem, ...entry: [number, number, boolean]) =>
        handlers.confirm(item[way], ...entry),
      ...(handlers.add && { add: (item: AdjustedItem, entry: NewEntry) => handlers.add!(item[way], entry) }),
    },
  ]);
  return { feature, ...Object.fromEntries(sided) };
}

const keys = listKeys<NewStockAdjustmentController>(({ items }) => items);

const itemActions: readonly ScreenAction<NewStockAdjustmentController>[] = [
  keys.entered,
  keys.categories,
  keys.orderBy,
  {
    key: 'Cancel',
    icon: 'undo',
    text: stockTexts.reset,
    // Offered once there is something to take back.
    isOffered: ({ goods }) => goods.entered.length > 0,
    tap: (screen) => screen.clear(),
  },
];
/**
 * Save and Confirm are missing here because `onSummaryTap` handles them itself and passes the
 * other keys on.
 */
const summaryActions: readonly ScreenAction<NewStockAdjustmentController>[] = [
  { key: 'DraftNew', icon: 'print', text: stockTexts.draft, tap: (screen) => screen.printDraft() },
];
