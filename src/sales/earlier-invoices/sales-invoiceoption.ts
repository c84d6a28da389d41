/*
 * Registers the screen that asks for an earlier invoice, joining its controller, its view and its
 * title, and makes its name known to the type checker.
 */
import { screen } from '../../core/screens/screen.ts';
import { InvoicePickingController } from './InvoicePickingController.ts';
import { invoicePickingView } from './InvoicePickingView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-invoiceoption': InvoicePickingController;
  }
}

export default screen({
  type: 'invoiceoption',
  controller: InvoicePickingController,
  view: invoicePickingView,
  titlebar: { title: texts.whichInvoice },
  coversApp: true,
});
