import { keypadScreen } from './keypadScreen.ts';
import type { UnitQuantityController } from './UnitQuantityController.ts';

declare global {
  interface Screens {
    'tolka-unitquantity': UnitQuantityController;
  }
}

export default keypadScreen('unitquantity');
