import type { UnitQuantityController } from './UnitQuantityController.ts';
import { keypadScreen } from './UnitQuantityView.ts';

declare global {
  interface Screens {
    'tolka-unitquantity': UnitQuantityController;
  }
}

export default keypadScreen('unitquantity');
