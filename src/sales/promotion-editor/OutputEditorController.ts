/*
 * Lets the user spread what a promotion output gives over its items, as quantities or as
 * discounts. The items are wrapped in `EditedItem` copies, and the buttons, the keypad and the
 * scanner all change these through the same confirm methods, which check a value before they store
 * it. What is left and how much room an item has are worked out from the copies each time, so
 * nothing has to be kept in step. Only confirming closes the screen with the results.
 */
import { sumOf } from '../../base/arrays.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { exact } from '../../core/utils/numbers.ts';
import { normalPack } from '../../core/utils/units.ts';
import { itemsWithCode } from '../../documents/ItemList.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { type Asker, agree } from '../../ui/asking/agree.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answered, KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { Line } from '../model/lines.ts';
import type { Voucher } from '../model/Voucher.ts';
import type { PricedPart } from '../model/voucherKinds.ts';
import type { OutputItem, PromotionOutput } from '../promotions/engine/EarnedPromotion.ts';
import { EditedItem } from './EditedItem.ts';
import { type Editor, editors, type GivenEntry, pieceChecks } from './editOutput.ts';
import { unitsOf } from './givenView.ts';
import texts from './texts.ts';

export interface OutputEditorConfig {
  voucher: Voucher;
  part: PricedPart;
  output: PromotionOutput;
  /** Puts what stands in the way before the user, and keeps the approvals of the voucher. */
  asker: Asker<object>;
}

/** The company wants each scan to count one. */
const COUNTS_SCANS = 1;

export class OutputEditorController extends ScreenController<OutputEditorConfig, readonly OutputItem[]> {
  items: EditedItem[] = [];
  keypad!: UnitQuantity<EditedItem>;

  /**
   * The items are made before the keypad, which takes the same array as its rows. The field
   * getters read `this.config`, so that has to be set by the time this runs.
   */
  initPanel({ output, voucher }: OutputEditorConfig): void {
    this.items = output.promotionItemList.map((item) => new EditedItem(item, voucher.line(item.ItemID)));
    this.keypad = new UnitQuantity<EditedItem>(this, {
      fieldList: [this.#field, this.#pieces],
      itemStore: { rows: this.items },
      title: (edited) => this.nameOf(edited),
      about: (edited) =>
        this.left > 0 ? this.text(texts.toChoose, this.#amountText(edited, this.left)) : '',
      // Offers one key that fills the item up: with 2 given and room for 3 more, it enters 5.
      // Without room there is no key.
      keys: (edited) => {
        const value = exact(edited[this.fieldName] + this.roomOf(edited));
        const text = this.text(texts.allOfIt, this.#amountText(edited, value));
        return this.roomOf(edited) > 0 ? [{ key: 'rest', text, value }] : [];
      },
    });
    const promotion = this.lan(output.parentData.proData, 'ProDesc');
    const question = this.#isQuantity ? texts.whichFree : texts.whichCheaper;
    // Points have no line, so there is nothing to ask about and the promotion itself becomes the
    // title.
    this.titlebar = this.items[0]?.line ? { title: question, subtitle: promotion } : { title: promotion };
  }

  get editor(): Editor {
    return editors[this.config.output.ProType];
  }

  /** An output gives goods, or it takes something off the price. */
  get fieldName(): 'EditItemQty' | 'EditItemDiscount' {
    // One output is edited in one field only; a positive `ProQty` makes it goods or points,
    // anything else a discount.
    return this.config.output.ProQty > 0 ? 'EditItemQty' : 'EditItemDiscount';
  }
  get #isQuantity(): boolean {
    return this.fieldName === 'EditItemQty';
  }

  /** What has still to be given to some item; below 0 when it is too much. */
  get left(): number {
    const { RequiredProDiscount, RequiredProQty } = this.config.output;
    const required = this.#isQuantity ? RequiredProQty : RequiredProDiscount;
    // Required 10 with 4 and 3 given leaves 3; with 6 and 5 given it is -1.
    return exact(this.items.reduce((left, edited) => left - edited[this.fieldName], required));
  }

  /** How much more an item can have of it. */
  roomOf(edited: EditedItem): number {
    // An item without a quantity share of its own is bound only by what is left.
    const share = this.#isQuantity
      ? (edited.item.ProQty ?? Number.POSITIVE_INFINITY)
      : edited.discountFor(this.config.part);
    // With 3 left, a share of 5 and 4 already given, the room is 1.
    return exact(Math.min(this.left, share - edited[this.fieldName]));
  }

  /** What is given in full has nothing to be spread. */
  get isOpen(): boolean {
    const { output } = this.config;
    if (!this.editor.hasShares) return true;
    // Items with fixed shares can be changed only when the output's given or entered amount
    // differs from what is required. If all three are equal, the buttons and the keypad do
    // nothing.
    return this.#isQuantity
      ? output.ProQty !== output.RequiredProQty || output.EnteredProQty !== output.RequiredProQty
      : output.ProDiscount !== output.RequiredProDiscount ||
          output.EnteredProDiscount !== output.RequiredProDiscount;
  }

  #amountText({ item }: EditedItem, value: number): string {
    const { output, voucher } = this.config;
    return this.#isQuantity
      ? this.utils.unitText(unitsOf(voucher, output, item), value)
      : this.utils.moneyText(value);
  }

  nameOf({ line }: EditedItem): string {
    return line ? this.lan(line, 'ItemName') : this.text(texts.earned);
  }

  // What is entered -------------------------------------------------------------------------------------------------

  get #field(): KeypadField<EditedItem> {
    if (!this.#isQuantity) {
      return {
        fieldName: 'EditItemDiscount',
        fieldType: 'money',
        title: texts.off,
        confirm: this.confirmItemDiscount,
      };
    }
    const field = { fieldName: 'EditItemQty', title: texts.free, confirm: this.confirmItemQty } as const;
    return this.editor.counts === 'int'
      ? { ...field, fieldType: 'int' }
      : { ...field, fieldType: 'unitQty', itemData: 'line' };
  }

