import { messages } from '../../base/texts.ts';

messages({
  ProbleminPromotionDefinition: [
    'The promotion {0} cannot be calculated',
    'لا يمكن احتساب العرض {0}',
    'La promotion {0} ne peut pas être calculée',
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
