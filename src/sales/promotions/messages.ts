/*
 * Registers the texts shown when a promotion cannot be calculated, takes too long or gives
 * something not on offer, in English, Arabic and French.
 */
import { messages } from '../../base/translations.ts';

// The languages stand in the same order under each key, and a {0} for the promotion has to be in
// all three texts. A key ending in .more adds advice to the key before the dot.
messages({
  ProbleminPromotionDefinition: [
    'The promotion {0} cannot be calculated',
    'لا يمكن احتساب العرض {0}',
    'La promotion {0} ne peut pas être calculée',
  ],
  PromotionTooSlow: [
    'The promotion {0} takes too long to calculate',
    'احتساب العرض {0} يستغرق وقتًا طويلًا',
    'Le calcul de la promotion {0} prend trop de temps',
  ],
  'PromotionTooSlow.more': [
    'Try again. If it happens again, tell your company, which can correct it.',
    'حاول مرة أخرى. إذا تكرر ذلك، أبلغ شركتك لتصحيحه.',
    'Réessayez. Si cela se reproduit, signalez-le à votre entreprise, qui peut la corriger.',
  ],
  PromotionItemNotDefined: [
    'The promotion {0} gives something that is not on offer here',
    'العرض {0} يمنح ما ليس متاحًا هنا',
    "La promotion {0} offre ce qui n'est pas proposé ici",
  ],
  'ProbleminPromotionDefinition.more': [
    'Something is wrong with its definition. Tell your company, which can correct it.',
    'هناك خطأ في تعريف العرض. أبلغ شركتك لتصحيحه.',
    'Sa définition contient une erreur. Signalez-la à votre entreprise, qui peut la corriger.',
  ],
});
