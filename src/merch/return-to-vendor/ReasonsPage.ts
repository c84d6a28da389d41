/**
 * Why an item goes back: its states with their reasons, each with its quantity. A tap on a reason asks how much, and for which dates where the vendor
 * wants to know them; confirming that leads on to the next item. The goods change at once, and are as before when the page is left with the back key.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString, toTolkaString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import { normalPack } from '../../core/utils/units.ts';
import { isInWholePacks, isNotTooMuch } from '../../documents/itemChecks.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { marked, searchBy } from '../../kit/search.ts';
import { agree } from '../../ui/asking/agree.ts';
import { serialRow } from '../../ui/serials/SerialsView.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { ReturnToVendorController } from './ReturnToVendorController.ts';
import texts from './texts.ts';
import {
  type DatedGoods,
  type GoodsDates,
  type KeptGoods,
  ReturnedGoods,
  type VendorItem,
} from './VendorReturn.ts';

/**
 * A reason with its whole quantity, or one dated part of it. A dated part leads back to its reason
 * through its field of.
 */
type Line = ReturnedGoods | DatedGoods;

/**
 * The direction in which a key changes the quantity; other keys give undefined and so fall through
 * to the keypad.
 */
const STEPS: Readonly<Record<string, 1 | -1>> = { ReturnItemQtyAdd: 1, ReturnItemQtyMinus: -1 };

const search = searchBy<ReturnedGoods>(({ reason }) => [
  ...namesOf(reason, 'ItemStatusReasonName'),
  ...namesOf(reason, 'ItemStatusDesc'),
]);

/**
 * The goods belong to the screen, and this page changes them directly through #enter, #addDate and
 * #removeDate. To be able to go back, it remembers what was kept of the item when it was opened:
 * done replaces that memory with the present state, while #mayLeave restores from it.
 */
export class ReasonsPage {
  readonly #screen: ReturnToVendorController;
  readonly keypad: UnitQuantity<Line>;
  /**
   * Set by open, which has to run before anything else here is used.
   */
  item!: VendorItem;
  typed = '';
  /** What goes back of it as long as the page is not confirmed. */
  #before: readonly KeptGoods[] = [];
  /** The field of the item with the unit that was scanned. */
  #unitField = 'DefaultReturnUnit';

  constructor(screen: ReturnToVendorController) {
    this.#screen = screen;
    this.keypad = new UnitQuantity<Line>(screen, {
      fieldList: [
        {
          fieldName: 'ItemQty',
          fieldType: 'unitQty',
          title: texts.howMuch,
          itemData: 'item',
          confirm: (line: Line, value: number) => this.#enter(line, value),
        },
      ],
      title: (line) => this.nameOf(line),
      showNextRecord: (line, step) => this.#showNext(line, step),
    });
  }

  open(item: VendorItem, unitField = 'DefaultReturnUnit'): void {
    const screen = this.#screen;
    this.item = item;
    this.typed = '';
    this.#unitField = unitField;
    // Taken before the page can change anything, since #mayLeave compares with it and restores
    // from it.
    this.#before = screen.goods.keptOf(item);
    screen.openPage({
      name: 'reasons',
      titlebar: { title: screen.lan(item, 'ItemName'), option2: 'titlebarSearch' },
      confirmContainer: () => this.#mayLeave(),
    });
  }

  // What is entered -------------------------------------------------------------------------------------------------

  onItemStatusReasonListItemTap = async ({ key, record }: RecordTap<Line>): Promise<unknown> => {
    // What is typed elsewhere counts first.
    if (this.keypad.target && !(await this.keypad.leave())) return undefined;
    // On a dated line, AddDate adds a further date to its reason, Delete removes the line, and any
    // other key opens the keypad for it.
    if (!(record instanceof ReturnedGoods)) {
      if (key === 'AddDate') return this.#addDate(record.of);
      return key === 'Delete' ? this.#removeDate(record) : this.#type(record);
    }
    const { dated, dates, item, ItemQty } = record;
    // A reason without dated parts has nothing to type into if dates are needed, so any tap on it
    // then begins with asking for a date.
    const isAdding = key === 'ReturnItemQtyAdd' || dated.length === 0;
    if (key === 'AddDate' || (dates?.isNeeded && isAdding)) return this.#addDate(record);
    const step = STEPS[key];
    // One step is a normal pack of the default return unit, and never leads below zero: with a
    // pack of 12 and a quantity of 5, minus gives 0 and plus proposes 17, which #enter still has
    // to accept. Where dates are needed there is no stepping, as the quantity belongs to a date.
    if (step && !dates?.isNeeded)
      return this.#enter(record, Math.max(0, ItemQty + step * normalPack(item, item.DefaultReturnUnit)));
    // If there are dated parts, the first of them is opened instead of the reason.
    return this.#type(dated[0] ?? record);
  };

