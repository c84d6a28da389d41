import { screen } from '../../core/screens/screen.ts';
import { ItemQtyDetailsController } from './ItemQtyDetailsController.ts';
import { itemQtyDetailsView } from './ItemQtyDetailsView.ts';

declare global {
  interface Screens {
    'tolka-itemqtydetails': ItemQtyDetailsController;
  }
}

export default screen({
  type: 'itemqtydetails',
  controller: ItemQtyDetailsController,
  view: itemQtyDetailsView,
  titlebar: { option2: 'barcode' },
  coversApp: true,
});
