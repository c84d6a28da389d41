/**
 * A merchandiser looks at the goods in a shop: of each item she says which dates she finds, how much is good and how much is damaged, and what
 * of that she has packed anew.
 */
import { toDMYString, toTolkaDate } from '../../base/dates.ts';
import { ItemList, listKeys } from '../../documents/ItemList.ts';
import { ItemTiles, switchTiles } from '../../documents/ItemTiles.ts';
import { isNotTooMuch } from '../../documents/itemChecks.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer, KeypadField, ShowOptions } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { noteKey, ShopCheckController } from '../ShopCheckController.ts';
import { type DatedGoods, ExpiryCheck, type ExpiryItem, type KeptExpiry } from './ExpiryCheck.ts';
import texts from './texts.ts';
import { writeExpiryCheck } from './writeExpiryCheck.ts';

/**
 * What the two checks below are given, both before the summary and on saving.
 */
interface Facts {
  screen: ExpiryDamageTrackingController;
}
const isEntered: Check<Facts> = ({ screen }) =>
  screen.check.entered.length === 0 ? { message: 'EmptyExpiryItem' } : undefined;

/**
 * Passes when no item is overpacked. The params fill `{0}` and `{1}` of the message with the
 * item's name and its damaged amount.
 */
const isRepackedOfDamaged: Check<Facts> = ({ screen }) => {
  const { check } = screen;
  return check.overpacked && { message: 'InvalidRepackQty', params: screen.damageOf(check.overpacked) };
};

/**
 * Names the item's field that holds the unit the keypad starts in. `satisfies` makes the compiler
 * object if that field is renamed.
 */
const IN_SHELF_UNIT: ShowOptions = { focusUnitFieldName: 'ShelfUnit' satisfies keyof ExpiryItem };

/**
 * Leads from the items to the dates of one, then to the repack page if something is damaged, then
 * to the summary, which saves. All findings live in `check`, and the pages read from it. A change
 * to it is followed by `unsaved.keep()`; what was kept comes back through `offer`, so a check goes
 * on after a restart.
 */
export class ExpiryDamageTrackingController extends ShopCheckController<KeptExpiry> {
  readonly code = 'EXPIRYDAMAGE';
  check!: ExpiryCheck;
  items!: ItemList<ExpiryItem, ExpiryDamageTrackingController>;
  /** The item whose dates are shown. */
  item!: ExpiryItem;

  /**
   * Writes into the dated goods themselves, through the `confirm` of each field. Private methods
   * exist before field initializers run, so `#field` can be called here.
   */
  readonly keypad = new UnitQuantity<DatedGoods>(this, {
    fieldList: [this.#field('ValidQty', texts.valid), this.#field('DamageQty', texts.damaged)],
    title: ({ ExpiryDate, item }) => `${this.lan(item, 'ItemName')} · ${toDMYString(ExpiryDate)}`,
  });
  readonly repackKeypad = new UnitQuantity<ExpiryItem>(this, {
    fieldList: [
      {
        fieldName: 'RepackQty',
        fieldType: 'unitQty',
        title: texts.repacked,
        focusUnitFieldName: 'ShelfUnit',
        // Summed from the dates when asked for, so a later correction of the damage counts.
        available: (item) => this.check.amountsOf(item).DamageQty,
        confirm: this.confirmRepackQty,
      },
    ],
  });

  /**
   * Plain data with the `ItemID` in place of the item, which `offer` looks up again among the
   * items it reads.
   */
  get kept(): KeptExpiry {
    return this.check.kept;
  }

  /**
   * The order matters: `#list` takes hold of `check`, and the page opens on a loaded list. Kept
   * dates of an item that is no longer among those read are dropped.
   */
  async offer(kept?: KeptExpiry): Promise<void> {
    this.check = new ExpiryCheck(await this.readItems(), kept);
    this.items = this.#list();
    await this.items.load();
    this.openPage({ name: 'items', titlebar: this.definition.titlebar });
  }

  // The items -------------------------------------------------------------------------------------------------------

  #list(): ItemList<ExpiryItem, ExpiryDamageTrackingController> {
    // The callbacks hold this one check, so a new check needs a new list.
    const { check } = this;
    return new ItemList<ExpiryItem, ExpiryDamageTrackingController>(this, {
      all: () => check.items,
      // A date alone does not make an item entered: with 0 good and 0 damaged the total is 0.
      isEntered: (item) => check.amountsOf(item).TotalQty > 0,
      entered: () => check.entered,
      keypad: () => this.repackKeypad,
      open: (item) => this.onItemListTap(item),
      row: (item) => ({ quantity: this.utils.unitCounts(item, check.amountsOf(item).TotalQty) }),
      figure: (entered) => [this.text(texts.items), num(entered.length)],
      next: () => this.onNextItemTap(),
      actions: () => itemActions,
    });
  }

