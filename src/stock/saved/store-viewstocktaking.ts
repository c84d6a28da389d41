/** A saved count, with the documents that have settled it: they are opened from here, or printed one after another. */
import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import { type Read, SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { viewSaved } from '../../documents/saved/savedKinds.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import stocktakings from './kinds/stocktakings.ts';
import words from './texts.ts';

const names = texts({
  settledBy: ['Settled by', 'تمت التسوية بـ', 'Réglé par'],
  printAll: ['Print these', 'طباعتها', 'Les imprimer'],
});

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

class ViewStocktakingController extends SavedViewerController<ViewStocktakingConfig> {
  readonly kinds = [stocktakings];
  documents: readonly SettlingDocument[] = [];

  named({ StocktakingNumber, StocktakingType }: ViewStocktakingConfig) {
    return { VouTypeID: StocktakingType, VouNumber: StocktakingNumber };
  }

  protected override async read(): Promise<Read | undefined> {
    const { StocktakingNumber, StocktakingType } = this.config;
    this.documents = await this.data.transaction((tx) =>
      tx.getData(DOCUMENTS, StocktakingType, StocktakingNumber),
    );
    return super.read();
  }

  onViewStocktakingLabelTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'PrintAll') return this.printAll();
    const document = this.documents.find(({ VoucherCode }) => VoucherCode === key);
    if (document) await viewSaved(this, document);
  };

  /** Those that he may print, each once the one before it is out. Where one lacks its data, the others wait. */
  async printAll([document, ...others] = this.documents): Promise<void> {
    const { app, core, tolka } = this;
    if (!document) return;
    const next = () => this.printAll(others);
    const { VoucherCode, VoucherNumber, VoucherType } = document;
    if (!(await tolka.getVouPri(VoucherCode, tolka.VouPrivilegPrint))) return next();
    const isReady = await app.printing.printAgain({ VoucherCode, VoucherNumber, VoucherType, next }, true);
    // It may have been refused, or printed as often as the company allows: then no paper lies above this screen.
    if (isReady !== false && core.activePanel === this) await next();
  }
}

function viewStocktakingView(viewer: ViewStocktakingController): TemplateResult {
  const { documents } = viewer;
  if (documents.length === 0) return savedViewerView(viewer);
  return savedViewerView(viewer, {
    above: html`<div class="chips" role="group" aria-label=${viewer.text(names.settledBy)} ${label({ tap: viewer.onViewStocktakingLabelTap })}>
      ${documents.map((document) => html`<button class="chip" key=${document.VoucherCode}>${viewer.lan(document, 'VouTypeName')}</button>`)}
      <button class="chip" key="PrintAll">${icon('print')}${viewer.text(names.printAll)}</button>
    </div>`,
  });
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
  titlebar: { title: words.stocktaking, option2: 'titlebarSearch' },
});
