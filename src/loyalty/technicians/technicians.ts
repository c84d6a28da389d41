/** Technicians at the loyalty service, and on this device. */
import type { App } from '../../app.ts';
import { namesFrom } from '../../base/names.ts';
import { loyaltyUser } from '../../core/product/notedPayouts.ts';
import { putTechniciansBack } from '../../core/product/technicians.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { loyaltyTime, UpdateType } from '../../data/sync/loyaltyService.ts';
import { bfruCustomerUser, type StaffType } from '../../data/tables/loyalty.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';

const TYPES = sql<StaffType>`SELECT * FROM bfrdFoilStaffType ORDER BY FoilStaffTypeID`;

export const staffTypes = (tx: Transaction) => tx.getData(TYPES);

/** What is filled in. */
export interface TechnicianValues {
  /** A new technician keeps it until he is saved: whatever answer is lost, he is registered once. */
  ReferenceUserID: string;
  UserID: number | null;
  isNew: boolean;
  name: string;
  /** As people say it. */
  mobile: string;
  UserNumber: string | null;
  FoilStaffTypeID: number | null;
  UserIsHold: 0 | 1;
  CustomerUserPictureId: string | null;
}

/** The group of technicians, and their kind of users. */
const GROUP = '9E26AE65-A1BD-4984-A6E2-5A1A4EC58101';
const KIND = 2;

/** Tells the service of a technician. `isWhole` where it has to know all of him, since he is new there or for this customer. */
export async function sendTechnician(
  app: App,
  values: TechnicianValues,
  MobileNumber: string,
  isWhole: boolean,
): Promise<boolean> {
  const { core, customer, data, sync, tolka } = app;
  const ReferenceCustomerID = core.getIntSetting('VisitCustomerID', 0);
  const read = await data.transaction(async (tx) => ({
    user: await loyaltyUser(tx),
    owner: await tolka.getOwner(tx),
    company: await tolka.getCompany(tx),
    customer: await customer.getCustomer(tx, ReferenceCustomerID),
    type: (await staffTypes(tx)).find(({ FoilStaffTypeID }) => FoilStaffTypeID === values.FoilStaffTypeID),
  }));
  if (!read.user) return false;
  const now = loyaltyTime(core.getDate());
  const row = {
    IsUpdated: 1,
    SystemUserID: values.ReferenceUserID,
    SystemUserName: values.name,
    SystemUserNameLocale: values.name,
    MobileNumber,
    UserName: MobileNumber,
    ReferenceCustomerID,
    IsActive: isWhole ? !values.UserIsHold : 1 - values.UserIsHold,
    SystemUserImageResourceID: values.CustomerUserPictureId,
    ModifiedOn: now,
    ReferenceCompanyInfo: JSON.stringify({
      CompanyID: core.getIntSetting('companyId', 0),
      // Its record holds secrets besides.
      ...namesFrom(read.company, 'CompanyDesc'),
    }),
    ReferenceOwnerInfo: JSON.stringify(namesFrom(read.owner, 'OwnerDesc')),
    ReferenceCustomerInfo: JSON.stringify(read.customer ?? {}),
    ReferenceStaffType: JSON.stringify(read.type ?? {}),
  };
  const whole = {
    SystemUserTypeID: KIND,
    SystemUserGroupID: GROUP,
    EmailAddress: null,
    UserPassword: null,
    ReferenceUserID: null,
    ReferenceCompanyID: core.getIntSetting('companyId', 0),
    ReferenceOwnerID: core.getIntSetting('ownerId', 0),
    ReferenceBranchID: core.getIntSetting('branchId', 0),
    CreatedOn: now,
  };
  return sync.uploadUpdate(read.user.Token, UpdateType.technicians, {
    Security_SystemUser: [isWhole ? { ...row, ...whole } : row],
    Security_AuthenticateToken: [],
  });
}

/** Saves him here, from where the company hears of him. */
export const saveTechnician = (
  app: App,
  values: TechnicianValues,
  UserMobileNumber: string,
  approvals: Approvals,
): Promise<true | undefined> =>
  app.tolka.saveDocument(async (tx, save) => {
    const CustomerID = app.core.getIntSetting('VisitCustomerID', 0);
    const { CustomerUserPictureId, FoilStaffTypeID, name, ReferenceUserID, UserID, UserIsHold, UserNumber } =
      values;
    await save.replace(bfruCustomerUser, [
      {
        ReferenceUserID,
        CustomerID,
        CustomerUserPictureId,
        UserID,
        UserNumber,
        FoilStaffTypeID,
        UserNameLan1: name,
        UserNameLan2: name,
        UserNameLan3: name,
        UserNameLan4: name,
        UserIsHold,
        UserMobileNumber,
        UserLoginPassword: '',
      },
    ]);
    await putTechniciansBack(app, tx);
    await save.demand(app.action.onCreateTechnician(tx, CustomerID, 0, 0, ReferenceUserID));
    await approvals.save(tx);
    return true;
  });
