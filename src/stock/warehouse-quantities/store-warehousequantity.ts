/*
 * Joins the controller and the view into one screen definition with its title, search and help,
 * and declares the screen's name globally so that it is typed with its controller. The help goes
 * by the same keys as the buttons.
 */
import { screen } from '../../core/screens/screen.ts';
import texts from './texts.ts';
import { WarehouseQuantityController } from './WarehouseQuantityController.ts';
import { warehouseQuantityView } from './WarehouseQuantityView.ts';

declare global {
  interface Screens {
    'store-warehousequantity': WarehouseQuantityController;
  }
}

export default screen({
  type: 'warehousequantity',
  controller: WarehouseQuantityController,
  view: warehouseQuantityView,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
  help: { MainWH: texts.helpWarehouse, RefreshWHStock: texts.helpRefresh },
});
