/*
 * Keeps the wording of the change-password dialog in English, Arabic and French. The default
 * export has the labels that the dialog reads directly, while the messages are looked up by their
 * code.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  title: ['Change password', 'تغيير كلمة المرور', 'Changer de mot de passe'],
  current: ['Current password', 'كلمة المرور الحالية', 'Mot de passe actuel'],
  new: ['New password', 'كلمة المرور الجديدة', 'Nouveau mot de passe'],
  repeated: ['New password again', 'أعد كتابة كلمة المرور الجديدة', 'Répéter le nouveau'],
  change: ['Change', 'تغيير', 'Changer'],
});

// The keys are the codes that the controller passes on, so both must be renamed together. The {0}
// takes the first parameter: [4] gives "at least 4 characters".
messages({
  checkingPassword: ['One moment', 'لحظة من فضلك', 'Un instant'],
  wrongPassword: [
    'This is not your current password',
    'كلمة المرور الحالية غير صحيحة',
    "Ce n'est pas votre mot de passe actuel",
  ],
  passwordTooShort: [
    'The new password needs at least {0} characters',
    'كلمة المرور الجديدة قصيرة، أقل عدد للأحرف هو {0}',
    'Le nouveau mot de passe doit avoir au moins {0} caractères',
  ],
  samePassword: [
    'This is your current password',
    'هذه هي كلمة المرور الحالية نفسها',
    'Vous avez déjà ce mot de passe',
  ],
  passwordsDiffer: [
    'The new passwords are not the same',
    'كلمتا المرور الجديدتان غير متطابقتين',
    'Les nouveaux mots de passe diffèrent',
  ],
});
