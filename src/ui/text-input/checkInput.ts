/** What was typed, measured by the limits of who asked for it. */
import './texts.ts';
import { plainDigits } from '../../base/fold.ts';
import type { InputOptions } from '../../core/messages/Messages.ts';

/** Numbers are handed on as they are stored, whichever sign the keyboard has for their decimals. */
export const readInput = (typed: string, { inputType }: InputOptions): string =>
  inputType === 'Integer' || inputType === 'Decimal' ? plainDigits(typed).trim().replace(/[,٫]/, '.') : typed;

/** The first limit that the text does not keep to. A text that is no number has no size. */
export function checkInput(
  text: string,
  limits: InputOptions,
): { message: string; params: readonly unknown[] } | undefined {
  const { inputType, inputMinVal, inputMaxVal, inputMinLength, inputMaxLength } = limits;
  const number = Number.parseFloat(text);
  const refused = (
    [
      ['NotInteger', inputType === 'Integer' && !/^[-+]?\d+$/.test(text)],
      ['Notstring', inputType === 'Decimal' && !/^\d*\.?\d*$/.test(text)],
      ['ExceedMinmumVal', inputMinVal !== undefined && number < inputMinVal, inputMinVal],
      ['ExceedMaximumVal', inputMaxVal !== undefined && number > inputMaxVal, inputMaxVal],
      ['ExceedMinmumLen', inputMinLength !== undefined && text.length < inputMinLength, inputMinLength],
      ['ExceedMaximumLen', inputMaxLength !== undefined && text.length > inputMaxLength, inputMaxLength],
    ] as const
  ).find(([, isRefused]) => isRefused);
  return refused && { message: refused[0], params: [refused[2]] };
}
