/*
 * Binds the controller, view, title, search field and help text of the cash invoice screen into
 * one definition; the global declaration gives its full name the controller's type.
 */
import { screen } from '../../core/screens/screen.ts';
import { CashPaymentManagementController } from './CashPaymentManagementController.ts';
import { cashPaymentManagementView } from './CashPaymentManagementView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-cashpaymentmanagement': CashPaymentManagementController;
  }
}

export default screen({
  type: 'cashpaymentmanagement',
  controller: CashPaymentManagementController,
  view: cashPaymentManagementView,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
  help: { MarkasUnpaid: texts.help },
});
