/** Why goods cannot come back, or not so many of them. */
import { messages } from '../../../base/translations.ts';

// Registers the sentences a user reads when a return is refused, under the keys that the checks
// give as `message`. A key written differently here and in a check would leave that objection
// without its sentence. Each entry holds the same sentence in English, Arabic and French, in that
// order, so a new one needs all three in the same places. Where a sentence has {0}, the check
// passes the value in `params`, such as the batch number for `ItemBatchExists` or the remaining
// quantity for `QtyOverInvoices`.
messages({
  NoPrivilegeToCreate: [
    'You may not make this document: {0}',
    'ليست لديك صلاحية إنشاء: {0}',
    "Vous n'avez pas le droit de créer : {0}",
  ],
  CantReturnItem: [
    'This item is not taken back from this customer',
    'هذا الصنف لا يُسترجع من هذا العميل',
    "Cet article n'est pas repris à ce client",
  ],
  QtyOverInvoice: [
    'That is more than the invoice has',
    'الكمية أكبر مما في الفاتورة',
    "C'est plus que sur la facture",
  ],
  QtyOverInvoices: [
    "The customer's invoices have only {0} of it",
    'في فواتير العميل {0} فقط من هذا الصنف',
    "Les factures du client n'en comptent que {0}",
  ],
  SelectedQtyExceedInvoiceBatchQty: [
    'The invoice has less of this batch',
    'كمية هذه التشغيلة في الفاتورة أقل',
    'La facture compte moins de ce lot',
  ],
  QtyOverBatchQty: [
    'Only {0} of this batch can come back',
    'لا يمكن إرجاع أكثر من {0} من هذه التشغيلة',
    'Il ne peut revenir que {0} de ce lot',
  ],
  ItemBatchExists: ['{0} is there already', 'الرقم {0} موجود بالفعل', '{0} y est déjà'],
  EnterSerialNotAllow: [
    'Serials are scanned here, not typed',
    'الأرقام التسلسلية تُمسح ولا تُكتب',
    'Les numéros de série se scannent, ils ne se saisissent pas',
  ],
  AddSerialNotAllowed: [
    'Its serials have to be scanned one by one',
    'يجب مسح أرقامه التسلسلية واحدًا واحدًا',
    'Ses numéros de série doivent être scannés un par un',
  ],
  NotAllowedEditRTV: [
    'This return was agreed in a request, and stays as it is',
    'هذا المرتجع متفق عليه في طلب ولا يمكن تغييره',
    'Ce retour suit une demande et ne se modifie pas',
  ],
});
