/** The customer pays by card at a terminal beside the phone. */
import type { TerminalPaymentController } from './TerminalPaymentController.ts';
import { terminalPaymentScreen } from './TerminalPaymentView.ts';

declare global {
  interface Screens {
    'sales-geideapaymentgateway': TerminalPaymentController;
  }
}

export default terminalPaymentScreen('geideapaymentgateway');
