/**
 * What the company's programs say of promotions: `evaluate` asks which of them a basket earns, `concernsOf` which items they are about.
 * Nothing is read or changed here.
 */
import { sumOf } from '../../../base/arrays.ts';
import { pauses } from '../../../base/async.ts';
import { toTolkaDate } from '../../../base/dates.ts';
import { exact, toFloat } from '../../../core/utils/numbers.ts';
import { ProgramError, type Programs } from './Programs.ts';
import {
  type History,
  type InvoiceInput,
  isEligible,
  type Occasion,
  type Promotion,
  parameterOf,
  type StoredOutput,
} from './promotion.ts';

export interface Question extends Occasion {
  CustomerID: number;
  promotionList: readonly Promotion[];
  /** Every promotion is put to its program: it was promised before. */
  ignoreValidation?: boolean | undefined;
  /** Nobody collects points at the counter. */
  isPointOfSale?: boolean | undefined;
  /** Of a return from an invoice: by what the promotions of that invoice were earned. */
  invoicePromotionInput?: readonly InvoiceInput[] | undefined;
}

/** What the engine works with besides the question. */
interface Knowledge {
  history: History;
  programs: Programs;
  /** The text of each kind of program. */
  templates: ReadonlyMap<number, string>;
}

/** A promotion that was earned, with what its program answered. */
export interface Result extends TemplateResult {
  promotion: Promotion;
}

type Evaluated =
  | { ok: true; results: Result[]; evaluated: readonly Promotion[] }
  /** A promotion cannot be calculated: its program is missing or fails. */
  | { ok: false; failed: Promotion; reason: string };

