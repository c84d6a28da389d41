/*
 * Checks the search over names and numbers in Latin and Arabic script: which records are found and
 * in what order, which letters get marked, and that preparing the texts ahead spares the work
 * later. The tables share a handful of shops whose words occur now in the name, now in the number.
 */
import { render } from 'lit';
import { expect, test, vi } from 'vitest';
import { marked, searchAhead, searchBy, type Wanted, words } from './search.ts';

const shop = (name: string, number = '') => ({ name, number });
const shops = [
  shop('Super Café', '7'),
  shop('Corner Shop', 'CAFE-1'),
  shop('Café des Amis', '12'),
  shop('بقالة الأمل', '٢٣٧١'),
  shop('الأمل الكبرى', '40'),
];
const search = searchBy<{ name: string; number: string }>(({ name, number }) => [name, number]);

test.each<[Wanted, string[]]>([
  ['cafe', ['Café des Amis', 'Super Café', 'Corner Shop']],
  ['الامل', ['الأمل الكبرى', 'بقالة الأمل']],
  ['بقاله ', ['بقالة الأمل']],
  ['237', ['بقالة الأمل']],
  ['٤٠', ['الأمل الكبرى']],
  ['amis cafe', ['Café des Amis']],
  ['cafe 1', ['Café des Amis', 'Corner Shop']],
  [words(' amis  cafe'), ['Café des Amis', 'Super Café', 'Corner Shop']],
  [words('shop 12'), ['Corner Shop', 'Café des Amis']],
  ['.*', []],
  [' ', shops.map(({ name }) => name)],
])('%j finds the best first', (wanted, names) =>
  expect(search(wanted)(shops).map(({ name }) => name)).toEqual(names),
);

test('a name that holds all that was typed goes before a number that helps out', () => {
  const milk = [shop('Milk 200 ml', '11'), shop('Milk 1 L', '20')];
  // In "Milk 200 ml" the 1 is found only in the number 11, which gives rank 2; "Milk 1 L" has both
  // words in its name and begins with one, which gives rank 0.
  expect(search('milk 1')(milk)).toEqual([milk[1], milk[0]]);
});

test.each([
  ['Super Café', 'cafe', 'Super [Café]'],
  ['بقالة الأُمل', 'الامل', 'بقالة [الأُمل]'],
  ['L’Œuvre', 'oe', 'L’[Œ]uvre'],
  ['Café des Amis', 'am ca', '[Ca]fé des [Am]is'],
  ['Corner Shop', 'cafe', 'Corner Shop'],
  ['Corner Shop', '', 'Corner Shop'],
])('of "%s", %j marks %s', (text, wanted, shown) => {
  const element = document.createElement('p');
  render(marked(text, wanted), element);
  // Brackets take the place of the mark elements, so that one string shows both the text and where
  // the marks lie.
  for (const mark of element.querySelectorAll('mark')) mark.replaceWith(`[${mark.textContent}]`);
  expect(element.textContent).toBe(shown);
});

test('who types finds the texts of all records put together', async () => {
  const textsOf = vi.fn(({ name }: { name: string }) => [name]);
  const records = Array.from({ length: 120 }, (_, index) => ({ name: `Water ${index}` }));
  const search = searchBy(textsOf);
  await searchAhead(search, records);
  expect(textsOf).toHaveBeenCalledTimes(120);
  // These are 11 and 110 to 119. The texts were kept per record object, so the count below stays
  // at 120.
  expect(search('water 11')(records)).toHaveLength(11);
  expect(textsOf).toHaveBeenCalledTimes(120);
});
