/** The pick list: one record at a tap, or several with a key that confirms them. Long lists are searched. */
import { screen } from '../../core/screens/screen.ts';
import { MenuListController } from './MenuListController.ts';
import { menuListView } from './MenuListView.ts';

declare global {
  interface Screens {
    'core-menulist': MenuListController;
  }
}

export default screen({ type: 'menulist', controller: MenuListController, view: menuListView });
