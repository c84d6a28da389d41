/*
 * Holds the words of the notes screen in English, Arabic and French, in that order. Messages are
 * registered by code, and the controller passes just the code when it refuses something or asks
 * for an approval. The default export serves the view and the form, which pick their labels by
 * property, in part with names worked out at run time.
 */
import { messages, texts } from '../../base/translations.ts';

// The codes are plain strings in `CustomerNoteController.ts`, and the tests compare them as well,
// so a code must be renamed in all these places.
messages({
  EditCustomerNote: [
    'Notes are changed with an approval',
    'تعديل الملاحظات يحتاج إلى موافقة',
    'Les notes se modifient avec une autorisation',
  ],
  noPrivilegeToAddNote: [
    'You may only read notes',
    'يمكنك قراءة الملاحظات فقط',
    'Vous pouvez seulement lire les notes',
  ],
  noteIsEmpty: ['Write the note first', 'اكتب الملاحظة أولًا', "Écrivez d'abord la note"],
  noteEndsTooSoon: [
    'Until when does the note apply?',
    'إلى متى تسري الملاحظة؟',
    "Jusqu'à quand la note est-elle valable ?",
  ],
  'noteEndsTooSoon.more': [
    'Choose a day after its first one.',
    'اختر يومًا لا يسبق يومها الأول ولا يكون قد مضى.',
    'Choisissez un jour qui suit le premier.',
  ],
});

/**
 * Some keys are looked up by a computed name: `All`, `High`, `Medium` and `Low` with the keys of
 * the filter, and `Sales` to `SpotReports` with the values of `RESTRICTIONS`. A search for
 * `texts.High` therefore finds nothing, though the text is used. `{0}` is the place for a value:
 * the day in `untilDay`, the list of restricted work in `needsApproval`.
 */
export default texts({
  title: ['Notes', 'الملاحظات', 'Notes'],
  customerNoteNew: ['New note', 'ملاحظة جديدة', 'Nouvelle note'],
  customernoteEdit: ['Note', 'ملاحظة', 'Note'],

  show: ['Show', 'عرض', 'Afficher'],
  All: ['All', 'الكل', 'Toutes'],
  High: ['High', 'عالية', 'Haute'],
  Medium: ['Medium', 'متوسطة', 'Moyenne'],
  Low: ['Low', 'منخفضة', 'Basse'],
  important: ['Important', 'مهمة', 'Importante'],
  until: ['Until', 'حتى', "Jusqu'au"],
  untilDay: ['until {0}', 'حتى {0}', "jusqu'au {0}"],
  over: ['No longer in force', 'لم تعد سارية', "N'est plus en vigueur"],
  needsApproval: ['With approval: {0}', 'بموافقة: {0}', 'Sur autorisation : {0}'],
  noNotes: ['No notes', 'لا توجد ملاحظات', 'Aucune note'],
  noNotesHint: [
    'Write down what a colleague should know of this customer.',
    'اكتب ما ينبغي أن يعرفه زميلك عن هذا العميل.',
    "Notez ce qu'un collègue devrait savoir de ce client.",
  ],
  write: ['Write a note', 'كتابة ملاحظة', 'Écrire une note'],

  note: ['Note', 'الملاحظة', 'Note'],
  priority: ['Priority', 'الأهمية', 'Priorité'],
  category: ['About', 'الموضوع', 'Sujet'],
  color: ['Colour', 'اللون', 'Couleur'],
  from: ['From', 'من', 'Du'],
  active: ['In force', 'سارية', 'En vigueur'],
  private: ['Only for me', 'لي فقط', 'Pour moi seul'],
  restrictions: ['What it restricts', 'ما الذي تقيّده', "Ce qu'elle limite"],
  save: ['Save', 'حفظ', 'Enregistrer'],

  Sales: ['Sales', 'البيع', 'Ventes'],
  Returns: ['Returns', 'المرتجعات', 'Retours'],
  Collection: ['Collections', 'التحصيل', 'Encaissements'],
  OrderTaking: ['Orders', 'الطلبيات', 'Commandes'],
  OrderDelivery: ['Deliveries', 'التسليم', 'Livraisons'],
  Distribution: ['Distribution', 'التوزيع', 'Distribution'],
  Shelving: ['Shelves', 'الرفوف', 'Rayons'],
  Pricing: ['Price checks', 'فحص الأسعار', 'Relevés de prix'],
  FixtureCheck: ['Fixtures', 'التجهيزات', 'Équipements'],
  SpotReports: ['Reports', 'التقارير', 'Rapports'],
});
