/** The first page: what there is to sell, and how much of it is on the voucher. */
import type { TemplateResult } from 'lit';
import { acceptTap } from '../../../kit/label.ts';
import type { Line } from '../../model/lines.ts';
import { dropVoucherPictures } from '../distribution/foundGoods.ts';
import { foundTiles } from '../distribution/foundList.ts';
import { itemActions } from '../itemActions.ts';
import { readScan } from '../list/readScan.ts';
import { type VoucherAction, VoucherPage } from '../VoucherPage.ts';
import { goOn } from '../wayToSummary.ts';

declare global {
  interface VoucherPages {
    items: ItemsPage;
  }
}

const SECONDS_BETWEEN_NEXT = 2;

export default class ItemsPage extends VoucherPage {
  lastTapDate: Date | undefined;
  /** The goods of an order that were scanned while they were brought in. */
  readonly scanned = new WeakSet<Line>();
  /** Whether the warehouse has told what it holds: it is asked once on each way to the summary. */
  warehouse: 'unasked' | 'known' | 'unreachable' = 'unasked';

  /** What else can be done here. */
  get actions(): readonly VoucherAction[] {
    return itemActions();
  }

  /** For whoever looks for goods in a shop. */
  readonly tiles = foundTiles(this.screen);

  view(): TemplateResult {
    const { itemList, kind } = this.screen;
    return kind.isInShop ? this.tiles.view() : itemList.view();
  }

  async next(): Promise<void> {
    const guard = { lastTapDate: this.lastTapDate, now: () => this.screen.now() };
    if (!acceptTap(guard, SECONDS_BETWEEN_NEXT)) return;
    this.lastTapDate = guard.lastTapDate;
    this.warehouse = 'unasked';
    await goOn(this.screen);
  }

  readBarcode(scan: string): Promise<void> {
    return readScan(this.screen, scan);
  }

  changeLanguage(): void {
    const { itemList } = this.screen;
    itemList.orderBy(itemList.OrderID);
  }

  /** The first item may settle which others go with it. */
  #split: number | null | undefined;
  follow(): void {
    const split = this.screen.voucher.filled[0]?.VoucherSplitCategoryID;
    if (split === this.#split) return;
    this.#split = split;
    this.screen.itemList.filter();
  }

  /** What another document has entered on the voucher. Whoever has only looked at it leaves it unasked. */
  #filled = '';
  noteFilled(): void {
    this.#filled = this.#entered;
  }
  get #entered(): string {
    return JSON.stringify(this.screen.voucher.kept.lines);
  }

  /** Whoever goes back to where the voucher was filled from begins anew. */
  async confirmLeave(): Promise<boolean> {
    const { core, voucher } = this.screen;
    const isEntered = voucher.filled.length > 0 && this.#filled !== this.#entered;
    if (isEntered && (await core.showConfirmMessage('cancelInvoice')) !== true) return false;
    await dropVoucherPictures(this.screen.app, voucher);
    voucher.clear();
    return true;
  }
}
