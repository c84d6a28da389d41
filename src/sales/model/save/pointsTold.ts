/** The points that a customer gets with a sale, and those that go back with what he returns: he may ask before it is saved. */
import type { App } from '../../../app.ts';
import { type Text, texts } from '../../../base/texts.ts';
import type { NumberedVoucher } from '../../../core/numbering/numbering.ts';
import { pointText } from '../../../core/product/loyalty.ts';
import { round } from '../../../core/utils/numbers.ts';
import type { PointOutput } from '../../../data/tables/promotions.ts';
import type { Draft } from './saveVoucher.ts';

const names = texts({
  gained: ['Points earned', 'النقاط المكتسبة', 'Points gagnés'],
  lost: ['Points taken back', 'النقاط المستردة', 'Points repris'],
});

/** The value of `InvoiceClassDiscountMode` with which returns leave the points as they are. */
const KEEPS_POINTS = 6;

/** A line for each, or nothing. */
export function pointsTold({ core, tolka, utils }: App, { rows, stamp }: Draft): string {
  const points = (rows.bfruPromotionLoyaltyProgramPointOutput ?? []) as PointOutput[];
  const { invoice, return: returned } = stamp.numbers;
  const keeps = tolka.getSetting('InvoiceClassDiscountMode', 0) === KEEPS_POINTS;
  const lineOf = (name: Text, vou: NumberedVoucher | undefined): string => {
    const own = points.filter(({ DocumentTypeID }) => DocumentTypeID === vou?.VouTypeID);
    const quantity = round(
      own.reduce((sum, { PointQty }) => sum + PointQty, 0),
      6,
    );
    return quantity > 0 ? `${core.getText(name)}: ${pointText(utils, quantity)}<br>` : '';
  };
  return lineOf(names.lost, keeps ? undefined : returned) + lineOf(names.gained, invoice);
}
