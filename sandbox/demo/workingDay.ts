/** How the day goes besides the visits: breaks, its end, and what a salesman may do with customers. */
import { bfrdReasonUseAC } from '../../src/data/tables/accessCards.ts';
import { bfrdToOwner } from '../../src/data/tables/owner.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import {
  bfrdOwnerWorkingDay,
  bfrdOwnerWorkingDayCashPaymentCounted,
  bfrdOwnerWorkingDayNonCashPaymentCounted,
} from '../../src/data/tables/workingDay.ts';
import { inLan, rows, setting } from '../data.ts';
import { demo } from './demo.ts';
import { nameOf, staff } from './owners.ts';

/** Typed in when a break starts and ends, and when the journey ends with a replenishment of the van. */
export const dayCodes = { breakStart: '55', breakEnd: '66', replenishment: '4300' };

const HOUR = 3_600;

/** The access-card operation under which reasons for customers who were not visited are kept. */
const UNVISITED = 19;

const reason = (ReasonUseACID: number, names: Parameters<typeof inLan>[1]) => ({
  ReasonUseACID,
  ACTransID: UNVISITED,
  ...inLan('ReasonUseACDesc', names),
});

/** Whose customers may be visited, and whose vans may take or give goods. */
export const otherSalesmen = [staff.rami, staff.tariq];

export default demo(() => [
  rows(bfrdOwnerWorkingDay, []),
  rows(bfrdOwnerWorkingDayCashPaymentCounted, []),
  rows(bfrdOwnerWorkingDayNonCashPaymentCounted, []),
  rows(bfrdSetting, [
    setting('LunchBreakPeriodInHrs', 0.5),
    setting('AllowedBreakStartTime', 0),
    setting('AllowedBreakEndTime', 24 * HOUR - 1),
    setting('StartBreakMode', 1),
    setting('EndBreakMode', 1),
    setting('LunchBreakManual', dayCodes.breakStart),
    setting('LunchBreakBarcode', 'BREAK-START'),
    setting('EndLunchBreakManual', dayCodes.breakEnd),
    setting('EndLunchBreakBarcode', 'BREAK-END'),

    setting('EndJourneyBarcode', 'JOURNEY-END'),
    setting('AllowStockReplenishment', 1),
    setting('StartReplenishmentManual', dayCodes.replenishment),
    setting('StartReplenishmentBarcode', 'REPLENISH'),
    setting('UnvisitedReasonMode', 2),

    setting('ChangeCustomerGpsLocation', 3),
    setting('ChangeHHNote', 1),
    setting('HHGeoLevels', 1),
    setting('AllowVisitStandbyCustomers', 1),
    setting('CreditLimitCalculation', 1),
  ]),
  rows(
    bfrdToOwner,
    otherSalesmen.map((owner) => ({ ToOwnerID: owner.OwnerID, ...inLan('ToOwnerDesc', nameOf(owner)) })),
  ),
  rows(bfrdReasonUseAC, [
    reason(1, ['The shop was closed', 'المتجر مغلق', 'Magasin fermé']),
    reason(2, ['The owner was away', 'صاحب المتجر غير موجود', 'Propriétaire absent']),
    reason(3, ['No time left', 'لم يكفِ الوقت', 'Plus de temps']),
    reason(4, ['The van broke down', 'عطل في الشاحنة', 'Panne du véhicule']),
  ]),
]);
