/**
 * Special discounts for the visited customer, of three kinds with a page each: a better variant of a promotion, a discount on an
 * invoice out of a budget, discounts on items. One of them is saved at a time.
 */
import { toTolkaString } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { CustomerSpecialDiscount } from '../../data/tables/specialDiscounts.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import '../model/entries/messages.ts';
import { openVoucher } from '../model/openVoucher.ts';
import type { Voucher } from '../model/Voucher.ts';
import { kindOf } from '../model/voucherKinds.ts';
import type { CustomerPromotions } from '../promotions/CustomerPromotions.ts';
import { isOnOffer } from '../promotions/engine/promotion.ts';
import { type GrantPage, InvoicePage, ItemsPage, PromotionsPage } from './GrantPage.ts';
import { CountedItem } from './ItemQuantities.ts';
import { getBudgets, readOffers } from './queries.ts';
import { costOfVariant, SpecialPromotion } from './SpecialPromotion.ts';
import { saveSpecialDiscount } from './saveSpecialDiscount.ts';
import texts from './texts.ts';

export const PAGES = ['Promotion', 'Invoice', 'Item'] as const;
type DiscountPage = (typeof PAGES)[number];

type Offers = Awaited<ReturnType<typeof readOffers>>;

export class SpecialDiscountController extends ScreenController {
  current: DiscountPage = 'Promotion';
  readonly pages = {
    Promotion: new PromotionsPage(this),
    Invoice: new InvoicePage(this),
    Item: new ItemsPage(this),
  } satisfies Record<DiscountPage, GrantPage>;
  /** How much the customer may get. */
  customerSpecialDiscInfo!: CustomerSpecialDiscount;

  /** A voucher that tells what things cost the customer. Nothing on it is sold. */
  #prices!: Voucher;
  #earned!: CustomerPromotions;
  /** The id under which the discount is saved: once, however often it is confirmed. */
  readonly #guid = crypto.randomUUID();
  /** Of one page only: whoever goes to another one gives up what he has entered here. */
  readonly unsaved = new UnsavedWork(this, {
    entered: (): { current: DiscountPage; entered: unknown } => ({
      current: this.current,
      entered: this.pages[this.current].kept,
    }),
  });
  readonly onEntered = this.unsaved.keep;

  async initPanel() {
    const { app, core, data } = this;
    const customerId = core.getIntSetting('VisitCustomerID', 0);
    const now = toTolkaString(this.now());
    const opened = await core.busy('LoadingItem', async () => {
      const voucher = await openVoucher(app, kindOf('I'), customerId);
      this.#earned = await app.promotion.initPromotion(customerId);
      const offers = await data.transaction((tx) => readOffers(tx, customerId));
      this.pages.Invoice.budgets = await data.transaction((tx) => getBudgets(tx, now));
      return voucher && { ...voucher, offers };
    });
    if (!opened) return this.refuse('notAtCustomer');
    this.#prices = opened.voucher;
    this.#take(opened.offers, now);
    const kept = this.unsaved.takeUp();
    if (!kept) return true;
    this.current = kept.current;
    const page: GrantPage = this.pages[this.current];
    page.restore(kept.entered);
    return true;
  }

  /** Takes what the company offers, as far as this customer can buy it now. */
  #take(offers: Offers, now: string): void {
    this.customerSpecialDiscInfo = offers.customerSpecialDiscInfo;
    const toMoney = (value: number) => this.utils.toMoney(value);
    const counted = (ItemID: number, rate: number): CountedItem[] => {
      const line = this.#prices.line(ItemID);
      return line && line.InvoiceItemPriceUnit1 > 0 ? [new CountedItem(line, rate, toMoney)] : [];
    };
    this.pages.Promotion.promotions = this.#earned.promotionList
      .filter((promotion) => isOnOffer(promotion, 'INVOICE', now))
      .flatMap((standard) => {
        const of = ({ PromotionID }: { PromotionID: number }) => PromotionID === standard.ProID;
        const [first, ...others] = offers.variants.filter(of);
        const items = offers.coveringItems.filter(of);
        const covering = items.flatMap((one) => counted(one.ItemID, one.PromotionCostCoveredPer));
        return first ? [new SpecialPromotion(standard, [first, ...others], covering)] : [];
      });
    this.pages.Item.items = offers.discountedItems.flatMap((one) => counted(one.ItemID, one.ItemDiscounPer));
    this.pages.Invoice.reset();
  }

  /** The cost of a variant: what it gives beyond its promotion. */
  calculatePromotion({ ProQty: quantity, specialProData: variant, standard }: SpecialPromotion) {
    return costOfVariant(this.#earned, this.#prices, { standard, variant, quantity });
  }

  /** Whether the page can be left. What was entered on it is forgotten then, so the user is asked. */
  async #mayLeave(question: 'changeDiscountKind' | 'cancelInvoice'): Promise<boolean> {
    const page = this.pages[this.current];
    if (!page.isModified) return true;
    if ((await this.core.showConfirmMessage(question)) !== true) return false;
    page.reset();
    this.unsaved.keep();
    return true;
  }

  async onBackButtonTap(): Promise<boolean> {
    return !(await this.#mayLeave('cancelInvoice'));
  }

  async onPageLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const page = PAGES.find((one) => one === key);
    if (page && page !== this.current && (await this.#mayLeave('changeDiscountKind'))) this.current = page;
  }

  async onConfirmLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key !== 'Confirm') return;
    await this.pages.Promotion.reckoned;
    const page = this.pages[this.current];
    const grant = page.grant();
    if (!('type' in grant)) return this.core.showMessage(grant[0], grant.slice(1));
    const granted = page.nameOf();
    if ((await this.core.showConfirmMessage('confirmSpecialDisc', [granted])) !== true) return;
    const saved = await saveSpecialDiscount(this.app, grant, {
      SpecialDiscountGuid: this.#guid,
      allowances: this.customerSpecialDiscInfo,
      whenSaved: (tx) =>
        this.core.screens.runtime.saved(tx, this, [this.text(texts.specialDiscount), granted]),
    });
    if (!saved) return;
    this.core.removePanel(this);
    this.core.tell('specialDiscountSaved', [granted]);
  }
}
