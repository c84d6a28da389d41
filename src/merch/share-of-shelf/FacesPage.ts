/** The faces of all brands on one shelf, category by category: ours and those of others. */
import { html, type TemplateResult } from 'lit';
import { sql } from '../../data/sql.ts';
import type { ItemCategory } from '../../data/tables/items.ts';
import { bfruLocationTrackSharing } from '../../data/tables/locationTrackings.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { type ListGroup, list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, searchEntry } from '../../kit/parts.ts';
import { marked, searchBy } from '../../kit/search.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { percent, percentText } from './percent.ts';
import type { SharedLocation, SharingBrand, ShelfSharingController } from './ShelfSharingController.ts';
import { ownShare } from './shares.ts';
import texts from './texts.ts';

const CATEGORIES = sql<ItemCategory>`SELECT * FROM bfrdAllItemCategory`;

/**
 * A brand not counted yet goes in as 0 faces, and only a competitor flag of exactly 0 makes a
 * brand ours.
 */
const facesOf = (brands: readonly SharingBrand[]) =>
  brands.map(({ ItemBrandIsCompetitor, LocationSharingFaces }) => ({
    faces: LocationSharingFaces ?? 0,
    isOwn: ItemBrandIsCompetitor === 0,
  }));

/**
 * One page object serves all shelves in turn: open puts another location into it, and keypad,
 * search and view read the one set at that moment. Counts are written into the controller's own
 * brand objects, not into copies.
 */
export class FacesPage {
  readonly #screen: ShelfSharingController;
  location!: SharedLocation;
  categories: ReadonlyMap<number, ItemCategory> = new Map();
  readonly keypad: UnitQuantity<SharingBrand>;
  searchtext = '';

  constructor(screen: ShelfSharingController) {
    this.#screen = screen;
    this.keypad = new UnitQuantity<SharingBrand>(screen, {
      fieldList: [
        {
          fieldName: 'LocationSharingFaces',
          fieldType: 'int',
          title: texts.faces,
          // Runs after the constructor, so this.location is the shelf open by then. The count is
          // written before keep is called, because the controller gathers unsaved work from the
          // brands themselves.
          confirm: (brand: SharingBrand, faces: number) => {
            brand.LocationSharingFaces = faces;
            screen.keep(this.location);
            return true;
          },
        },
      ],
      title: (brand) => screen.lan(brand, 'ItemBrandName'),
      showNextRecord: (brand, step) => this.#goOn(brand, step),
    });
  }

