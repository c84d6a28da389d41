/*
 * Registers the texts that the app shows when it makes and sends e-invoices. Loading the module is
 * what does it: the one call runs on import and nothing is exported, so some module has to import
 * it for its effect. Other code then names a text by its key, as reissue does with 'invalidZatca',
 * so a renamed key has to change there too. Each entry holds English, Arabic and French, in this
 * order.
 */
import { messages } from '../base/translations.ts';

/**
 * Shared by the hints of invalidZatcaRequestAndRetry and ZatcaGatewayError, so a change here shows
 * in both. Without "as const" the type would be a plain string array, which no longer says that
 * there are exactly three texts.
 */
const waits = [
  'The document is saved. Its e-invoice goes with the next synchronisation.',
  'المستند محفوظ. تُرسل فاتورته الإلكترونية مع المزامنة التالية.',
  'Le document est enregistré. Sa facture électronique partira avec la prochaine synchronisation.',
] as const;

// A key with a suffix belongs to the message before the dot: "more" is the hint below it, "yes"
// and "no" are its buttons. The numbers in braces are places for parameters, counted from 0. They
// go by number because the languages order them differently: voucherClearance has {0} first in
// English and last in Arabic. A translation that drops one loses that value.
messages({
  requesting: ['Asking the tax authority', 'جارٍ الاتصال بهيئة الضرائب', "Envoi à l'administration fiscale"],
  invalidZatca: [
    'The e-invoice cannot be made',
    'لا يمكن إنشاء الفاتورة الإلكترونية',
    'La facture électronique ne peut pas être créée',
  ],
  'invalidZatca.more': [
    'The company has to look at its template and at the certificate of this device.',
    'على الشركة مراجعة القالب وشهادة هذا الجهاز.',
    "L'entreprise doit vérifier son modèle et le certificat de cet appareil.",
  ],
  allowanceVATCategoryCode: [
    'An item is taxed at 0% without a reason',
    'يوجد صنف بضريبة 0% دون سبب إعفاء',
    'Un article est taxé à 0 % sans motif',
  ],
  fotaraTaxMessage: [
    'An item has a tax rate that e-invoices do not know',
    'يوجد صنف بنسبة ضريبة غير معتمدة في نظام الفوترة',
    'Un article a un taux inconnu de la facturation électronique',
  ],
  unableToValidateInvoiceXmlMsg: [
    'The tax authority could not look at the invoice. Go on all the same?',
    'تعذّر على هيئة الضرائب التحقق من الفاتورة. هل تريد المتابعة رغم ذلك؟',
    "L'administration fiscale n'a pas pu vérifier la facture. Continuer quand même ?",
  ],
  'unableToValidateInvoiceXmlMsg.yes': ['Go on', 'متابعة', 'Continuer'],
  SimplifiedInvoice: [
    'Simplified tax invoice: {0}',
    'فاتورة ضريبية مبسطة: {0}',
    'Facture fiscale simplifiée : {0}',
  ],
  'SimplifiedInvoice.more': [
    'The company reports it to the tax authority.',
    'تبلغ الشركة هيئة الضرائب بها.',
    "L'entreprise la déclare à l'administration fiscale.",
  ],
  invalidZatcaRequestAndRetry: [
    '{0}: the tax authority does not answer',
    '{0}: هيئة الضرائب لا تستجيب',
    "{0} : l'administration fiscale ne répond pas",
  ],
  'invalidZatcaRequestAndRetry.more': waits,
  'invalidZatcaRequestAndRetry.offline': [
    'There is no network. The document is saved, and its e-invoice goes with the next synchronisation.',
    'لا توجد شبكة. المستند محفوظ، وتُرسل فاتورته الإلكترونية مع المزامنة التالية.',
    "Il n'y a pas de réseau. Le document est enregistré, sa facture électronique partira avec la prochaine synchronisation.",
  ],
  'invalidZatcaRequestAndRetry.yes': ['Try again', 'إعادة المحاولة', 'Réessayer'],
  'invalidZatcaRequestAndRetry.no': ['Later', 'لاحقًا', 'Plus tard'],
  ZatcaGatewayError: [
    '{0}: the tax authority reports an error\n{1}',
    '{0}: أبلغت هيئة الضرائب عن خطأ\n{1}',
    "{0} : l'administration fiscale signale une erreur\n{1}",
  ],
  'ZatcaGatewayError.more': waits,
  'ZatcaGatewayError.yes': ['Try again', 'إعادة المحاولة', 'Réessayer'],
  'ZatcaGatewayError.no': ['Later', 'لاحقًا', 'Plus tard'],
  invalidZatcaRequest: [
    'Not sent to the tax authority: {0}',
    'لم تُرسل إلى هيئة الضرائب: {0}',
    "Non envoyés à l'administration fiscale : {0}",
  ],
  'invalidZatcaRequest.more': [
    'They are sent again later.',
    'سيُعاد إرسالها لاحقًا.',
    'Ils seront renvoyés plus tard.',
  ],
  mustDownloadNotSentVous: [
    'Synchronise before e-invoices are sent',
    'قم بالمزامنة قبل إرسال الفواتير الإلكترونية',
    "Synchronisez avant d'envoyer les factures électroniques",
  ],
  voucherClearance: [
    '{0} is cleared by the tax authority',
    'اعتمدت هيئة الضرائب {0}',
    "{0} est validé par l'administration fiscale",
  ],
});
