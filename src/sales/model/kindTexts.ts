/*
 * Names the kinds of vouchers, and some related checks of goods in a shop, in English, Arabic and
 * French, by handing one table to the shared translation helper.
 */
import { texts } from '../../base/translations.ts';

/**
 * The place in a list decides the language: English, then Arabic, then French. A new entry needs
 * its three texts in that order, or a name would stand under the wrong language.
 */
export default texts({
  invoice: ['Invoice', 'فاتورة', 'Facture'],
  orderDelivery: ['Order delivery', 'تسليم طلبية', 'Livraison de commande'],
  giftDelivery: ['Gift delivery', 'تسليم هدايا', 'Livraison de cadeaux'],
  giftIssue: ['Giveaways', 'صرف هدايا', 'Cadeaux'],
  return: ['Return', 'مرتجع', 'Retour'],
  returnRequest: ['Return request', 'طلب إرجاع', 'Demande de retour'],
  returnFromInvoice: ['Return from an invoice', 'مرتجع من فاتورة', 'Retour sur facture'],
  returnFromInvoices: ['Multi-invoice return', 'مرتجع من عدة فواتير', 'Retour multi-factures'],
  returnAndInvoice: ['Return and invoice', 'مرتجع وفاتورة', 'Retour et facture'],
  replacement: ['Replacement', 'استبدال', 'Remplacement'],
  order: ['Order', 'طلبية', 'Commande'],
  stockRequest: ['Stock request', 'طلب بضاعة', 'Demande de stock'],
  quotation: ['Price quotation', 'عرض سعر', 'Devis'],
  quotationToOrder: ['Order from quotation', 'طلبية من عرض سعر', 'Commande sur devis'],
  distribution: ['Goods in the shop', 'البضاعة في المتجر', 'Produits en magasin'],
  salesOut: ['Sell-out check', 'فحص المبيعات', 'Contrôle des ventes'],
});
