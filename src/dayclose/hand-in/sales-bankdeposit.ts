/** Cash and cheques are paid into a bank. */
import { screen } from '../../core/screens/screen.ts';
import { BankDepositController } from './HandInController.ts';
import { handInView } from './handInView.ts';
import texts from './texts.ts';

declare global {
  // Merges with the global `Screens`, so that the name of the screen is tied to its controller in
  // the types.
  interface Screens {
    'sales-bankdeposit': BankDepositController;
  }
}

/**
 * The help keys are those of the `deposit` row in `countKinds`; they have to change together.
 */
export default screen({
  type: 'bankdeposit',
  controller: BankDepositController,
  view: handInView,
  enableRuntime: true,
  isOnline: true,
  titlebar: { title: texts.depositTitle },
  help: { TotalCurrencyValue: texts.helpWhole, Deposited: texts.helpAmount },
});
