/**
 * Which promotions a basket earns, and what they grant: every promotion that is eligible is put to its program, one after the
 * other. Nothing is read or changed here.
 */
import { EarnedPromotion, isChoice, type OutputItem, PromotionOutput, ProType } from './earned.ts';
import { type History, isEligible, type Occasion } from './eligible.ts';
import { ProgramError, type Programs } from './Programs.ts';
import { type Basket, type Promotion, parameterOf } from './promotion.ts';
import { type OutputEntry, resultOf, type TemplateResult } from './result.ts';

export interface Question extends Occasion {
  promotionList: readonly Promotion[];
  /** Every promotion is put to its program: it was promised before. */
  ignoreValidation?: boolean | undefined;
  /** Nobody collects points at the counter. */
  isPointOfSale?: boolean | undefined;
  /** Of a return from an invoice: by what the promotions of that invoice were earned. */
  invoicePromotionInput?: readonly InvoiceInput[] | undefined;
}

export interface InvoiceInput {
  ProID: number;
  ItemID: number;
  DeductQty: number;
  DeductValue: number;
}

/** What the engine works with besides the question. */
export interface Knowledge {
  history: History;
  programs: Programs;
  /** The text of each kind of program. */
  templates: ReadonlyMap<number, string>;
  /** The item of each batch. */
  batches: ReadonlyMap<number, number>;
  toMoney(value: number): number;
}

export type Evaluated =
  | { ok: true; promotions: EarnedPromotion[]; evaluated: Promotion[] }
  /** A promotion cannot be calculated: its program is missing or fails. */
  | { ok: false; failed: Promotion; reason: string };

export function evaluate(question: Question, knowledge: Knowledge): Evaluated {
  const { VouType, InvoiceType, OrderDeliveryDate, ItemList, BatchList = [] } = question;
  const basket: Basket = { VouType, InvoiceType, OrderDeliveryDate, ItemList, BatchList };
  const evaluated = question.promotionList.filter((promotion) =>
    isAsked(promotion, question, knowledge.history),
  );
  const promotions: EarnedPromotion[] = [];
  for (const promotion of evaluated) {
    const result = calculate(promotion, basket, question, knowledge);
    if (typeof result === 'string') return { ok: false, failed: promotion, reason: result };
    if (result.proOutput.length > 0) promotions.push(earnedBy(promotion, result, knowledge));
  }
  return { ok: true, promotions, evaluated };
}

function isAsked(promotion: Promotion, question: Question, history: History): boolean {
  if (question.isPointOfSale && parameterOf(promotion, 'OutputLoyaltyProgramID')) return false;
  return question.ignoreValidation || isEligible(promotion, question, history);
}

/** The program's answer, or why there is none. */
function calculate(
  promotion: Promotion,
  basket: Basket,
  question: Question,
  { history, programs, templates }: Knowledge,
): TemplateResult | string {
  const template = templates.get(promotion.ProTemplateID);
  if (template === undefined) return 'no program';
  const own = {
    ...(promotion.AccumulatedPeriodID && { AccumulatedRatio: history.accumulated.get(promotion.ProID) ?? 0 }),
    ...(question.isReturnFromInvoice && { ItemList: withDeductions(promotion, question) }),
  };
  try {
    const answer = programs.calculate(template, promotion.ProJsonData, basket, own);
    return resultOf(answer) ?? 'no amount';
  } catch (error) {
    if (error instanceof ProgramError) return error.message;
    throw error;
  }
}

function withDeductions({ ProID }: Promotion, { ItemList, invoicePromotionInput = [] }: Question): object[] {
  const own = invoicePromotionInput.filter((input) => input.ProID === ProID);
  return ItemList.map((item) => {
    const inputs = own.filter(({ ItemID }) => ItemID === item.ItemId);
    return {
      ...item,
      deductQty: inputs.reduce((sum, { DeductQty }) => sum + DeductQty, 0),
      deductValue: inputs.reduce((sum, { DeductValue }) => sum + DeductValue, 0),
    };
  });
}

/** What can only be given in one way stands together; each choice is an output of its own. */
function earnedBy(promotion: Promotion, result: TemplateResult, knowledge: Knowledge): EarnedPromotion {
  const entries = result.proOutput.map((entry) => ({
    ...entry,
    Discount: knowledge.toMoney(entry.Discount),
  }));
  const fixed = new Map<ProType, OutputEntry[]>();
  const groups: [ProType, OutputEntry[]][] = [];
  for (const entry of entries) {
    const type = typeOf(entry);
    const together = fixed.get(type);
    if (together) together.push(entry);
    else {
      const group = [entry];
      groups.push([type, group]);
      if (!isChoice(type)) fixed.set(type, group);
    }
  }
  const earned = { input: result.proInput, ratio: result.proRatio };
  const starts = promotion.ProIsApplicableByDefault !== 0 || !promotion.ProAllowDisablePromotion;
  return new EarnedPromotion(
    promotion,
    groups.map(([type, group]) => {
      const items = group.flatMap((entry) => itemsOf(type, entry, knowledge));
      return Object.assign(new PromotionOutput(type, group, items, earned), { ProChecked: starts });
    }),
  );
}

function typeOf({ Items, Batchs, LoyaltyProgramID }: OutputEntry): ProType {
  if (LoyaltyProgramID) return ProType.Points;
  if (Batchs.length > 0) return Batchs.length === 1 ? ProType.Batches : ProType.BatchChoice;
  return Items.length > 1 ? ProType.ItemChoice : ProType.Items;
}

const NOTHING = { ItemID: 0, BatchID: 0, LoyaltyProgramID: 0, ItemQty: 0, ItemDiscount: 0 };

/** Fixed outputs are given in full at once. Of a choice nothing is given yet. */
function itemsOf(type: ProType, entry: OutputEntry, { batches }: Knowledge): OutputItem[] {
  const { Items, Batchs, LoyaltyProgramID, Quantity, Discount } = entry;
  const full = { ProQty: Quantity, ProDiscount: Discount, ItemQty: Quantity, ItemDiscount: Discount };
  const batch = (BatchID: number) => ({ ...NOTHING, ItemID: batches.get(BatchID) ?? 0, BatchID });
  if (type === ProType.ItemChoice) return Items.map((ItemID) => ({ ...NOTHING, ItemID }));
  if (type === ProType.BatchChoice) return Batchs.map(batch);
  if (type === ProType.Batches) return [{ ...batch(Batchs[0]!), ...full }];
  if (type === ProType.Points) return [{ ...NOTHING, LoyaltyProgramID, ...full }];
  return [{ ...NOTHING, ItemID: Items[0] ?? 0, ...full }];
}
