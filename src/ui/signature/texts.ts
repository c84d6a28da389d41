import { messages, texts } from '../../base/texts.ts';

export default texts({
  signature: ['Signature', 'التوقيع', 'Signature'],
  noteMessage: ['Note', 'ملاحظة', 'Note'],
  cancelMessage: ['Cancel', 'إلغاء', 'Annuler'],
  okMessage: ['Confirm', 'تأكيد', 'Valider'],
  show: ['Show', 'عرض', 'Afficher'],
  signHere: ['Sign here', 'وقّع هنا', 'Signez ici'],
  clear: ['Clear', 'مسح', 'Effacer'],
});

messages({
  addSignature: ['The signature is missing', 'التوقيع ناقص', 'Il manque la signature'],
});
