import { screen } from '../../core/screens/screen.ts';
import { TerminalPaymentController } from './TerminalPaymentController.ts';
import { own, terminalPaymentView } from './TerminalPaymentView.ts';

declare global {
  interface Screens {
    'sales-geideanearpaypaymentgateway': TerminalPaymentController;
  }
}

export default screen({
  type: 'geideanearpaypaymentgateway',
  controller: TerminalPaymentController,
  view: terminalPaymentView,
  titlebar: { title: own.title, hideBack: true },
  coversApp: true,
});
