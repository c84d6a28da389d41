/*
 * Holds the words of the price check, each in English, Arabic and French in that order. The
 * default export serves code that picks a text itself, as the screens do for their title with
 * texts.pricing. The call of messages has no result that is used here: it registers its entries
 * when this module is loaded, and they are then shown by their key, as with refuse('NoPricing').
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * categoryCount chooses its form by the number it is given, and # stands for that number: 5 gives
 * "5 categories". Each language lists as many forms as its grammar has there, two in English and
 * French and five in Arabic, so the lists differ in length on purpose.
 */
export default texts({
  pricing: ['Price check', 'فحص الأسعار', 'Relevé de prix'],
  summary: ['Your price check', 'نتيجة فحص الأسعار', 'Votre relevé de prix'],
  items: ['Checked', 'تم فحصها', 'Relevés'],
  price: ['Price in the shop', 'السعر في المتجر', 'Prix en magasin'],
  noPrice: ['No price tag', 'بلا سعر', 'Sans prix'],
  unpriced: ['No price yet', 'بلا سعر بعد', 'Prix manquant'],
  notChecked: ['Not checked', 'لم يُفحص', 'Pas relevé'],
  noUnit: ['No unit in common', 'لا وحدة مشتركة', 'Aucune unité commune'],
  lastTime: ['Last time', 'آخر مرة', 'Dernier relevé'],
  categoryCount: [
    '{0|1 category|# categories}',
    '{0|فئة واحدة|فئتان|# فئات|# فئة|# فئة}',
    '{0|1 catégorie|# catégories}',
  ],
  reset: ['Start over', 'البدء من جديد', 'Recommencer'],
  save: ['Save', 'حفظ', 'Valider'],
  note: ['Note', 'ملاحظة', 'Note'],
});

// A key with .more, .yes or .no adds the explanation or the button texts to the message before the
// dot, so both have to be renamed together.
messages({
  ALLOWPRICING: [
    'Price checks at this customer are blocked',
    'فحص الأسعار لدى هذا العميل موقوف',
    'Les relevés de prix chez ce client sont bloqués',
  ],
  NoPricing: ['No price check here yet', 'لا يوجد فحص أسعار هنا بعد', 'Pas encore de relevé de prix ici'],
  PleaseCheckItems: ['Nothing is entered yet', 'لم يتم إدخال شيء بعد', "Rien n'est encore saisi"],
  ZeroPrice: ['What does {0} cost here?', 'كم سعر {0} هنا؟', 'Combien coûte {0} ici ?'],
  'ZeroPrice.more': [
    'It is ticked, but has no price yet.',
    'تم تحديده، لكن بلا سعر بعد.',
    "Il est coché, mais n'a pas encore de prix.",
  ],
  CheckAllItems: ['{0} is not checked yet', 'لم يُفحص {0} بعد', "{0} n'est pas encore relevé"],
  'CheckAllItems.more': [
    'Here nothing may be left out.',
    'يجب فحص كل شيء هنا.',
    'Ici, rien ne doit être laissé de côté.',
  ],
  ConfirmPricingReset: ['Start this check over?', 'هل تريد بدء الفحص من جديد؟', 'Recommencer ce relevé ?'],
  'ConfirmPricingReset.more': [
    'The prices that you have entered and your note are lost.',
    'ستفقد الأسعار التي أدخلتها وملاحظتك.',
    'Les prix saisis et votre note seront perdus.',
  ],
  'ConfirmPricingReset.yes': ['Start over', 'البدء من جديد', 'Recommencer'],
  'ConfirmPricingReset.no': ['Back', 'رجوع', 'Revenir'],
  ConfirmPricing: ['Save the prices of {0}?', 'حفظ الأسعار ({0})؟', 'Enregistrer les prix de {0} ?'],
  'ConfirmPricing.yes': ['Save', 'حفظ', 'Valider'],
  'ConfirmPricing.no': ['Back', 'رجوع', 'Revenir'],
  CancelPricing: ['Leave this check?', 'مغادرة هذا الفحص؟', 'Quitter ce relevé ?'],
  'CancelPricing.more': [
    'The prices that you have entered will be lost.',
    'لن تُحفظ الأسعار التي أدخلتها.',
    'Les prix que vous avez saisis seront perdus.',
  ],
  'CancelPricing.yes': ['Leave', 'مغادرة', 'Quitter'],
  'CancelPricing.no': ['Stay', 'البقاء', 'Rester'],
});
