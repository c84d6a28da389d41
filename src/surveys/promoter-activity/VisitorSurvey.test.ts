/*
 * Checks the rules of a visitor's survey without a screen or a database. One activity and one
 * fully told person serve as the base, and `ofState` lays the differences of each case over them.
 * The cases then look at the first thing missing, at how a proof hangs on its number, at the
 * limits of the product lists, and at the rows that are handed on.
 */
import { expect, test } from 'vitest';
import type { PromotedItem } from '../../data/tables/promoterActivity.ts';
import {
  newVisitor,
  type OfferedActivity,
  type Visitor,
  VisitorState,
  VisitorSurvey,
} from './VisitorSurvey.ts';

const { loyal, refuses, stays, switches } = VisitorState;
const item = (ItemID: number) => ({ ItemID }) as PromotedItem;
/**
 * Gifts, pictures and serials are not demanded here, as their modes are left out; a case adds them
 * through `rules`. Verification mode 2 does ask for a code.
 */
const activity = {
  MaximumItemCount: 2,
  MaximumCompetitorItemCount: 2,
  MaximumGiftItemCount: 1,
  ExecutionCountLimit: 3,
  PromoterActivityMobileNumberVerificationModeID: 2,
  items: { own: [item(1), item(2)], other: [item(1)], gift: [item(1), item(2)] } as OfferedActivity['items'],
} as OfferedActivity;

/**
 * Sent but not proved. Two earlier surveys are one below the limit of 3.
 */
const check = { number: '0501', requestId: 'r', sentAt: 1, earlier: 2 };
/**
 * The number is typed with Arabic digits and a space on purpose: it has to come out as `0501` to
 * match the check.
 */
const person = {
  NationalityID: 1,
  AgeRangeID: 1,
  VisitorMobile: '٠٥٠ 1',
  VisitorName: 'Ali',
  check: { ...check, isProved: true } as const,
};
/**
 * Both spreads are shallow, so a case that changes `products` or `items` must give all three
 * lists.
 */
const ofState = (state: number, entered: Partial<Visitor> = {}, rules: Partial<OfferedActivity> = {}) =>
  new VisitorSurvey({ ...activity, ...rules }, { ...newVisitor(state), ...entered });
const products = { own: { 1: 1 }, other: { 1: 1 }, gift: {} };

// Each message is the first unmet demand in the order of `missing()`, so a case has to fill in
// whatever comes before the one it is about. Undefined means that the survey can be saved.
test.each([
  ['nobody', ofState(0), 'PleaseSelectVisitorState'],
  ['who refuses says why', ofState(refuses), 'PleaseSelectRefusalReasonRec'],
  ['and nothing more', ofState(refuses, { ReasonUseACID: 1 }), undefined],
  ['who is loyal has a product', ofState(loyal, person), 'PleaseSelectFromOurProduct'],
  ['but no other', ofState(loyal, { ...person, products: { ...products, other: {} } }), undefined],
  [
    'who changes had another',
    ofState(switches, { ...person, products: { ...products, other: {} } }),
    'PleaseSelectFromOtherProduct',
  ],
  [
    'who stays has no own one, but a reason',
    ofState(stays, { ...person, products: { ...products, own: {} } }),
    'PleaseSelectRefusalReasonRec',
  ],
  ['a state of the company’s own asks who he is', ofState(9), 'PleaseSelectVisitorNationality'],
  [
    'a gift that he has to get',
    ofState(loyal, { ...person, products }, { GiveawayMandatoryModeID: 1 }),
    'PleaseSelectFromGiftProduct',
  ],
  [
    'none, where there are none',
    ofState(
      loyal,
      { ...person, products },
      { GiveawayMandatoryModeID: 1, items: { ...activity.items, gift: [] } },
    ),
    undefined,
  ],
  [
    'a picture',
    ofState(loyal, { ...person, products }, { PromoterActivityPictureModeID: 2 }),
    'mustTackePicture',
  ],
  [
    'one is enough',
    ofState(
      loyal,
      { ...person, products, pictures: [{ PictureID: 'p', PictureTakeTime: '' }] },
      { PromoterActivityPictureModeID: 2 },
    ),
    undefined,
  ],
  [
    'a number that nobody has to prove',
    ofState(
      loyal,
      { ...person, products, check: undefined },
      { PromoterActivityMobileNumberVerificationModeID: 1 },
    ),
    undefined,
  ],
])('what is missing: %s', (_, visitor, message) => expect(visitor.missing()?.message).toBe(message));

