/**
 * What should be sold this month, and how near that is: by item categories or items, in value or in quantity. One screen shows the targets of the
 * salesman and those of the customer whom he visits.
 */
import {
  hasTarget,
  type Measure,
  type ReachedTarget,
  reachedTarget,
  readCategoryTargets,
  readItemTargets,
  type TargetRow,
  type TargetRules,
  targetRules,
  wholeTarget,
} from '../../core/product/salesTargets.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { categoryPictures, PictureOf } from '../../core/utils/recordPictures.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';

export type Listed = 'Category' | 'Item';

/** What differs between the two. */
interface Targets {
  /** Whose they are; 0 for the salesman's own. */
  customerId: (screen: ScreenController) => number;
  startsWith: (screen: ScreenController) => Measure;
  /** Only what has a target is shown. */
  isNarrow: (screen: ScreenController) => boolean;
  /** The keys that choose what is listed, and how it is counted. */
  keys: Readonly<Record<Listed | Measure, string>>;
}

/** The value of `TargetMode` with which value counts; any other begins with quantities. */
const BY_VALUE = 2;

export const targets: Readonly<Record<string, Targets>> = {
  salestarget: {
    customerId: () => 0,
    startsWith: ({ tolka }) => (tolka.getSetting('TargetMode', 0) === BY_VALUE ? 'Value' : 'Qty'),
    isNarrow: ({ tolka }) => tolka.getSetting('ItemsAndCategoriesInMobileTargetScreen', 1) === 0,
    keys: {
      Category: 'CategoryTarget',
      Item: 'ItemTarget',
      Value: 'FilterByValue',
      Qty: 'FilterByQuantity',
    },
  },
  customersalestarget: {
    customerId: ({ menu }) => menu.CustomerRecord?.CustomerID ?? -1,
    startsWith: () => 'Value',
    isNarrow: () => false,
    keys: { Category: 'TargetView', Item: 'TargetView', Value: 'QuantityView', Qty: 'QuantityView' },
  },
};

export class SalesTargetController extends ScreenController {
  rules!: TargetRules;
  readonly stores = { Category: new RecordStore<TargetRow>(), Item: new RecordStore<TargetRow>() };
  listed: Listed = 'Category';
  measure!: Measure;
  showsDetails = false;
  typed = '';
  /** The rows whose details are seen. */
  readonly open = new Set<TargetRow>();

  get targets(): Targets {
    return targets[this.type]!;
  }
  get store(): RecordStore<TargetRow> {
    return this.stores[this.listed];
  }

  async initPanel(): Promise<void> {
    this.measure = this.targets.startsWith(this);
    await this.onPanelChange();
  }

  async onPanelChange(): Promise<void> {
    const { app, data, targets } = this;
    this.rules = targetRules(app);
    const customerId = targets.customerId(this);
    const [categories, items] = await this.core.busy('LoadingTarget', () =>
      data.transaction(async (tx) => [
        await readCategoryTargets(app, tx, customerId),
        await readItemTargets(app, tx, customerId),
      ]),
    );
    this.stores.Category.load(categories!);
    this.stores.Item.load(items!);
    this.open.clear();
    this.salesTargetFilter();
    if (this.typed) this.doItemListFilter();
  }

  // What is shown -------------------------------------------------------------------------------------------------------

  get monthName(): string {
    const name = this.utils.getMonthDescriptionTranslations(this.core.LangTag, this.now().getMonth());
    return name.charAt(0).toLocaleUpperCase() + name.slice(1);
  }

  /** The month as a whole. */
  get summary(): ReachedTarget {
    return wholeTarget(this.store.allRows, this.measure, this.rules);
  }

  reached(row: TargetRow): ReachedTarget {
    return reachedTarget([row], this.measure, this.rules);
  }

  /** The largest target comes first, and what has none last. */
  salesTargetFilter(): void {
    const { measure, store } = this;
    store.clearFilter(true);
    store.sort(
      (a, b) =>
        (b[`Target${measure}`] ?? 0) - (a[`Target${measure}`] ?? 0) ||
        b[`Sales${measure}`] - a[`Sales${measure}`],
    );
    if (this.targets.isNarrow(this)) store.filter((row) => hasTarget(row, measure));
  }

  /** A key that two choices share goes from one to the other. */
  onSalesTargetFilterLabelTap({ key }: KeyTap): void {
    if (key === 'Expand') this.showsDetails = !this.showsDetails;
    const { keys } = this.targets;
    const listed = (['Category', 'Item'] as const).find((one) => keys[one] === key && one !== this.listed);
    const measure = (['Value', 'Qty'] as const).find((one) => keys[one] === key && one !== this.measure);
    if (!listed && !measure) return;
    this.listed = listed ?? this.listed;
    this.measure = measure ?? this.measure;
    this.salesTargetFilter();
    if (this.typed) this.doItemListFilter();
  }

  // The search ----------------------------------------------------------------------------------------------------------

  #search = this.#searchNames();
  #searchNames() {
    return searchBy<TargetRow>((row) => [this.lan(row, 'Name')]);
  }

  /** It finds what has no target as well. */
  geTitlebarSearchData(text: string): void {
    this.typed = text;
    if (text) this.doItemListFilter();
    else this.salesTargetFilter();
  }

  doItemListFilter(): void {
    this.store.clearFilter(true);
    this.store.search(this.#search(this.typed));
  }

  changeLanguage(): void {
    this.#search = this.#searchNames();
    if (this.typed) this.doItemListFilter();
  }

  // One of them ---------------------------------------------------------------------------------------------------------

  pictureOf({ CategoryID, ItemID }: TargetRow): { mediaType: number; mediaId: number } {
    return ItemID
      ? { mediaType: PictureOf.item, mediaId: ItemID }
      : { mediaType: categoryPictures(this), mediaId: CategoryID };
  }

  async onSalesTargetListItemTap({ key, record }: RecordTap<TargetRow>): Promise<void> {
    if (key === 'ItemThumbnail') {
      const picture = { fieldName: 'ItemThumbnail', ...this.pictureOf(record) };
      await this.core.addPanelModal('core-fullimage', { RecordData: record, ...picture });
    } else if (!this.open.delete(record)) this.open.add(record);
  }
}
