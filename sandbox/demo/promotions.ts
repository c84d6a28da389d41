/** A promotion for each thing that promotions can give, and for each rule about them. Their programs are in `../templates/`. */
import { readFileSync } from 'node:fs';
import {
  bfrdPromotion,
  bfrdPromotionCustomer,
  bfrdPromotionCustomerGroup,
  bfrdPromotionGroup,
  bfrdProTemplate,
  type PromotionRow,
} from '../../src/data/tables/promotions.ts';
import { type Filled, inLan, rows } from '../data.ts';
import { UNIT } from './catalogue.ts';
import { MALLS } from './customerItems.ts';
import { everyCustomer } from './customers.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';
import { PROGRAMMES } from './loyaltyProgrammes.ts';

type Names = Parameters<typeof inLan>[1];

const templates = {
  freeGoods: { ProTemplateID: 1, ProTemplateDesc: 'Free goods' },
  discount: { ProTemplateID: 2, ProTemplateDesc: 'Discount' },
  points: { ProTemplateID: 3, ProTemplateDesc: 'Points' },
};

interface DemoPromotion {
  ProID: number;
  template: keyof typeof templates;
  name: Names;
  parameters: Record<string, unknown>;
  rules?: Partial<PromotionRow>;
}

const item = {
  orangeJuice: [1031, 1032],
  mangoNectar: [1041, 1042],
  freshMilk: 2011,
  yoghurt: 2051,
  basmatiRice: [3011, 3012],
  tuna: [4011, 4012],
  sunflowerOil: 5011,
  cornOil: 5021,
  tea: [6011, 6012, 6013],
  chocolate: [7051, 7052],
  dateBiscuits: 7031,
  cocoaSachet: 13031,
};

const promotions: DemoPromotion[] = [
  {
    ProID: 1,
    template: 'freeGoods',
    name: ['Juice: 4 boxes + 1', 'عصير: 4 علب + 1', 'Jus : 4 boîtes + 1'],
    parameters: {
      BuyItems: item.orangeJuice,
      BuyQuantity: 24,
      FreeItems: [item.orangeJuice[0]],
      FreeQuantity: 6,
    },
    rules: { ProApplyInReturn: 1, ProAllowDecreaseOutput: 1, ProAllowDisablePromotion: 1 },
  },
  {
    ProID: 2,
    template: 'freeGoods',
    name: [
      'Chocolate: 10 free for a box',
      'شوكولاتة: 10 مجانًا مع كل علبة',
      'Chocolat : 10 offerts par boîte',
    ],
    parameters: {
      BuyItems: item.chocolate,
      BuyQuantity: 24,
      FreeItems: [...item.chocolate, item.dateBiscuits],
      FreeQuantity: 10,
    },
    rules: { ProAllowDecreaseOutput: 1 },
  },
  {
    ProID: 3,
    template: 'discount',
    name: ['Tea: 5 % from 100 on', 'شاي: خصم 5% ابتداءً من 100', 'Thé : 5 % dès 100'],
    parameters: { BuyItems: item.tea, BuyValue: 100, DiscountPer: 0.05 },
    rules: { ProAllowDecreaseOutput: 1, ProAllowDisablePromotion: 1 },
  },
  {
    ProID: 4,
    template: 'points',
    name: ['A point for every 10', 'نقطة مع كل 10', 'Un point tous les 10'],
    parameters: {
      OutputLoyaltyProgramID: PROGRAMMES.palm,
      ProOutType: 'LoyaltyPoint',
      BuyValue: 10,
      Points: 1,
    },
  },
  {
    ProID: 5,
    template: 'points',
    name: [
      '50 points for 200, twice a month',
      '50 نقطة مع كل 200، مرتين في الشهر',
      '50 points pour 200, deux fois par mois',
    ],
    parameters: {
      OutputLoyaltyProgramID: PROGRAMMES.palm,
      ProOutType: 'LoyaltyPoint',
      BuyValue: 200,
      Points: 50,
      MaxTimes: 2,
    },
    rules: { AccumulatedPeriodID: 1, AccumulatedPeriodModeID: 3 },
  },
  {
    ProID: 6,
    template: 'freeGoods',
    name: [
      'Yoghurt: 2 of the older batch',
      'زبادي: حبتان من التشغيلة الأقدم',
      'Yaourt : 2 du lot le plus ancien',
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
      'Fresh milk: 1 free, old or new',
      'حليب طازج: حبة مجانًا من أي تشغيلة',
      'Lait frais : 1 offert, au choix du lot',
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
    parameters: { BuyItems: item.tuna, BuyValue: 50, DiscountPer: 0.03 },
    rules: { ProApplyDiscountAsCreditNote: 1, ProApplyInOrder: 0 },
  },
  {
    ProID: 9,
    template: 'freeGoods',
    name: [
      'Nectar: try a cocoa sachet, once',
      'نكتار: كيس كاكاو للتجربة، مرة واحدة',
      'Nectar : un sachet de cacao, une fois',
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
    name: ['Rice: 1 free for 12', 'أرز: 1 مجانًا مع كل 12', 'Riz : 1 offert pour 12'],
    parameters: {
      BuyItems: item.basmatiRice,
      BuyQuantity: 12,
      FreeItems: [item.basmatiRice[0]],
      FreeQuantity: 1,
    },
  },
  {
    ProID: 11,
    template: 'discount',
    name: ['Rice: 2 % from 40 on', 'أرز: خصم 2% ابتداءً من 40', 'Riz : 2 % dès 40'],
    parameters: { BuyItems: item.basmatiRice, BuyValue: 40, DiscountPer: 0.02 },
  },
  // The salesman picks one of the two.
  {
    ProID: 12,
    template: 'freeGoods',
    name: ['Oil: a bottle of corn oil', 'زيت: زجاجة زيت ذرة', "Huile : une bouteille d'huile de maïs"],
    parameters: { BuyItems: [item.sunflowerOil], BuyQuantity: 6, FreeItems: [item.cornOil], FreeQuantity: 1 },
  },
  {
    ProID: 13,
    template: 'discount',
    name: ['Oil: 4 % off', 'زيت: خصم 4%', 'Huile : 4 % de remise'],
    parameters: { BuyItems: [item.sunflowerOil], BuyValue: 60, DiscountPer: 0.04 },
  },
  // No more than the company has to give.
  {
    ProID: 14,
    template: 'freeGoods',
    name: [
      'Corn oil for malls: 1 box a week',
      'زيت ذرة للمولات: علبة كل أسبوع',
      'Huile de maïs, malls : 1 carton par semaine',
    ],
    parameters: {
      BuyItems: [item.cornOil],
      BuyQuantity: 12,
      FreeItems: [item.cornOil],
      FreeQuantity: 6,
      OutputPackingUnit: UNIT.carton,
    },
    rules: { ProIsForAllCustomers: 0, MaxBonusQty: 60, RestrictionPeriod: 7 },
  },
];

function toRow(
  { ProID, template, name, parameters, rules }: DemoPromotion,
  days: Days,
): Filled<PromotionRow> {
  const packed = name.map((text) => Buffer.from(text).toString('base64')) as unknown as Names;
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

const group = (GroupID: number, PromotionGroupModeID: number, name: Names, ids: number[]) =>
  ids.map((ProID) => ({ GroupID, PromotionGroupModeID, ...inLan('GroupDesc', name), ProID }));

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
]);
