/** The customer pays by card, with the terminal app Geidea. */
import type { TerminalPaymentController } from './TerminalPaymentController.ts';
import { terminalPaymentScreen } from './TerminalPaymentView.ts';

declare global {
  interface Screens {
    'sales-geideapaymentgateway': TerminalPaymentController;
  }
}

export default terminalPaymentScreen('geideapaymentgateway');
