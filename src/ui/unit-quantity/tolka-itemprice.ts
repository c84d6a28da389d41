/** The price of each unit of an item, written into the record before the opener checks it. */
import type { UnitQuantityController } from './UnitQuantityController.ts';
import { keypadScreen } from './UnitQuantityView.ts';

declare global {
  interface Screens {
    'tolka-itemprice': UnitQuantityController;
  }
}

export default keypadScreen('itemprice');
