/*
 * Joins a controller, its view and a title into the screen that is exported, and declares the type
 * of its controller under its key in Screens.
 */
import { screen } from '../core/screens/screen.ts';
import { ExceptionController } from './ExceptionController.ts';
import { exceptionView } from './ExceptionView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'exceptionmanagement-exception': ExceptionController;
  }
}

export default screen({
  type: 'exception',
  controller: ExceptionController,
  view: exceptionView,
  titlebar: { title: texts.title },
});
