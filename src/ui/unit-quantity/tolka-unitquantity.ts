import { screen } from '../../core/screens/screen.ts';
import { UnitQuantityController } from './UnitQuantityController.ts';
import { unitQuantityView } from './UnitQuantityView.ts';

declare global {
  interface Screens {
    'tolka-unitquantity': UnitQuantityController;
  }
}

export default screen({
  type: 'unitquantity',
  controller: UnitQuantityController,
  view: unitQuantityView,
  inFoot: true,
});
