import { html } from 'lit';
import type { LangTag } from '../../core/locale/Locale.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import type { ItemExchange } from '../../data/tables/itemExchanges.ts';
import type { ItemStatus } from '../../data/tables/stock.ts';
import { byName, byNumber, type ItemOrder } from '../../documents/ItemList.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import exchanges from './kinds/exchanges.ts';
import { SavedGoodsController, type SavedLine } from './SavedGoodsController.ts';
import { savedGoodsView } from './savedGoodsView.ts';
import texts from './texts.ts';

interface ViewItemExchangeConfig {
  ItemExchangeType: number;
  ItemExchangeNumber: string;
}

const HEADER = sql<ItemExchange, [type: number, number: string]>`
  SELECT * FROM bfruItemExchangeHeader WHERE ItemExchangeType = ? AND ItemExchangeNumber = ?`;

class ViewItemExchangeController extends SavedGoodsController<ViewItemExchangeConfig> {
  readonly kind: SavedKind = exchanges;
  exchange: ItemExchange | undefined;

  override get orders(): readonly Order[] {
    return orders;
  }

  named({ ItemExchangeNumber: VoucherNumber, ItemExchangeType: VoucherType }: ViewItemExchangeConfig) {
    return { VoucherCode: 'ITEMEXCHANGE', VoucherNumber, VoucherType };
  }

  override async refreshPanel(): Promise<unknown> {
    const { VoucherNumber, VoucherType } = this.named(this.config);
    this.exchange = await this.data.transaction((tx) => tx.getRecord(HEADER, VoucherType, VoucherNumber));
    return super.refreshPanel();
  }
}

declare global {
  interface Screens {
    'store-viewitemexchange': ViewItemExchangeController;
  }
}

type Order = Pick<ItemOrder<SavedLine>, 'name' | 'compare'>;

/** The states of an item as they are told beside it. */
const stateOf = ({ places }: SavedLine, tag: LangTag): string =>
  places.map((place) => (place as unknown as Partial<ItemStatus>)[`ItemStatusDesc${tag}`] ?? '').join();

/** Each way up and down. */
const orders: readonly Order[] = [
  [byName.compare, texts.nameUp, texts.nameDown] as const,
  [byNumber.compare, texts.numberUp, texts.numberDown] as const,
  [
    () => (a: SavedLine, b: SavedLine) => a.ItemQty - b.ItemQty,
    texts.quantityUp,
    texts.quantityDown,
  ] as const,
  [
    (tag: LangTag) => (a: SavedLine, b: SavedLine) => stateOf(a, tag).localeCompare(stateOf(b, tag)),
    texts.stateUp,
    texts.stateDown,
  ] as const,
].flatMap(([compare, up, down]): Order[] => [
  { name: up, compare },
  { name: down, compare: (tag) => (a, b) => compare(tag)(b, a) },
]);

const fact = (name: string, value: string | null) =>
  value && html`<div><dt>${name}</dt><dd class="lines"><bdi>${value}</bdi></dd></div>`;

export default screen({
  type: 'viewitemexchange',
  controller: ViewItemExchangeController,
  view(viewer: ViewItemExchangeController) {
    const exchange = viewer.exchange!;
    return savedGoodsView(viewer, {
      above: html`<div class="pack"><dl class="facts fields">
        ${fact(viewer.text(texts.givenBy), viewer.lan(exchange, 'TransferorOwnerDesc'))}
        ${fact(viewer.text(texts.takenBy), viewer.lan(exchange, 'RecipientOwnerDesc'))}
        ${fact(viewer.text(texts.reference), exchange.ItemExchangeRefNo)}
        ${fact(viewer.text(texts.note), exchange.ItemExchangeNote)}
      </dl></div>`,
    });
  },
  titlebar: { title: texts.exchange, option2: 'titlebarSearch' },
});
