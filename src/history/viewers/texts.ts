/*
 * Holds the titles that several viewers share, keyed by document.
 */
import { texts } from '../../base/translations.ts';

/**
 * The order within an entry is fixed: English, Arabic, French.
 */
export default texts({
  invoice: ['Invoice', 'فاتورة', 'Facture'],
  return: ['Return', 'مرتجع', 'Retour'],
  order: ['Order', 'طلبية', 'Commande'],
  shopCheck: ['Shop check', 'فحص المتجر', 'Relevé en magasin'],
  quotation: ['Quotation', 'عرض سعر', 'Devis'],
  receipt: ['Receipt', 'سند قبض', 'Reçu'],
  returnRequest: ['Return request', 'طلب إرجاع', 'Demande de retour'],
});
