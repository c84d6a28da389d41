/** The price of each unit of an item, written into the record before the opener checks it. */
import { keypadScreen } from '../unit-quantity/keypadScreen.ts';
import type { UnitQuantityController } from '../unit-quantity/UnitQuantityController.ts';

declare global {
  interface Screens {
    'tolka-itemprice': UnitQuantityController;
  }
}

export default keypadScreen('itemprice');
