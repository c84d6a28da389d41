/** A promotion for each thing that promotions can give, and for each rule about them. Their programs are in `../templates/`. */
import { readFileSync } from 'node:fs';
import {
  bfrdAccumulatedPeriodPromotion,
  bfrdInvoicePromotionDefinitionHistory,
  bfrdInvoicePromotionOutputHistory,
  bfrdInvoicePromotionPointHistory,
  bfrdProCustomerGroupIssuedBonus,
  bfrdProCustomerIssuedBonus,
  bfrdPromotion,
  bfrdPromotionCustomer,
  bfrdPromotionCustomerGroup,
  bfrdPromotionExecutionCount,
  bfrdPromotionGroup,
  bfrdProOwnerIssuedBonus,
  bfrdProTemplate,
  type PromotionRow,
} from '../../src/data/tables/promotions.ts';
import { type Filled, inLan, type Names, rows } from '../data.ts';
import { UNIT } from './catalogue.ts';
import { MALLS } from './customerItems.ts';
import { everyCustomer } from './customers.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';
import { PROGRAMMES } from './loyaltyProgrammes.ts';

/**
 * The key is more than a label. It is what a promotion names as its template, and it is also the
 * name of the program's file: freeGoods is read from `../templates/freeGoods.js`. Whoever renames
 * a key has to rename the file as well, or reading it throws and no promotion data is built.
 */
const templates = {
  freeGoods: { ProTemplateID: 1, ProTemplateDesc: 'Free goods' },
  discount: { ProTemplateID: 2, ProTemplateDesc: 'Discount' },
  points: { ProTemplateID: 3, ProTemplateDesc: 'Points' },
};

/**
 * Holds what sets one promotion apart. Whatever it leaves out is filled in by `toRow`, which makes
 * the full row of the table from it.
 */
interface DemoPromotion {
  /**
   * Has to be unique, as lookups stop at the first match and the GUID is made from it. The groups
   * and the limits at the end of the file refer to promotions by this bare number, so a change
   * here must be repeated there.
   */
  ProID: number;
  /**
   * Limited to the keys of the templates, so a misspelt one does not compile.
   */
  template: keyof typeof templates;
  /**
   * Serves as the full description too if there is no other.
   */
  name: Names;
  /** In whole sentences, where the name does not say it all. */
  about?: Names;
  /**
   * The values differ from template to template, so the compiler checks neither names nor types.
   * One rule holds for all of them: BuyItems must be there and must be an array, even for a single
   * item. `promotionWith` casts it and calls `includes` on it, so a missing list or a bare number
   * would throw for any search that gets that far.
   */
  parameters: Record<string, unknown>;
  /**
   * Replaces the defaults of `toRow` column by column. Promotion 14, for example, turns
   * ProIsForAllCustomers from 1 to 0 and MaxBonusQty from -1 to 60, and keeps all the rest.
   */
  rules?: Partial<PromotionRow>;
}

/**
 * Goods with several sizes are arrays and can be passed on as they are, while a single number has
 * to be wrapped where a list is expected. The single ones also serve to build batch ids, as the
 * item's id times ten plus the place of the batch: yoghurt 2051 gives 20510, and fresh milk 2011
 * gives 20110 and 20111. Turning such a number into an array would break that sum.
 */
const item = {
  orangeJuice: [1031, 1032, 1033],
  mangoNectar: [1041, 1042],
  freshMilk: 2011,
  yoghurt: 2051,
  basmatiRice: [3011, 3012],
  tuna: 4011,
  sweetCorn: 4042,
  tomatoPaste: [4061, 4062],
  greenPeas: 4082,
  sunflowerOil: 5011,
  cornOil: 5021,
  tea: [6011, 6012, 6013],
  coffee: [6041, 6042, 6051],
  milkChocolate: [7052, 7053],
  wafers: 7041,
  biscuits: 7031,
  peanuts: [7061, 7062, 7063],
  cocoaSachet: 13031,
};

/** Promotions that a customer earns when he pays. */
export const PAID_IN_TIME = { oil: 17, juice: 18, tomatoes: 19 } as const;
/** No voucher has them by itself. */
const withPayment = { ProApplyInOrder: 0, ProApplyInInvoice: 0 } as const;

