import { texts } from '../../base/translations.ts';

export default texts({
  invoice: ['Invoice', 'فاتورة', 'Facture'],
  return: ['Return', 'مرتجع', 'Retour'],
  receipt: ['Receipt', 'سند قبض', 'Reçu'],
  returnRequest: ['Return request', 'طلب إرجاع', 'Demande de retour'],
});
