import { screen } from '../../core/screens/screen.ts';
import { GatewayPaymentController } from './GatewayPaymentController.ts';
import { gatewayPaymentView, own } from './GatewayPaymentView.ts';

declare global {
  interface Screens {
    'tolka-halapaymentgateway': GatewayPaymentController;
  }
}

export default screen({
  type: 'halapaymentgateway',
  controller: GatewayPaymentController,
  view: gatewayPaymentView,
  titlebar: { title: own.title },
  coversApp: true,
});