/** The van holds enough of everything here to earn them, and not enough of the green peas to choose nothing else. */
const promotions: DemoPromotion[] = [
  {
    ProID: 1,
    template: 'freeGoods',
    name: ['Orange juice: 12 + 2', 'عصير برتقال: 12 + 2', "Jus d'orange : 12 + 2"],
    about: [
      'For every 12 bottles of orange juice, whatever their sizes, the customer gets 2 bottles of 330 ml free.',
      'مع كل 12 عبوة عصير برتقال من أي حجم يحصل العميل على عبوتين 330 مل مجانًا.',
      "Pour 12 bouteilles de jus d'orange, quelle que soit leur taille, le client en reçoit 2 de 330 ml gratuitement.",
    ],
    parameters: { BuyItems: item.orangeJuice, BuyQuantity: 12, FreeItems: [1032], FreeQuantity: 2 },
    rules: { ProApplyInReturn: 1, ProAllowDecreaseOutput: 1, ProAllowDisablePromotion: 1 },
  },
  {
    ProID: 2,
    template: 'freeGoods',
    name: [
      'Tomato paste: 10 tins free for 24',
      'معجون طماطم: 10 معلبات مجانًا مع 24',
      'Concentré de tomate : 10 boîtes pour 24',
    ],
    about: [
      'With 24 tins of tomato paste the customer chooses 10 tins free: sweet corn, green peas, or some of each.',
      'مع 24 علبة معجون طماطم يختار العميل 10 معلبات مجانًا: ذرة حلوة أو بازلاء أو من كليهما.',
      'Avec 24 boîtes de concentré de tomate, le client choisit 10 boîtes gratuites : maïs doux, petits pois, ou un peu des deux.',
    ],
    parameters: {
      BuyItems: item.tomatoPaste,
      BuyQuantity: 24,
      FreeItems: [item.sweetCorn, item.greenPeas],
      FreeQuantity: 10,
    },
    rules: { ProAllowDecreaseOutput: 1 },
  },
  {
    ProID: 3,
    template: 'discount',
    name: ['Tea: 5 % from 100 on', 'شاي: خصم 5% ابتداءً من 100', 'Thé : 5 % dès 100'],
    about: [
      'Whoever buys tea for 100 or more gets 5 % off all of it.',
      'من يشتري شايًا بقيمة 100 أو أكثر يحصل على خصم 5% عليه كله.',
      'Dès 100 de thé, 5 % de remise sur tout le thé.',
    ],
    parameters: { BuyItems: item.tea, BuyValue: 100, DiscountPer: 0.05 },
    rules: { ProAllowDecreaseOutput: 1, ProAllowDisablePromotion: 1 },
  },
  {
    ProID: 4,
    template: 'points',
    name: ['Coffee: a point for every 10', 'قهوة: نقطة مع كل 10', 'Café : un point tous les 10'],
    parameters: {
      OutputLoyaltyProgramID: PROGRAMMES.palm,
      ProOutType: 'LoyaltyPoint',
      BuyItems: item.coffee,
      BuyValue: 10,
      Points: 1,
    },
  },
  {
    ProID: 5,
    template: 'points',
    name: [
      'Coffee: 50 points for 100, twice a month',
      'قهوة: 50 نقطة مع كل 100، مرتين في الشهر',
      'Café : 50 points pour 100, deux fois par mois',
    ],
    parameters: {
      OutputLoyaltyProgramID: PROGRAMMES.palm,
      ProOutType: 'LoyaltyPoint',
      BuyItems: item.coffee,
      BuyValue: 100,
      Points: 50,
      MaxTimes: 2,
    },
    rules: { AccumulatedPeriodID: 1, AccumulatedPeriodModeID: 3 },
  },
  {
    ProID: 6,
    template: 'freeGoods',
    name: [
      'Yoghurt: 2 of the older batch for 6',
      'زبادي: حبتان من التشغيلة الأقدم مع 6',
      'Yaourt : 2 du lot le plus ancien pour 6',
    ],
    parameters: {
      BuyItems: [item.yoghurt],
      BuyQuantity: 6,
      FreeBatches: [item.yoghurt * 10],
      FreeQuantity: 2,
    },
  },
  {
    ProID: 7,
    template: 'freeGoods',
    name: [
      'Fresh milk: 6 + 1 of either batch',
      'حليب طازج: 6 + 1 من أي تشغيلة',
      'Lait frais : 6 + 1, au choix du lot',
    ],
    parameters: {
      BuyItems: [item.freshMilk],
      BuyQuantity: 6,
      FreeBatches: [item.freshMilk * 10, item.freshMilk * 10 + 1],
      FreeQuantity: 1,
    },
  },
  {
    ProID: 8,
    template: 'discount',
    name: ['Tuna: 3 % back by credit note', 'تونة: 3% بإشعار دائن', 'Thon : 3 % par avoir'],
    about: [
      'From 50 on, 3 % of the price of tuna comes back. The customer pays the full price now and gets a credit note.',
      'ابتداءً من 50 يُسترد 3% من سعر التونة: يدفع العميل السعر كاملًا الآن ويحصل على إشعار دائن.',
      'Dès 50 de thon, 3 % du prix sont rendus : le client paie le prix entier et reçoit un avoir.',
    ],
    parameters: { BuyItems: [item.tuna], BuyValue: 50, DiscountPer: 0.03 },
    rules: { ProApplyDiscountAsCreditNote: 1, ProApplyInOrder: 0 },
  },
  {
    ProID: 9,
    template: 'freeGoods',
    name: [
      'Mango nectar: try our cocoa, once',
      'نكتار مانجو: جرّب الكاكاو، مرة واحدة',
      'Nectar de mangue : goûtez notre cacao, une fois',
    ],
    parameters: {
      BuyItems: item.mangoNectar,
      BuyQuantity: 6,
      FreeItems: [item.cocoaSachet],
      FreeQuantity: 1,
    },
    rules: { ProApplyExecutionLimit: 1, ProExecutionLimitPerCustomer: 1 },
  },
  // Only the first one that is earned is given.
  {
    ProID: 10,
    template: 'freeGoods',
    name: ['Basmati rice: 12 + 1', 'أرز بسمتي: 12 + 1', 'Riz basmati : 12 + 1'],
    parameters: { BuyItems: item.basmatiRice, BuyQuantity: 12, FreeItems: [3011], FreeQuantity: 1 },
  },
  {
    ProID: 11,
    template: 'discount',
    name: ['Basmati rice: 2 % from 40 on', 'أرز بسمتي: خصم 2% ابتداءً من 40', 'Riz basmati : 2 % dès 40'],
    parameters: { BuyItems: item.basmatiRice, BuyValue: 40, DiscountPer: 0.02 },
  },
  // The salesman picks one of the two.
  {
    ProID: 12,
    template: 'freeGoods',
    name: [
      'Sunflower oil: 6 + a bottle of corn oil',
      'زيت دوار الشمس: 6 + زجاجة زيت ذرة',
      'Huile de tournesol : 6 + une huile de maïs',
    ],
    parameters: {
      BuyItems: [item.sunflowerOil],
      BuyQuantity: 6,
      FreeItems: [item.cornOil],
      FreeQuantity: 1,
    },
  },
  {
    ProID: 13,
    template: 'discount',
    name: [
      'Sunflower oil: 4 % from 60 on',
      'زيت دوار الشمس: خصم 4% ابتداءً من 60',
      'Huile de tournesol : 4 % dès 60',
    ],
    parameters: { BuyItems: [item.sunflowerOil], BuyValue: 60, DiscountPer: 0.04 },
  },
  // No more than the company has to give.
  {
    ProID: 14,
    template: 'freeGoods',
    name: [
      'Corn oil for malls: a carton for 6, 60 a week',
      'زيت ذرة للمولات: كرتون مع 6، حتى 60 في الأسبوع',
      'Huile de maïs, malls : un carton pour 6, 60 par semaine',
    ],
    parameters: {
      BuyItems: [item.cornOil],
      BuyQuantity: 6,
      FreeItems: [item.cornOil],
      FreeQuantity: 6,
      OutputPackingUnit: UNIT.carton,
    },
    rules: { ProIsForAllCustomers: 0, MaxBonusQty: 60, RestrictionPeriod: 7 },
  },
  // The salesman offers it where he thinks that it helps.
  {
    ProID: 15,
    template: 'freeGoods',
    name: [
      'Milk chocolate: 24 + 6 wafers, on request',
      'شوكولاتة بالحليب: 24 + 6 ويفر عند الطلب',
      'Chocolat au lait : 24 + 6 gaufrettes, sur demande',
    ],
    parameters: {
      BuyItems: item.milkChocolate,
      BuyQuantity: 24,
      FreeItems: [item.wafers],
      FreeQuantity: 6,
    },
    rules: { ProIsApplicableByDefault: 0, ProAllowDisablePromotion: 1 },
  },
  {
    ProID: 16,
    template: 'freeGoods',
    name: [
      'Peanuts: 3 % off, and 6 sweets for 24',
      'فول سوداني: خصم 3% و6 حلويات مع 24',
      'Cacahuètes : 3 % de remise et 6 gâteaux pour 24',
    ],
    about: [
      'For every 24 bags of peanuts the customer chooses 6 wafers or biscuits. All of the peanuts cost 3 % less.',
      'مع كل 24 كيس فول سوداني يختار العميل 6 حبات ويفر أو معمول، ويقل سعر الفول كله بنسبة 3%.',
      'Pour 24 sachets de cacahuètes, le client choisit 6 gaufrettes ou biscuits, et toutes les cacahuètes coûtent 3 % de moins.',
    ],
    parameters: {
      BuyItems: item.peanuts,
      BuyQuantity: 24,
      FreeItems: [item.wafers, item.biscuits],
      FreeQuantity: 6,
      DiscountPer: 0.03,
    },
    rules: { ProAllowDecreaseOutput: 1, ProAllowDisablePromotion: 1 },
  },
  // For whoever pays his invoice in time: see `invoicePromotions.ts`.
  {
    ProID: PAID_IN_TIME.oil,
    template: 'discount',
    name: ['Sunflower oil: 25 back', 'زيت دوار الشمس: استرد 25', 'Huile de tournesol : 25 rendus'],
    parameters: { BuyItems: [item.sunflowerOil], BuyValue: 400, DiscountPer: 0.05 },
    rules: withPayment,
  },
  {
    ProID: PAID_IN_TIME.juice,
    template: 'freeGoods',
    name: [
      'Orange juice: more of it, or sweets',
      'عصير برتقال: المزيد منه أو حلويات',
      "Jus d'orange : encore plus, ou des douceurs",
    ],
    parameters: { BuyItems: item.orangeJuice, BuyQuantity: 24, FreeItems: [1032], FreeQuantity: 1 },
    rules: withPayment,
  },
  {
    ProID: PAID_IN_TIME.tomatoes,
    template: 'freeGoods',
    name: [
      'Tomato paste: money back and tins',
      'معجون طماطم: استرداد نقدي ومعلبات',
      'Concentré de tomate : remise et boîtes',
    ],
    parameters: {
      BuyItems: item.tomatoPaste,
      BuyQuantity: 24,
      FreeItems: [item.sweetCorn],
      FreeQuantity: 1,
    },
    rules: withPayment,
  },
];

