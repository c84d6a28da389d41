/*
 * Registers the refusals that checkInput names, in English, Arabic and French.
 */
import { messages } from '../../base/translations.ts';

// The keys must stay equal to the names in checkInput, which go to showMessage unchanged. `{0}` is
// the limit that was broken; the first two have none.
messages({
  NotInteger: ['Enter a whole number', 'أدخل عددًا صحيحًا بلا كسور', 'Saisissez un nombre entier'],
  Notstring: ['Enter a number', 'أدخل رقمًا', 'Saisissez un nombre'],
  ExceedMinmumVal: ['Enter at least {0}', 'أدخل {0} على الأقل', 'Saisissez au moins {0}'],
  ExceedMaximumVal: ['Enter at most {0}', 'أدخل {0} على الأكثر', 'Saisissez au plus {0}'],
  ExceedMinmumLen: [
    'This is too short: at least {0} characters',
    'النص قصير جدًا، أقل عدد للأحرف هو {0}',
    "C'est trop court : au moins {0} caractères",
  ],
  ExceedMaximumLen: [
    'This is too long: at most {0} characters',
    'النص طويل جدًا، أكبر عدد للأحرف هو {0}',
    "C'est trop long : au plus {0} caractères",
  ],
});
