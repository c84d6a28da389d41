/** What else can be done with a quotation, when its order is seen as a whole. */
import { texts } from '../../../base/translations.ts';
import type { VoucherAction } from '../actions.ts';
import { mayLeave } from '../leaving.ts';
import { save } from '../save.ts';
import { cancelQuotation } from './cancelQuotation.ts';

const names = texts({
  keep: ['Save, keep offer', 'حفظ مع إبقاء العرض', 'Garder le devis'],
  reject: ['Reject', 'رفض العرض', 'Refuser'],
});

export const quotationActions: readonly VoucherAction[] = [
  {
    key: 'savePriceQuotation',
    icon: 'copy',
    text: names.keep,
    isOffered: ({ voucher }) => voucher.quotation !== undefined,
    async tap(screen) {
      // Asked before the voucher is touched, so a refusal leaves no mark on it.
      if (!(await mayLeave(screen))) return;
      const { voucher } = screen;
      // The mark must be on the voucher before `save` runs. If this screen is still the active
      // panel afterwards it is taken off, or a later plain save would carry it along.
      voucher.change({ savePriceQuotation: true });
      await save(screen);
      // He has not saved after all.
      if (screen.core.activePanel === screen) voucher.change({ savePriceQuotation: false });
    },
  },
  {
    key: 'cancelPriceQuotation',
    icon: 'ban',
    text: names.reject,
    isOffered: ({ voucher }) => voucher.quotation !== undefined,
    async tap(screen) {
      // `isOffered` shows this action only where a quotation is set, which is what the `!` relies
      // on.
      const { quotation } = screen.voucher.quotation!;
      if (await cancelQuotation(screen, quotation)) await screen.core.removePanel(screen);
    },
  },
];
