/** Money of any kind is handed in at the company. */
import { screen } from '../../core/screens/screen.ts';
import { CashCollectionController } from './HandInController.ts';
import { handInView } from './handInView.ts';
import texts from './texts.ts';

declare global {
  // Adds this name to the same global interface that the bank deposit extends; declarations of one
  // interface merge.
  interface Screens {
    'sales-cashcollection': CashCollectionController;
  }
}

/**
 * Differs from the bank deposit in type, controller and title only. Its help keys match the
 * `collection` row in `countKinds`.
 */
export default screen({
  type: 'cashcollection',
  controller: CashCollectionController,
  view: handInView,
  enableRuntime: true,
  isOnline: true,
  titlebar: { title: texts.collectionTitle },
  help: { TotalCurrencyValue: texts.helpWhole, Deposited: texts.helpAmount },
});
