/*
 * Registers the list of waiting orders as a screen, joining its controller and view under a title
 * bar that offers search.
 */
import { screen } from '../../core/screens/screen.ts';
import { ConfirmAutoLoadController } from './ConfirmAutoLoadController.ts';
import { confirmAutoLoadView } from './confirmAutoLoadView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'store-confirmautoload': ConfirmAutoLoadController;
  }
}

export default screen({
  type: 'confirmautoload',
  controller: ConfirmAutoLoadController,
  view: confirmAutoLoadView,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
});
