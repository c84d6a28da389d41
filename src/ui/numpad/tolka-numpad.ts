/** A number alone, which can be counted up and down. Its opener hears of every change. */
import { keypadScreen } from '../unit-quantity/keypadScreen.ts';
import type { UnitQuantityController } from '../unit-quantity/UnitQuantityController.ts';

declare global {
  interface Screens {
    'tolka-numpad': UnitQuantityController;
  }
}

export default keypadScreen('numpad');
