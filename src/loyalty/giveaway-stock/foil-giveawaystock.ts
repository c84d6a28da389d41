/** The gifts that a salesman has for technicians, less what he has handed over since the last synchronisation. */
import { html, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { namesOf } from '../../base/names.ts';
import { messages, texts } from '../../base/translations.ts';
import { rewardFunds } from '../../core/product/notedPayouts.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { PictureOf } from '../../core/utils/recordPictures.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { blank, initials } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import { marked, searchBy } from '../../kit/search.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { orderNames } from '../../ui/pick-list/orderNames.ts';

const words = texts({
  title: ['Giveaways', 'الهدايا', 'Cadeaux'],
  total: ['In your van', 'في شاحنتك', 'Dans votre véhicule'],
});

messages({
  NoGiveawayItems: [
    'You have no gifts for technicians',
    'ليست لديك هدايا للفنيين',
    "Vous n'avez pas de cadeaux pour les techniciens",
  ],
  'NoGiveawayItems.more': [
    'Your company gives you some. Then synchronise.',
    'تزودك شركتك بها. بعد ذلك قم بالمزامنة.',
    'Votre entreprise vous en donne. Synchronisez ensuite.',
  ],
});

type Gift = Item & { ItemStockQty: number };

const ITEMS = sql<
  Item,
  [ids: string]
>`SELECT * FROM bfrdItem WHERE ItemID IN (SELECT value FROM json_each(?))`;

async function readGifts(tx: Transaction): Promise<Gift[]> {
  const { gifts } = await rewardFunds(tx);
  const items = await tx.getData(ITEMS, JSON.stringify([...gifts.keys()]));
  return items.map((item) => ({ ...item, ItemStockQty: gifts.get(item.ItemID)! }));
}

const search = searchBy<Gift>((gift) => [gift.ItemNumber, ...namesOf(gift, 'ItemName')]);

class GiveawayStockController extends ScreenController {
  readonly itemStore = this.data.createStore<Gift>();
  readonly order = new ListOrder(this, [
    orderNames.nameUp,
    orderNames.nameDown,
    orderNames.numberDown,
    orderNames.numberUp,
    orderNames.quantityDown,
    orderNames.quantityUp,
  ]);
  searchtext = '';

  async initPanel(): Promise<unknown> {
    this.itemStore.load(await this.data.transaction(readGifts));
    if (this.itemStore.totalCount === 0) return this.refuse('NoGiveawayItems');
    return this.#sort();
  }

  /** He may have handed some over, or got new ones. */
  async onPanelChange(): Promise<void> {
    this.itemStore.load(await this.data.transaction(readGifts));
    this.#sort();
  }

  get TotalQty(): number {
    return sumOf(this.itemStore.allRows, ({ ItemStockQty }) => ItemStockQty);
  }

  changeLanguage(): void {
    this.#sort();
  }

  #sort(): void {
    const name = `ItemName${this.core.LangTag}` as const;
    const fields = [name, 'ItemNumber', 'ItemStockQty'] as const;
    const { OrderID } = this.order;
    // Names begin with the first letter, all others with the largest number.
    this.itemStore.sort([fields[Math.floor(OrderID / 2)]!], [0, 3, 5].includes(OrderID) ? 'ASC' : 'DESC');
  }

  async onGiveawayStockHeaderLabelTap({ key, element }: KeyTap): Promise<void> {
    if (key === 'OrderBy' && (await this.order.ask(element))) this.#sort();
  }

  geTitlebarSearchData(text: string): void {
    this.searchtext = text;
    this.itemStore.clearFilter();
    if (text) this.itemStore.search(search(text));
  }
}

const view = (screen: GiveawayStockController): TemplateResult => html`
  <div class="body">
    <div class="pack"><div class="figure"><span>${screen.text(words.total)}</span>${num(screen.TotalQty)}</div></div>
    <div class="chips" ${label({ tap: screen.onGiveawayStockHeaderLabelTap })}>${screen.order.chip()}</div>
    ${list({
      store: screen.itemStore,
      key: ({ ItemID }) => ItemID,
      row: (gift: Gift) => html`<div class="row">
        <span class="lead thumb" aria-hidden="true">
          <img class="photo" alt="" ${picture(screen.utils.getImageURL(gift, 'ItemThumbnail', PictureOf.item, gift.ItemID))} /><b>${initials(screen.lan(gift, 'ItemName'))}</b>
        </span>
        <span class="name">${marked(screen.lan(gift, 'ItemName'), screen.searchtext)}</span>
        <span class="end">${num(gift.ItemStockQty)}</span>
        <span class="meta">${code(gift.ItemNumber)}</span>
      </div>`,
      blank: blank('search', screen.text('nothingFound')),
    })}
  </div>`;

declare global {
  interface Screens {
    'foil-giveawaystock': GiveawayStockController;
  }
}

export default screen({
  type: 'giveawaystock',
  controller: GiveawayStockController,
  view,
  titlebar: { title: words.title, option2: 'titlebarSearch' },
});
