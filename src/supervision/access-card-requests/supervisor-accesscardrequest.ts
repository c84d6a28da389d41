/*
 * Binds the controller, its view, the help texts and the title into one screen, and declares the
 * screen's name globally so that the type checker knows its controller.
 */
import { screen } from '../../core/screens/screen.ts';
import { AccessCardRequestController } from './AccessCardRequestController.ts';
import { accessCardRequestView } from './AccessCardRequestView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'supervisor-accesscardrequest': AccessCardRequestController;
  }
}

export default screen({
  type: 'accesscardrequest',
  controller: AccessCardRequestController,
  view: accessCardRequestView,
  help: { request: texts.helpRequest, generatorButton: texts.helpByPhone },
  titlebar: { title: 'accesscard' },
});
