/*
 * Saves one loyal visitor of a promoter activity who chooses between one and three pieces of a
 * single product. The choice is made first, then the serials and a picture are entered, and
 * saveVisitor stores the whole.
 */
import type { PromotedItem } from '../../../src/data/tables/promoterActivity.ts';
import { saveVisitor } from '../../../src/surveys/promoter-activity/saveVisitor.ts';
import {
  newVisitor,
  type OfferedActivity,
  VisitorState,
  VisitorSurvey,
} from '../../../src/surveys/promoter-activity/VisitorSurvey.ts';
import { documentKind } from '../documentKind.ts';

const product = { ItemID: 1 } as PromotedItem;
const activity = {
  PromoterActivityID: 1,
  PromoterActivityItemSerialModeID: 2,
  PromoterActivityPictureModeID: 2,
  items: { own: [product], other: [], gift: [] } as OfferedActivity['items'],
} as OfferedActivity;

/** Somebody who takes a product, with its serials and a picture. */
export default documentKind((app, random) => {
  const visitor = new VisitorSurvey(activity, newVisitor(VisitorState.loyal));
  // Random UUIDs keep the serials different from those of earlier visitors.
  const serials = Array.from({ length: 1 + random.below(3) }, () => crypto.randomUUID());
  // The quantity is taken from the serials themselves, so two serials mean two pieces and the
  // numbers cannot drift apart.
  visitor.choose('own', { [product.ItemID]: serials.length });
  const picture = { PictureID: crypto.randomUUID(), PictureTakeTime: '20260302080000000' };
  visitor.enter({ serials: { [product.ItemID]: serials }, pictures: [picture] });
  return saveVisitor(app, visitor);
});
