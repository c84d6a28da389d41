/**
 * The conditions under which one question follows another, such as `@p12 = 0 OR @p12 = 'none'`. The answer of question 12 is a value in
 * them, never a part of the condition. A number and a text are never equal.
 */
import { type ExpressionLanguage, parseExpression } from '../../core/utils/expressions.ts';

/** What a question was answered with, as conditions compare it. */
export type Operand = string | number;
type OperandOf = (issueId: number) => Operand;

const numbers = (isSo: (one: number, other: number) => boolean) => (one: unknown, other: unknown) =>
  typeof one === 'number' && typeof other === 'number' && isSo(one, other);
const isTrue = (value: unknown): boolean => value === true;

const LANGUAGE: ExpressionLanguage<OperandOf> = {
  operators: [
    { or: (one, other) => isTrue(one) || isTrue(other) },
    { and: (one, other) => isTrue(one) && isTrue(other) },
    {
      '=': (one, other) => one === other,
      '<>': (one, other) => one !== other,
      '<': numbers((one, other) => one < other),
      '<=': numbers((one, other) => one <= other),
      '>': numbers((one, other) => one > other),
      '>=': numbers((one, other) => one >= other),
    },
  ],
  comparisons: 2,
  reference(name) {
    const [, id] = /^p(\d+)$/i.exec(name) ?? [];
    if (!id) throw new SyntaxError(name);
    return (operandOf) => operandOf(Number(id));
  },
  isTrue,
  numberOf: Number,
};

/** A condition that nobody can read never holds. */
export function evaluateFlowCondition(condition: string, operandOf: OperandOf): boolean {
  try {
    return isTrue(parseExpression(condition, LANGUAGE)(operandOf));
  } catch {
    return false;
  }
}
