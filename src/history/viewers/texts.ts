import { texts } from '../../base/translations.ts';

export default texts({
  invoice: ['Invoice', 'فاتورة', 'Facture'],
  return: ['Return', 'مرتجع', 'Retour'],
});
