import { screen } from '../../core/screens/screen.ts';
import { GatewayPaymentController } from './GatewayPaymentController.ts';
import { gatewayPaymentView, own } from './GatewayPaymentView.ts';

declare global {
  interface Screens {
    'tolka-tamarapaymentgateway': GatewayPaymentController;
  }
}

export default screen({
  type: 'tamarapaymentgateway',
  controller: GatewayPaymentController,
  view: gatewayPaymentView,
  titlebar: { title: own.title },
  coversApp: true,
});
