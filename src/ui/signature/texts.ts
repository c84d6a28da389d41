/*
 * Words of the signature panel in English, Arabic and French, with the message for an 'ok' that
 * comes without a signature.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  signature: ['Signature', 'التوقيع', 'Signature'],
  noteMessage: ['Note', 'ملاحظة', 'Note'],
  show: ['Show', 'عرض', 'Afficher'],
  signHere: ['Sign here', 'وقّع هنا', 'Signez ici'],
});

messages({
  addSignature: ['The signature is missing', 'التوقيع ناقص', 'Il manque la signature'],
});
