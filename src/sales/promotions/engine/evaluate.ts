/**
 * Which promotions a basket earns: every one that is eligible is put to its program, one after the other. Nothing is read or
 * changed here.
 */
import { sumOf } from '../../../base/arrays.ts';
import { type History, isEligible, type Occasion } from './eligible.ts';
import { ProgramError, type Programs } from './Programs.ts';
import { type Basket, type Promotion, parameterOf } from './promotion.ts';
import { resultOf, type TemplateResult } from './result.ts';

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
}

/** A promotion that was earned, with what its program answered. */
export interface Result extends TemplateResult {
  promotion: Promotion;
}

export type Evaluated =
  | { ok: true; results: Result[]; evaluated: readonly Promotion[] }
  /** A promotion cannot be calculated: its program is missing or fails. */
  | { ok: false; failed: Promotion; reason: string };

export function evaluate(question: Question, knowledge: Knowledge): Evaluated {
  const { VouType, InvoiceType, OrderDeliveryDate, ItemList, BatchList = [] } = question;
  const basket: Basket = { VouType, InvoiceType, OrderDeliveryDate, ItemList, BatchList };
  const evaluated = question.promotionList.filter((promotion) =>
    isAsked(promotion, question, knowledge.history),
  );
  const results: Result[] = [];
  for (const promotion of evaluated) {
    const result = calculate(promotion, basket, question, knowledge);
    if (typeof result === 'string') return { ok: false, failed: promotion, reason: result };
    if (result.proOutput.length > 0) results.push({ promotion, ...result });
  }
  return { ok: true, results, evaluated };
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
  // What the customer keeps of an invoice does not come on top of that invoice.
  const own = question.isReturnFromInvoice
    ? { ItemList: withDeductions(promotion, question) }
    : {
        ...(promotion.AccumulatedPeriodID && {
          AccumulatedRatio: history.accumulated.get(promotion.ProID) ?? 0,
        }),
      };
  try {
    const answer = programs.calculate(template, promotion.ProJsonData, basket, own);
    return resultOf(answer) ?? 'no answer';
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
      deductQty: sumOf(inputs, ({ DeductQty }) => DeductQty),
      deductValue: sumOf(inputs, ({ DeductValue }) => DeductValue),
    };
  });
}
