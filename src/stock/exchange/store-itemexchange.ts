/*
 * Joins the controller and the view of the item exchange into one screen, marked as online, and
 * declares its name to the type checker.
 */
import { screen } from '../../core/screens/screen.ts';
import { ItemExchangeController } from './ItemExchangeController.ts';
import { itemExchangeView } from './itemExchangeView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'store-itemexchange': ItemExchangeController;
  }
}

export default screen({
  type: 'itemexchange',
  controller: ItemExchangeController,
  view: itemExchangeView,
  isOnline: true,
  titlebar: { title: texts.exchange, option2: 'titlebarSearch' },
});
