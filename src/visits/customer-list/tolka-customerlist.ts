/*
 * Registers the customer list as a screen: it binds controller, view, help and titlebar together,
 * and adds the name to the global `Screens` type, so that the name leads to the right controller
 * type.
 */
import { screen } from '../../core/screens/screen.ts';
import { CustomerListController } from './CustomerListController.ts';
import { customerListView } from './CustomerListView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'tolka-customerlist': CustomerListController;
  }
}

export default screen({
  type: 'customerlist',
  controller: CustomerListController,
  view: customerListView,
  help: {
    customer: [texts.helpChoose, texts.helpHold],
    VisitCustomer: texts.helpVisit,
    titlebarSearch: texts.helpSearch,
  },
  titlebar: {
    title: texts.title,
    option2: 'CustomerListButton',
    option3: 'titlebarSearch',
  },
});
