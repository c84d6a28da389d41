/** What the company has not got yet can still be changed. */
import { messages, texts } from '../../../base/translations.ts';
import type { VoucherAction } from '../actions.ts';

messages({
  ChangeEarlierOne: [
    'What you have entered here is not saved',
    'ما أدخلته هنا لم يُحفظ',
    "Ce que vous avez saisi ici n'est pas enregistré",
  ],
  'ChangeEarlierOne.yes': ['Leave it', 'تركه', "L'abandonner"],
  'ChangeEarlierOne.no': ['Back', 'رجوع', 'Retour'],
});
const { change } = texts({ change: ['Saved ones', 'المحفوظة', 'Enregistrées'] });

const earlierOnes: VoucherAction = {
  key: 'EarlierOnes',
  icon: 'edit',
  text: change,
  // Not while a stored voucher is already being edited: one edit has to end before another begins.
  isOffered: ({ earlierOnes, voucher }) => earlierOnes.length > 0 && !voucher.header.edited,
  async tap(screen, anchor) {
    const { core, earlierOnes, utils, voucher } = screen;
    const chosen = await core.showMenuList({
      anchor,
      rows: earlierOnes,
      valueField: 'number',
      displayField: 'number',
      // Date and total stand beside each number, so that the right voucher can be told from its
      // neighbours.
      more: ({ date, total }) => `${utils.getTimeStamp(date)} · ${utils.moneyText(total)}`,
      title: screen.text(change),
    });
    // The menu was closed without a choice, and nothing has been touched yet.
    if (!chosen) return;
    // The question comes only when lines are filled; an empty voucher is left without asking.
    // Anything but true stops here, before `editOrder` replaces what is on the screen.
    if (voucher.filled.length > 0 && (await core.showConfirmMessage('ChangeEarlierOne')) !== true) return;
    // A false answer means that the chosen one could not be opened. The user is told, and the step
    // that names the voucher is skipped.
    if (!(await screen.editOrder(chosen.type, chosen.number))) {
      await core.showMessage('VoucherNotEditable');
      return;
    }
    screen.nameVoucher();
  },
};
export default earlierOnes;
