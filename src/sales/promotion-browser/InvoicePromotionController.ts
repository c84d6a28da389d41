/** The promotions that a salesman can offer, one by one or as a list: at a customer's those for him, else all of them. */
import { toTolkaString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import type { LangTag } from '../../core/locale/Locale.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { PromotionRow } from '../../data/tables/promotions.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { isRunning } from '../promotions/engine/promotion.ts';
import texts from './texts.ts';

/** The search of promotions. Those that begin with the typed text in the user's language come first. */
const searchIn = (tag: LangTag) =>
  searchBy<PromotionRow>((promotion) => [
    promotion[`ProDesc${tag}`],
    promotion[`ProFullDesc${tag}`],
    ...namesOf(promotion, 'ProDesc'),
    ...namesOf(promotion, 'ProFullDesc'),
  ]);
const promotionSearch = { Lan1: searchIn('Lan1'), Lan2: searchIn('Lan2'), Lan3: searchIn('Lan3') };

export class InvoicePromotionController extends ScreenController {
  readonly promotionStore = this.data.createStore<PromotionRow>();
  isList = false;
  /** The promotion that is read. */
  current: PromotionRow | undefined;
  searchtext = '';
  /** The ids of what can be offered: the promotions for the visited customer, or outside a visit all of them. */
  #offered = new Set<number>();

  async initPanel(): Promise<unknown> {
    const { core, menu } = this;
    const { promotion } = this.app;
    const isAtCustomer = menu.menuLevel === JourneyLevel.Customer;
    const all = await promotion.getPromotion();
    const offered = isAtCustomer
      ? await promotion.getPromotion(core.getIntSetting('VisitCustomerID', 0))
      : all;
    if (offered.length === 0) return this.refuse(isAtCustomer ? 'Customerhavenopromotions' : 'NoPromotions');
    this.#offered = new Set(offered.map(({ ProID }) => ProID));
    // At a desk there is room to see what others can have.
    this.promotionStore.load(core.deviceType === 'Desktop' ? all : offered);
    this.current = offered[0];
    return true;
  }

  /** Why a promotion cannot be offered here and now. */
  obstacleOf(promotion: PromotionRow) {
    if (!this.#offered.has(promotion.ProID)) return texts.notForHim;
    const isOn = promotion.ProIsActive && isRunning(promotion, toTolkaString(this.core.getDate()));
    return isOn ? undefined : texts.notRunning;
  }

  get place(): number {
    return this.current ? this.promotionStore.rows.indexOf(this.current) : -1;
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  #keys: Record<string, () => unknown> = {
    ListVeiw: () => this.#showList(!this.isList),
    previous: () => this.turn(-1),
    next: () => this.turn(1),
    Exit: () => this.core.removePanel(this),
  };

  async onInvoicePromotionHeaderTap({ key }: KeyTap): Promise<void> {
    await this.#keys[key]?.();
  }

  onPromotionListTap({ record }: RecordTap<PromotionRow>): void {
    if (this.core.deviceType !== 'Desktop') this.#showList(false);
    this.current = record;
  }

  turn(by: 1 | -1): void {
    this.current = this.promotionStore.getAt(this.place + by) ?? this.current;
  }

  #showList(isList: boolean): void {
    this.core.endSearch();
    this.geTitlebarSearchData('');
    this.isList = isList;
    this.current = this.promotionStore.getAt(0);
    this.titlebar = { ...this.definition.titlebar, ...(isList && { option2: 'titlebarSearch' }) };
  }

  geTitlebarSearchData(text: string): void {
    this.searchtext = text;
    this.promotionStore.clearFilter();
    if (text) this.promotionStore.search(promotionSearch[this.core.LangTag](text));
  }
}