/** Puts every promotion that is eligible to its program, one after the other. The user goes on meanwhile. */
export async function evaluate(question: Question, knowledge: Knowledge): Promise<Evaluated> {
  const { CustomerID, VouType, InvoiceType, ItemList, BatchList = [] } = question;
  const OrderDeliveryDate = toTolkaDate(question.OrderDeliveryDate);
  const basket = { CustomerID, VouType, InvoiceType, OrderDeliveryDate, ItemList, BatchList };
  const evaluated = question.promotionList.filter((promotion) =>
    isAsked(promotion, question, knowledge.history),
  );
  const results: Result[] = [];
  const pause = pauses();
  for (const promotion of evaluated) {
    await pause();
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
  basket: object,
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

/** The basket of a return, with what the invoice has earned this promotion by. */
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

// What a program answers: it comes from outside, so nothing of it is used before it has been looked at -------------

/** Something that a promotion grants. */
export interface OutputEntry {
  /** Granted, or to choose among. */
  Items: readonly number[];
  Batchs: readonly number[];
  /** In the smallest unit; of a loyalty programme its points. */
  Quantity: number;
  Discount: number;
  /** 0 unless it grants points. */
  LoyaltyProgramID: number;
  /** The unit in which the goods must be given. */
  OutputPackingUnit: number | null;
  /** They may be spread over several of the items. */
  CanMix: boolean;
  /** What an invoice gave, of which this is taken back. */
  ExistItems?: readonly StoredOutput[];
}

/** A line of the basket by which the promotion was earned. */
export interface InputEntry {
  ItemId: number;
  InputQty: number;
  InputValue: number;
  ConditionIndex: number;
  CustomField1: string | null;
  CustomField2: string | null;
}

export interface TemplateResult {
  proOutput: readonly OutputEntry[];
  proInput: readonly InputEntry[];
  /** How many times the promotion was earned. */
  proRatio: number;
}

type Answer<Of> = { [Name in keyof Of]?: unknown };

/** The result that an answer stands for; nothing when there is none, or none that makes sense. */
function resultOf(answer: unknown): TemplateResult | undefined {
  if (typeof answer !== 'object' || answer === null) return undefined;
  const { proOutput, proInput, proRatio } = answer as Answer<TemplateResult>;
  const outputs = listOf(proOutput).map((entry) => outputEntry(entry as Answer<OutputEntry>));
  if (outputs.some(({ Quantity, Discount }) => !(Quantity >= 0 && Discount >= 0))) return undefined;
  return {
    proOutput: outputs.filter(({ Quantity, Discount }) => Quantity > 0 || Discount > 0),
    proInput: listOf(proInput).map((entry) => inputEntry(entry as Answer<InputEntry>)),
    proRatio: proRatio === undefined ? 1 : toFloat(proRatio as number),
  };
}

function outputEntry(entry: Answer<OutputEntry>): OutputEntry {
  const LoyaltyProgramID = Number(entry.LoyaltyProgramID ?? 0);
  const quantity = amountOf(entry.Quantity);
  return {
    Items: listOf(entry.Items).map(Number),
    Batchs: listOf(entry.Batchs).map(Number),
    // 7 % of the goods may be half a piece, which nobody can give. Points have their parts.
    Quantity: LoyaltyProgramID ? quantity : Math.floor(quantity),
    Discount: amountOf(entry.Discount),
    LoyaltyProgramID,
    OutputPackingUnit: entry.OutputPackingUnit ? Number(entry.OutputPackingUnit) : null,
    CanMix: Boolean(entry.CanMix),
  };
}

const inputEntry = (entry: Answer<InputEntry>): InputEntry => ({
  ItemId: Number(entry.ItemId),
  InputQty: toFloat(entry.InputQty as number),
  InputValue: toFloat(entry.InputValue as number),
  ConditionIndex: toFloat(entry.ConditionIndex as number),
  CustomField1: textOf(entry.CustomField1),
  CustomField2: textOf(entry.CustomField2),
});

const listOf = (value: unknown): readonly unknown[] =>
  Array.isArray(value) ? value : value === undefined || value === null ? [] : [value];
/** A missing amount is none; what is no number stays none either, and is refused. */
const amountOf = (value: unknown): number => exact(Number(value ?? 0));
const textOf = (value: unknown): string | null =>
  value === undefined || value === null ? null : String(value);

// Which items a promotion is about ---------------------------------------------------------------------------------

/** The modes of a concern that do not stand for all items. */
const ALL_BUT_THESE = 0;
const THESE = 1;

/** Answers which promotions an item takes part in. Each program is asked once, however many items there are. */
export function concernsOf(
  promotions: readonly Promotion[],
  templates: ReadonlyMap<number, string>,
  programs: Programs,
): (ItemID: number) => readonly Promotion[] {
  const listed = new Map<number, Set<Promotion>>();
  const open = new Set<Promotion>();
  const excepted = new Set<Promotion>();
  for (const promotion of promotions) {
    const concern = concernOf(promotion, templates, programs);
    if (!concern) continue;
    if (concern.mode !== THESE) open.add(promotion);
    if (concern.mode === ALL_BUT_THESE) excepted.add(promotion);
    for (const item of concern.items) listed.set(item, (listed.get(item) ?? new Set()).add(promotion));
  }
  const known = new Map<number, readonly Promotion[]>();
  return (ItemID) => {
    const names = listed.get(ItemID);
    const concerned =
      known.get(ItemID) ?? promotions.filter((one) => (names?.has(one) ? !excepted.has(one) : open.has(one)));
    known.set(ItemID, concerned);
    return concerned;
  };
}

/** Asks the programs beforehand, a few at a time: meanwhile the user goes on. */
export async function askConcerns(
  promotions: readonly Promotion[],
  templates: ReadonlyMap<number, string>,
  programs: Programs,
): Promise<void> {
  const pause = pauses();
  for (const promotion of promotions) {
    concernOf(promotion, templates, programs);
    await pause();
  }
}

/** The items of one promotion; nothing where its program fails, which is told when it is to be calculated. */
export function concernOf(promotion: Promotion, templates: ReadonlyMap<number, string>, programs: Programs) {
  const template = templates.get(promotion.ProTemplateID);
  if (template === undefined) return undefined;
  try {
    return programs.concernOf(template, promotion.ProJsonData);
  } catch (error) {
    if (error instanceof ProgramError) return undefined;
    throw error;
  }
}
