/**
 * All goods of a stock document once more, before it counts: what goes, in which states, and what the van holds then. Quantities are changed
 * here too. Salesmen see it before their loads and requests, supervisors before they order something for a van:
 *
 *   readonly summary = new GoodsSummary<StockLine, StockDocumentController>(this, { items: () => this.items, onVan: ({ VanQty }) => VanQty, … });
 *   this.summary.open({ title: kind.summary });
 *   html`${screen.summary.view({ name, value, left, act: kind.entered })}`
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import type { UnitItem } from '../../core/utils/units.ts';
import { SOUND } from '../../data/tables/stock.ts';
import type { GoodsLine } from '../../documents/Goods.ts';
import { type ItemList, itemSearch, type ListedItem } from '../../documents/ItemList.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { fact } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import texts from './texts.ts';

interface SummaryConfig<Line, Screen extends ScreenController> {
  /** Where the goods were entered: they stand in the order of that list. */
  items: () => Pick<
    ItemList<Line & ListedItem>,
    'entered' | 'nothingFound' | 'onItemListItemTap' | 'OrderID' | 'orders'
  >;
  way: () => 'in' | 'out';
  /** How much of it the van holds now. */
  onVan: (line: Line) => number;
  /** In other units than those of the item. */
  counts?: (line: Line) => unknown;
  /** What stands in the way of it. */
  objection?: (line: Line) => string | undefined;
  /** What else a row shows, such as a key, with what a tap on that does. */
  sign?: (line: Line) => unknown;
  keys?: Readonly<Record<string, (line: Line) => unknown>>;
  hold?: (line: Line) => unknown;
  actions: () => readonly ScreenAction<Screen>[];
  confirm: () => unknown;
}

interface SummaryFigures {
  /** What the document is about, beside what it is worth. */
  name: unknown;
  value: number;
  /** How much it is, each unit for itself. */
  quantity?: string;
  /** What the van can still take, or what stays on it. */
  left: number;
  act: Text;
}

export class GoodsSummary<Line extends GoodsLine & ListedItem & UnitItem, Screen extends ScreenController> {
  readonly #screen: Screen;
  readonly #config: SummaryConfig<Line, Screen>;
  readonly #more: MoreKeys<Screen>;
  /** What is looked for. */
  typed = '';

  constructor(screen: Screen, config: SummaryConfig<Line, Screen>) {
    this.#screen = screen;
    this.#config = config;
    this.#more = new MoreKeys<Screen>(screen, config.actions);
  }

  open(titlebar: Titlebar): void {
    this.typed = '';
    this.#screen.openPage({ name: 'summary', titlebar: { ...titlebar, option2: 'titlebarSearch' } });
  }

  /** What fits best comes first when something is looked for. */
  get rows(): readonly Line[] {
    const { LangTag } = this.#screen.core;
    const { entered, OrderID, orders } = this.#config.items();
    const found = itemSearch(LangTag)(this.typed)(entered) as readonly Line[];
    const { compare } = orders.find((order) => order.OrderID === OrderID) ?? orders[0]!;
    return this.typed ? found : found.toSorted(compare(LangTag));
  }

  readonly #onRowTap = (tap: RecordTap<Line>): unknown => {
    const { items, keys } = this.#config;
    return keys?.[tap.key] ? keys[tap.key]!(tap.record) : items().onItemListItemTap(tap);
  };
  readonly #onFootTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key === 'Confirm') await this.#config.confirm();
    else await this.#more.tap(tap);
  };

  view({ act, left, name, quantity, value }: SummaryFigures): TemplateResult {
    const screen = this.#screen;
    const { hold, items, way } = this.#config;
    const { entered, nothingFound } = items();
    return html`<div class="body">
        <div class="pack"><div class="figure hero"><span>${name}</span>${screen.utils.money(value)}</div></div>
        ${list({
          rows: this.rows,
          key: ({ ItemID }) => ItemID,
          row: (line) => this.#row(line),
          tap: this.#onRowTap,
          ...(hold && { taphold: ({ record }: RecordTap<Line>) => hold(record) }),
          blank: nothingFound,
        })}
      </div>
      <footer class="foot" ${label({ tap: this.#onFootTap })}>
        <dl class="facts">
          ${fact(screen.text('itemCount', entered.length), quantity || nothing)}
          ${fact(screen.text(way() === 'in' ? texts.canTake : texts.staysOnVan), screen.utils.money(left))}
        </dl>
        ${this.#more.tiles()}
        <div class="acts">${this.#more.moreKey()}
          <button class="btn main" key="Confirm">${screen.text(act)}</button>
        </div>
      </footer>`;
  }

  /** Goods that are not all sound say so, and those in batches from which they come. */
  #row(line: Line): TemplateResult {
    const screen = this.#screen;
    const { utils } = screen;
    const { counts, objection, onVan, sign, way } = this.#config;
    const refused = objection?.(line);
    const NetQty = onVan(line) + (way() === 'in' ? line.ItemQty : -line.ItemQty);
    const places = line.places
      .filter(({ BatchID, ItemQty, ItemStatusID }) => ItemQty > 0 && (BatchID > 0 || ItemStatusID !== 0))
      .map((place) => {
        const state = place.ItemStatusID === SOUND ? '' : screen.lan(place, 'ItemStatusDesc');
        return [utils.unitText(line, place.ItemQty), place.BatchNumber, state].filter(Boolean).join(' ');
      });
    return html`<div class="row" key="item">
      <button class="name" key="item">${marked(screen.lan(line, 'ItemName'), this.typed)}</button>
      <span class="end entered">${counts?.(line) ?? utils.unitCounts(line, line.ItemQty)}</span>
      <span class="meta"><span>${places.join(' · ') || line.ItemNumber}</span>
        ${screen.text(texts.thenOnVan, utils.unitText(line, NetQty) || 0)} ${sign?.(line)}</span>
      ${refused ? html`<span class="meta"><span class="state warn">${refused}</span></span>` : nothing}
    </div>`;
  }
}