  /** Who confirms a quantity is done with the item, unless he has tapped another reason before. */
  async #type(line: Line): Promise<void> {
    // Read before show, which gives the keypad its target. If it was open already, the wait that
    // was begun then is still running, and a second one would call done twice.
    const isOpen = this.keypad.target !== undefined;
    await this.keypad.show(line, 'ItemQty', { focusUnitFieldName: this.#unitField });
    if (isOpen) return;
    this.#screen.run(async () => {
      if (await this.keypad.closed) await this.done();
    });
  }

  /**
   * False means that a check was not agreed to, and the goods are then unchanged. The checks get
   * the item of the line and the new value of this line, not the sum over all reasons.
   */
  async #enter(line: Line, value: number): Promise<boolean> {
    const { app, asker, goods, unsaved } = this.#screen;
    const checks = [isInWholePacks('Return'), isNotTooMuch];
    if (!(await agree(checks, { app, line: line.item, value }, asker))) return false;
    goods.enter(line, value);
    unsaved.keep();
    return true;
  }

  async #addDate(goods: ReturnedGoods): Promise<void> {
    const screen = this.#screen;
    const dates = await this.#askDates(goods);
    if (!dates) return;
    const added = screen.goods.addDate(goods, dates);
    // Nothing is added when the goods already have these dates; the message differs by whether a
    // production date belongs to them.
    if (!added) {
      const message = goods.dates!.hasProduction ? 'DateExists' : 'ExpiryDateExists';
      return screen.core.showMessage(message, [toDMYString(dates.ExpiryDate)]);
    }
    screen.unsaved.keep();
    await this.#type(added);
  }

  /**
   * The goods must have dates, as the assertions rely on it. Gives undefined as soon as one of the
   * pickers is left without a choice, so that no half-dated part is added.
   */
  async #askDates({ dates }: ReturnedGoods): Promise<GoodsDates | undefined> {
    const screen = this.#screen;
    const ask = (title: typeof texts.made, limits: { min?: Date; max?: Date }) =>
      screen.tolka.showDatePicker({ title: screen.text(title), ...limits });
    // A production date cannot be later than now, and it is the earliest day that the next picker
    // offers for the expiry date.
    const made = dates!.hasProduction ? await ask(texts.made, { max: screen.now() }) : undefined;
    if (dates!.hasProduction && !made) return undefined;
    const expires = await ask(texts.expires, made ? { min: made } : {});
    return expires && { ProductionDate: made && toTolkaString(made), ExpiryDate: toTolkaString(expires) };
  }

  #removeDate(dated: DatedGoods): void {
    // Closed first, or the keypad would go on pointing at a line that is no longer among the
    // goods.
    if (this.keypad.itemRecord === dated) this.keypad.close();
    this.#screen.goods.removeDate(dated);
    this.#screen.unsaved.keep();
  }

  // On to the next --------------------------------------------------------------------------------------------------

  /** What can be typed into, as it is listed. */
  get #lines(): readonly Line[] {
    const all = this.#screen.goods.reasonsOf(this.item);
    // The search gives a set, so the hits stay in the order of the goods. Dated parts are not
    // searched themselves: they follow their reason, whether shown or hidden with it.
    const shown = this.typed ? new Set(search(this.typed)(all)) : undefined;
    return all.filter((goods) => shown?.has(goods) ?? true).flatMap((goods) => [goods, ...goods.dated]);
  }

  #showNext(line: Line, step: 1 | -1): unknown {
    // A reason that needs dates takes no quantity of its own and is skipped. If such a reason has
    // two dates and a plain reason follows, the second date leads on to the plain one. Before the
    // first line and after the last there is no next, and the keypad is not moved.
    const lines = this.#lines.filter((one) => !(one instanceof ReturnedGoods && one.dates?.isNeeded));
    const next = lines[lines.indexOf(line) + step];
    return next && this.keypad.show(next);
  }

  onItemStatusReasonBottomLabelTap = ({ key }: KeyTap): unknown =>
    key === 'Confirm' ? this.done() : undefined;

  /** All is said of the item. */
  async done(): Promise<void> {
    const screen = this.#screen;
    // The first reason whose dates do not fit its quantity keeps the page open and is explained
    // instead.
    const unclear = screen.goods.reasonsOf(this.item).find((goods) => goods.unclear);
    if (unclear) return this.explain(unclear);
    // What is there now becomes the state to return to, so #mayLeave finds no difference if
    // closing the page asks it.
    this.#before = screen.goods.keptOf(this.item);
    await screen.closePage();
    await screen.summary.refresh();
  }

  /** For what leads elsewhere: whether the item is done. */
  async leave(): Promise<boolean> {
    if (this.keypad.target && !(await this.keypad.leave())) return false;
    this.keypad.close();
    await this.done();
    // The page is still open if done had something to explain, so the name of the page tells
    // whether the item is finished.
    return this.#screen.page?.name !== 'reasons';
  }

  /** Tells what is wrong with the dates of goods, and leads there. */
  async explain(goods: ReturnedGoods): Promise<void> {
    const screen = this.#screen;
    const { datedQty, item, ItemQty, unclear } = goods;
    // unitText may give an empty text, and the message then shows 0 in its place.
    const quantities = [datedQty, ItemQty].map((quantity) => screen.utils.unitText(item, quantity) || '0');
    await screen.core.showMessage(unclear!, [this.nameOf(goods), ...quantities]);
    // Opened if another page is showing. This comes before seek is set and a date is asked for, as
    // both concern the list of this page.
    if (screen.page?.name !== 'reasons') this.open(item);
    this.keypad.seek = { record: goods };
    // Without any date there is no dated line to correct, so the first one is asked for right
    // away.
    if (goods.dated.length === 0) await this.#addDate(goods);
  }

  async #mayLeave(): Promise<boolean> {
    const { core, goods, unsaved } = this.#screen;
    // Compared by content, as text; without a change the page closes without a question.
    if (JSON.stringify(goods.keptOf(this.item)) === JSON.stringify(this.#before)) return true;
    if ((await core.showConfirmMessage('cancelReturnedItem', [core.lan(this.item, 'ItemName')])) !== true)
      return false;
    // The goods were changed while typing, so going back means writing the earlier state over them
    // and keeping that in turn.
    goods.restoreItem(this.item, this.#before);
    unsaved.keep();
    return true;
  }

  // How it looks ----------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const screen = this.#screen;
    // Quantity and value in the foot are those of the whole item, even while a search hides some
    // of its reasons.
    const { goods, utils } = screen;
    const { item, keypad } = this;
    return html`<div class="body">
        ${list<Line>({
          rows: this.#lines,
          key: keyOf,
          row: (line) => (line instanceof ReturnedGoods ? this.#reasonRow(line) : this.#dateRow(line)),
          tap: this.onItemStatusReasonListItemTap,
          seek: keypad.seek,
          blank: blank('search', screen.text('nothingFound')),
        })}
      </div>
      <footer class="foot" ${label({ tap: this.onItemStatusReasonBottomLabelTap })}><div class="acts">
        <div class="figure">
          <span>${utils.unitText(item, goods.quantityOf(item)) || screen.text(texts.nothing)}</span>
          ${utils.money(goods.valueOf(item))}
        </div>
        <button class="btn main" key="Confirm">${screen.text(texts.done)}</button>
      </div></footer>`;
  }

  #reasonRow(goods: ReturnedGoods): TemplateResult {
    const screen = this.#screen;
    const { dated, dates, item, ItemQty, reason } = goods;
    const name = this.nameOf(goods);
    const all = screen.goods.reasonsOf(item);
    // A state has its heading above its first reason: states 1, 1 and 2 give one at the first and
    // the third row. The very first row has none before it, and undefined differs from its state.
    const isFirst = all[all.indexOf(goods) - 1]?.reason.ItemStatusID !== reason.ItemStatusID;
    const state = screen.lan(reason, 'ItemStatusDesc');
    // Without a reason name, nameOf falls back to the state, and the heading would say the same
    // twice.
    const hasHead = isFirst && state !== name;
    return html`<div>
      ${hasHead ? html`<h2 class="head">${state}</h2>` : nothing}
      <div class="row ${goods === this.keypad.itemRecord ? 'on' : ''}" key="ReturnItemQty">
        <button class="name" key="ReturnItemQty">${marked(name, this.typed)}</button>
        <span class="end stepper" role="group" aria-label=${name}>
          ${
            ItemQty > 0
              ? html`<button class="tool" key="ReturnItemQtyMinus" aria-label=${screen.text(texts.less)}>${icon('minus')}</button>
                <button class="entered" key="ReturnItemQty">${screen.utils.unitCounts(item, ItemQty)}</button>`
              : nothing
          }
          <button class="tool" key="ReturnItemQtyAdd" aria-label=${screen.text(texts.more)}>${icon('plus')}</button>
        </span>
        ${goods.unclear ? html`<span class="meta">${this.#unclear(goods)}</span>` : nothing}
      </div>
      ${dates && dated.length === 0 && ItemQty > 0 ? this.#dateKey(name) : nothing}
    </div>`;
  }

  #unclear({ datedQty, item }: ReturnedGoods): TemplateResult {
    const screen = this.#screen;
    const quantity = screen.utils.unitText(item, datedQty) || '0';
    return html`<span class="state warn">${icon('warn')}${screen.text(texts.withDate, quantity)}</span>`;
  }

  #dateKey(name: string): TemplateResult {
    const text = this.#screen.text(texts.addDate);
    return html`<div class="chips">
      <button class="chip" key="AddDate" aria-label=${`${text}: ${name}`}>${icon('calendar')}${text}</button>
    </div>`;
  }

  /**
   * The key for a further date stands below the last date of a reason; as long as there is none,
   * #reasonRow shows it once a quantity is entered.
   */
  #dateRow(line: DatedGoods): TemplateResult {
    const screen = this.#screen;
    const { ItemQty, item, of } = line;
    return html`<div>
      ${serialRow({
        key: 'ReturnItemQty',
        name: this.nameOf(line),
        meta: this.#madeOn(line),
        end: screen.utils.unitCounts(item, ItemQty) ?? '0',
        isCurrent: line === this.keypad.itemRecord,
        keys: [{ key: 'Delete', icon: 'delete', text: screen.text('remove') }],
      })}
      ${line === of.dated.at(-1) ? this.#dateKey(this.nameOf(of)) : nothing}
    </div>`;
  }

  #madeOn({ of, ProductionDate }: DatedGoods): string {
    return of.dates?.hasProduction ? this.#screen.text(texts.madeOn, toDMYString(ProductionDate)) : '';
  }

  /** The reason, or the state alone; of dated goods, their last day. */
  nameOf(line: Line): string {
    const screen = this.#screen;
    if (!(line instanceof ReturnedGoods)) return screen.text(texts.until, toDMYString(line.ExpiryDate));
    const { reason } = line;
    return screen.lan(reason, 'ItemStatusReasonName') || screen.lan(reason, 'ItemStatusDesc');
  }
}

/**
 * The quantity is left out, so a row keeps its key while it is typed into. Dated parts share the
 * start with their reason and are told apart by their two dates.
 */
const keyOf = (line: Line): string => {
  const { reason } = line instanceof ReturnedGoods ? line : line.of;
  const place = `${reason.ItemStatusID} ${reason.ItemStatusReasonID}`;
  return line instanceof ReturnedGoods ? place : `${place} ${line.ProductionDate} ${line.ExpiryDate}`;
};
