/** The customer pays through Tamara, on his own phone. */
import type { GatewayPaymentController } from './GatewayPaymentController.ts';
import { gatewayPaymentScreen } from './GatewayPaymentView.ts';

declare global {
  interface Screens {
    'tolka-tamarapaymentgateway': GatewayPaymentController;
  }
}

export default gatewayPaymentScreen('tamarapaymentgateway');
