/*
 * Registers the texts about saving a voucher, each in English, Arabic and French, in that order.
 * Nothing is exported, so a module imports this one for its effect alone, as replaceEdited.ts
 * does, which refuses with VoucherNotEditable.
 */
import { messages } from '../../../base/translations.ts';

// A key ending in `.more` holds further text for the key without it. Placeholders go by number, so
// a translation may move them but must keep the numbers: documentCleared uses {0}, its further
// text {1} and {2}.
messages({
  documentCleared: ['Saved and cleared: {0}', 'تم الحفظ والاعتماد: {0}', 'Enregistré et validé : {0}'],
  'documentCleared.more': ['{1} · {2}', '{1} · {2}', '{1} · {2}'],
  savedBefore: ['{0} is saved', 'تم حفظ {0}', '{0} est enregistré'],
  TotalOrderLessThanZero: ['The order has no value', 'لا قيمة لهذه الطلبية', "La commande n'a pas de valeur"],
  InsertInvoiceItem: ['Nothing is sold yet', 'لم يُبع أي صنف بعد', "Rien n'est encore vendu"],
  InvalidItemTotalVal: [
    '{0}: more is taken off than it costs',
    '{0}: الخصم أكبر من السعر',
    '{0} : la remise dépasse le prix',
  ],
  InvoiceNotCleared: [
    'The tax authority has not cleared invoice {0} yet',
    'لم تعتمد هيئة الضرائب الفاتورة {0} بعد',
    "L'administration fiscale n'a pas encore validé la facture {0}",
  ],
  'InvoiceNotCleared.more': [
    'What the customer gets for it has to wait until then.',
    'ما يستحقه العميل عنها ينتظر حتى ذلك الحين.',
    'Ce que le client reçoit pour elle doit attendre jusque-là.',
  ],
  VoucherNotEditable: [
    'This order was sent or cancelled meanwhile',
    'أُرسلت هذه الطلبية أو أُلغيت في هذه الأثناء',
    'Cette commande a été envoyée ou annulée entre-temps',
  ],
  'VoucherNotEditable.more': [
    'It can no longer be changed here.',
    'لم يعد من الممكن تعديلها هنا.',
    'Elle ne peut plus être modifiée ici.',
  ],
});
