/*
 * Makes the 'sentbackautoload' order choice and declares its controller in Screens.
 */
import type { OrderChoiceController } from './OrderChoiceController.ts';
import { orderChoice } from './orderChoice.ts';

declare global {
  interface Screens {
    'store-sentbackautoload': OrderChoiceController;
  }
}

export default orderChoice('sentbackautoload');
