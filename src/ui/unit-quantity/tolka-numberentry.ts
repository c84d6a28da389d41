/**
 * A number of a record, such as a discount or the reading of a shelf. It is written into the record before the opener checks
 * it, and taken out again when he refuses. Back confirms as well.
 *
 *   readonly discount = new UnitQuantity<Line>(this, { itemStore, fieldList: [{ …, confirm: this.checkDiscount }] }, 'tolka-numberentry');
 */
import type { UnitQuantityController } from './UnitQuantityController.ts';
import { keypadScreen } from './UnitQuantityView.ts';

declare global {
  interface Screens {
    'tolka-numberentry': UnitQuantityController;
  }
}

export default keypadScreen('numberentry');
