/**
 * What a part of the voucher has earned: what the customer gets, and what of it is still to be chosen. Orders, invoices and
 * returns have such a page each, and what must be in order before one goes on differs (`settlingChecks.ts`).
 */
import type { TemplateResult } from 'lit';
import { spread } from '../../../base/spread.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import type { UnitItem } from '../../../core/utils/units.ts';
import type { KeyTap } from '../../../kit/label.ts';
import type { ListSeek, RecordTap } from '../../../kit/list.ts';
import { agree } from '../../../ui/asking/agree.ts';
import { showCustomerInfo } from '../../../ui/payment/customerStanding.ts';
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import { editOutput, isWholeUnit } from '../../promotion-editor/editOutput.ts';
import { unitsOf } from '../../promotion-editor/givenView.ts';
import {
  EarnedPromotion,
  type OutputChoice,
  outputsOf,
  type PromotionOutput,
} from '../../promotions/engine/EarnedPromotion.ts';
import type { Promotion } from '../../promotions/engine/promotion.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { VoucherPage } from '../VoucherPage.ts';
import { goOn } from '../wayToSummary.ts';
import { promotionPageView } from './promotionPageView.ts';
import { isTooMuchForVan, type SettlingCheck, settlingChecks } from './settlingChecks.ts';
import texts from './texts.ts';

declare global {
  interface VoucherPages {
    orderPromotion: PromotionPage;
    invoicePromotion: PromotionPage;
    returnPromotion: PromotionPage;
  }
}

/** An output as the keypad knows it. */
interface Lowered {
  output: PromotionOutput;
  units: UnitItem;
}

export class PromotionPage extends VoucherPage {
  readonly part: PricedPart;
  /** Promotions of which the name alone is shown. */
  readonly folded = new Set<EarnedPromotion>();
  /** The output of which less is being asked. */
  seek: ListSeek<EarnedPromotion | PromotionOutput> = {};
  readonly keypad: UnitQuantity<Lowered>;
  /** What the user has agreed to. After a new calculation he is asked anew. */
  #settled: readonly EarnedPromotion[] | undefined;

  constructor(screen: InvoiceController, part: PricedPart) {
    super(screen);
    this.part = part;
    this.keypad = new UnitQuantity<Lowered>(screen, {
      fieldList: [
        {
          fieldData: 'output',
          fieldName: 'RequiredProQty',
          fieldType: 'unitQty',
          itemData: 'units',
          title: texts.quantity,
          isOffered: ({ output }) => output.ProQty > 0,
          confirm: ({ output }, value) => this.#lower(output, 'ProQty', value),
        },
        {
          fieldData: 'output',
          fieldName: 'RequiredProDiscount',
          fieldType: 'money',
          title: texts.discount,
          isOffered: ({ output }) => output.ProDiscount > 0,
          confirm: ({ output }, value) => this.#lower(output, 'ProDiscount', value),
        },
      ],
      title: ({ output }) => screen.lan(output.parentData.proData, 'ProDesc'),
    });
  }

  get earned(): readonly EarnedPromotion[] {
    return this.screen.voucher.promotions?.[this.part] ?? [];
  }
  get isSettled(): boolean {
    return this.#settled === this.earned;
  }
  settle(): void {
    this.#settled = this.earned;
  }

  /** A promotion stands above its outputs, unless it has only one. */
  get rows(): (EarnedPromotion | PromotionOutput)[] {
    return this.earned.flatMap((promotion) => {
      const { ProOutputList } = promotion;
      if (ProOutputList.length === 1) return [...ProOutputList];
      return this.folded.has(promotion) ? [promotion] : [promotion, ...ProOutputList];
    });
  }

  titlebar(): Titlebar {
    const isQuotation = this.screen.voucher.kind.isPriceQuotation;
    const name = `${this.part.toLowerCase() as 'order' | 'invoice' | 'return'}Promotion` as const;
    return { title: isQuotation ? texts.priceQuotationPromotion : texts[name] };
  }

  // What may be changed. The promotion itself says so, unless the company has further rules for a kind of voucher.
  maySwitchOff({ ProAllowDisablePromotion }: Promotion): boolean {
    return Boolean(ProAllowDisablePromotion);
  }
  mayGiveLess({ ProAllowDecreaseOutput }: Promotion): boolean {
    return Boolean(ProAllowDecreaseOutput);
  }
  protected get checks(): readonly SettlingCheck[] {
    return settlingChecks[this.part];
  }

