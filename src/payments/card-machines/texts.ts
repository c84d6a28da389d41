/*
 * Gives the card machine screen its wording in English, Arabic and French, in that order in every
 * entry. The labels are exported for the controller and the view to pick from, with the names of
 * connection parameters kept apart because those are looked up by names that come from data.
 * Questions and refusals are not exported: they are registered when the module loads, and the
 * controller refers to them only by their codes. A code renamed here therefore has to be renamed
 * there too, and in the tests that expect it.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The keys ipAddress and com are the same as those of the connections in machines.ts, because the
 * view finds the text of each tab by its connection. Renaming one here without the other breaks
 * that lookup.
 */
export default texts({
  title: ['Card machines', 'أجهزة البطاقات', 'Terminaux de cartes'],
  addNew: ['Add a machine', 'إضافة جهاز', 'Ajouter un terminal'],
  newMachine: ['New machine', 'جهاز جديد', 'Nouveau terminal'],
  none: ['No card machine yet', 'لا توجد أجهزة بطاقات بعد', "Aucun terminal pour l'instant"],
  noneHint: [
    'The counter takes cards with the machines that stand here.',
    'تُستخدم الأجهزة المضافة هنا لقبول البطاقات في نقطة البيع.',
    'La caisse encaisse les cartes avec les terminaux enregistrés ici.',
  ],
  choose: [
    'Choose a machine to see how it is set up.',
    'اختر جهازًا لعرض إعداداته.',
    'Choisissez un terminal pour voir ses réglages.',
  ],
  isDefault: ['Default', 'الافتراضي', 'Par défaut'],
  onHold: ['On hold', 'موقوف', 'En pause'],

  // One machine
  description: ['Name', 'الاسم', 'Nom'],
  number: ['Number', 'الرقم', 'Numéro'],
  model: ['Model', 'الطراز', 'Modèle'],
  active: ['In use', 'قيد الاستخدام', 'En service'],
  check: ['Default machine', 'الجهاز الافتراضي', 'Terminal par défaut'],
  connection: ['Connection', 'الاتصال', 'Connexion'],
  ipAddress: ['Network', 'الشبكة', 'Réseau'],
  com: ['Serial port', 'منفذ تسلسلي', 'Port série'],
  save: ['Save', 'حفظ', 'Enregistrer'],
});

/** What connections have to be told, by the names that machines know. One without a text is shown as it is. */
export const parameterTexts = texts({
  IPAddress: ['IP address', 'عنوان IP', 'Adresse IP'],
  Port: ['Port', 'المنفذ', 'Port'],
  Rate: ['Baud rate', 'سرعة النقل', 'Débit (bauds)'],
  Parity: ['Parity', 'التماثل', 'Parité'],
  DataBits: ['Data bits', 'بتات البيانات', 'Bits de données'],
  StopBits: ['Stop bits', 'بتات التوقف', "Bits d'arrêt"],
});

// An entry may have companions with the same code and an ending: .more for a further explanation,
// .yes and .no for the two answers. In a text, {0} stands for the first value passed along: with
// Counter 1 as the present default, the question reads 'Make it the default in place of Counter
// 1?'. The position of {0} may differ between languages, so it belongs in each translation.
messages({
  missingFieldsError: [
    'Fill in everything that is marked with *',
    'أكمل جميع الحقول التي تحمل علامة *',
    'Remplissez tout ce qui est marqué *',
  ],
  incorrectDetailsError: [
    'No machine can be reached like this',
    'لا يمكن الاتصال بأي جهاز بهذه البيانات',
    'Aucun terminal ne peut être joint ainsi',
  ],
  'incorrectDetailsError.more': [
    'Compare the address and the port with those on the machine.',
    'قارن العنوان والمنفذ بما يظهر على الجهاز.',
    "Comparez l'adresse et le port avec ceux du terminal.",
  ],
  confirmSaving: ['Save this machine?', 'هل تريد حفظ هذا الجهاز؟', 'Enregistrer ce terminal ?'],
  'confirmSaving.yes': ['Save', 'حفظ', 'Enregistrer'],
  'confirmSaving.no': ['Not yet', 'ليس بعد', 'Pas encore'],
  changeDefaultMachine: [
    'Make it the default in place of {0}?',
    'هل تريد جعله الافتراضي بدلًا من {0}؟',
    'Le prendre par défaut à la place de {0} ?',
  ],
  'changeDefaultMachine.more': [
    'Card payments go to the default machine unless another one is chosen.',
    'تُرسل دفعات البطاقات إلى الجهاز الافتراضي ما لم يُختر غيره.',
    'Les paiements par carte vont au terminal par défaut, sauf autre choix.',
  ],
  'changeDefaultMachine.yes': ['Make it the default', 'جعله الافتراضي', 'Le prendre par défaut'],
  'changeDefaultMachine.no': ['Go back', 'رجوع', 'Revenir'],
  discardChangesMessage: ['Drop your changes?', 'هل تريد تجاهل التغييرات؟', 'Abandonner vos modifications ?'],
  'discardChangesMessage.more': [
    'The machine stays as it was saved last.',
    'سيبقى الجهاز كما حُفظ آخر مرة.',
    'Le terminal reste tel que vous l’aviez enregistré.',
  ],
  'discardChangesMessage.yes': ['Drop them', 'تجاهل', 'Abandonner'],
  'discardChangesMessage.no': ['Go on editing', 'متابعة التعديل', 'Continuer'],
  savedSuccessfully: ['Saved', 'تم الحفظ', 'Enregistré'],
  notAllowedToAdd: [
    'A supervisor has to allow changes to card machines',
    'يتطلب تغيير أجهزة البطاقات موافقة المشرف',
    'Un superviseur doit autoriser les changements de terminaux',
  ],
});
