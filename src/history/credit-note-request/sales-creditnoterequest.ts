/*
 * Ties the controller, the view and the title bar together into one screen, and adds its name to
 * the global Screens interface, where it stands for the controller's type.
 */
import { screen } from '../../core/screens/screen.ts';
import { CreditNoteRequestController } from './CreditNoteRequestController.ts';
import { creditNoteRequestView } from './creditNoteRequestView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-creditnoterequest': CreditNoteRequestController;
  }
}

export default screen({
  type: 'creditnoterequest',
  controller: CreditNoteRequestController,
  view: creditNoteRequestView,
  titlebar: { title: texts.creditNoteRequest, option2: 'titlebarSearch', isForVisit: true },
  enableRuntime: true,
});
