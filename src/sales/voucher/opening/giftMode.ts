/** Where the company leaves it to the salesman, he says first whether the customer gives points for his gifts. */
import { texts } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { GiftMode } from '../../model/header.ts';
import type { InvoiceController } from '../InvoiceController.ts';

const names = texts({
  which: ['What does the customer give for it?', 'ما مقابل الهدايا؟', 'Que donne le client en échange ?'],
  nothing: ['Nothing: it is a gift', 'بدون مقابل', "Rien : c'est un cadeau"],
  points: ['Loyalty points', 'نقاط الولاء', 'Des points de fidélité'],
});

/** The value of `GiftIssueScreenMode` with which the salesman chooses. */
const CHOSEN = 3;

const isChosen: Check<InvoiceController> = (screen) => {
  const { core, tolka, voucher } = screen;
  // Null stands for no choice yet. The comparison is strict, so any stored mode counts as an
  // answer and the menu is not offered again.
  const isOpen = voucher.kind.isGiftIssue && voucher.header.SelectedGiftModeID === null;
  if (!isOpen || tolka.getSetting('GiftIssueScreenMode', 0) !== CHOSEN) return undefined;
  return {
    message: 'Loading',
    // The menu opens when `fetch` is called, not while the check is evaluated.
    fetch: async () => {
      const chosen = await core.showMenuList({
        rows: [
          { SelectedGiftModeID: GiftMode.free, name: screen.text(names.nothing) },
          { SelectedGiftModeID: GiftMode.forPoints, name: screen.text(names.points) },
        ],
        valueField: 'SelectedGiftModeID',
        displayField: 'name',
        title: screen.text(names.which),
      });
      // The choice is stored in the header before true is returned, so a later run of the check
      // finds it and passes. Leaving the menu without a choice changes nothing and gives false,
      // and the question stays open.
      if (chosen) voucher.change({ SelectedGiftModeID: chosen.SelectedGiftModeID });
      return chosen !== undefined;
    },
  };
};
export default isChosen;
