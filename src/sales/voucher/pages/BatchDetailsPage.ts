/** Which batches the goods of an item come from or go back to, item by item, and each batch in full. */
import { html, type TemplateResult } from 'lit';
import { toDMYString } from '../../../base/dates.ts';
import { messages, texts as textsOf } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { sql } from '../../../data/sql.ts';
import type { ItemBatch } from '../../../data/tables/stock.ts';
import { type PlacedQuantities, trackingOf } from '../../../documents/places.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import { code } from '../../../kit/number.ts';
import { blank } from '../../../kit/parts.ts';
import type { Line } from '../../model/lines.ts';
import type { Voucher } from '../../model/Voucher.ts';
import texts from '../texts.ts';
import { VoucherPage } from '../VoucherPage.ts';

declare global {
  interface VoucherPages {
    batchDetails: BatchDetailsPage;
  }
}

messages({ ItemBatchDetails: ['{0}\n{1}', '{0}\n{1}', '{0}\n{1}'] });

const names = textsOf({
  none: ['No batch chosen yet', 'لم تُختر تشغيلة بعد', 'Aucun lot choisi'],
  previous: ['Previous item', 'الصنف السابق', 'Article précédent'],
  next: ['Next item', 'الصنف التالي', 'Article suivant'],
  back: ['comes back', 'مرتجع', 'retourné'],
  lot: ['Lot number', 'رقم دفعة الإنتاج', 'N° de fabrication'],
  barcode: ['Barcode', 'الباركود', 'Code-barres'],
  made: ['Made', 'الإنتاج', 'Production'],
  expires: ['Expires', 'الانتهاء', 'Expiration'],
  bestBefore: ['Best before', 'يفضل قبل', 'À consommer avant'],
});

const BATCH = sql<ItemBatch, [batchId: number, itemId: number]>`
  SELECT * FROM bfrdItemBatch WHERE BatchID = ? AND ItemID = ?`;

/** The lines that are kept in batches, in the order of the summary. */
export const batchLines = ({ filled }: Voucher): Line[] =>
  filled.filter((line) => trackingOf(line) === 'Batch');

interface ShownBatch {
  place: PlacedQuantities;
  isBack: boolean;
}

export default class BatchDetailsPage extends VoucherPage {
  ItemID = 0;

  titlebar(): Titlebar {
    return { title: texts.batches };
  }

  open(): void {
    this.ItemID = batchLines(this.screen.voucher)[0]?.ItemID ?? 0;
  }

  /** The line beside this one; nothing at either end. */
  beside(step: 1 | -1): Line | undefined {
    const lines = batchLines(this.screen.voucher);
    const index = lines.findIndex(({ ItemID }) => ItemID === this.ItemID);
    return index < 0 ? undefined : lines[index + step];
  }

  onFootTap = ({ key }: KeyTap): void => {
    if (key !== 'up' && key !== 'down') return;
    this.ItemID = this.beside(key === 'up' ? -1 : 1)?.ItemID ?? this.ItemID;
  };

  onBatchTap = async ({ record: { place } }: RecordTap<ShownBatch>): Promise<void> => {
    const { core, data } = this.screen;
    const batch = await data.transaction((tx) => tx.getRecord(BATCH, place.BatchID, this.ItemID));
    if (!batch) return;
    const facts = [
      [names.lot, batch.LotNumber],
      [names.barcode, batch.BatchBarcode],
      [names.made, toDMYString(batch.ProductionDate)],
      [names.expires, toDMYString(batch.ExpiryDate)],
      [names.bestBefore, toDMYString(batch.BestBeforeDate)],
    ] as const;
    const lines = facts.filter(([, value]) => value).map(([name, value]) => `${this.text(name)}: ${value}`);
    await core.showMessage('ItemBatchDetails', [batch.BatchNumber, lines.join('\n')]);
  };

  view(): TemplateResult {
    const { screen } = this;
    const line = screen.voucher.line(this.ItemID);
    const taken = (part: 'Invoice' | 'Return'): ShownBatch[] =>
      (line?.[part].places ?? [])
        .filter(({ TotalQty }) => TotalQty > 0)
        .map((place) => ({ place, isBack: part === 'Return' && screen.voucher.kind.isInvoice }));
    const key = (name: 'up' | 'down', step: 1 | -1, text: string) =>
      html`<button class="btn" key=${name} ?disabled=${!this.beside(step)} aria-label=${text}>${icon(name)}</button>`;
    return html`
      <div class="body">
        <h2 class="head">${line ? screen.lan(line, 'ItemName') : ''}</h2>
        ${list({
          rows: [...taken('Invoice'), ...taken('Return')],
          row: (batch) => this.#row(line!, batch),
          tap: this.onBatchTap,
          blank: blank('box', this.text(names.none)),
        })}
      </div>
      <footer class="foot" ${label({ tap: this.onFootTap })}>
        <div class="acts">
          ${key('up', -1, this.text(names.previous))}${key('down', 1, this.text(names.next))}
        </div>
      </footer>`;
  }

  #row(line: Line, { place, isBack }: ShownBatch): TemplateResult {
    const { screen } = this;
    const state = [screen.lan(place, 'ItemStatusDesc'), isBack ? this.text(names.back) : ''];
    return html`<button class="row" key="ItemBatchDetails">
      <span class="name">${code(place.BatchNumber ?? place.ItemBatch)}</span>
      <span class="end">${screen.utils.unitCounts(line, place.TotalQty)}</span>
      <span class="meta">
        <span>${state.filter(Boolean).join(' · ')}</span><span>${toDMYString(place.ExpiryDate)}</span>
      </span>
    </button>`;
  }
}