  /**
   * Built together with the controller, before `offer` has set `items` and `check`, hence
   * functions that read them late.
   */
  readonly tiles = new ItemTiles<ExpiryItem>(this, {
    items: () => this.items,
    tile: (item) => ({ quantity: this.utils.unitText(item, this.check.amountsOf(item).TotalQty) }),
    tap: (item) => this.onItemListTap(item),
  });

  /** Leads to the scanned item, wherever she is. What was typed before is taken first; a date that is still asked for is not needed. */
  async readBarcode(code: string): Promise<void> {
    const { check, core, keypad, repackKeypad } = this;
    if (core.getActiveModal()?.type === 'datepicker') core.removePanelModal();
    // An unknown code is refused here, before the keypad or the pages are touched.
    const found = await this.items.scan(code);
    if (!found) return this.items.refuseScan(code);
    const { item } = found;
    const page = this.page!.name;
    // On the repack page a damaged item gets its amount asked for there. One without damage goes
    // on to its dates like any other.
    if (page === 'repack' && check.damaged.includes(item)) return void (await repackKeypad.show(item));
    // Stays where the item's dates are shown already, or where the keypad does not let go of what
    // is typed.
    if ((page === 'dates' && item === this.item) || !(await keypad.leave())) return;
    keypad.close();
    // Several pages can lie above the items, such as repack, summary and then dates, so they are
    // closed one by one.
    while (this.page!.name !== 'items') await this.closePage();
    await this.onItemListTap(item);
  }

  /** Shows its dates. The first one is asked for at once. */
  async onItemListTap(item: ExpiryItem): Promise<void> {
    // Set before the page opens, since the dates page draws from `item`.
    this.item = item;
    this.openPage({ name: 'dates', titlebar: { title: this.lan(item, 'ItemName') } });
    if (this.check.datesOf(item).length === 0) await this.addExpiryDetails();
  }

  // The dates of an item --------------------------------------------------------------------------------------------

  async addExpiryDetails(): Promise<void> {
    // Takes the item before waiting for the picker: a scan meanwhile may set `this.item` to
    // another, and the date must go to the one it was asked for.
    const { check, item } = this;
    const date = await this.#askDate();
    if (!date) return;
    const added = check.addDate(item, date);
    if (!added) return this.core.showMessage('DuplicateExpiryDate', [toDMYString(date)]);
    // The date is kept with zero amounts before the keypad asks for them, so it does not depend on
    // anything being typed.
    this.unsaved.keep();
    await this.keypad.show(added, 'ValidQty', IN_SHELF_UNIT);
  }