  /**
   * `ItemCWProQty` on the item is a getter without a setter, so the pieces get in only through
   * `confirm`, which calls `count`. They are offered for goods by weight, and not while a discount
   * is edited.
   */
  get #pieces(): KeypadField<EditedItem> {
    return {
      fieldName: 'ItemCWProQty',
      fieldType: 'unitQty',
      title: texts.pieces,
      itemData: 'line',
      UseItemCWUnitList: true,
      isOffered: ({ isByWeight }) => isByWeight && this.#isQuantity,
      confirm: this.confirmItemCWProQty,
    };
  }

  async confirmItemCWProQty(edited: EditedItem, pieces: number): Promise<boolean> {
    if (!(await agree(pieceChecks, this.#entry(edited, pieces), this.config.asker))) return false;
    edited.count(pieces);
    return true;
  }

  /**
   * The checks have to run before `give`: several compare the new value with the old `EditItemQty`
   * to let a decrease through. A changed quantity also drops the counted pieces.
   */
  async confirmItemQty(edited: EditedItem, value: number): Promise<boolean> {
    const { asker } = this.config;
    if (!(await agree(this.editor.checks, this.#entry(edited, value), asker))) return false;
    edited.give(value);
    return true;
  }

  confirmItemDiscount(edited: EditedItem, value: number): Answered {
    if (value > edited.discountFor(this.config.part)) return this.refuse('InvalidItemDiscount');
    // With 4 given and 2 left, 6 is taken and 7 refused. Going down from 4 to 3 passes even when
    // too much is given overall, because only a raise is refused.
    const isTooMuch = value > exact(edited.EditItemDiscount + this.left);
    if (!this.editor.hasShares && value > edited.EditItemDiscount && isTooMuch)
      return this.refuse('InvalidItemQty');
    edited.EditItemDiscount = value;
    return true;
  }

  #entry(edited: EditedItem, value: number): GivenEntry {
    const { app, config, items } = this;
    const { output, part, voucher } = config;
    // The cast hides that points have no line. Their only check, `isInShare`, doesn't read it; a
    // check added for points must not either.
    const line = edited.line as Line;
    const others = items.filter((one) => one !== edited);
    const sum = (all: readonly EditedItem[]) => sumOf(all, ({ EditItemQty }) => EditItemQty);
    // Several batches of one item are one line.
    const isOnVoucher = (item: OutputItem) => output.ProChecked && item.ItemID === edited.item.ItemID;
    // What the voucher's line already holds of this output has to come off first, or it would
    // count twice. An output that isn't checked has nothing on the line yet, so this is 0.
    const before = sumOf(output.promotionItemList.filter(isOnVoucher), ({ ItemQty }) => ItemQty);
    // With 12 on the line, 2 of them from this output, 1 in another batch and 3 entered, the total
    // is 12 - 2 + 1 + 3 = 14.
    const total = line
      ? line[part].TotalQty - before + sum(others.filter((one) => one.line === line)) + value
      : value;
    return { app, voucher, line, value, part, output, edited, ofOthers: sum(others), total };
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  #rowKeys: Record<string, (edited: EditedItem) => unknown> = {
    // Never goes below 0: with 5 given and a step of 12, it takes off 5.
    Minus: (edited) => this.#move(edited, -Math.min(this.#stepOf(edited), edited[this.fieldName])),
    // The last step may be a part of one: with a step of 12 and room for 5, it adds 5.
    Plus: (edited) => this.#move(edited, Math.min(this.#stepOf(edited), this.roomOf(edited))),
    ItemBatchDetails: ({ item }) =>
      this.core.addPanelModal('tolka-itembatchinfo', { BatchItemData: item.batchData! }),
    EditItemQty: (edited) => this.#type(edited),
    ProItemCWQty: (edited) => this.isOpen && this.keypad.show(edited, 'ItemCWProQty'),
  };

  async onPromotionItemTap({ key, record }: RecordTap<EditedItem>): Promise<void> {
    // Keys without a handler are ignored.
    await this.#rowKeys[key]?.(record);
  }

  onPromotionLabelTap({ key }: KeyTap): void {
    // Hands over every item, also those given nothing.
    if (key === 'confirm') this.close(this.items.map(({ result }) => result));
  }

  /** The unit in which the item is sold, comes back, or has to be given. */
  #stepOf({ line }: EditedItem): number {
    if (!line || this.editor.counts === 'int') return 1;
    const { output, part } = this.config;
    const usual = part === 'Return' ? line.DefaultReturnUnit : line.DefaultSalesUnit;
    // A unit that the output demands goes before the usual unit of the item.
    return normalPack(line, output.output[0]?.OutputPackingUnit ?? usual);
  }

  async #move(edited: EditedItem, by: number): Promise<void> {
    // A step of 0 means that nothing can be moved, so the checks are not bothered and no message
    // appears.
    if (!this.isOpen || by === 0) return;
    const value = exact(edited[this.fieldName] + by);
    // Goes through the same confirm methods as the keypad, so a button or a scan can't get round
    // the checks.
    await (this.#isQuantity ? this.confirmItemQty(edited, value) : this.confirmItemDiscount(edited, value));
  }

  /** He types in the unit in which he reads what there is to choose: see `unitsOf`. */
  #type(edited: EditedItem): unknown {
    const { output, part } = this.config;
    const usual = part === 'Return' ? 'DefaultReturnUnit' : 'DefaultSalesUnit';
    // Only the unit that has the focus is chosen here: the first one, unless the output demands a
    // packing unit or the item goes by weight.
    const isInPieces = !output.output[0]?.OutputPackingUnit && !edited.isByWeight;
    const focusUnitFieldName = isInPieces ? 'ItemUnitID1' : usual;
    return this.isOpen && this.keypad.show(edited, this.fieldName, { focusUnitFieldName });
  }

  async readBarcode(scan: string): Promise<void> {
    // Points drop out here, and the set below reduces several batches of one line to a single
    // entry.
    const lines = this.items.flatMap(({ line }) => line ?? []);
    const found = await itemsWithCode(this.app, scan, new Set(lines));
    if (found.length === 0) await this.core.showMessage('InvalidBarcode', [scan]);
    const counts = this.tolka.getSetting('BarcodeCounting', 0) === COUNTS_SCANS;
    // One at a time, so that each move sees what the one before it has left. After an unknown code
    // the loop finds no item and does nothing.
    for (const edited of this.items.filter(({ line }) => found.some(({ item }) => item === line)))
      await (counts ? this.#move(edited, 1) : this.#type(edited));
  }
}
