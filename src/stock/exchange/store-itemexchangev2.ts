/*
 * Builds the online screen store-itemexchangev2 from a controller and a view of its own, with the
 * team text as title, and declares its name.
 */
import { screen } from '../../core/screens/screen.ts';
import { ItemExchangeV2Controller } from './ItemExchangeV2Controller.ts';
import { itemExchangeV2View } from './itemExchangeV2View.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'store-itemexchangev2': ItemExchangeV2Controller;
  }
}

export default screen({
  type: 'itemexchangev2',
  controller: ItemExchangeV2Controller,
  view: itemExchangeV2View,
  isOnline: true,
  titlebar: { title: texts.team, option2: 'titlebarSearch' },
});