/**
 * In the order of the list, and with those that are earned by paying. The same order decides what
 * `promotionWith` finds: sunflower oil, 5011, is asked for by 12, 13 and 17, and the answer is 12.
 * A promotion put in front of another for the same item takes its place there.
 */
export const promotionIds = promotions.map(({ ProID }) => ProID);

/** The first promotion that asks for an item. */
export const promotionWith = (ItemID: number): number | undefined =>
  promotions.find(({ parameters }) => (parameters.BuyItems as number[]).includes(ItemID))?.ProID;

/**
 * Builds the row for the table and also the copy that an order keeps. Since both come from here,
 * they are alike as long as they are made with the same days. Those only set the period in which
 * the promotion is active. Where `about` is missing, the name takes its place before anything is
 * encoded.
 */
function toRow(
  { ProID, template, name, about = name, parameters, rules }: DemoPromotion,
  days: Days,
): Filled<PromotionRow> {
  // The full description is stored as Base64 of its UTF-8 bytes, unlike the short one, which stays
  // plain text: 'Tea' would become 'VGVh'. Each language is encoded by itself, so order and number
  // of the texts stay as they were. That is what makes the cast back to Names hold, which the
  // compiler cannot see, because `map` returns a plain array of strings.
  const packed = about.map((text) => Buffer.from(text).toString('base64')) as unknown as Names;
  // The padded number fills the last twelve digits of the GUID, so promotion 7 ends in
  // 000000000007 and gets the same GUID on every run. The parameters become a list of names and
  // values that is turned into JSON once, as a whole: a value such as 12 or [1032] stands in it as
  // it is, not as a text within the text. The rules are spread last because they have to win over
  // the defaults. Above them, they would be overwritten and each promotion would behave like the
  // next.
  return {
    ProID,
    ProGuid: `00000000-0000-4000-8000-${String(ProID).padStart(12, '0')}`,
    ProTemplateID: templates[template].ProTemplateID,
    ProJsonData: JSON.stringify({
      ParametersList: Object.entries(parameters).map(([Name, ValueJsonData]) => ({ Name, ValueJsonData })),
    }),
    ...inLan('ProDesc', name),
    ...inLan('ProFullDesc', packed),
    ProIsActive: 1,
    ProActiveFromDate: days.at(-20),
    ProActiveToDate: days.at(40),
    ProApplyExecutionLimit: 0,
    ProExecutionLimitPerCustomer: 0,
    ProApplyInOrder: 1,
    ProApplyDeliveryDateInOrder: 0,
    OrderDeliveryDateDaysTolerance: 0,
    ProApplyInInvoice: 1,
    ProApplyInCashInvoice: 1,
    ProApplyInCreditInvoice: 1,
    ProApplyInReturn: 0,
    ProIsApplicableByDefault: 1,
    ProAllowDecreaseOutput: 0,
    ProAllowDisablePromotion: 0,
    ProApplyDiscountAsCreditNote: 0,
    MaxBonusQty: -1,
    MaxValue: -1,
    MaxBonusAndValue: -1,
    RestrictionPeriod: 0,
    ProIsForAllCustomers: 1,
    ...rules,
  };
}

