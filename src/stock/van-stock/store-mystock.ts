/*
 * Registers the screen for the goods of one's own van, joining controller, view and title bar, and
 * adds its name to the typed list of screens.
 */
import { screen } from '../../core/screens/screen.ts';
import { MyStockController } from './MyStockController.ts';
import { myStockView } from './MyStockView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'store-mystock': MyStockController;
  }
}

export default screen({
  type: 'mystock',
  controller: MyStockController,
  view: myStockView,
  titlebar: { title: texts.title, option2: 'filter' },
  help: { VanQty: texts.helpDetails },
});
