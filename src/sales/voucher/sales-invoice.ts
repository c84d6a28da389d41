/*
 * Registers the invoice screen, run by an `InvoiceController`; what it draws is the view of the
 * page that the controller holds as `current`.
 */
import { screen } from '../../core/screens/screen.ts';
import { InvoiceController } from './InvoiceController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-invoice': InvoiceController;
  }
}

export default screen({
  type: 'invoice',
  controller: InvoiceController,
  view: (screen: InvoiceController) => screen.current.view(),
  enableRuntime: true,
  help: { item: texts.helpItem },
});
