/*
 * Words about money that is counted, missing, kept or handed over, each in English, Arabic and
 * French in that order. {0} is where a value goes, so a translation may move it but must keep it.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  of: ['of {0}', 'من {0}', 'sur {0}'],
  all: ['All of {0}', 'كل {0}', 'Tout : {0}'],
  left: ['{0} left', 'متبقٍ {0}', 'reste {0}'],
  missingValue: ['{0} missing', 'ناقص {0}', '{0} manquants'],
  tooMuchValue: ['{0} too much', 'زائد {0}', '{0} en trop'],
  counted: ['Counted', 'المعدود', 'Compté'],
  expected: ['Expected', 'المتوقع', 'Attendu'],
  missing: ['Missing', 'ناقص', 'Manquant'],
  tooMuch: ['Too much', 'زائد', 'En trop'],
  isRight: ['All there', 'المبلغ مطابق', 'Le compte y est'],
  held: ['You have', 'لديك', 'Vous avez'],
  handedOver: ['You hand over', 'تسلّم', 'Vous remettez'],
  kept: ['You keep', 'يبقى معك', 'Vous gardez'],
  isGone: ['handed over', 'تم تسليمه', 'remis'],
  due: ['due {0}', 'يستحق {0}', 'échéance {0}'],
  nothing: ['You hold no money', 'لا يوجد معك نقد', "Vous n'avez pas d'argent"],
  nothingFound: ['No payment has this number', 'لا توجد دفعة بهذا الرقم', 'Aucun paiement avec ce numéro'],
});

// Not part of the export: the call runs when this file is imported, and code then names the
// message by its key.
messages({
  EnteredInvalidValue: ['You only have {0}', 'لديك {0} فقط', "Vous n'avez que {0}"],
});
