/*
 * Holds the wording of the customer form in English, Arabic and French, in that order within each
 * entry. The default export is what the view and the two screens look up by key, while the
 * messages are registered when this module is loaded and found by their name, as saveCustomer does
 * with 'noNewCustomer'. A {0} marks where a value is put in.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The names from General to Map are also the values of FilterID, so renaming one means changing
 * the pages too. In missing, {0} is a count; in stillMissing it is the finished series of labels.
 */
export default texts({
  newTitle: ['New customer', 'عميل جديد', 'Nouveau client'],
  editTitle: ['Customer record', 'بيانات العميل', 'Fiche du client'],

  pages: ['Pages of the record', 'صفحات البيانات', 'Pages de la fiche'],
  General: ['General', 'عام', 'Général'],
  Financial: ['Financial', 'المالية', 'Finances'],
  Extra: ['Extra', 'إضافي', 'Divers'],
  Restraction: ['Restrictions', 'القيود', 'Restrictions'],
  Map: ['Position', 'الموقع', 'Position'],
  missing: ['{0} missing', 'ينقص {0}', '{0} à remplir'],

  more: ['More details', 'تفاصيل أكثر', 'Plus de détails'],
  restrictions: ['Work at this customer', 'العمل عند هذا العميل', 'Travail chez ce client'],
  edit: ['Correct the position', 'تصحيح الموقع', 'Corriger la position'],
  save: ['Save', 'حفظ', 'Enregistrer'],
  saveAndVisit: ['Save and visit', 'حفظ وبدء الزيارة', 'Enregistrer et visiter'],
  stillMissing: ['Missing: {0}', 'ينقص: {0}', 'Manque : {0}'],
  confirmArea: ['Take this area', 'اختيار هذه المنطقة', 'Prendre ce secteur'],
});

// A key ending in .more repeats that of another message and adds what the user can do next.
messages({
  customerSelectArea: ['Choose an area', 'اختر المنطقة', 'Choisir un secteur'],
  confirmData: ['Saving the customer', 'جارٍ حفظ العميل', 'Enregistrement du client'],
  fieldIsMissing: ['“{0}” is missing', '«{0}» غير مكتمل', '« {0} » manque'],
  noNewCustomer: [
    'There is no record left for a new customer',
    'لم يبقَ سجل لعميل جديد',
    'Il ne reste aucune fiche pour un nouveau client',
  ],
  'noNewCustomer.more': [
    'Synchronise to get more of them from your company.',
    'أجرِ المزامنة لتحصل على المزيد من شركتك.',
    'Synchronisez pour en recevoir de votre entreprise.',
  ],
  ErrorInCustomerDefinition: [
    'This customer has no record here',
    'لا توجد بيانات لهذا العميل هنا',
    "Ce client n'a pas de fiche ici",
  ],
  newCustomerSaved: ['The customer is saved', 'تم حفظ العميل', 'Le client est enregistré'],
  'newCustomerSaved.more': [
    'Visit him from the route list as soon as you are on the road.',
    'زُره من خط السير عندما تكون في الطريق.',
    'Visitez-le depuis la tournée dès que vous êtes en route.',
  ],
});
