/*
 * The exact wording of amounts is pinned down in English and Arabic: a long table for currency 1,
 * a short one for others. The comparison is strict, so leading, trailing and doubled blanks in the
 * expected texts matter and must not be tidied.
 */
import { expect, test } from 'vitest';
import { getMoneyText } from './moneyText.ts';

// Rounding to three decimals comes before the split: 8.002 gives the fraction "002", read as 2,
// while 0.9995 becomes a whole 1 with no fraction. The sign is kept apart from the whole part, so
// -0.25 still reads as negative zero.
test.each([
  [12.5, 'Twelve J.D and Five Hundred J.P ', ' اثنى عشر دينار و خمسمائة فلسا'],
  [0.5, 'Zero J.D and Five Hundred J.P ', 'صفر دينار و خمسمائة فلسا'],
  [0, 'Zero J.D ', 'صفر دينار'],
  [1, 'One J.D ', ' دينار'],
  [2, 'Two J.D ', ' ديناران'],
  [3, 'Three J.D ', 'ثلاثة دنانير'],
  [8.002, 'Eight J.D and Two J.P ', ' ثمانية دنانير و  فلسان'],
  [10, 'Ten J.D ', ' عشرة دنانير'],
  [11, 'Eleven J.D ', ' أحد عشر دينار'],
  [18, 'Eighteen J.D ', 'ثمانية عشر دينار'],
  [20, 'Twenty J.D ', 'عشرون دينار'],
  [21, 'Twenty One J.D ', 'واحد و عشرون دينار'],
  [105, 'One Hundred and Five J.D ', 'مائة و خمسة دينار'],
  [109, 'One Hundred and Nine J.D ', 'مائة و  تسعة دينار'],
  [1000, 'One Thousand J.D ', ' ألف دينار'],
  [1001, 'One Thousand and One J.D ', ' ألف و  دينار'],
  [1234, 'One Thousand and Two Hundred and Thirty Four J.D ', ' ألف و مائتين و أربعة و ثلاثون دينار'],
  [1500, 'One Thousand and Five Hundred J.D ', ' ألف و خمسمائة دينار'],
  [2002, 'Two Thousand and Two J.D ', ' ألفين و إثنين دينار'],
  [5000, 'Five Thousand J.D ', 'خمسة آلاف دينار'],
  [10_000, 'Ten Thousand J.D ', ' عشرة ألف دينار'],
  [1_000_015, 'One Million and Fifteen J.D ', ' مليون و خمسة عشر دينار'],
  [3_000_000_000, 'Three Billion J.D ', 'ثلاثة مليارات دينار'],
  [-0.25, 'Negative Zero J.D and Two Hundred and Fifty J.P ', 'سالب صفر دينار و مائتين و خمسون فلسا'],
  [0.9995, 'One J.D ', ' دينار'],
])('%d', (amount, english, arabic) => {
  expect([getMoneyText(amount, 'en', 1), getMoneyText(amount, 'ar', 1)]).toEqual([english, arabic]);
});

// With two decimals 5.05 has the fraction "05", five. Currency 9 lies past the eight rows and
// falls back to the first, whose three decimals make it "050", fifty.
test.each([
  [2, 'Five S.R and Five S.H ', 'خمسة ريالات و خمسة هللات'],
  [8, 'Five E.G.G and Five E.G.P ', 'خمسة جنيهات و خمسة فلوس'],
  [9, 'Five J.D and Fifty J.P ', 'خمسة دنانير و خمسون فلسا'],
])('currency %i', (currency, english, arabic) => {
  expect([getMoneyText(5.05, 'en', currency), getMoneyText(5.05, 'ar', currency)]).toEqual([english, arabic]);
  expect(getMoneyText(5, 'fr', currency)).toBe('');
});
