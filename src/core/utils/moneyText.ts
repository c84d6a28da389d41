/**
 * Amounts in words, as printed papers carry them. The words and the blanks between them are those of the company's papers,
 * blanks at the ends included.
 */
import { numberParts } from './numbers.ts';

/** The forms of a word for one, for two and for several. */
type Forms = readonly [string, string, string];

interface Currency {
  en: readonly [main: string, fraction: string];
  ar: readonly [main: Forms, fraction: Forms];
  decimals: number;
}

const DINARS: Forms = ['دينار', 'ديناران', 'دنانير'];
const FILS: Forms = ['فلسا', 'فلسان', 'فلوس'];

/** The names of the currencies by the values of the setting `MoneyText`, from 1. */
// biome-ignore format: a row for each currency
const CURRENCIES: readonly Currency[] = [
  { en: ['J.D', 'J.P'], ar: [DINARS, FILS], decimals: 3 },
  { en: ['S.R', 'S.H'], ar: [['ريـال', 'ريالان', 'ريالات'], ['هللة', 'هللتين', 'هللات']], decimals: 2 },
  { en: ['A.E.D', 'A.E.F'], ar: [['درهم', 'درهمان', 'دراهم'], FILS], decimals: 2 },
  { en: ['T.N.D', 'T.N.M'], ar: [DINARS, ['مليم', 'مليمان', 'ملاليم']], decimals: 2 },
  { en: ['U.S.D', 'U.S.C'], ar: [['دولار', 'دولاران', 'دولارات'], ['سنت', 'سنتان', 'سنتات']], decimals: 2 },
  { en: ['I.Q.D', 'I.Q.F'], ar: [DINARS, FILS], decimals: 2 },
  { en: ['S.Y.L', 'S.Y.P'], ar: [['ليرة', 'ليرتان', 'ليرات'], FILS], decimals: 2 },
  { en: ['E.G.G', 'E.G.P'], ar: [['جنيه', 'جنيهان', 'جنيهات'], FILS], decimals: 2 },
];

/** An amount in words, in the languages "en" and "ar"; empty for any other. */
export function getMoneyText(amount: number, language: string, moneyText: number): string {
  const { en, ar, decimals } = CURRENCIES[moneyText - 1] ?? CURRENCIES[0]!;
  const { sign, digits, decimals: fractionDigits } = numberParts(amount, decimals, '');
  const whole = Number(digits);
  // Half a dinar counts 500 of its thousandths.
  const fraction = Number(fractionDigits);
  if (language === 'en') {
    const text = `${englishWords(whole)} ${en[0]} `;
    return (sign && 'Negative ') + text + (fraction > 0 ? `and ${englishWords(fraction)} ${en[1]} ` : '');
  }
  if (language === 'ar') {
    const text = whole === 0 ? `صفر ${ar[0][0]}` : arabicWords(whole, ar[0]);
    return (sign && 'سالب ') + text + (fraction > 0 ? AND + arabicWords(fraction, ar[1]) : '');
  }
  return '';
}

// English -----------------------------------------------------------------------------------------------------------

// biome-ignore format: as they are counted
const SMALL = [
  'Zero', 'One', 'Two', 'Three', 'Four', 'Five', 'Six', 'Seven', 'Eight', 'Nine',
  'Ten', 'Eleven', 'Twelve', 'Thirteen', 'Fourteen', 'Fifteen', 'Sixteen', 'Seventeen', 'Eighteen', 'Nineteen',
];
const TENS = ['', '', 'Twenty', 'Thirty', 'Forty', 'Fifty', 'Sixty', 'Seventy', 'Eighty', 'Ninety'];
const SCALES = ['', ' Thousand', ' Million', ' Billion', ' Trillion', ' Quadrillion'];

function englishWords(whole: number): string {
  if (whole === 0) return SMALL[0]!;
  return groupsOf(whole)
    .map((group, scale) => group && englishGroup(group) + SCALES[scale])
    .filter(Boolean)
    .reverse()
    .join(' and ');
}

function englishGroup(group: number): string {
  const [hundreds, rest] = [Math.trunc(group / 100), group % 100];
  const words = hundreds ? [`${SMALL[hundreds]} Hundred`] : [];
  if (rest >= 20) words.push(TENS[Math.trunc(rest / 10)] + (rest % 10 ? ` ${SMALL[rest % 10]}` : ''));
  else if (rest > 0) words.push(SMALL[rest]!);
  return words.join(' and ');
}

// Arabic ------------------------------------------------------------------------------------------------------------

const AND = ' و ';
// biome-ignore format: as they are counted
const ONES = [
  '', 'واحد', 'إثنين', 'ثلاثة', 'أربعة', 'خمسة', 'ستة', 'سبعة', ' ثمانية', ' تسعة', ' عشرة', ' أحد', ' اثنى',
];
const TEEN = ' عشر';
const ARABIC_TENS = ['', '', 'عشرون', 'ثلاثون', 'أربعون', 'خمسون', 'ستون', 'سبعون', 'ثمانون', 'تسعون'];
// biome-ignore format: as they are counted
const HUNDREDS = [
  '', 'مائة', 'مائتين', 'ثلاثمائة', 'أربعمائة', 'خمسمائة', 'ستمائة', 'سبعمائة', 'ثمانمائة', 'تسعمائة',
];
/** The words for thousands and more: for one and from ten on, for two, and for three to nine. */
const ARABIC_SCALES: readonly Forms[] = [
  ['', '', ''],
  [' ألف', ' ألفين', ' آلاف'],
  [' مليون', ' مليونان', ' ملايين'],
  [' مليار', ' ملياران', ' مليارات'],
  [' تريليون', ' تريليونان', ' تريليونات'],
  [' كوادريليون', ' كوادريليونان', ' كوادريليونات'],
];

/** A number from 1 on with what it counts, whose form depends on it. */
function arabicWords(whole: number, unit: Forms): string {
  const groups = groupsOf(whole);
  const counted = whole === 2 ? unit[1] : whole < 11 && whole > 2 ? unit[2] : unit[0];
  const words = groups.map((group, scale) => {
    if (group === 0) return '';
    if (scale === 0) return group >= 2 && whole !== 2 ? arabicGroup(group) : '';
    const form = ARABIC_SCALES[scale]![group === 2 ? 1 : group > 2 && group < 10 ? 2 : 0]!;
    return (group > 2 ? arabicGroup(group) : '') + form;
  });
  const text = words
    .filter((_, scale) => groups[scale] !== 0)
    .reverse()
    .join(AND);
  return `${text} ${counted}`;
}

function arabicGroup(group: number): string {
  const [hundreds, rest] = [Math.trunc(group / 100), group % 100];
  const [tens, digit] = [Math.trunc(rest / 10), rest % 10];
  // Behind the twelve, digits stand without their blank.
  let text = rest <= 12 ? ONES[rest]! : ONES[digit]!.trim();
  if (rest >= 11 && rest <= 19) text += TEEN;
  if (rest >= 20) text += (digit ? AND : '') + ARABIC_TENS[tens];
  return HUNDREDS[hundreds]! + (hundreds && rest ? AND : '') + text;
}

/** The digits of a number by threes, the last ones first. */
function groupsOf(whole: number): number[] {
  const groups: number[] = [];
  for (let left = whole; left > 0; left = Math.floor(left / 1000)) groups.push(left % 1000);
  return groups;
}