test('a proof, the surveys and the name of a number are good for this number alone', () => {
  const visitor = ofState(loyal, {
    ...person,
    products,
    VisitorName: null,
    check: { ...check, name: 'Known' },
  });
  // `missing()` does not compare codes: fewer than four characters are unfinished, and four
  // without a proof are wrong. The name is not missed, because the one from the check counts
  // already.
  expect([
    visitor.missing()?.message,
    visitor.missing({ code: '12' })?.message,
    visitor.missing({ code: '1235' })?.message,
  ]).toEqual(['PleaseFillOtp', 'PleaseFillOtp', 'OTPInvalid']);
  // Nobody reads the name before he has proved who he is.
  expect(visitor.entered.VisitorName).toBeNull();
  visitor.prove();
  expect(visitor.missing()).toBeUndefined();
  // The check is for `0501`, so `0502` is unproved. Without a check `here` counts, and 3 reaches
  // the limit; that demand comes before the one for the code.
  visitor.enter({ VisitorMobile: '0502' });
  expect([visitor.missing()?.message, visitor.missing({ here: 3 })?.message]).toEqual([
    'PleaseValidateMobileNumber',
    'VisitorMobileHasExecutedManyTimes',
  ]);
  // The check was kept all along, so the old number is proved again at once.
  visitor.enter({ VisitorMobile: '0501' });
  expect(visitor.missing()).toBeUndefined();
});

test('a tap is one piece, as long as there may be more; a single gift changes places', () => {
  const visitor = ofState(loyal);
  visitor.choose('own', { 1: 2 });
  // Two pieces of product 1 fill the limit of 2. The next tap, on product 1 itself, removes both
  // pieces.
  expect(visitor.toggle('own', item(2))).toBe(false);
  visitor.toggle('own', item(1));
  visitor.toggle('gift', item(1));
  visitor.toggle('gift', item(2));
  expect(visitor.entered.products).toEqual({ own: {}, other: {}, gift: { 2: 1 } });
});

test('the company gets nothing that the visitor did not have to be asked', () => {
  // All of it was entered, but a refusal asks neither for the person nor for products.
  const { items, survey } = ofState(refuses, { ...person, products, ReasonUseACID: 4 }).rows;
  expect(items).toEqual([]);
  expect(JSON.stringify(survey)).not.toMatch(/Ali|0501|Nationality|IsSmoker/);
  // The own product is entered too, yet `stays` asks only for the other list, so one item is left.
  expect(ofState(stays, { ...person, products }).rows).toMatchObject({
    survey: { VisitorMobile: '0501', VisitorName: 'Ali', VerificationStatus: 1, OtpRequestID: 'r' },
    items: [{ ItemStoreID: 1, ItemID: 1, ItemQty: 1 }],
  });
});

test('more serials than pieces are too many, fewer are not', () => {
  const withSerials = (own: Record<number, number>) =>
    ofState(
      loyal,
      { ...person, products: { ...products, own }, serials: { 1: ['a', 'A'], 2: ['b'] } },
      { PromoterActivityItemSerialModeID: 2 },
    );
  // Two serials for one piece are refused, and the product is named.
  expect(withSerials({ 1: 1 }).missing()).toMatchObject({
    message: 'SerialExceedItemQty',
    item: { ItemID: 1 },
  });
  const visitor = withSerials({ 1: 3 });
  expect(visitor.missing()).toBeUndefined();
  // The serial of product 2 is dropped, since no piece of it is noted.
  expect(visitor.rows.serials.map(({ ItemBatch }) => ItemBatch)).toEqual(['a', 'A']);
});
