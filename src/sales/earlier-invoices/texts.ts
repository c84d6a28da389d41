/*
 * Holds the words of the screens around earlier invoices and registers one message. The
 * registering happens on import, so a module that needs only the message can import this one for
 * its effect alone, as InvoiceFilter does.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Each entry gives English, Arabic and French in this order.
 */
export default texts({
  whichInvoice: ['With which invoice?', 'بأي فاتورة بيعت؟', 'Avec quelle facture ?'],
  search: ['Invoice number', 'رقم الفاتورة', 'Numéro de facture'],
  scan: ['Scan a barcode', 'مسح الباركود', 'Scanner un code-barres'],
  filters: ['Filter', 'تصفية', 'Filtrer'],
  from: ['From', 'من', 'Du'],
  to: ['To', 'إلى', 'Au'],
  anyFrom: ['From any day', 'من أي تاريخ', 'Sans date de début'],
  anyTo: ['To any day', 'إلى أي تاريخ', 'Sans date de fin'],
  items: ['Items', 'الأصناف', 'Articles'],
  address: ['Delivered to', 'عنوان التسليم', 'Livré à'],
  askCompany: ['Search at the company', 'البحث لدى الشركة', "Chercher à l'entreprise"],
  noInvoices: ['No invoices here', 'لا توجد فواتير هنا', 'Aucune facture ici'],
  noInvoicesHint: [
    'The company may know older ones. Type a number or choose a day, and search there.',
    'قد تكون لدى الشركة فواتير أقدم. اكتب رقمًا أو اختر تاريخًا وابحث لديها.',
    "L'entreprise en connaît peut-être de plus anciennes. Saisissez un numéro ou une date, puis cherchez-y.",
  ],
});

// The key is what showMessage is called with and what the tests compare, so its spelling has to
// stay the same in all these places.
messages({
  Warnning: [
    'Type a number or choose a day first',
    'اكتب رقمًا أو اختر تاريخًا أولًا',
    "Saisissez d'abord un numéro ou une date",
  ],
});
