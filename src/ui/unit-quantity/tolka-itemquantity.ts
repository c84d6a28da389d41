/**
 * The quantity of an item in its units, written into the record before the opener checks the whole of it. A further key may
 * offer another quantity of the record, such as what was ordered: see `keys` of the keypad's configuration.
 *
 *   readonly ordered = new UnitQuantity<Line>(this, { itemStore, fieldList: [{ …, confirm: this.checkLine }] }, 'tolka-itemquantity');
 */
import type { UnitQuantityController } from './UnitQuantityController.ts';
import { keypadScreen } from './UnitQuantityView.ts';

declare global {
  interface Screens {
    'tolka-itemquantity': UnitQuantityController;
  }
}

export default keypadScreen('itemquantity');
