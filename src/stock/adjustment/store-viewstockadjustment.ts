/** One saved adjustment, as its paper says it. Nothing is changed here. */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { toDMYString } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { Item } from '../../data/tables/items.ts';
import { byName, byNumber } from '../../documents/ItemList.ts';
import { readVanPlaces } from '../../documents/vanPlaces.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { marked, searchBy } from '../../kit/search.ts';
import type { PrintRow } from '../../printing/printData.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import stockTexts from '../document/texts.ts';
import texts from './texts.ts';

interface ViewStockAdjustmentConfig {
  StockAdjustmentType: number;
  StockAdjustmentNumber: string;
  StockAdjustmentSerial?: string | number | null;
}

interface AdjustmentLine extends Item {
  /** Out or in. */
  adjustmentType: 0 | 1;
  ItemQty: number;
  ItemStatusID: number;
  AdjustmentTypeDescLan1: string;
  /** In this state on the van now. */
  OwnerItemQty: number;
}

const lineSearch = searchBy<AdjustmentLine>(({ ItemNameLan1, ItemNameLan2, ItemNameLan3, ItemNumber }) => [
  ...[ItemNameLan1, ItemNameLan2, ItemNameLan3, ItemNumber],
]);

class ViewStockAdjustmentController extends ScreenController<ViewStockAdjustmentConfig> {
  readonly selectedItemStore = new RecordStore<AdjustmentLine>();
  readonly order = new ListOrder(this, [texts.byItemNumber, texts.byItemName, texts.byStock]);
  header!: PrintRow;
  typed = '';

  async initPanel(config: ViewStockAdjustmentConfig): Promise<unknown> {
    const { app, data } = this;
    const paper = await app.printing.read(this.#record);
    const [header] = paper?.StockAdjustmentHeader ?? [];
    if (!header) return this.refuse('NoVouchers');
    const van = await data.transaction((tx) => readVanPlaces(tx));
    this.header = header;
    this.titlebar = { ...this.definition.titlebar, subtitle: config.StockAdjustmentNumber };
    const lines = paper!.StockAdjustmentDetail as unknown as AdjustmentLine[];
    this.selectedItemStore.load(
      lines.map((line) => ({
        ...line,
        adjustmentType: line.AdjustmentTypeDescLan1 === 'In' ? 1 : 0,
        OwnerItemQty: sumOf(
          (van.get(line.ItemID) ?? []).filter(({ ItemStatusID }) => ItemStatusID === line.ItemStatusID),
          ({ ExistQty }) => ExistQty,
        ),
      })),
    );
    this.#show();
    return undefined;
  }

  get #record() {
    const { StockAdjustmentNumber: VoucherNumber, StockAdjustmentType: VoucherType } = this.config;
    return { VoucherCode: 'STOCKADJUSTMENT', VoucherNumber, VoucherType };
  }

  #show(): void {
    const { core, order, selectedItemStore: store, typed } = this;
    const compare = [
      byNumber.compare(),
      byName.compare(core.LangTag),
      (a: AdjustmentLine, b: AdjustmentLine) => a.OwnerItemQty - b.OwnerItemQty,
    ];
    store.clearFilter(true);
    store.sort(compare[order.OrderID]!);
    if (typed) store.search(lineSearch(typed));
  }

  changeLanguage(): void {
    this.#show();
  }

  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.#show();
  }

  async onViewStockAdjustmentTopLabel({ element, key }: KeyTap): Promise<void> {
    const { app, core, tolka } = this;
    if (key === 'OrderBy') {
      await this.order.ask(element);
      this.#show();
    } else if (key === 'Draft') {
      if (!(await tolka.getVouPri('STOCKADJUSTMENT', tolka.VouPrivilegPrint)))
        return core.showMessage('NoPrivilegeToAccess');
      await app.printing.print(this.#record, true);
    }
  }
}

declare global {
  interface Screens {
    'store-viewstockadjustment': ViewStockAdjustmentController;
  }
}

/** The note is short, and stands where it is read. */
function view(screen: ViewStockAdjustmentController): TemplateResult {
  const { header, order, selectedItemStore, typed, utils } = screen;
  const tap = label({ tap: screen.onViewStockAdjustmentTopLabel });
  const facts = [
    [texts.reason, header.StockAdjustmentReason],
    [texts.note, header.StockAdjustmentNote],
    [
      texts.reference,
      header.StockAdjustmentReferenceNumber === '-' ? '' : header.StockAdjustmentReferenceNumber,
    ],
  ] as const;
  return html`<div class="chips" ${tap}>${order.chip()}</div>
    <div class="body">
      <div class="pack"><div class="asks">
        <b>${screen.lan(header, 'HHUserDesc')}</b>
        <span class="state">${icon('clock')}${toDMYString(header.StockAdjustmentDate as Date)}</span>
      </div></div>
      <dl class="pack facts">
        ${facts.map(([name, text]) => (text ? html`<div><dt>${screen.text(name)}</dt><dd class="lines"><bdi>${text}</bdi></dd></div>` : nothing))}
      </dl>
      ${list({
        store: selectedItemStore,
        key: (line: AdjustmentLine) => selectedItemStore.allRows.indexOf(line),
        row: (line: AdjustmentLine) => html`<div class="row">
          <span class="name">${marked(screen.lan(line, 'ItemName'), typed)}</span>
          <span class="end">${line.adjustmentType === 1 ? '+' : '−'} ${utils.unitCounts(line, line.ItemQty)}</span>
          <span class="meta"><span>${marked(line.ItemNumber, typed)} · ${screen.lan(line, 'ItemStatusDesc')}</span>
            ${line.OwnerItemQty > 0 ? screen.text(stockTexts.onVan, utils.unitText(line, line.OwnerItemQty)) : screen.text(stockTexts.noneOnVan)}</span>
        </div>`,
        blank: blank('search', screen.text('nothingFound')),
      })}
    </div>
    <footer class="foot" ${tap}><div class="acts">
      <button class="btn main" key="Draft">${icon('print')}${screen.text('print')}</button>
    </div></footer>`;
}

export default screen({
  type: 'viewstockadjustment',
  controller: ViewStockAdjustmentController,
  view,
  titlebar: { title: texts.one, option2: 'titlebarSearch' },
});
