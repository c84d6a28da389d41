/** How fresh the company's items are in a shop: when they expire, and how they look. Each item has a page of its own with all of it. */
import { html, nothing } from 'lit';
import { toDateTolkaString, toDMYString, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { ItemRow } from '../../documents/ItemList.ts';
import { SHOP_ITEMS } from '../../documents/shop.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { NewResult } from '../checks/results.ts';
import { type AskedItem, Found, type FoundItem } from './ItemCheck.ts';
import { ItemCheckController, type ItemLook } from './ItemCheckController.ts';
import texts from './texts.ts';

export class FreshnessController extends ItemCheckController {
  readonly leaving = 'CancelSelectItemOption';
  readonly nothing = 'NoFreshnessItems';
  /** The one whose page is shown. */
  item!: FoundItem;

  readonly look: ItemLook = {
    row: (item) => this.#rowOf(item),
    open: (item) => this.openItem(item),
    keys: {
      ItemQty: (item) => this.showItemQty(item),
      ExpiryDate: (item) => this.askExpiryDate(item),
      ItemStatus: (item) => this.enter(item, { state: this.nextState(item) }),
    },
  };

  async readItems(): Promise<readonly AskedItem[]> {
    const items = await this.data.transaction((tx) => tx.getKept(SHOP_ITEMS));
    return items.map((item) => ({ ...item, isMust: false }));
  }

  override detailsOf({ ExpiryDate, state }: FoundItem): Partial<NewResult> {
    return { CustomDate1: ExpiryDate, CustomNumeric1: state };
  }

  /** An item that is in the shop shows its details as keys. */
  #rowOf(item: FoundItem): ItemRow {
    if (item.found === Found.nothing) return { quantity: nothing };
    if (item.found === Found.absent) return { quantity: html`<small>${this.text(texts.absent)}</small>` };
    const quantity = this.utils.unitText(item, item.ItemQty) || this.text(texts.quantity);
    return {
      quantity: nothing,
      below: html`<span class="chips">
        <button class="chip" key="ItemQty">${quantity}</button>
        <button class="chip" key="ExpiryDate">${this.#expiryOf(item)}</button>
        <button class="chip" key="ItemStatus">${this.stateOf(item)}</button>
      </span>`,
    };
  }

  /** It is today until she enters another day. Words say so, since a date would look as if it were read on the goods. */
  expiresToday({ ExpiryDate }: FoundItem): boolean {
    return ExpiryDate.slice(0, 8) === toDateTolkaString(this.core.getDate()).slice(0, 8);
  }
  #expiryOf(item: FoundItem): string {
    return this.expiresToday(item)
      ? this.text(texts.expiresToday)
      : this.text(texts.expires, toDMYString(item.ExpiryDate));
  }

  stateOf({ state }: FoundItem): string {
    const answer = this.check.answers?.[state - 1];
    return answer ? this.text(answer) : '';
  }

  /** After the last one comes the first. */
  nextState({ state }: FoundItem): number {
    return (state % (this.check.answers?.length ?? 1)) + 1;
  }

  async askExpiryDate(item: FoundItem): Promise<void> {
    const title = this.lan(item, 'ItemName');
    const date = await this.tolka.showDatePicker({ title, dateValue: toTolkaDate(item.ExpiryDate) });
    if (date) this.enter(item, { ExpiryDate: toTolkaString(date) });
  }

  // The page of an item ---------------------------------------------------------------------------------------------

  openItem(item: FoundItem): void {
    this.item = item;
    this.openPage({ name: 'item', titlebar: this.#titleOf(item) });
  }

  #titleOf = (item: FoundItem) => ({ title: this.lan(item, 'ItemName') });

  #show(item: FoundItem): void {
    this.item = item;
    if (this.page?.name === 'item') this.titlebar = this.#titleOf(item);
  }

  override async showNextQty(item: FoundItem, step: 1 | -1): Promise<FoundItem | undefined> {
    const next = await super.showNextQty(item, step);
    if (next) this.#show(next);
    return next;
  }

  /** As a finger turns the pages: after the last one comes the first. */
  onFreshnessLabelSwipe(by: 1 | -1): void {
    const { rows } = this.items.store;
    this.items.keypad.close();
    this.#show(rows[(rows.indexOf(this.item) + by + rows.length) % rows.length]!);
  }

  async onFreshnessLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const { item } = this;
    if (key === 'Checked') this.onCheckedTap(item);
    else if (key === 'ItemQty') await this.showItemQty(item);
    else if (key === 'ExpiryDate') await this.askExpiryDate(item);
    else if (key.startsWith('ItemStatus'))
      this.enter(item, { state: Number(key.slice('ItemStatus'.length)) });
    else if (key === 'before' || key === 'after') this.onFreshnessLabelSwipe(key === 'after' ? 1 : -1);
    else if (key === 'done') await this.closePage();
  }

  override async onConfirmButtonTap(): Promise<void> {
    if ((await this.core.showConfirmMessage('ConfirmationMessage')) === true)
      await super.onConfirmButtonTap();
  }
}
