/** The quantity of an item in its units, or another number: the keypad that most screens have. Sums may be typed. */
import type { UnitQuantityController } from './UnitQuantityController.ts';
import { keypadScreen } from './UnitQuantityView.ts';

declare global {
  interface Screens {
    'tolka-unitquantity': UnitQuantityController;
  }
}

export default keypadScreen('unitquantity');
