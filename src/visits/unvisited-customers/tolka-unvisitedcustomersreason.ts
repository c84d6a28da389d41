/*
 * Registers the screen that asks for reasons, with search in its title bar; the controller's
 * getSearchData and onSearch serve that search.
 */
import { screen } from '../../core/screens/screen.ts';
import texts from './texts.ts';
import { UnvisitedCustomersReasonController } from './UnvisitedCustomersReasonController.ts';
import { unvisitedCustomersReasonView } from './UnvisitedCustomersReasonView.ts';

declare global {
  // Ties the name to its controller for the type checker, as used when the screen is opened by
  // name.
  interface Screens {
    'tolka-unvisitedcustomersreason': UnvisitedCustomersReasonController;
  }
}

export default screen({
  type: 'unvisitedcustomersreason',
  controller: UnvisitedCustomersReasonController,
  view: unvisitedCustomersReasonView,
  titlebar: { title: texts.title, option3: 'search' },
  coversApp: true,
});
