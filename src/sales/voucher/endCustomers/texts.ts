/*
 * Holds the words for finding, showing and editing the buyer of a voucher, each in English, Arabic
 * and French. It has no logic of its own: texts() takes the table, and the screens pick their
 * words from the result by key.
 */
import { texts } from '../../../base/translations.ts';

/**
 * The place in a triple decides the language, so the order must be the same in each entry. Where a
 * text has {0}, all three languages need it, or the inserted value is lost in one of them.
 */
export default texts({
  whoBuys: ['Who is buying?', 'من المشتري؟', 'Qui achète ?'],
  buyer: ['Buyer', 'المشتري', 'Acheteur'],
  search: ['Name or mobile number', 'الاسم أو رقم الجوال', 'Nom ou numéro de mobile'],
  lookForHim: ['Look for the buyer', 'ابحث عن المشتري', "Cherchez l'acheteur"],
  lookForHimHint: [
    'Type a part of the name or of the number. Whoever buys for the first time is added below.',
    'اكتب جزءًا من الاسم أو الرقم. ومن يشتري لأول مرة أضفه من الأسفل.',
    "Tapez une partie du nom ou du numéro. Un nouvel acheteur s'ajoute ci-dessous.",
  ],
  newCustomer: ['New customer', 'عميل جديد', 'Nouveau client'],
  nobody: ['No name', 'بدون اسم', 'Sans nom'],
  detailsOf: ['{0}: details', '{0}: التفاصيل', '{0} : détails'],

  CustomerDetails: ['Customer', 'العميل', 'Client'],
  posCustomerRegister: ['New customer', 'عميل جديد', 'Nouveau client'],
  editCustomer: ['Edit customer', 'تعديل العميل', 'Modifier le client'],
  name: ['Name', 'الاسم', 'Nom'],
  mobile: ['Mobile', 'الجوال', 'Mobile'],
  address: ['Address', 'العنوان', 'Adresse'],
  email: ['E-mail', 'البريد الإلكتروني', 'E-mail'],
  vatNumber: ['VAT number', 'الرقم الضريبي', 'Numéro de TVA'],
  age: ['Age', 'العمر', 'Âge'],
  gender: ['Gender', 'الجنس', 'Sexe'],
  male: ['Male', 'ذكر', 'Homme'],
  female: ['Female', 'أنثى', 'Femme'],
  edit: ['Edit', 'تعديل', 'Modifier'],
  save: ['Save', 'حفظ', 'Enregistrer'],
  select: ['Select', 'اختيار', 'Choisir'],
});
