/*
 * Declares the screen type salestarget with the controller and view it shares with
 * customersalestarget; its title bar has the option titlebarSearch and no isForVisit.
 */
import { screen } from '../../core/screens/screen.ts';
import { SalesTargetController } from './SalesTargetController.ts';
import { salesTargetView } from './SalesTargetView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'tolka-salestarget': SalesTargetController;
  }
}

export default screen({
  type: 'salestarget',
  controller: SalesTargetController,
  view: salesTargetView,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
  help: { pace: texts.helpPace },
});
