/** A saved count, with the documents that have settled it: they are opened from here, or printed one after another. */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import stocktakings from './kinds/stocktakings.ts';
import { SavedGoodsController, type SavedLine } from './SavedGoodsController.ts';
import { savedGoodsView } from './savedGoodsView.ts';
import texts from './texts.ts';

interface ViewStocktakingConfig {
  StocktakingType: number;
  StocktakingNumber: string;
}

interface SettlingDocument {
  VoucherCode: string;
  VoucherType: number;
  VoucherNumber: string;
}

/** The invoice first, then what has left the van, then what has come into its books. */
const DOCUMENTS = sql<SettlingDocument, [type: number, number: string]>`
  SELECT v.*, v.VouTypeCode AS VoucherCode, d.DocumentType AS VoucherType, d.DocumentNumber AS VoucherNumber
  FROM bfruStockTakingDocuments d JOIN bfrdOwnerVou v ON v.VouTypeID = d.DocumentType
  WHERE d.StockTakingType = ? AND d.StockTakingNumber = ? ORDER BY d.DocumentType`;

const SAID = sql<Said, [type: number, number: string]>`
  SELECT h.CardName, r.ReasonUseACDescLan1, r.ReasonUseACDescLan2, r.ReasonUseACDescLan3,
    coalesce(t.ToOwnerDescLan1, o.OwnerDescLan1) AS ToOwnerDescLan1, coalesce(t.ToOwnerDescLan2, o.OwnerDescLan2) AS ToOwnerDescLan2,
    coalesce(t.ToOwnerDescLan3, o.OwnerDescLan3) AS ToOwnerDescLan3
  FROM bfruStocktakingHeader h
  LEFT JOIN bfrdToOwner t ON t.ToOwnerID = h.ToOwnerID LEFT JOIN bfrdOwner o ON o.OwnerID = h.ToOwnerID
  LEFT JOIN bfrdReasonUseAC r ON r.ReasonUseACID = h.ReasonUseACID
  WHERE h.StocktakingType = ? AND h.StocktakingNumber = ?`;
type Said = { CardName: string | null } & Record<
  `${'ReasonUseACDesc' | 'ToOwnerDesc'}Lan${1 | 2 | 3}`,
  string | null
>;

export class ViewStocktakingController extends SavedGoodsController<ViewStocktakingConfig> {
  readonly kind: SavedKind = stocktakings;
  /** What is there is worth less to know than what is missing, and that has documents of its own. */
  protected override readonly hasValue = false;
  documents: readonly SettlingDocument[] = [];
  said: Said | undefined;

  named({ StocktakingNumber: VoucherNumber, StocktakingType: VoucherType }: ViewStocktakingConfig) {
    return { VoucherCode: 'STOCKTAKING', VoucherNumber, VoucherType };
  }

  override async refreshPanel(): Promise<unknown> {
    const { StocktakingNumber, StocktakingType } = this.config;
    await this.data.transaction(async (tx) => {
      this.documents = await tx.getData(DOCUMENTS, StocktakingType, StocktakingNumber);
      this.said = await tx.getRecord(SAID, StocktakingType, StocktakingNumber);
    });
    return super.refreshPanel();
  }

  onViewStocktakingLabelTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'PrintAll') return this.printAll();
    const document = this.documents.find(({ VoucherCode }) => VoucherCode === key);
    if (document) await this.#open(document);
  };

  async #open({ VoucherCode, VoucherNumber, VoucherType }: SettlingDocument): Promise<void> {
    const { core, tolka } = this;
    if (!(await tolka.getVouPri(VoucherCode, tolka.VouPrivilegView)))
      return core.showMessage('NoPrivilegeToAccess');
    if (VoucherCode === 'UNLOADORDER')
      await core.addPanel('store-viewmanualunload', {
        UnLoadOrderType: VoucherType,
        UnLoadOrderNumber: VoucherNumber,
      });
    else if (VoucherCode === 'STOREADJUSTMENT')
      await core.addPanel('store-viewstoreadjustment', {
        LoadOrderType: VoucherType,
        LoadOrderNumber: VoucherNumber,
      });
    else
      await core.addPanel('sales-viewinvoice', {
        InvoiceType: VoucherType,
        InvoiceNumber: VoucherNumber,
      });
  }

  /** Those that he may print, one after another. */
  async printAll(): Promise<void> {
    const { app, documents, tolka } = this;
    for (const { VoucherCode, VoucherNumber, VoucherType } of documents)
      if (await tolka.getVouPri(VoucherCode, tolka.VouPrivilegPrint))
        await app.printing.print({ VoucherCode, VoucherNumber, VoucherType }, true);
  }
}

function viewStocktakingView(viewer: ViewStocktakingController): TemplateResult {
  const { documents, said, utils } = viewer;
  const fact = (name: (typeof texts)[keyof typeof texts], value: string) =>
    value ? html`<div><dt>${viewer.text(name)}</dt><dd>${value}</dd></div>` : nothing;
  const above = html`
    ${
      said &&
      html`<div class="pack"><dl class="facts fields">
        ${fact(texts.nextOwner, viewer.lan(said, 'ToOwnerDesc'))}
        ${fact(texts.reason, viewer.lan(said, 'ReasonUseACDesc'))}
        ${fact(texts.witness, said.CardName ?? '')}
      </dl></div>`
    }
    ${
      documents.length > 0
        ? html`<div class="chips" role="group" aria-label=${viewer.text(texts.settledBy)} ${label({ tap: viewer.onViewStocktakingLabelTap })}>
          ${documents.map((document) => html`<button class="chip" key=${document.VoucherCode}>${viewer.lan(document, 'VouTypeName')}</button>`)}
          <button class="chip" key="PrintAll">${icon('print')}${viewer.text(texts.printAll)}</button>
        </div>`
        : nothing
    }`;
  const about = (line: SavedLine) => {
    const held = sumOf(line.places, ({ VanQty = 0 }) => VanQty);
    const over = line.ItemQty - held;
    const inBooks = viewer.text(texts.wasInVan, utils.unitText(line, held) || '0');
    if (over === 0) return inBooks;
    return `${inBooks} · ${viewer.text(over > 0 ? texts.isOver : texts.isMissing, utils.unitText(line, Math.abs(over)))}`;
  };
  return savedGoodsView(viewer, { above, about });
}

declare global {
  interface Screens {
    'store-viewstocktaking': ViewStocktakingController;
  }
}

export default screen({
  type: 'viewstocktaking',
  controller: ViewStocktakingController,
  view: viewStocktakingView,
  titlebar: { title: texts.stocktaking, option2: 'titlebarSearch' },
});