  /**
   * Undefined where no date is chosen; both callers then leave everything as it was.
   */
  #askDate(goods?: DatedGoods): Promise<Date | undefined> {
    const title = this.text(texts.date);
    return this.tolka.showDatePicker({ title, dateValue: toTolkaDate(goods?.ExpiryDate) });
  }

  /**
   * The keys are those of the chips in the view. A tap on the row itself has none of these and
   * opens the keypad.
   */
  async onExpiryItemListTap({ key, record }: RecordTap<DatedGoods>): Promise<void> {
    if (key === 'ExpiryDate') await this.#changeDate(record);
    else if (key === 'ExpiryItemNote') await this.#askNote(record);
    else if (key === 'Delete') {
      // Closed first, as the keypad may be open on this very date and would then write amounts
      // into goods that the check no longer holds.
      this.keypad.close();
      this.check.removeDate(record);
      this.unsaved.keep();
    } else await this.keypad.show(record, undefined, IN_SHELF_UNIT);
  }

  /**
   * Amounts and note stay with the goods, which move to their new place in the order. Choosing the
   * same day again is no duplicate, as the goods are not compared with themselves.
   */
  async #changeDate(goods: DatedGoods): Promise<void> {
    const date = await this.#askDate(goods);
    if (!date) return;
    if (!this.check.changeDate(goods, date))
      return this.core.showMessage('DuplicateExpiryDate', [toDMYString(date)]);
    this.unsaved.keep();
  }

  /**
   * Dismissing the question leaves the old note; an answer without notes empties it.
   */
  async #askNote(goods: DatedGoods): Promise<void> {
    const { ExpiryDate, ExpiryItemNote: Notes } = goods;
    const answer = await this.tolka.showMoreInfo({ labelTitle: toDMYString(ExpiryDate), Notes });
    if (!answer) return;
    goods.ExpiryItemNote = answer.Notes ?? '';
    this.unsaved.keep();
  }

  /**
   * Done has nothing left to store. It goes back to the page from which the dates were opened, the
   * items or the summary.
   */
  async onExpiryItemFootTap({ key }: KeyTap): Promise<void> {
    if (key === 'addButton') await this.addExpiryDetails();
    else await this.closePage();
  }

  #field(
    fieldName: 'ValidQty' | 'DamageQty',
    title: KeypadField<DatedGoods>['title'],
  ): KeypadField<DatedGoods> {
    return {
      fieldName,
      fieldType: 'unitQty',
      title,
      itemData: 'item',
      confirm: async (goods: DatedGoods, value: number) => {
        const { app, asker } = this;
        if (!(await agree([isNotTooMuch], { app, value }, asker))) return false;
        // Lowering the damage does not touch what was packed anew. With 2 packed anew and the
        // damage now 1, `isRepackedOfDamaged` stops her later.
        goods[fieldName] = value;
        this.unsaved.keep();
        return true;
      },
    };
  }

  // What was packed anew, and the end -------------------------------------------------------------------------------

  onNextItemTap(): void {
    // Without damage there is nothing to pack anew, so that page is skipped.
    if (this.check.damaged.length > 0)
      this.openPage({ name: 'repack', titlebar: { title: texts.expiryDamageRepack } });
    else this.#showSummary();
  }

  /**
   * All of the damage may be packed anew, but no more: of 7 damaged, 7 is taken and 8 refused. A
   * refusal leaves the earlier amount.
   */
  confirmRepackQty(item: ExpiryItem, value: number): Answer {
    if (value > this.check.amountsOf(item).DamageQty)
      return this.refuse('InvalidRepackQty', ...this.damageOf(item));
    item.RepackQty = value;
    this.unsaved.keep();
    return true;
  }

  /** Its name, and how much of it is damaged. */
  damageOf(item: ExpiryItem): [name: string, damaged: string] {
    // The `0` stands in where `unitText` comes out empty, so that the message still names an
    // amount.
    const { DamageQty } = this.check.amountsOf(item);
    return [this.lan(item, 'ItemName'), this.utils.unitText(item, DamageQty) || '0'];
  }

  onExpiryRepackListItemTap({ record }: RecordTap<ExpiryItem>): unknown {
    return this.repackKeypad.show(record);
  }

  /**
   * The keypad has compared each amount when it was typed, but the damage may have been corrected
   * since, so all are compared again.
   */
  async onNextExpiryRepackButtonTap(): Promise<void> {
    if (await agree([isRepackedOfDamaged], { screen: this }, this.asker)) this.#showSummary();
  }

  #showSummary(): void {
    this.openPage({ name: 'summary', titlebar: { title: texts.expiryDamageSummary, isForVisit: true } });
  }

  /**
   * Both checks are needed even this late: the summary can be reached with nothing entered, and a
   * tap on an item there leads back to its dates, where the damage can still be lowered.
   */
  async onConfirmExpiryTracking(): Promise<void> {
    const { check, note } = this;
    await this.save<Facts>({
      checks: [isEntered, isRepackedOfDamaged],
      facts: { screen: this },
      // Counts items, not dates: one item with two dates is one.
      total: () => this.text('itemCount', check.entered.length),
      write: (tx, save, document) =>
        writeExpiryCheck(this.app, tx, save, { ...document, ExpiryTrackNotes: note, found: check.found }),
    });
  }
}

/**
 * Stands below the class that uses it, which works because `actions` reads it only when called.
 */
const itemActions: readonly ScreenAction<ExpiryDamageTrackingController>[] = [
  noteKey,
  switchTiles(({ tiles }) => tiles),
  ...Object.values(listKeys<ExpiryDamageTrackingController>(({ items }) => items)),
];
