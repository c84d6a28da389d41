/**
 * What a part of the voucher has earned: what the customer gets, and what of it is still to be chosen. Orders, invoices and
 * returns have such a page each, and what must be in order before one goes on differs (`settlingChecks.ts`).
 */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../../base/arrays.ts';
import { spread } from '../../../base/spread.ts';
import type { Text } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import type { UnitItem } from '../../../core/utils/units.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { type ListSeek, list, type RecordTap } from '../../../kit/list.ts';
import { blank, tickKey } from '../../../kit/parts.ts';
import { agree } from '../../../ui/asking/agree.ts';
import { showCustomerInfo } from '../../../ui/payment/customerStanding.ts';
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import { amountOf } from '../../model/computeVoucher.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import { editOutput, isWholeUnit } from '../../promotion-editor/editOutput.ts';
import { givenView, unitsOf } from '../../promotion-editor/givenView.ts';
import {
  EarnedPromotion,
  type OutputChoice,
  outputsOf,
  type PromotionOutput,
  ProType,
} from '../../promotions/engine/EarnedPromotion.ts';
import type { Promotion } from '../../promotions/engine/promotion.ts';
import { VoucherPage } from '../VoucherPage.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';
import { goOn } from '../wayToSummary.ts';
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

  constructor(screen: VoucherScreen, part: PricedPart) {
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
    const { tolka } = this.screen;
    return html`
      <div class="body">
        ${list<Row>({
          rows: this.rows,
          row: (row) => (row instanceof EarnedPromotion ? headRow(this, row) : outputRow(this, row)),
          seek: this.seek,
          tap: this.onPromotionListItemTap,
          // A download has brought other promotions: they are calculated with the next step.
          blank: blank('gift', this.text(texts.changed), this.text(texts.goOn)),
        })}
      </div>
      <footer class="foot" ${label({ tap: this.onPromotionLabelTap })}>
        ${figure(this)}
        <div class="acts">
          ${
            tolka.isOwnerType(tolka.POS)
              ? nothing
              : html`<button class="btn" key="CustomerInfo" aria-label=${this.text(texts.customer)}>${icon('user')}</button>`
          }
          <button class="btn main" key="Next">${this.text(texts.next)}</button>
        </div>
      </footer>`;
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

// The rows, and the figure over the keys --------------------------------------------------------------------------

type Row = EarnedPromotion | PromotionOutput;

/** The number over the keys: what is left to choose, and then what the customer pays. */
function figure(page: PromotionPage): TemplateResult {
  const { utils, voucher } = page.screen;
  const open = outputsOf(page.earned).find(({ leftDiscount, leftQty }) => leftQty > 0 || leftDiscount > 0);
  const [name, value] = open
    ? [texts.leftToChoose, leftView(page, open)]
    : [texts.total, utils.money(amountOf(voucher.kind, voucher.totals))];
  return html`<div class="figure" role="status"><span>${page.text(name)}</span><b>${value}</b></div>`;
}

const amountView = (
  { screen }: Pick<PromotionPage, 'screen'>,
  output: PromotionOutput,
  quantity: number,
  discount = 0,
) => givenView(screen.app, unitsOf(screen.voucher, output), quantity, discount);

const leftView = (page: PromotionPage, output: PromotionOutput) =>
  output.leftQty === 0
    ? page.screen.utils.money(Math.abs(output.leftDiscount))
    : amountView(page, output, Math.abs(output.leftQty));

/** A promotion with several outputs, above them. */
function headRow(page: PromotionPage, promotion: EarnedPromotion): TemplateResult {
  const name = page.screen.lan(promotion.proData, 'ProDesc');
  return html`<div class="branch" style="--depth: 0">
    ${mark(page, promotion, name)}
    <button class="row ${promotion.ProChecked ? '' : 'past'}" key="fold" aria-expanded=${!page.folded.has(promotion)}>
      <span class="name">${name}</span>${icon('next', 'end')}
    </button>
  </div>`;
}

/** What a promotion gives, or one of several things that it gives. */
function outputRow(page: PromotionPage, output: PromotionOutput): TemplateResult {
  const { parentData, ProChecked } = output;
  const { proData, ProOutputList } = parentData;
  const isAlone = ProOutputList.length === 1;
  const promotion = page.screen.lan(proData, 'ProDesc');
  const name = isAlone ? promotion : nameOf(page, output);
  const given = html`
    <span class="name">${isAlone ? promotion : isOfGoods(output) ? goodsView(page, output) : name}</span>
    <span class="end ${ProChecked ? 'entered' : ''}">${amountView(page, output, output.EnteredProQty, output.EnteredProDiscount)}</span>
    <span class="meta">${isAlone ? html`<span>${goodsView(page, output)}</span>` : nothing}${state(page, output)}</span>`;
  const [main, side] = page.keysOf(output);
  const look = `row ${ProChecked ? '' : 'past'} ${output === page.seek.record ? 'on' : ''}`;
  return html`<div class="branch" style=${`--depth: ${isAlone ? 0 : 1}`}>
    ${mark(page, output, name)}
    ${main ? html`<button class=${look} key=${main}>${given}</button>` : html`<div class=${look}>${given}</div>`}
    ${
      side
        ? html`<button class="tool" key=${side} aria-label=${page.text(side === 'less' ? texts.giveLess : texts.spread, name)}>
            ${icon(side === 'less' ? 'edit' : 'list')}
          </button>`
        : nothing
    }
  </div>`;
}

/** What a promotion gives as a whole, before anything of it is chosen. */
export const giftView = (screen: VoucherScreen, { ProOutputList }: EarnedPromotion): TemplateResult[] =>
  ProOutputList.map(
    (output) => html`<span>${goodsView({ screen }, output)}</span>
      <span>${amountView({ screen }, output, output.ProQty, output.ProDiscount)}</span>`,
  );

/** At the head of a row: whether it is given, which the salesman may have a say in. */
function mark(page: PromotionPage, row: Row, name: string): TemplateResult {
  const { proData } = row instanceof EarnedPromotion ? row : row.parentData;
  if (page.maySwitchOff(proData)) return tickKey('switch', row.ProChecked, page.text(texts.switchOn, name));
  const isOpen =
    row instanceof EarnedPromotion ? row.ProOutputList.some(({ isFilled }) => !isFilled) : !row.isFilled;
  return html`<span class="tool ${isOpen ? 'warn' : 'quiet'}">${icon(isOpen ? 'warn' : 'check')}</span>`;
}

const isOfGoods = ({ ProQty, ProType: type }: PromotionOutput): boolean =>
  ProQty > 0 && type !== ProType.Points;

/** What one of several outputs is about. */
function nameOf({ screen }: PromotionPage, output: PromotionOutput): string {
  if (output.ProType === ProType.Points) return screen.text(texts.points);
  const lines = output.promotionItemList.flatMap(({ ItemID }) => screen.voucher.line(ItemID) ?? []);
  const names = [...new Set(lines)].map((line) => screen.lan(line, 'ItemName')).join(' · ');
  return isOfGoods(output) ? names : screen.text(texts.discountOn, names);
}

/** The goods that are given, or those to choose among. A discount is told by its promotion. */
function goodsView({ screen }: Pick<PromotionPage, 'screen'>, output: PromotionOutput) {
  const { app, voucher } = screen;
  const items = output.ProQty > 0 ? output.promotionItemList : [];
  const chosen = items.filter(({ ItemQty }) => ItemQty > 0);
  const shown = chosen.length > 0 ? chosen : items;
  const names = new Map(shown.map((item) => [item.ItemID, item]));
  return [...names.values()].map((item, index) => {
    const quantity = sumOf(shown, (one) => (one.ItemID === item.ItemID ? one.ItemQty : 0));
    const amount = names.size > 1 && givenView(app, unitsOf(voucher, output, item), quantity);
    const line = voucher.line(item.ItemID);
    return html`${index > 0 ? ' · ' : nothing}${line && screen.lan(line, 'ItemName')} ${amount || nothing}`;
  });
}

/** What is still to be done with an output, or how it differs from what was earned. */
function state(page: PromotionPage, output: PromotionOutput): TemplateResult | typeof nothing {
  const { isFilled, parentData, ProChecked, ProDiscount, ProQty, RequiredProDiscount, RequiredProQty } =
    output;
  if (!ProChecked) return nothing;
  const told = (text: Text, amount: unknown, look = '') =>
    html`<span class="state ${look}"><span>${page.text(text)} ${amount}</span></span>`;
  if (!isFilled) {
    const isTooMuch = output.leftQty < 0 || output.leftDiscount < 0;
    return told(isTooMuch ? texts.tooMuch : texts.choose, leftView(page, output), isTooMuch ? 'bad' : 'warn');
  }
  if (ProQty !== RequiredProQty || ProDiscount !== RequiredProDiscount) {
    return told(texts.insteadOf, amountView(page, output, ProQty, ProDiscount));
  }
  return parentData.proData.ProApplyDiscountAsCreditNote ? told(texts.byCreditNote, nothing) : nothing;
}
