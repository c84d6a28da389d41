/** Mobile numbers of technicians: the loyalty service knows them with the code of their country, people say them without. */
import { plainDigits } from '../../base/fold.ts';

/** By the values of `efoilMobileNumberFormat1`. Each number has eight more digits. */
const COUNTRIES: Readonly<Record<number, { code: string; operator: string }>> = {
  1: { code: '966', operator: '5' },
  2: { code: '971', operator: '5' },
  3: { code: '962', operator: '7' },
};
export const countryOf = (format: number) => COUNTRIES[format] ?? COUNTRIES[1]!;

/** As the service knows it, however it was typed; nothing where it is no mobile number of this country. */
export function internationalNumber(typed: string, format: number): string | undefined {
  const { code, operator } = countryOf(format);
  const [, digits] =
    new RegExp(`^(?:0?|(?:\\+|0{0,2})${code})(${operator}\\d{8})$`).exec(
      plainDigits(typed).replace(/[\s-]/g, ''),
    ) ?? [];
  return digits && code + digits;
}

/** As people say it. */
export function localNumber(number: string | null, format: number): string {
  const { code } = countryOf(format);
  return number?.startsWith(code) ? number.slice(code.length) : (number ?? '');
}
