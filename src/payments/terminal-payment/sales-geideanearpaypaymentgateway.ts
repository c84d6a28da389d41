/** The customer pays by card, and Nearpay makes the phone itself the terminal. */
import type { TerminalPaymentController } from './TerminalPaymentController.ts';
import { terminalPaymentScreen } from './TerminalPaymentView.ts';

declare global {
  interface Screens {
    'sales-geideanearpaypaymentgateway': TerminalPaymentController;
  }
}

export default terminalPaymentScreen('geideanearpaypaymentgateway');
