/*
 * Joins controller, view and texts into one screen and declares its name for the type checker. The
 * names under `help` are keys of buttons that the view draws: a filter chip and an invoice row.
 */
import { screen } from '../../core/screens/screen.ts';
import { OutstandingInvoiceController } from './OutstandingInvoiceController.ts';
import { outstandingInvoiceView } from './OutstandingInvoiceView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-outstandinginvoice': OutstandingInvoiceController;
  }
}

export default screen({
  type: 'outstandinginvoice',
  controller: OutstandingInvoiceController,
  view: outstandingInvoiceView,
  titlebar: { title: texts.title, option2: 'titlebarSearch', isForVisit: true },
  help: { DueInvoices: texts.helpDue, collectionScreen: texts.helpCollect },
});
