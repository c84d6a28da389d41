/** The customer pays through Hala, on his own phone. */
import type { GatewayPaymentController } from './GatewayPaymentController.ts';
import { gatewayPaymentScreen } from './GatewayPaymentView.ts';

declare global {
  interface Screens {
    'tolka-halapaymentgateway': GatewayPaymentController;
  }
}

export default gatewayPaymentScreen('halapaymentgateway');
