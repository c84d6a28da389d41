/*
 * Registers the screen qusselectitemoption, with FreshnessController to run it and freshnessView
 * to draw it, and declares its panel name.
 */
import { screen } from '../../core/screens/screen.ts';
import { FreshnessController } from './FreshnessController.ts';
import { freshnessView } from './freshnessView.ts';

declare global {
  interface Screens {
    'survey-qusselectitemoption': FreshnessController;
  }
}

export default screen({
  type: 'qusselectitemoption',
  controller: FreshnessController,
  view: freshnessView,
  titlebar: { isForVisit: true },
  enableRuntime: true,
});
