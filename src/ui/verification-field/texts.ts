/*
 * Supplies the verification field's wording, with every entry given in three languages.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  code: ['Code of {0} digits', 'رمز من {0} أرقام', 'Code à {0} chiffres'],
});

messages({
  errorLabelMsg: ['This is not the right code', 'الرمز غير صحيح', "Ce n'est pas le bon code"],
});
