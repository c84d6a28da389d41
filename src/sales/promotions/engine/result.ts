/** What a program of the company answers. It comes from outside: nothing of it is used before it has been looked at. */
import { exact, toFloat } from '../../../core/utils/numbers.ts';

/** Something that is granted. */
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

/** What an earlier document gave of an item. */
export interface StoredOutput {
  ProID: number;
  ItemID: number;
  /** 0 or nothing when it was not about a batch. */
  BatchID?: number | null;
  TotalBonusQty: number;
  TotalDiscountVal: number;
}

/** The points that it earned. */
export interface StoredPoints {
  ProID: number;
  LoyaltyProgramID: number;
  PointQty: number;
  /** Points that were counted over a period are not taken back with one invoice. */
  AccumulatedPeriodID?: number | null;
}

/** A line by which the promotion was earned. */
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

/** Nothing when there is no answer, or none that makes sense. */
export function resultOf(answer: unknown): TemplateResult | undefined {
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
