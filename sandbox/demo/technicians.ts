/** Technicians who work for customers, collect points, and get cash or gifts for them out of the salesmen's boxes. */
import { bfrdOwnerFoilCashBox } from '../../src/data/tables/giveaways.ts';
import { bfrdCustomerUser, bfrdFoilStaffType, bfrdUserToken } from '../../src/data/tables/loyalty.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { inLan, rows, setting } from '../data.ts';
import { customerOnRoute } from './customers.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';
import { loyaltyId, owners, type Role } from './owners.ts';

/** Where the loyalty service stands, beside the company. */
export const LOYALTY = '/loyalty';

/** On today's route. */
export const TECHNICIANS_PLACE = 9;
export const CASH_BOX = 300;

/** Pay technicians. */
export const PAYERS: readonly Role[] = ['salesman', 'colleague'];

/** Lets a salesman into the loyalty service. */
export const tokenOf = (role: Role): string => `token-of-${owners[role].OwnerID}`;

export const technicians = [
  {
    id: 1,
    guid: loyaltyId(901),
    mobile: '966551110001',
    name: ['Jamil Tannous', 'جميل طنوس', 'Jamil Tannous'],
  },
  { id: 2, guid: loyaltyId(902), mobile: '966551110002', name: ['Samir Fares', 'سمير فارس', 'Samir Fares'] },
] as const;

/** He is known to the loyalty service, but works elsewhere. */
export const stranger = {
  guid: loyaltyId(903),
  mobile: '966551110003',
  name: ['Rami Saleh', 'رامي صالح', 'Rami Saleh'],
  company: 'Desert Rose Trading',
} as const;

export const theirCustomer = (days: Days): number => customerOnRoute(days, TECHNICIANS_PLACE);

export default demo(({ days, role }) => [
  rows(bfrdSetting, [
    setting('FoilServiceURL', `${LOYALTY}/`),
    setting('AllowRedemptionRequestCancellation', 1),
  ]),
  rows(bfrdFoilStaffType, [
    { FoilStaffTypeID: 1, ...inLan('FoilStaffDesc', ['Fitter', 'فني تركيب', 'Installateur']) },
    { FoilStaffTypeID: 2, ...inLan('FoilStaffDesc', ['Repairer', 'فني صيانة', 'Réparateur']) },
  ]),
  rows(
    bfrdCustomerUser,
    technicians.map(({ guid: ReferenceUserID, id, mobile, name }) => ({
      CustomerUserID: id,
      ...inLan('CustomerUserName', name),
      UserID: id,
      ...inLan('UserName', name),
      UserMobileNumber: mobile,
      UserIsHold: 0 as const,
      FoilStaffTypeID: 1,
      ReferenceUserID,
      CustomerID: theirCustomer(days),
      // Counted by what they have collected since.
      NoOfRedeemedCoupons: 0,
    })),
  ),
  ...(PAYERS.includes(role)
    ? [
        rows(bfrdUserToken, [{ UserID: owners[role].OwnerID, Token: tokenOf(role) }]),
        rows(bfrdOwnerFoilCashBox, [{ FoilCashBoxValue: CASH_BOX }]),
      ]
    : []),
]);
