/*
 * Holds the words of the batch dialog in English, Arabic and French: labels as the default export,
 * and refusals registered by their code when the module loads.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * BatchCode1 to BatchCode6 must be named exactly like the batch's properties, since `fields.ts`
 * looks up their labels by those names.
 */
export default texts({
  title: ['Batch', 'التشغيلة', 'Lot'],
  add: ['Add the batch', 'إضافة التشغيلة', 'Ajouter le lot'],
  number: ['Batch number', 'رقم التشغيلة', 'Numéro de lot'],
  numberFromDate: ['Make the number from a date', 'تكوين الرقم من تاريخ', "Former le numéro d'une date"],
  barcode: ['Barcode', 'الباركود', 'Code-barres'],
  status: ['Status', 'الحالة', 'État'],
  expiry: ['Expires', 'انتهاء الصلاحية', 'Expire le'],
  production: ['Produced', 'تاريخ الإنتاج', 'Produit le'],
  bestBefore: ['Best before', 'يفضل قبل', 'À consommer avant'],
  received: ['Came to the warehouse', 'دخول المستودع', "Entré à l'entrepôt le"],
  lot: ['Lot number', 'رقم دفعة الإنتاج', 'Numéro de fabrication'],
  goodsReceipt: ['Goods receipt', 'سند الاستلام', 'Bon de réception'],
  goodsReceiptDate: ['Received on', 'تاريخ الاستلام', 'Reçu le'],
  BatchCode1: ['Code 1', 'الرمز 1', 'Code 1'],
  BatchCode2: ['Code 2', 'الرمز 2', 'Code 2'],
  BatchCode3: ['Code 3', 'الرمز 3', 'Code 3'],
  BatchCode4: ['Code 4', 'الرمز 4', 'Code 4'],
  BatchCode5: ['Code 5', 'الرمز 5', 'Code 5'],
  BatchCode6: ['Code 6', 'الرمز 6', 'Code 6'],
});

// Shown on confirming while the number or the status is still missing, the number first.
messages({
  InsertBatchNumber: ['The batch needs a number', 'أدخل رقم التشغيلة', 'Le lot doit avoir un numéro'],
  SelectItemStatus: [
    'Choose the status of the goods',
    'اختر حالة البضاعة',
    "Choisissez l'état de la marchandise",
  ],
});
