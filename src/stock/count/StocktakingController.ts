/**
 * The salesman counts his van: first he says for whom and why, then he goes through the goods, looks at what differs, and confirms. In some
 * companies he pays for what is missing; there each state of the goods is counted apart, and some of them go back to the warehouse at once.
 */
import { grouped } from '../../base/arrays.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { UnitNumber } from '../../core/utils/units.ts';
import { normalPack } from '../../core/utils/units.ts';
import type { Owner } from '../../data/tables/owner.ts';
import { confirmDocument, type DocumentPlan } from '../../documents/confirmDocument.ts';
import { ItemList, itemsWithCode } from '../../documents/ItemList.ts';
import { showItemPicture } from '../../documents/itemPicture.ts';
import { MoreKeys } from '../../documents/MoreKeys.ts';
import { isToldOneByOne } from '../../documents/places.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { Form } from '../../ui/form/Form.ts';
import type { Answer, EntryList, KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { stockOrders } from '../document/stockOrders.ts';
import type { Count, CountedPlace, CountField, CountLine, KeptCount } from './Count.ts';
import { CountSummary } from './CountSummary.ts';
import { countActions, summaryActions } from './countActions.ts';
import { countChecks, withWeight } from './countChecks.ts';
import { type SettlingMode, settlingMode } from './modes.ts';
import { readAddress, readCount } from './queries.ts';
import texts from './texts.ts';
import {
  type CountDraft,
  type CountHeader,
  type MadeInvoice,
  shortagesOf,
  writeCount,
} from './writeCount.ts';

/** The value of `BarcodeCounting` with which each scan adds a unit. */
const SCANS_COUNT = 1;
/**
 * Shared by the field and by the check in `#begin`, which opens the list of reasons by this key
 * when none has been chosen.
 */
const SELECT_REASON = { key: 'SelectReason' } as const;

/** The units in which plus and minus count, by `StocktakingDefaultUnit`, for goods and for the pieces of those by weight. */
const startUnits: Readonly<Record<number, readonly [keyof CountLine & string, keyof CountLine & string]>> = {
  1: ['ItemUnitID1', 'ItemCWUnitID1'],
  2: ['DefaultLoadUnitID', 'ItemCWDefaultLoadUnitID'],
  3: ['DefaultSalesUnit', 'ItemCWDefaultSellUnitID'],
};

/**
 * The pages follow one another: address, goods, summary. The count itself lives in `count`, and
 * the pages are views of it. When data changes, a new count is read and what was entered is
 * carried over by `#renew`, so nothing should hold on to a line or a place beyond that.
 */
export class StocktakingController extends ScreenController {
  readonly asker = new UserAsker(this.app);
  /**
   * Set in `initPanel` and replaced as a whole by `#renew`. Read it from here each time instead of
   * keeping it.
   */
  count!: Count;
  /** Nothing where the count changes nothing. */
  mode: SettlingMode | undefined;
  owner: Owner | undefined;
  /** The customer that pays for what is missing: the salesman himself, in the company's books. */
  buyerId: number | undefined;
  form!: Form<CountHeader>;
  items!: ItemList<CountLine, StocktakingController>;
  notes = new Map<number, string>();
  readonly moreOfSummary = new MoreKeys<StocktakingController>(this, () => summaryActions);
  /** The states that the van has goods in, where they are counted apart. */
  states: readonly CountedState[] = [];
  VanStockFilter = false;
  /** The line that was counted last: its plus and minus stay at hand. */
  itemRecord: CountLine | undefined;
  /**
   * It gets the screen before `count` exists, so its constructor may keep the screen but must not
   * read from it.
   */
  readonly summary = new CountSummary(this);
  /**
   * These functions are called later, when there is something to keep. The notes go in as pairs
   * because a Map does not survive being written as JSON, and `#goOn` builds the Map again from
   * them.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ count: this.count.kept, header: this.form.values, notes: [...this.notes] }),
    isMissed: () => this.count.entered.length > 0,
    question: () => 'GiveUpCount',
  });

  right = (): Right => ({ makes: ['STOCKTAKING'] });

  /**
   * The order matters. The mode has to be known before the count is read, since reading depends on
   * it, and the form and the list must exist before a kept count is taken up. A kept header fills
   * the form even when nothing had been counted yet.
   */
  async initPanel(): Promise<unknown> {
    const { core, tolka } = this;
    const kept = this.unsaved.takeUp();
    this.mode = settlingMode(tolka.getSetting('VanStocktakingMode', 1));
    const { address, count } = await core.busy('LoadingItem', () => this.#read());
    this.#take(count);
    this.#showForm(address, kept?.header);
    this.items = this.#list();
    this.openPage({ name: 'address', titlebar: this.definition.titlebar });
    if (kept?.count.length) await this.#goOn(kept.count, kept.notes);
    return undefined;
  }

  async #read() {
    const { app, data, mode } = this;
    // Both are read in one transaction, so the payer and the stock belong to the same state of the
    // data. The count is returned and not set here, because `#renew` still needs the old one to
    // carry its entries over.
    const read = await data.transaction(async (tx) => ({
      address: await readAddress(app, tx),
      count: await readCount(app, tx, mode, this.unsaved.keep),
    }));
    this.owner = read.address.owner;
    this.buyerId = read.address.buyerId;
    return read;
  }

  #take(count: Count): void {
    this.count = count;
    this.states = this.mode ? statesIn(count) : [];
  }

  async #goOn(count: KeptCount, notes: Iterable<[ItemID: number, note: string]>): Promise<void> {
    // Entries whose stock has changed since are not restored. Their number is told after the goods
    // are shown, so that he can count them at once.
    const gone = this.count.restore(count);
    this.notes = new Map(notes);
    await this.#showItems();
    if (gone > 0) await this.core.showMessage('CountAgain', [gone]);
  }

  async onPanelChange(): Promise<void> {
    // Until `initPanel` has built the list there is nothing to renew.
    if (!this.items) return;
    const gone = await this.#renew();
    if (gone > 0) await this.core.showMessage('CountAgain', [gone]);
  }

  /** The van may hold something else by now. What has not changed stays counted. Answers how many items do not. */
  async #renew(): Promise<number> {
    const { count } = await this.#read();
    // Taken from the old count before `#take` replaces it; afterwards the entries would be gone.
    const { kept, state } = this.count;
    const gone = count.restore(kept);
    this.#take(count);
    // The chosen state is kept if the van still has goods in it. Otherwise all states are shown,
    // as a filter on an empty state would leave an empty list.
    if (this.states.some(({ ItemStatusID }) => ItemStatusID === state)) count.look(state);
    // The remembered line belongs to the old count, where a further step would change nothing that
    // is saved. The same item is looked up in the new one.
    this.itemRecord = this.itemRecord && count.line(this.itemRecord.ItemID);
    // An open keypad would still write to a line of the old count, so it is closed before the list
    // loads the new lines.
    this.items.keypad.close();
    await this.items.load();
    // This also asks for a new quote, so after a change of prices the next confirmation names the
    // new total.
    if (this.page?.name === 'summary') await this.summary.load();
    return gone;
  }

  // For whom, and why -----------------------------------------------------------------------------------------------

  #showForm(
    { OwnerVanStore, reasonsData }: Awaited<ReturnType<typeof readAddress>>,
    given: CountHeader | undefined,
  ): void {
    const [himself] = OwnerVanStore;
    const [reason, ...otherReasons] = reasonsData;
    // A single reason is filled in for him. With two or more the field stays empty and he has to
    // choose; with none it is null and the field is left out.
    const ReasonUseACID = otherReasons.length === 0 ? (reason?.ReasonUseACID ?? null) : null;
    this.form = new Form<CountHeader>(
      this,
      [
        {
          name: 'ToOwnerID',
          key: 'owner',
          type: 'list',
          label: texts.goesTo,
          rows: OwnerVanStore,
          valueField: 'ToOwnerID',
          displayField: 'ToOwnerDesc',
        },
        // Not every company wants to know why.
        ...(reasonsData.length > 0
          ? [
              {
                name: 'ReasonUseACID' as const,
                key: SELECT_REASON.key,
                type: 'list' as const,
                label: texts.reason,
                rows: reasonsData,
                valueField: 'ReasonUseACID',
                displayField: 'ReasonUseACDesc',
              },
            ]
          : []),
        { name: 'CardName', type: 'text', label: texts.witness, maxLength: 100 },
      ],
      given ?? { ToOwnerID: himself?.ToOwnerID ?? null, ReasonUseACID, CardName: null },
    );
  }

  onStockTakingLabelTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key === 'Next') await this.#begin();
    else await this.form.onTap(tap);
  };

  onStockTakingLabelChange = (change: LabelChange): void => {
    this.form.onChange(change);
    this.unsaved.keep();
  };

  async #begin(): Promise<void> {
    const { buyerId, core, form, mode } = this;
    const { CardName, ReasonUseACID, ToOwnerID } = form.values;
    // Asks the form and not the value: where the company has no reasons, the field is missing and
    // an empty reason must not be refused.
    const hasReasons = form.fields.some(({ name }) => name === 'ReasonUseACID');
    if (!ToOwnerID) return core.showMessage('EnterOwnrName');
    if (hasReasons && !ReasonUseACID) {
      await core.showMessage('EnterReasonName');
      return form.onTap(SELECT_REASON);
    }
    // A name made of spaces counts as empty.
    if (!CardName?.trim()) return this.refuseField('CardName', 'EnterCardName');
    if (mode && !buyerId) return core.showMessage('NoBindedCustomer');
    await this.#showItems();
  }

  async #showItems(): Promise<void> {
    const { core, owner } = this;
    // Set before the list loads, since its filters read it. Where a count settles something, the
    // list starts with the goods the van should hold; otherwise it shows all of them.
    this.VanStockFilter = this.mode !== undefined;
    await this.items.load();
    this.openPage({
      name: 'items',
      titlebar: { title: texts.items, subtitle: owner && core.lan(owner, 'OwnerDesc'), option3: 'barcode' },
      confirmContainer: () => this.#giveUp(),
    });
    this.unsaved.keep();
  }

  /** Whoever goes back to the first page begins again. */
  async #giveUp(): Promise<boolean> {
    // Answering false keeps the page open. The form is not cleared, so the next count starts with
    // the same owner, reason and witness.
    if (!(await this.unsaved.mayGiveUp())) return false;
    this.notes.clear();
    this.count.clear();
    this.itemRecord = undefined;
    return true;
  }

  // The goods -------------------------------------------------------------------------------------------------------

  #list(): ItemList<CountLine, StocktakingController> {
    const { utils } = this;
    return new ItemList<CountLine, StocktakingController>(this, {
      all: () => this.count.lines,
      isEntered: ({ isTouched }) => isTouched,
      keypad: {
        fieldList: this.#fields(),
        showNextRecord: this.showNextRecord,
        // State by state there is no room for more.
        keys: ({ ItemID }) =>
          this.items.keypad.feature === 'home'
            ? [
                { key: 'Notes', text: this.text(texts.note), isPressed: this.notes.has(ItemID) },
                { key: 'ItemThumbnail', text: this.text(texts.picture) },
              ]
            : [],
        onUnitQuantityTap: this.onUnitQuantityTap,
      },
      filters: () => this.#filters(),
      orders: () => stockOrders,
      // What the van should not hold comes after all that it should.
      isFirst: ({ VanQty }) => VanQty > 0,
      row: (line) => ({ quantity: utils.unitCounts(line, line.figures.ItemQty) || '0' }),
      open: (line) => this.showUnitQty(line),
      figure: () => [this.text(texts.value), utils.money(this.OrderStockValue)],
      next: () => this.next(),
      actions: () => countActions,
    });
  }

  /** Leaves out what the van should not hold. */
  #showVan(isOnly: boolean): void {
    this.VanStockFilter = isOnly;
    this.items.filter();
  }

  #filters(): ((line: CountLine) => boolean)[] {
    const { count, VanStockFilter } = this;
    const isInVan = ({ VanQty }: CountLine) => VanQty > 0;
    const isInState = ({ StatusVanQty }: CountLine) => StatusVanQty > 0;
    // Both filters apply together. With a state chosen, the quantity in that state decides, so an
    // item the van holds only in another state disappears.
    return [...(VanStockFilter ? [isInVan] : []), ...(count.state === undefined ? [] : [isInState])];
  }

  /** Shows what nobody has counted yet. */
  readonly isLeft = ({ IsChecked, StatusVanQty }: CountLine): boolean => IsChecked === 0 && StatusVanQty > 0;

  onStockTakingFilterLabelTap = ({ key }: KeyTap): void => {
    const { count, items } = this;
    // `Left` narrows the list and then ends at the check below, leaving the chosen state alone.
    if (key === 'Left') items.showOnly(this.isLeft);
    const [name, id] = key.split('_');
    if (name !== 'Status' && key !== 'All') return;
    // `Status_2` looks at state 2, `All` has no number and looks at every state. State 0 is a real
    // one, so compare with undefined and do not test for truth.
    count.look(id === undefined ? undefined : Number(id));
    items.filter();
  };

  /** What the counted goods are worth, at the price that counts for the van. */
  get OrderStockValue(): number {
    let value = 0;
    for (const { figures, ItemPriceUnit1 } of this.count.lines)
      if (figures.ItemQty > 0) value += figures.ItemQty * Math.max(0, ItemPriceUnit1);
    return this.utils.toMoney(value);
  }

  get quantityText(): string {
    return this.utils.unitSumText(this.count.entered, ({ figures }) => figures.ItemQty);
  }

  // Quantities --------------------------------------------------------------------------------------------------------

  get #units() {
    // An unknown value of the setting falls back to the first pair of units.
    return startUnits[this.tolka.getSetting('StocktakingDefaultUnit', 1)] ?? startUnits[1]!;
  }

  #fields(): KeypadField<CountLine>[] {
    const { mode } = this;
    const [unit, pieceUnit] = this.#units;
    const field = (fieldName: CountField, title: KeypadField<CountLine>['title']) => ({
      fieldName,
      fieldType: 'unitQty' as const,
      title,
      focusUnitFieldName: unit,
      // This is the way for a total of the whole item. Entries by state or by number come through
      // `#entries` and name their place themselves.
      confirm: (line: CountLine, value: number) => this.confirmTotal(line, fieldName, value),
      ...(mode && { list: this.#entries(fieldName) }),
    });
    // Spread after `field(...)`, so that its unit replaces the one for the goods. In the other
    // order, pieces would be typed in the unit of the weight.
    const ofPieces = {
      UseItemCWUnitList: true,
      focusUnitFieldName: pieceUnit,
      isOffered: ({ IsCWItem }: CountLine) => IsCWItem === 1,
    };
    // Without a mode nothing is settled, so neither pieces nor goods that go back are asked for.
    if (!mode) return [field('ItemQty', texts.found)];
    return [
      field('ItemQty', texts.found),
      ...(mode.typesUnload ? [field('UnloadQty', texts.unloaded)] : []),
      { ...field('StockItemCWQty', texts.pieces), ...ofPieces },
      ...(mode.typesUnload ? [{ ...field('UnloadItemCWQty', texts.unloadedPieces), ...ofPieces }] : []),
    ];
  }

  /** State by state, or piece by piece of what has numbers. */
  #entries(field: CountField): EntryList<CountLine> {
    // `index` is a position in `line.places`, so the keypad has to show the entries in exactly
    // that order. `Serial` and `Coupone` have no check, only a quantity.
    const confirm = (line: CountLine, index: number, value: number) =>
      this.enterAt(line, line.places[index]!, field, value);
    const check = (line: CountLine, index: number) => this.checkPlace(line, line.places[index]!);
    return { feature: 'count', Status: { confirm, check }, Serial: { confirm }, Coupone: { confirm } };
  }

  /** Opens the keypad on an item. One whose goods lie in several states is counted state by state. */
  async showUnitQty(line: CountLine, field: CountField = 'ItemQty', unit?: UnitNumber): Promise<boolean> {
    const { items, mode } = this;
    this.itemRecord = line;
    // Pieces with numbers are entered one by one even if they all lie in one state.
    const inEntries = mode !== undefined && (line.isMixed || isToldOneByOne(line));
    return items.keypad.show(line, field, {
      feature: inEntries ? 'count' : 'home',
      featureIndex: 0,
      ...(unit && { focusUnitFieldName: `ItemUnitID${unit}` }),
    });
  }

  async showNextRecord(line: CountLine, step: 1 | -1, field: string): Promise<void> {
    const { rows } = this.items.store;
    const next = rows[rows.indexOf(line) + step];
    // A line that the filter has hidden meanwhile has index -1, and a step forward would land on
    // the first row. Hence the second check. At either end `next` is undefined and nothing
    // happens.
    if (next && rows.includes(line)) await this.showUnitQty(next, field as CountField);
  }

  /** A quantity of the whole item changes that in the state which is looked at, else the sound goods. */
  async confirmTotal(line: CountLine, field: CountField, total: number): Promise<Answer> {
    // A total cannot say which of the numbered pieces are there, so they have to be entered
    // singly.
    if (this.mode && isToldOneByOne(line)) return this.refuse('AddSerialNotAllowed');
    const place = line.mainPlace;
    if (!place) return false;
    // The difference between the new total and the old one goes to one place. With 100 sound and 2
    // damaged, a total of 110 gives 100 + 110 - 102 = 108 sound. With 1 sound and 5 damaged, a
    // total of 3 would give -2, and he is told to count by state.
    const value = place[field] + total - line.figures[field];
    if (value < 0) return this.refuse('CountByState');
    return this.enterAt(line, place, field, value, total);
  }

  async enterAt(
    line: CountLine,
    place: CountedPlace,
    field: CountField,
    value: number,
    total?: number,
  ): Promise<boolean> {
    const { app, asker, count, items } = this;
    const fills = count.config.unloads(place);
    // `total` is passed on when it was typed as such. A total of 0 is valid, hence the comparison
    // with undefined.
    const entry = { app, line, place, value, fills, ...(total !== undefined && { total }) };
    // All checks come before the first change, so a refused or declined entry leaves the count as
    // it was.
    if (!(await agree(countChecks[field], entry, asker))) return false;
    // For goods by weight one entry can set a second field too: the full weight brings back the
    // full number of pieces, and a weight of 0 sets them to 0.
    count.enterAt(line, place, withWeight(entry, field, value));
    this.itemRecord = line;
    items.store.refresh();
    return true;
  }

  /** Somebody has looked there and found nothing; or nobody has looked, after all. */
  checkPlace(line: CountLine, place: CountedPlace): boolean {
    // This switches over. Counted with 0 and not counted are different things: the first makes
    // everything expected there a shortage, the second leaves the place out.
    if (place.IsChecked) this.count.forget(line, place);
    else this.count.enterAt(line, place, { ItemQty: 0 });
    this.items.store.refresh();
    return true;
  }

  /** One unit more, or less. */
  async step(line: CountLine, way: 1 | -1): Promise<unknown> {
    if (this.mode && isToldOneByOne(line)) return this.showUnitQty(line);
    const [unit] = this.#units;
    // With a pack of 12, plus turns 36 into 48 and minus turns it into 24.
    const total = line.figures.ItemQty + way * normalPack(line, line[unit] as number | null);
    const place = line.mainPlace;
    // A minus that would go below 0 is ignored here. In `confirmTotal` the same value would bring
    // up a message, which is too much for a key tapped repeatedly.
    const isLess = place && place.ItemQty + total - line.figures.ItemQty < 0;
    return isLess ? undefined : this.confirmTotal(line, 'ItemQty', total);
  }

  onStockTakingItemsListItemTap = ({ key, record }: RecordTap<CountLine>): unknown => {
    if (key === 'CheckItem') return this.checkItem(record);
    if (key === 'ItemQtyAdd' || key === 'ItemQtyMinus')
      return this.step(record, key === 'ItemQtyAdd' ? 1 : -1);
    return this.showUnitQty(record);
  };

  async onUnitQuantityTap(key: string, line: CountLine): Promise<void> {
    const { notes, tolka } = this;
    if (key === 'ItemThumbnail') return showItemPicture(this.app, line);
    const PaymentNote = notes.get(line.ItemID) ?? null;
    const told = await tolka.showMoreInfo({ labelTitle: 'noteMessage', PaymentNote });
    // Closing the dialog changes nothing, while confirming an empty note removes the old one.
    if (!told) return;
    if (told.PaymentNote) notes.set(line.ItemID, told.PaymentNote);
    else notes.delete(line.ItemID);
    this.unsaved.keep();
  }

  async checkItem(line: CountLine): Promise<unknown> {
    // What is not counted yet opens for counting. Taking a count back loses what was entered, so
    // that is asked first.
    if (line.IsChecked === 0) return this.showUnitQty(line);
    if ((await this.core.showConfirmMessage('DataWillBeLost')) !== true) return undefined;
    this.count.forget(line);
    return this.items.store.refresh();
  }

  // Scans -----------------------------------------------------------------------------------------------------------

  /** What the list does not show is not looked for. */
  async readBarcode(code: string): Promise<void> {
    const { app, core, items, page, tolka } = this;
    const { keypad, store } = items;
    if (page?.name !== 'items') return;
    const [found] = await itemsWithCode(app, code, store.rows, true);
    if (!found) return this.#readPiece(code);
    const { item, unit } = found;
    keypad.seek = { record: item };
    // While some other dialog is open the scan is dropped. An open keypad is no obstacle: it moves
    // on to the scanned item.
    if (core.getActiveModal() && !keypad.itemRecord) return;
    // With the keypad open, a scan goes to the item instead of adding to it, so a quantity being
    // typed is not changed from outside.
    const isCounting = tolka.getSetting('BarcodeCounting', 0) === SCANS_COUNT && !keypad.itemRecord;
    if (isCounting && !(this.mode && isToldOneByOne(item))) {
      // The unit of the scanned code decides how much is added: the code of a pack of 12 adds 12.
      // Without a unit the first one counts.
      const pack = normalPack(item, item[`ItemUnitID${unit ?? 1}`]);
      await this.confirmTotal(item, 'ItemQty', item.figures.ItemQty + pack);
    } else await this.showUnitQty(item, 'ItemQty', unit);
  }

  /** A piece that has a number is found by it. */
  async #readPiece(code: string): Promise<void> {
    const { core, items } = this;
    const isPiece = ({ ItemBatch }: CountedPlace) => ItemBatch === code;
    // Numbered pieces are looked for where a mode is set; otherwise the code is reported as
    // unknown.
    const line = this.mode && items.store.rows.find((one) => isToldOneByOne(one) && one.places.some(isPiece));
    if (!line) return core.showMessage('InvalidBarcode', [code]);
    // Sets 1 instead of adding 1, so scanning the same piece twice does not count it twice.
    await this.enterAt(line, line.places.find(isPiece)!, 'ItemQty', 1);
    items.keypad.seek = { record: line };
  }

  // The end ---------------------------------------------------------------------------------------------------------

  async next(): Promise<void> {
    const { buyerId, core, count, items, mode } = this;
    if (count.entered.length === 0) return core.showMessage('EnterQty');
    // New data may have come since it was begun.
    if (mode && !buyerId) return core.showMessage('NoBindedCustomer');
    // Goes back to all states before `progress` is read, so that goods left uncounted in another
    // state are included.
    count.look();
    const { left } = count.progress;
    if (mode && this.VanStockFilter && left > 0) {
      const answer = await core.showConfirmMessage('haveUnCheckedItem', [left]);
      // An explicit no shows him what is left. A dialog closed without an answer leaves the list
      // as it was, and just a yes goes on to the summary.
      if (answer === false && !items.showsOnly(this.isLeft)) items.showOnly(this.isLeft);
      if (answer !== true) return items.filter();
    }
    // `look` has changed the chosen state, so the list has to be filtered again before he comes
    // back to it.
    items.filter();
    await this.showStockTakingSummary();
  }

  async showStockTakingSummary(): Promise<void> {
    // Each summary starts with all counted goods, whatever was chosen the last time. It is loaded
    // before the page opens, so the quote is there with the first rows.
    this.summary.shown = 'All';
    await this.summary.load();
    this.openPage({
      name: 'summary',
      titlebar: { title: texts.summary, option2: 'titlebarSearch' },
      // Who goes back has the van to count, whatever else was looked up.
      confirmContainer: () => {
        this.#showVan(this.mode !== undefined);
        return true;
      },
    });
  }

  geTitlebarSearchData(text: string): void {
    this.summary.show(text);
  }

  /**
   * Put together anew at each call from the current count, form and notes, so a printed draft
   * shows the latest entries.
   */
  get draft(): CountDraft {
    const { app, count, form, mode, notes, owner } = this;
    return { app, count, mode, notes, owner, header: form.values };
  }

  onSummaryTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key !== 'Confirm') await this.moreOfSummary.tap(tap);
    else await this.confirmStockTaking();
  };

  /** A row of the summary leads back to its item. */
  onStockTakingItemsSummaryListItemTap = async ({ record }: RecordTap<CountLine>): Promise<void> => {
    // Closing comes first, because it sets the filter back to the goods of the van. Goods that the
    // van should not hold would then be hidden, so the next line shows them before the keypad
    // opens.
    if (!(await this.closePage())) return;
    if (record.VanQty <= 0) this.#showVan(false);
    await this.showUnitQty(record);
  };

  async confirmStockTaking(): Promise<void> {
    const { app, asker, buyerId, core, count, draft, mode, summary, utils } = this;
    if (count.entered.length === 0) return core.showMessage('EnterQty');
    if (mode && !buyerId) return core.showMessage('NoBindedCustomer');
    const short = mode ? shortagesOf(count) : [];
    // One shortage without a price stops the whole count. He can give it a price through new data
    // or take the item out of the count.
    const unpriced = short.map(({ ItemID }) => count.line(ItemID)!).find((line) => summary.priceOf(line) < 0);
    if (unpriced) return core.showMessage('ShortageWithoutPrice', [core.lan(unpriced, 'ItemName')]);
    let invoice: MadeInvoice;
    const prepare = async (at: Date): Promise<boolean> => {
      // `total` is the amount he was shown. If the prices have changed since, the settlement is
      // refused, so he does not pay a sum he has not agreed to. `buyerId` is set here, because
      // shortages exist only with a mode, and a mode without a payer has been turned away above.
      const made = await app.vouchers.settle({
        CustomerID: buyerId!,
        short,
        at,
        total: summary.quote!.total,
      });
      // `invoice` is set when the settlement succeeds, and `write` uses it afterwards. Without
      // shortages there is no `prepare`, and it stays undefined.
      if (made.ok) invoice = made.documents;
      else if (made.message) await core.showMessage(made.message, made.params);
      return made.ok;
    };
    const items = this.text('itemCount', count.entered.length);
    const plan: DocumentPlan<object> = {
      vou: 'STOCKTAKING',
      asker,
      menuCode: 'store-stocktaking',
      isPrinted: true,
      total: () => items,
      question:
        short.length > 0
          ? { message: 'ConfirmSettlement', params: [utils.moneyText(summary.quote!.total)] }
          : { message: 'ConfirmCount', params: [items] },
      ...(short.length > 0 && { prepare }),
      // Uses the draft taken at the start, so notes and header are those of the moment he tapped
      // Confirm.
      write: (tx, save, document) => writeCount(tx, save, draft, document, invoice),
      follow: [
        async () => (await app.einvoice.send(invoice?.eInvoices ?? [], { mayWaitForGateway: true })).tell,
      ],
    };
    // What has kept it from being saved may be counted again.
    if (!(await confirmDocument(this, plan))) await this.#renew();
  }
}

/**
 * One place stands for the whole state and lends it its name; `ItemsCount` is the number of items
 * that have goods in it.
 */
type CountedState = CountedPlace & { ItemsCount: number };

/**
 * The Map is keyed by state, so an item with two batches in state 0 adds one place, not two.
 * Places where nothing is expected are left out, so a state without stock does not appear.
 */
const statesIn = ({ lines }: Count): CountedState[] => {
  // Each item once, however many pieces of it there are.
  const held = lines.flatMap(({ allPlaces }) => [
    ...new Map(
      allPlaces.filter(({ ExistQty }) => ExistQty > 0).map((place) => [place.ItemStatusID, place] as const),
    ).values(),
  ]);
  // If three items have sound goods and one of them also has damaged ones, this gives state 0 with
  // 3 items and state 2 with 1, in that order.
  return [...grouped(held, ({ ItemStatusID }) => ItemStatusID).values()]
    .map((places) => ({ ...places[0]!, ItemsCount: places.length }))
    .sort((one, other) => one.ItemStatusID - other.ItemStatusID);
};
