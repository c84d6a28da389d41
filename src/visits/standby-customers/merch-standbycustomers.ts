/*
 * Joins controller and view into one screen, and declares its name in `Screens` so that the type
 * checker ties that name to this controller.
 */
import { screen } from '../../core/screens/screen.ts';
import { StandByCustomersController } from './StandByCustomersController.ts';
import { standByCustomersView } from './StandByCustomersView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-standbycustomers': StandByCustomersController;
  }
}

export default screen({
  type: 'standbycustomers',
  controller: StandByCustomersController,
  view: standByCustomersView,
  titlebar: { title: texts.title, option2: 'barcode', option3: 'titlebarSearch' },
});
