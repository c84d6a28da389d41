/** A sketch of a shelf: how large it is, and which goods stand on it. Nothing of it is saved. */
import { html, type TemplateResult } from 'lit';
import { messages, texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import { itemSearch } from '../../documents/ItemList.ts';
import { itemImage } from '../../documents/itemPicture.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { initials, searchEntry } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import { marked, words as wordsOf } from '../../kit/search.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { boardsOf, drawingSize, placesOn, type ShelfSize } from './shelfPlan.ts';

/**
 * The entries from ShelfScale to ShelfHeight are found by the names in SIZES, so a size added
 * there needs its text here.
 */
const words = texts({
  planogramBuilder: ['Plan a shelf', 'تخطيط رف', 'Dessiner un rayon'],
  ShelfScale: ['Shelf Scale', 'مقياس الرف', 'Échelle du rayon'],
  ShelfHeaderHeight: ['Shelf Header Height', 'ارتفاع رأس الرف', "Hauteur de l'en-tête"],
  ShelfFooterHeight: ['Shelf Footer Height', 'ارتفاع تذييل الرف', 'Hauteur du pied'],
  ShelfCount: ['Shelf Count', 'عدد الرف', "Nombre d'étagères"],
  ShelfWidth: ['Shelf Width', 'عرض الرف', 'Largeur du rayon'],
  ShelfHeight: ['Shelf Height', 'ارتفاع الرف', "Hauteur d'étagère"],
  next: ['Place goods', 'وضع البضاعة', 'Placer les produits'],
  search: ['Item', 'الصنف', 'Article'],
  remove: ['Take the last one away', 'إزالة الأخير', 'Enlever le dernier'],
});
// The key must be spelled as `unsaved` returns it in `question`.
messages({
  cancelPanogram: ['Leave this plan?', 'مغادرة هذا المخطط؟', 'Quitter ce plan ?'],
  'cancelPanogram.more': ['It is not kept.', 'لن يُحفظ.', "Il n'est pas conservé."],
  'cancelPanogram.yes': ['Leave', 'مغادرة', 'Quitter'],
  'cancelPanogram.no': ['Stay', 'البقاء', 'Rester'],
});

/**
 * One list drives the rows of the first page, their order, the keys of their buttons and the
 * fields of the keypad. Each name must also be a field of ShelfSize.
 */
const SIZES = [
  'ShelfScale',
  'ShelfHeaderHeight',
  'ShelfFooterHeight',
  'ShelfCount',
  'ShelfWidth',
  'ShelfHeight',
] as const;

const ITEMS = sql<Item>`SELECT * FROM bfrdItem ORDER BY ItemNumber`;

/**
 * Works in two pages: `sizes`, where the keypad changes `shelfData`, then `shelf`, where taps on
 * the list fill `selectedItem`. The drawing is worked out anew from these two by shelfPlan.ts
 * whenever the view is drawn. Changes are handed to `unsaved`, from which initPanel can take a
 * plan up again.
 */
export class PlanogramBuilderController extends ScreenController {
  /**
   * Changed in place, by the keypad and when a kept plan is taken up. With these first values the
   * drawing is 2 × (2 × 10 + 100) = 240 pixels wide and 2 × (55 + 40 + 5 × 30) = 490 high, and it
   * holds 10 goods on each of 5 boards.
   */
  readonly shelfData: ShelfSize = {
    ShelfScale: 2,
    ShelfHeaderHeight: 0,
    ShelfFooterHeight: 0,
    ShelfCount: 5,
    ShelfWidth: 100,
    ShelfHeight: 30,
  };
  all: readonly Item[] = [];
  /**
   * In the order of the places, from the lowest board up. An item stands here once for each time
   * it was tapped, so the same one may occur repeatedly.
   */
  selectedItem: readonly Item[] = [];
  searchtext = '';
  readonly keypad = new UnitQuantity<ShelfSize>(this, {
    fieldList: SIZES.map((fieldName) => ({
      fieldName,
      fieldType: 'int',
      title: words[fieldName],
      // `unsaved` is declared further down, which is fine because this runs only when a value is
      // confirmed, after all fields have been set.
      confirm: (shelf: ShelfSize, value: number) => {
        shelf[fieldName] = value;
        this.unsaved.keep();
        return true;
      },
    })),
    title: () => this.text(words.planogramBuilder),
  });

  /**
   * Goods are kept as their ItemIDs alone, repeats included; initPanel looks the items up again.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ shelf: this.shelfData, items: this.selectedItem.map(({ ItemID }) => ItemID) }),
    isMissed: () => true,
    question: () => 'cancelPanogram',
  });

  /**
   * The order matters: the items must be loaded before kept ids can be looked up, and the kept
   * sizes must be in place before the shelf page opens.
   */
  async initPanel(): Promise<unknown> {
    if (this.tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    this.all = await this.data.transaction((tx) => tx.getKept(ITEMS));
    this.openPage({ name: 'sizes', titlebar: this.definition.titlebar });
    const kept = this.unsaved.takeUp();
    // Without a kept plan this assigns nothing and the first values stay.
    Object.assign(this.shelfData, kept?.shelf);
    // A plan with sizes but no goods goes on at the page of sizes.
    if (!kept?.items.length) return undefined;
    // Opens the shelf page but also empties `selectedItem`, so the kept goods can only be put back
    // after it.
    this.onNextButtonTap();
    // Repeats and order survive, while an id that is no longer among the items is dropped: 7, 7, 9
    // without an item 9 becomes 7, 7.
    this.selectedItem = kept.items.flatMap((id) => this.all.find(({ ItemID }) => ItemID === id) ?? []);
    return undefined;
  }

  /**
   * The key of a row is the name of its size. Any other key is ignored, so that the keypad is
   * never asked for a field it lacks.
   */
  onShelfLabelTap({ key }: KeyTap): unknown {
    return SIZES.includes(key as (typeof SIZES)[number])
      ? this.keypad.show(this.shelfData, key as (typeof SIZES)[number])
      : undefined;
  }
  /** Each plan begins with an empty shelf. */
  onNextButtonTap(): void {
    this.keypad.close();
    this.selectedItem = [];
    this.openPage({ name: 'shelf', titlebar: this.definition.titlebar });
  }

  /**
   * An empty search gives the whole list as it was read, by ItemNumber, without running the
   * search.
   */
  get items(): readonly Item[] {
    return this.searchtext ? itemSearch(this.core.LangTag)(wordsOf(this.searchtext))(this.all) : this.all;
  }
  onSearchChange({ value }: LabelChange): void {
    this.searchtext = value;
  }

  /** What does not fit any more is left out. */
  onItemListItemTap({ record }: RecordTap<Item>): void {
    // Places are asked for with the new item included, and the list is cut to as many as there
    // are. On the first shelf of 5 boards with 10 places each, the 51st item gets 50 places and is
    // itself the one cut off; the goods already standing keep their places.
    const all = [...this.selectedItem, record];
    this.selectedItem = all.slice(0, placesOn(this.shelfData, all.length).length);
    this.unsaved.keep();
  }
  async onFootTap({ key }: KeyTap): Promise<void> {
    if (key === 'confirmButton') return void (await this.core.removePanel(this));
    if (key !== 'deleteItemButton') return;
    // Takes away the latest item only, and leaves an empty list empty.
    this.selectedItem = this.selectedItem.slice(0, -1);
    this.unsaved.keep();
  }

  /**
   * Leaving by the back button goes through `unsaved`, which holds the question to be asked. As an
   * arrow function it keeps its `this` when it is passed on.
   */
  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}

/**
 * Before any page has been opened the sizes are drawn as well.
 */
const planogramBuilderView = (builder: PlanogramBuilderController): TemplateResult =>
  builder.page?.name === 'shelf' ? shelf(builder) : sizes(builder);

/**
 * The tap on the footer does not look at the key, so a second button there would also open the
 * shelf.
 */
const sizes = (builder: PlanogramBuilderController): TemplateResult => html`
  <div class="body" ${label({ tap: builder.onShelfLabelTap })}>${SIZES.map(
    (name) => html`<button class="row" key=${name}>
      <span class="name">${builder.text(words[name])}</span><span class="end entered">${num(builder.shelfData[name])}</span>
    </button>`,
  )}</div>
  <footer class="foot" ${label({ tap: builder.onNextButtonTap })}>
    <button class="btn main" key="nextButton">${builder.text(words.next)}</button>
  </footer>`;

function shelf(builder: PlanogramBuilderController): TemplateResult {
  const { selectedItem, shelfData } = builder;
  const { height, width } = drawingSize(shelfData);
  // Turns a place into a style, so the field names of Place and of the boards must be names of CSS
  // properties. The first item on the first shelf becomes
  // "left:20px;top:370px;width:20px;height:40px".
  const at = (place: object) =>
    Object.entries(place)
      .map(([name, value]) => `${name}:${value}px`)
      .join(';');
  // Holds one place per item, which the drawing below takes for granted when it reads
  // `places[index]`. That rests on onItemListItemTap having cut the goods to what this same shelf
  // holds.
  const places = placesOn(shelfData, selectedItem.length);
  return html`
    <div class="body">
      <div class="drawing"><div class="plan" dir="ltr" style=${`inline-size:${width}px;block-size:${height}px`} role="img"
        aria-label=${selectedItem.map((item) => builder.lan(item, 'ItemName')).join(', ')}>
        ${boardsOf(shelfData).map((board) => html`<hr style=${at(board)} />`)}
        ${selectedItem.map((item, index) => {
          const name = builder.lan(item, 'ItemName');
          return html`<span style=${at(places[index]!)} title=${name}>
            <img alt="" ${picture(itemImage(builder, item))} /><b>${initials(name)}</b>
          </span>`;
        })}
      </div></div>
      ${list({
        rows: builder.items,
        key: ({ ItemID }) => ItemID,
        row: (item) => html`<button class="row" key="item">
          <span class="name">${marked(builder.lan(item, 'ItemName'), builder.searchtext)}</span>${icon('plus', 'end')}
        </button>`,
        tap: builder.onItemListItemTap,
      })}
    </div>
    <footer class="foot" ${label({ tap: builder.onFootTap, input: builder.onSearchChange })}>
      ${searchEntry('search', builder.text(words.search), builder.searchtext)}
      <div class="acts">
        <button class="btn" key="deleteItemButton" ?disabled=${selectedItem.length === 0}
          aria-label=${builder.text(words.remove)}>${icon('back')}</button>
        <button class="btn main" key="confirmButton">${builder.text('done')}</button>
      </div>
    </footer>`;
}

declare global {
  interface Screens {
    'merch-planogrambuilder': PlanogramBuilderController;
  }
}

/**
 * Both pages show this title, since the controller passes the title bar of the definition to each
 * page that it opens.
 */
export default screen({
  type: 'planogrambuilder',
  controller: PlanogramBuilderController,
  view: planogramBuilderView,
  titlebar: { title: words.planogramBuilder },
  enableRuntime: true,
});
