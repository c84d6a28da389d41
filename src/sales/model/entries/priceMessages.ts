/** Why a price, a discount or a tax cannot be changed, and what a supervisor is asked for. */
import { messages } from '../../../base/translations.ts';

// Importing the module is what registers these texts, as it exports nothing. Each key has its
// texts in a fixed order: English, Arabic, French. Objections find them by key, so renaming one
// here alone would part it from its users. {0} and {1} stand for the parameters, counted from
// zero, and must keep their numbers in all three languages. A placeholder with bars chooses a form
// by number and puts the number at #: 3 gives "3 decimals" in English. Arabic has four forms, and
// those for one and two spell the number out, without #.
messages({
  PriceLessThanMin: [
    'That is less than the lowest price of this item',
    'السعر أقل من الحد الأدنى لهذا الصنف',
    "C'est moins que le prix minimum de cet article",
  ],
  PriceOverThanMax: [
    'That is more than the highest price of this item',
    'السعر أعلى من الحد الأقصى لهذا الصنف',
    "C'est plus que le prix maximum de cet article",
  ],
  ExceedZatcaMaxPriceFraction: [
    'On e-invoices prices have at most {0|# decimal|# decimals}: {1}',
    'للسعر في الفواتير الإلكترونية {0|منزلة عشرية واحدة|منزلتان عشريتان|# منازل عشرية|# منزلة عشرية} على الأكثر: {1}',
    'Sur les factures électroniques, un prix a au plus {0|# décimale|# décimales} : {1}',
  ],
  ReadACToChangePrice: [
    'Changing this price needs an approval',
    'تغيير هذا السعر يحتاج إلى موافقة',
    'Changer ce prix demande une autorisation',
  ],
  EXDITMPRCMINMAX: [
    'This price is beyond its limits and needs an approval',
    'السعر خارج الحدود ويحتاج إلى موافقة',
    'Ce prix est hors limites et demande une autorisation',
  ],

  DiscPerOver100: [
    'All discounts together would be more than the goods are worth',
    'مجموع الخصومات أكبر من قيمة البضاعة',
    'Les remises dépasseraient la valeur des marchandises',
  ],
  DiscPerOverLimit: [
    'That is more than the price list allows',
    'الخصم أكبر مما تسمح به قائمة الأسعار',
    "C'est plus que la liste de prix ne permet",
  ],
  ChangeClassDiscNotAllowed: [
    'This discount cannot be changed here',
    'لا يمكن تغيير هذا الخصم',
    'Cette remise ne peut pas être changée',
  ],
  exceedDiscountBalance: [
    'This customer has only {0} of discount left',
    'لم يبقَ لهذا العميل من الخصم سوى {0}',
    'Il ne reste que {0} de remise à ce client',
  ],
  CHNGCSHDISCOUNT: [
    'Changing this cash discount needs an approval',
    'تغيير الخصم النقدي يحتاج إلى موافقة',
    'Changer cet escompte demande une autorisation',
  ],
  CHNGITMDISCOUNT: [
    'Changing this discount needs an approval',
    'تغيير هذا الخصم يحتاج إلى موافقة',
    'Changer cette remise demande une autorisation',
  ],
  CHNGINVDISCOUNT: [
    'A discount on the whole needs an approval',
    'الخصم على الإجمالي يحتاج إلى موافقة',
    'Une remise sur le total demande une autorisation',
  ],
  MAXDISCPERC: [
    'So much discount needs an approval: at most {0} is allowed',
    'هذا الخصم يحتاج إلى موافقة: المسموح {0} كحد أقصى',
    'Une telle remise demande une autorisation : {0} au plus',
  ],
  MAXDISCVAL: [
    'So much discount needs an approval: at most {0} is allowed',
    'هذا الخصم يحتاج إلى موافقة: المسموح {0} كحد أقصى',
    'Une telle remise demande une autorisation : {0} au plus',
  ],

  CHNITMCHARGE: [
    'Changing this extra charge needs an approval',
    'تغيير الرسوم الإضافية يحتاج إلى موافقة',
    'Changer ce supplément demande une autorisation',
  ],
  CHNITMTAX: [
    'Changing this tax needs an approval',
    'تغيير هذه الضريبة يحتاج إلى موافقة',
    'Changer cette taxe demande une autorisation',
  ],
});
