/** A number alone, which can be counted up and down. Its opener hears of every change. */
import type { UnitQuantityController } from './UnitQuantityController.ts';
import { keypadScreen } from './UnitQuantityView.ts';

declare global {
  interface Screens {
    'tolka-numpad': UnitQuantityController;
  }
}

export default keypadScreen('numpad');
