/** What else can be done while a shop is looked at. */
import { messages } from '../../../base/translations.ts';
import { switchTiles } from '../../../documents/ItemTiles.ts';
import { readStoredDistribution } from '../../model/sources/foundBefore.ts';
import type { KeptVoucher, Voucher } from '../../model/Voucher.ts';
import texts from '../texts.ts';
import type { VoucherAction } from '../VoucherPage.ts';
import { countedPlaces } from './foundGoods.ts';

/** Goods by their looks. */
export const asTiles: VoucherAction = {
  ...switchTiles(({ pages }) => pages.items.tiles),
  isOffered: ({ voucher }) => voucher.kind.isInShop,
};

/** What the company should know of the shop besides its goods. */
export const note: VoucherAction = {
  key: 'noteButton',
  icon: 'edit',
  text: texts.note,
  isOffered: ({ voucher }) => voucher.kind.isInShop,
  async tap({ tolka, voucher }) {
    const answer = await tolka.showMoreInfo({ labelTitle: texts.note, Notes: voucher.header.Notes });
    // An emptied note is stored as null, not as an empty text. Closing the form without an answer
    // leaves the old note as it was.
    if (answer) voucher.change({ Notes: answer.Notes || null });
  },
};

/** Goods in a shop are told by their dates, or only counted. */
export const byDate: VoucherAction = {
  key: 'DistItemIsBatch',
  icon: 'calendar',
  text: texts.byDate,
  // Dates belong to quantities, so this is not offered where it is enough that goods are there.
  isOffered: ({ app, voucher }) => voucher.kind.isInShop && countedPlaces(app).length > 0,
  isOn: ({ voucher }) => voucher.header.DistItemIsBatch === 1,
  async tap({ core, keypad, voucher }) {
    const { kept } = voucher;
    const isByDate = voucher.header.DistItemIsBatch === 1;
    const isLost = isByDate && kept.lines.some(hasDates);
    // Asked only when dated quantities would be affected, and before anything changes: any answer
    // but yes leaves the voucher and the keypad as they are.
    if (isLost && (await core.showConfirmMessage('DistributionBatchWillBeLose')) !== true) return;
    // What was shown of its item is another thing now.
    keypad.close();
    // Switching on needs only the flag. Switching off has to rewrite the lines too, since their
    // counts carry the dates.
    if (isByDate) countOnly(voucher);
    else voucher.change({ DistItemIsBatch: 1 });
  },
};

type KeptLine = KeptVoucher['lines'][number];

/**
 * A date with nothing counted under it is no loss: 0 and 0 do not lead to the question, 0 on the
 * shelf and 2 in the store room do.
 */
const hasDates = ([, { Distribution }]: KeptLine): boolean =>
  Distribution?.counts?.some(({ isDated, ShelfQty, StoreQty }) => isDated && ShelfQty + StoreQty > 0) ??
  false;

/** The dates go, and what they came to stays. */
function countOnly(voucher: Voucher): void {
  // Works on a copy of what the voucher keeps. Only the dated counts are taken out; the quantities
  // of the line stand beside them and are carried over, so 5 under a date become 5 without one.
  // Counts without a date, such as those of numbered goods, stay.
  const { header, lines, ...kept } = voucher.kept;
  const withoutDates = ([ItemID, { Distribution, ...entered }]: KeptLine): KeptLine => {
    const numbers = Distribution?.counts?.filter(({ isDated }) => !isDated) ?? [];
    const counts = numbers.length > 0 ? numbers : undefined;
    return [ItemID, { ...entered, Distribution: { ...Distribution, counts } }];
  };
  // The flag and the lines go back in one step, so that the voucher is never by dates in one and
  // without them in the other.
  voucher.restore({ ...kept, header: { ...header, DistItemIsBatch: 0 }, lines: lines.map(withoutDates) });
}

/** What was written down of the shop is corrected, as long as the company has not got it. */
export const lastFound: VoucherAction = {
  key: 'LastDistribution',
  icon: 'undo',
  text: ['Correct the last', 'تصحيح الأخير', 'Corriger le dernier'],
  // Not offered while a saved check is already being corrected.
  isOffered: ({ context, voucher }) => context.lastFound !== undefined && !voucher.header.edited,
  async tap(screen) {
    const { app, context, core, voucher } = screen;
    if (voucher.filled.length > 0 && (await core.showConfirmMessage('CancelDistribution')) !== true) return;
    // Looked up at the tap, since the company may have received the check after the button was
    // offered. Nothing is loaded then, and what is on the screen stays.
    const stored = await readStoredDistribution(app, voucher.kind, context.lastFound!);
    if (!stored) return core.showMessage('VoucherNotEditable');
    // Loading replaces what is on the screen and must be finished before the voucher is named, or
    // the name would be that of the check it replaces.
    await screen.load(stored);
    screen.nameVoucher();
  },
};

// What the user reads ---------------------------------------------------------------------------------------------

messages({
  DistributionBatchWillBeLose: [
    'Count without dates?',
    'هل تريد العدّ بدون تواريخ؟',
    'Compter sans les dates ?',
  ],
  'DistributionBatchWillBeLose.more': [
    'The dates that you have entered are lost. The quantities stay.',
    'ستفقد التواريخ التي أدخلتها، وتبقى الكميات.',
    'Les dates saisies seront perdues. Les quantités restent.',
  ],
  'DistributionBatchWillBeLose.yes': ['Without dates', 'بدون تواريخ', 'Sans dates'],
  'DistributionBatchWillBeLose.no': ['Keep the dates', 'إبقاء التواريخ', 'Garder les dates'],
  CancelDistribution: ['Leave this check?', 'مغادرة هذا الفحص؟', 'Quitter ce relevé ?'],
  'CancelDistribution.more': [
    'What you have found will be lost.',
    'لن يُحفظ ما وجدته.',
    'Ce que vous avez trouvé sera perdu.',
  ],
  'CancelDistribution.yes': ['Leave', 'مغادرة', 'Quitter'],
  'CancelDistribution.no': ['Stay', 'البقاء', 'Rester'],
});
