/** The screen on which a report is narrowed. Opened with `showDynamicFilter`. */
import { screen } from '../../core/screens/screen.ts';
import { DynamicFilterController } from './DynamicFilterController.ts';
import { dynamicFilterView } from './DynamicFilterView.ts';

declare global {
  interface Screens {
    'tolka-dynamicfilter': DynamicFilterController;
  }
}

export default screen({
  type: 'dynamicfilter',
  controller: DynamicFilterController,
  view: dynamicFilterView,
});
