/*
 * Registers the screen `merch-returntovendor` with its controller, which also draws the page, and
 * adds the name to the global `Screens` with that controller's type.
 */
import { screen } from '../../core/screens/screen.ts';
import { ReturnToVendorController } from './ReturnToVendorController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-returntovendor': ReturnToVendorController;
  }
}

export default screen({
  type: 'returntovendor',
  controller: ReturnToVendorController,
  view: (screen: ReturnToVendorController) => screen.pageView(),
  titlebar: { title: texts.returntovendor, isForVisit: true },
  enableRuntime: true,
});
