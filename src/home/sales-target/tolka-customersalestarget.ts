/*
 * Declares the screen type customersalestarget with the controller and view it shares with
 * salestarget; its title bar is marked isForVisit and has no search option.
 */
import { screen } from '../../core/screens/screen.ts';
import { SalesTargetController } from './SalesTargetController.ts';
import { salesTargetView } from './SalesTargetView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'tolka-customersalestarget': SalesTargetController;
  }
}

export default screen({
  type: 'customersalestarget',
  controller: SalesTargetController,
  view: salesTargetView,
  titlebar: { title: texts.title, isForVisit: true },
  help: { pace: texts.helpPace },
});
