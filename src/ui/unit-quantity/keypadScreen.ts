/** The dialogs of all keypads look alike; `src/ui/pad/keypads.ts` says in what they differ. */
import { screen } from '../../core/screens/screen.ts';
import { UnitQuantityController } from './UnitQuantityController.ts';
import { unitQuantityView } from './UnitQuantityView.ts';

export const keypadScreen = (type: string) =>
  screen({ type, controller: UnitQuantityController, view: unitQuantityView, inFoot: true });
