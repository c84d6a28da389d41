/*
 * Registers the screen under the type merchandisingexception, joining its controller to the
 * function that draws it, and declares the controller's type for that screen's name in the global
 * Screens map.
 */
import { screen } from '../../core/screens/screen.ts';
import common from '../texts.ts';
import { MerchandisingExceptionController } from './MerchandisingExceptionController.ts';
import { merchandisingExceptionView } from './merchandisingExceptionView.ts';

declare global {
  interface Screens {
    'exceptionmanagement-merchandisingexception': MerchandisingExceptionController;
  }
}

export default screen({
  type: 'merchandisingexception',
  controller: MerchandisingExceptionController,
  view: merchandisingExceptionView,
  enableRuntime: true,
  titlebar: { title: common.title },
});