/** As an order keeps it that was promised it. */
export const promotionRow = (id: number, days: Days): Filled<PromotionRow> =>
  toRow(promotions.find(({ ProID }) => ProID === id)!, days);

/**
 * A group has no row of its own: each member repeats its id, mode and name. So the rice group
 * becomes two rows, for 10 and 11, that differ only in ProID. The numbers are not checked against
 * the promotions above. Mode 1 is used where only the first one earned is given, mode 2 where the
 * salesman picks.
 */
const group = (GroupID: number, PromotionGroupModeID: number, name: Names, ids: number[]) =>
  ids.map((ProID) => ({ GroupID, PromotionGroupModeID, ...inLan('GroupDesc', name), ProID }));

/**
 * The programs are looked up next to this module, not in the working directory, and are read anew
 * whenever the data is built. Promotion 14 is limited on three levels: 60 for the company, 24 for
 * the malls and 6 for the first customer. Of the 60, 42 are gone, so 18 remain, enough for three
 * more gifts of 6 and less than the malls' own limit. The period of what was issued runs from day
 * -6 to day 1, which are the seven days of its RestrictionPeriod.
 */
export default demo(({ days }) => [
  rows(
    bfrdProTemplate,
    Object.entries(templates).map(([name, template]) => ({
      ...template,
      ProJSTemplate: readFileSync(new URL(`../templates/${name}.js`, import.meta.url), 'utf8'),
    })),
  ),
  rows(
    bfrdPromotion,
    promotions.map((promotion) => toRow(promotion, days)),
  ),
  rows(bfrdPromotionGroup, [
    ...group(1, 1, ['Rice', 'أرز', 'Riz'], [10, 11]),
    ...group(2, 2, ['Sunflower oil', 'زيت دوار الشمس', 'Huile de tournesol'], [12, 13]),
  ]),
  rows(bfrdPromotionCustomerGroup, [
    { ProID: 14, CustomerGroupID: MALLS, MaxBonusQty: 24, MaxValue: -1, MaxBonusAndValue: -1 },
  ]),
  // The first customer gets it too, but less.
  rows(bfrdPromotionCustomer, [
    { ProID: 14, CustomerID: everyCustomer[0]!, MaxBonusQty: 6, MaxValue: -1, MaxBonusAndValue: -1 },
  ]),
  // This week most of it is gone already.
  rows(bfrdProOwnerIssuedBonus, [
    {
      ProID: 14,
      FromDate: days.at(-6),
      ToDate: days.at(1),
      TotalBonusQty: 42,
      TotalValue: 0,
      TotalBonusAndValue: 588,
    },
  ]),
  rows(bfrdProCustomerIssuedBonus, []),
  rows(bfrdProCustomerGroupIssuedBonus, []),
  rows(bfrdPromotionExecutionCount, []),
  rows(bfrdAccumulatedPeriodPromotion, []),
  rows(bfrdInvoicePromotionDefinitionHistory, []),
  rows(bfrdInvoicePromotionOutputHistory, []),
  rows(bfrdInvoicePromotionPointHistory, []),
]);
