/** What the general message box asks besides its answer. */
import { messages } from '../../../base/translations.ts';

// Registers the captions that the entries in `questionEntries.ts` look up by name; above zero
// pictures `boxPictures` replaces `boxPicture`, so 3 of them read "Pictures: 3".
messages({
  boxNote: ['Note', 'ملاحظة', 'Note'],
  boxReference: ['Reference number', 'الرقم المرجعي', 'Numéro de référence'],
  boxPicture: ['Take a picture', 'التقط صورة', 'Prendre une photo'],
  boxPictures: ['Pictures: {0}', 'الصور: {0}', 'Photos : {0}'],
  boxPrint: ['Print it', 'طباعة', 'Imprimer'],
  boxCopy: ['Copy for the office', 'نسخ لإرساله إلى المكتب', 'Copier pour le bureau'],
  boxCopied: ['Copied', 'تم النسخ', 'Copié'],
});
