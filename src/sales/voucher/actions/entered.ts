/** Leads from what was looked for to what is on the voucher, and back. Where all items are listed, they can be seen as they are. */
import { texts } from '../../../base/translations.ts';
import type { VoucherAction } from '../actions.ts';

const { entered } = texts({ entered: ['Entered', 'المُدخلة', 'Saisis'] });

const enteredLines: VoucherAction = {
  key: 'AllItems',
  icon: 'check',
  text: entered,
  isOn: ({ pages }) => pages.items.AllItems === 0,
  isOffered: ({ pages }) => pages.items.isSearched || pages.items.AllItems === 0,
  tap: ({ pages }) => (pages.items.AllItems === 0 ? pages.items.load() : pages.items.showEntered()),
};
export default enteredLines;
