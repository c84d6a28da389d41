/*
 * Makes the 'autoload' order choice and declares its controller in Screens.
 */
import type { OrderChoiceController } from './OrderChoiceController.ts';
import { orderChoice } from './orderChoice.ts';

declare global {
  interface Screens {
    'store-autoload': OrderChoiceController;
  }
}

export default orderChoice('autoload');
