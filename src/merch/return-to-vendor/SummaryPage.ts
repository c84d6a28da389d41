/** All that goes back, once more before it counts. A tap on an item corrects it. */
import { html, nothing, type TemplateResult } from 'lit';
import { byName, byNumber, ItemList } from '../../documents/ItemList.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { fact } from '../../kit/parts.ts';
import type { ReturnToVendorController } from './ReturnToVendorController.ts';
import texts from './texts.ts';
import type { VendorItem } from './VendorReturn.ts';

const orders = [
  { OrderID: 0, ...byName },
  { OrderID: 1, ...byNumber },
];

/**
 * A second item list over the same goods. It shares the keypad and the reasons page with the first
 * one, so a correction made from here changes the goods themselves and not a copy.
 */
export class SummaryPage {
  readonly #screen: ReturnToVendorController;
  readonly items: ItemList<VendorItem, ReturnToVendorController>;

  constructor(screen: ReturnToVendorController) {
    this.#screen = screen;
    this.items = new ItemList<VendorItem, ReturnToVendorController>(screen, {
      // Read afresh when called, so an item whose quantity has become 0 drops out at the next
      // load.
      all: () => screen.goods.entered,
      isEntered: () => true,
      keypad: () => screen.items.keypad,
      open: (item) => screen.reasons.open(item),
      // The row shows what the item is worth; the quantities stand below it, split by reason.
      row: (item) => ({
        quantity: screen.utils.money(screen.goods.valueOf(item)),
        below: this.#reasons(item),
      }),
      figure: () => screen.figure,
      // Going on from the list does the same as the key ConfirmAndSend.
      next: () => screen.confirmRTV(true),
      orders: () => orders,
    });
  }

  async open(): Promise<void> {
    // Shows the full list again before loading, so a search from an earlier look does not hide
    // goods that are about to be confirmed.
    this.items.showAll();
    await this.items.load();
    const { subtitle } = this.#screen.titlebar ?? {};
    this.#screen.openPage({
      name: 'summary',
      titlebar: {
        title: texts.summary,
        isForVisit: true,
        option2: 'titlebarSearch',
        subtitle,
      },
    });
  }

  /** An item was corrected: it may go back no more. */
  async refresh(): Promise<void> {
    // The reasons page can also be reached from the item list, and then there is nothing to do
    // here. If the last item went to 0, the summary closes, since it would be empty.
    if (this.#screen.page?.name !== 'summary') return;
    if (this.#screen.goods.entered.length > 0) await this.items.load();
    else await this.#screen.closePage();
  }

  /**
   * Reasons with a quantity of 0 are left out. Juice with 4 broken and 3 in damaged packing gives
   * two lines, 4 and 3.
   */
  #reasons(item: VendorItem): TemplateResult[] {
    const screen = this.#screen;
    return screen.goods
      .reasonsOf(item)
      .filter(({ ItemQty }) => ItemQty > 0)
      .map(
        (goods) => html`<span class="meta">
          <span>${screen.reasons.nameOf(goods)}</span>
          <span>${screen.utils.unitCounts(item, goods.ItemQty)}</span>
        </span>`,
      );
  }

  /**
   * An arrow function, because it is handed over as a bare function in two places and still needs
   * its own this. Other keys are ignored.
   */
  onItemSummaryLabelTap = async ({ element, key }: KeyTap): Promise<void> => {
    const screen = this.#screen;
    if (key === 'OrderBy') await this.items.askOrder(element);
    else if (key === 'Option') await screen.details.ask();
    else if (key === 'Confirm' || key === 'ConfirmAndSend') await screen.confirmRTV(key === 'ConfirmAndSend');
  };

  view(): TemplateResult {
    const screen = this.#screen;
    const { goods } = screen;
    const [name, value] = screen.figure;
    // Adds up the quantities over all items by unit, whereas the figure beside it counts items and
    // their value.
    const quantity = screen.utils.unitSumText(goods.entered, (item) => goods.quantityOf(item));
    return html`<div class="chips" ${label({ tap: this.onItemSummaryLabelTap })}>
        <button class="chip" key="OrderBy">${icon('sort')}${screen.text(texts.sort)}</button>
        ${this.#details()}
      </div>
      <div class="body">${this.items.rows()}</div>
      <footer class="foot" ${label({ tap: this.onItemSummaryLabelTap })}>
        <dl class="facts">${fact(screen.text(texts.quantity), quantity)}</dl>
        <div class="figure"><span>${name}</span>${value}</div>
        <div class="acts">
          <button class="btn" key="Confirm">${screen.text(texts.save)}</button>
          <button class="btn main" key="ConfirmAndSend">${screen.text(texts.saveAndSend)}</button>
        </div>
      </footer>`;
  }

  /** Who fetches it, and what else was noted. */
  #details(): TemplateResult {
    const screen = this.#screen;
    // With both a person and a reference the key shows them with a dot between; with one of them
    // just that one, and with neither the general text. The number at the camera counts pictures
    // and files together and is left out at 0.
    const { noted, person } = screen.details;
    const pictures = noted.pictures.length + noted.files.length;
    const said = [person, noted.reference].filter(Boolean).join(' · ');
    return html`<button class="chip" key="Option">
      ${icon('edit')}<bdi>${said || screen.text(texts.details)}</bdi>
      ${pictures > 0 ? html`${icon('camera')}${num(pictures)}` : nothing}
    </button>`;
  }
}