  /** What a tap on an output does, and what the key beside it does. Where nothing may be changed there is neither. */
  keysOf(output: PromotionOutput): ('choose' | 'less')[] {
    const isMissing = this.part === 'Invoice' && isTooMuchForVan(this.screen, output);
    const mayBeLess = isMissing || this.mayGiveLess(output.parentData.proData);
    if (output.isChoice) return mayBeLess ? ['choose', 'less'] : ['choose'];
    if (!mayBeLess) return [];
    // Once less is asked of several items, one can say of which.
    const isLess = output.RequiredProQty < output.ProQty || output.RequiredProDiscount < output.ProDiscount;
    return isLess && output.promotionItemList.length > 1 ? ['less', 'choose'] : ['less'];
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  #rowKeys: Record<string, (row: EarnedPromotion | PromotionOutput) => unknown> = {
    switch: (row) => this.switch(row),
    fold: (row) => row instanceof EarnedPromotion && !this.folded.delete(row) && this.folded.add(row),
    choose: (row) => row instanceof EarnedPromotion || this.choose(row),
    less: (row) => row instanceof EarnedPromotion || this.#askLess(row),
  };

  onPromotionListItemTap = async ({ key, record }: RecordTap<EarnedPromotion | PromotionOutput>) => {
    await this.#rowKeys[key]?.(record);
  };

  onPromotionLabelTap = async ({ key }: KeyTap): Promise<void> => {
    const { earned, screen } = this;
    if (key === 'CustomerInfo') await showCustomerInfo(screen.app, screen.customerData);
    if (key !== 'Next') return;
    if (await agree(this.checks, { screen, earned }, screen.asker)) {
      this.#settled = earned;
      await goOn(screen);
      return;
    }
    // What he has just been reminded of is before him.
    const open = outputsOf(this.earned).find(({ isFilled }) => !isFilled);
    if (open) await this.choose(open);
  };

  protected async switch(row: EarnedPromotion | PromotionOutput): Promise<void> {
    const outputs = row instanceof EarnedPromotion ? row.ProOutputList : [row];
    const ProChecked = !row.ProChecked;
    for (const output of outputs) this.screen.voucher.choose(output, { ProChecked });
  }

  /** Asks which items an output gives, and how much of each. */
  async choose(output: PromotionOutput): Promise<void> {
    const { app, asker, voucher } = this.screen;
    this.keypad.close();
    const promotionItemList = await editOutput(app, { asker, output, part: this.part, voucher });
    if (promotionItemList) voucher.choose(output, { promotionItemList });
  }

  async #askLess(output: PromotionOutput): Promise<void> {
    this.seek = { record: output };
    await this.keypad.show({ output, units: unitsOf(this.screen.voucher, output) });
    await this.keypad.closed;
    if (!this.keypad.target) this.seek = {};
  }

  #lower(output: PromotionOutput, what: 'ProQty' | 'ProDiscount', value: number) {
    if (value > output[what]) return this.screen.refuse('InvalidRequiredValue');
    const { app, voucher } = this.screen;
    const { terms } = voucher;
    const line = voucher.line(output.promotionItemList[0]!.ItemID);
    const objection = what === 'ProQty' && line && isWholeUnit({ app, line, output, value });
    if (objection) return this.screen.refuse(objection.message, ...(objection.params ?? []));
    this.screen.voucher.choose(output, lower(output, what, value, terms.toMoney));
    return true;
  }

  view(): TemplateResult {
    return promotionPageView(this);
  }
}

/**
 * Less is asked of an output. Where its items are fixed they follow at once: goods from the first one on, discounts by their
 * shares. Of a choice the salesman says himself what he takes back.
 */
function lower(
  { isChoice, promotionItemList }: PromotionOutput,
  what: 'ProQty' | 'ProDiscount',
  value: number,
  toMoney: (value: number) => number,
): Partial<OutputChoice> {
  const required = what === 'ProQty' ? { RequiredProQty: value } : { RequiredProDiscount: value };
  if (isChoice) return required;
  if (what === 'ProDiscount') {
    const shares = spread(
      value,
      promotionItemList.map(({ ProDiscount = 0 }) => ProDiscount),
      toMoney,
    );
    const ofItem = (index: number) => ({ ItemDiscount: shares[index]! });
    return {
      ...required,
      promotionItemList: promotionItemList.map((item, index) => ({ ...item, ...ofItem(index) })),
    };
  }
  let left = value;
  const items = promotionItemList.map((item) => {
    const ItemQty = Math.min(item.ProQty ?? 0, left);
    left -= ItemQty;
    return { ...item, ItemQty };
  });
  return { ...required, promotionItemList: items };
}