  /** Within the category: the next one is another part of the shelf. */
  #goOn(brand: SharingBrand, step: 1 | -1): unknown {
    const { brands } = this.location;
    // Beyond either end of the list next is undefined. With categories 1, 1, 2, a step of 1 from
    // the second brand meets category 2 and shows nothing, while a step of -1 shows the first
    // brand. The whole list counts here, whatever the search shows.
    const next = brands[brands.indexOf(brand) + step];
    return next?.CategoryID === brand.CategoryID ? this.keypad.show(next) : undefined;
  }

  async open(location: SharedLocation): Promise<void> {
    // Read before anything is assigned, so a failed read leaves the page with its former shelf.
    const categories = await this.#screen.data.transaction((tx) => tx.getKept(CATEGORIES));
    this.categories = new Map(categories.map((category) => [category.CategoryID, category]));
    this.location = location;
    this.searchtext = '';
    // The view needs location as soon as it draws, so the page opens only after it is set.
    this.#screen.openPage({
      name: 'faces',
      titlebar: { title: texts.title, subtitle: this.#screen.lan(location, 'LocationDesc') },
    });
  }

  onFootTap = async ({ key }: KeyTap): Promise<void> => {
    if (key !== 'confirm') return;
    const { brands, LocationID } = this.location;
    // Reckoned once over all brands of the shelf, so the share the user confirms is the one that
    // is saved.
    const share = ownShare(facesOf(brands));
    const told = `${percentText(this.#screen.utils, share)} %`;
    if (!(await this.#screen.core.showConfirmMessage('ConfrimLocationShelfSharing', [told]))) return;
    const isSaved = await this.#screen.save(this.location, share, async (tracking) => {
      await tracking.note(LocationID, { LocationSharingPercent: share });
      // The rows are replaced by LocationID alone, so the brands of all categories have to go in
      // together.
      await tracking.replace(
        bfruLocationTrackSharing,
        { LocationID },
        brands.map((brand) => ({
          LocationID,
          ItemBrandID: brand.ItemBrandID,
          CategoryID: brand.CategoryID,
          LocationSharingOptimalFaces: brand.LocationSharingFacesOptimal,
          LocationSharingFaces: brand.LocationSharingFaces ?? 0,
          LocationSharingOptimalPercent: brand.LocationSharingPercentOptimal,
          LocationSharingPercent: this.#shareOf(brand),
        })),
      );
    });
    if (isSaved) await this.#screen.closePage();
  };

  /** Of its category, in percent. */
  #shareOf(brand: SharingBrand): number {
    // Each brand in turn is passed as the own one, so ownShare gives its part whoever makes it.
    // With faces 6, 3 and 3, the first goes in as 6 own against 6 others.
    const ofCategory = this.location.brands.filter(({ CategoryID }) => CategoryID === brand.CategoryID);
    return ownShare(
      ofCategory.map((one) => ({ faces: one.LocationSharingFaces ?? 0, isOwn: one === brand })),
    );
  }

  /**
   * Categories are looked up at search time, after open has filled them. For a category that was
   * not read, only the brand's own name is there to search by.
   */
  readonly #search = searchBy<SharingBrand>((brand) => {
    const category = this.categories.get(brand.CategoryID);
    return [this.#screen.lan(brand, 'ItemBrandName'), category && this.#screen.lan(category, 'CategoryDesc')];
  });
  onSearchChange = ({ value }: LabelChange): void => {
    this.searchtext = value;
  };

  view(): TemplateResult {
    const screen = this.#screen;
    // The search narrows only the rows; the figure in the foot still covers all brands.
    const { brands } = this.location;
    return html`
      <div class="body">${list({
        rows: this.searchtext ? this.#search(this.searchtext)(brands) : brands,
        key: ({ CategoryID, ItemBrandID }) => `${CategoryID} ${ItemBrandID}`,
        row: (brand) => this.#row(brand),
        tap: ({ record }) => this.keypad.show(record),
        seek: this.keypad.seek,
        blank: blank('search', screen.text('nothingFound')),
        groups: { by: ({ CategoryID }) => CategoryID, areOpen: true, head: (group) => this.#head(group) },
      })}</div>
      <footer class="foot" ${label({ tap: this.onFootTap, input: this.onSearchChange })}>
        ${searchEntry('searchBrand', screen.text(texts.searchBrand), this.searchtext)}
        <div class="acts">
        <div class="figure"><span>${screen.text(texts.ours)}</span>${percent(screen.utils, ownShare(facesOf(brands)))}</div>
        <button class="btn main" key="confirm">${screen.text(texts.save)}</button>
      </div></footer>`;
  }

  #head({ isOpen, key }: ListGroup<SharingBrand>): TemplateResult {
    const category = this.categories.get(Number(key));
    // Taken from the location and not from the group's rows, so the share in the head stays the
    // same while a search hides some brands.
    const ofCategory = this.location.brands.filter(({ CategoryID }) => CategoryID === Number(key));
    const share = ownShare(facesOf(ofCategory));
    return html`<button class="head" aria-expanded=${isOpen}>
      <span>${category ? this.#screen.lan(category, 'CategoryDesc') : key}</span>
      ${percent(this.#screen.utils, share)}${icon('next')}
    </button>`;
  }

  #row(brand: SharingBrand): TemplateResult {
    const screen = this.#screen;
    // A null count is shown as a dash and 0 as a number, which tells a brand not counted yet from
    // one without faces.
    const { ItemBrandIsCompetitor, LocationSharingFaces, LocationSharingFacesOptimal } = brand;
    return html`<button class="row ${brand === this.keypad.itemRecord ? 'on' : ''}" key="LocationSharingFaces">
      <span class="name">${marked(screen.lan(brand, 'ItemBrandName'), this.searchtext)}</span>
      <span class="end entered">${LocationSharingFaces === null ? '–' : num(LocationSharingFaces)}</span>
      <span class="meta">
        <span>${screen.text(ItemBrandIsCompetitor ? texts.ofOthers : texts.ourBrand)}</span>
        ${LocationSharingFacesOptimal ? html`<span>${screen.text(texts.wanted, LocationSharingFacesOptimal)}</span>` : ''}
      </span>
    </button>`;
  }
}
