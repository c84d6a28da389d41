/** The company's people in the field. Each of their devices belongs to one of them, its owner. */
import { bfrdCompany, bfrdOwner, bfrdOwnerPrinter, bfrdOwnerVan } from '../../src/data/tables/owner.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';
import { STORE } from './stores.ts';

export const COMPANY_ID = 1;
const BRANCH_ID = 1;

export const owners = {
  salesman: {
    OwnerID: 101,
    OwnerTypeID: 1,
    ...inLan('OwnerDesc', ['Sami Haddad', 'سامي حداد', 'Sami Haddad']),
  },
  merchandiser: {
    OwnerID: 102,
    OwnerTypeID: 5,
    ...inLan('OwnerDesc', ['Maya Karam', 'مايا كرم', 'Maya Karam']),
  },
  supervisor: {
    OwnerID: 103,
    OwnerTypeID: 4,
    ...inLan('OwnerDesc', ['Huda Nasser', 'هدى ناصر', 'Houda Nasser']),
  },
  storekeeper: {
    OwnerID: 104,
    OwnerTypeID: 7,
    ...inLan('OwnerDesc', ['Walid Amin', 'وليد أمين', 'Walid Amine']),
  },
  cashier: { OwnerID: 105, OwnerTypeID: 8, ...inLan('OwnerDesc', ['Carla Saad', 'كارلا سعد', 'Carla Saad']) },
  /** Another van salesman, for what takes two. */
  colleague: {
    OwnerID: 106,
    OwnerTypeID: 1,
    ...inLan('OwnerDesc', ['Omar Khalil', 'عمر خليل', 'Omar Khalil']),
  },
  /** She checks salesmen, their vans and their customers. */
  surveyor: {
    OwnerID: 109,
    OwnerTypeID: 9,
    ...inLan('OwnerDesc', ['Nadia Farah', 'نادية فرح', 'Nadia Farah']),
  },
} as const;
export type Role = keyof typeof owners;

/** What the loyalty service of the technicians names people by. */
export const loyaltyId = (number: number): string =>
  `7c1e0000-0000-4000-8000-${String(number).padStart(12, '0')}`;

/** The customer that buys what the salesman's van lacks after a count: he himself, in the company's books. */
export const SALESMAN_ACCOUNT = 159;
/** The company's own shop, where the cashier sells to whoever comes in. It has no tax number: people do not wait for the tax authority. */
export const COUNTER_ACCOUNT = 160;

const LOGO =
  'data:image/svg+xml,' +
  encodeURIComponent(
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48"><rect width="48" height="48" rx="10" fill="#0f766e"/>' +
      '<path d="M12 30c0-9 6-15 12-18 6 3 12 9 12 18a12 6 0 0 1-24 0z" fill="#fff"/></svg>',
  );

export default demo(({ role }) => [
  rows(bfrdCompany, [
    {
      CompanyID: COMPANY_ID,
      ...inLan('CompanyDesc', ['Green Valley Foods', 'أغذية الوادي الأخضر', 'Aliments Vallée Verte']),
      CompanyLogo: LOGO,
      TaxNo: '300000000000003',
      CompanyTel: '+966 11 000 0000',
      BranchID: BRANCH_ID,
      ...inLan('BranchDesc', ['Riyadh branch', 'فرع الرياض', 'Agence de Riyad']),
      BranchAddress1: 'Industrial City 2, Riyadh',
      BranchLatitude: 24.5526,
      BranchLongitude: 46.8531,
    },
  ]),
  rows(bfrdOwner, [
    {
      ...owners[role],
      OwnerRefNo: `GV-${owners[role].OwnerID}`,
      SupervisorID: owners.supervisor.OwnerID,
      ...inLan('SupervisorName', ['Huda Nasser', 'هدى ناصر', 'Houda Nasser']),
      OwnerIsActive: 1,
      BranchID: BRANCH_ID,
      DefaultPrinterID: 1,
      StoreID: STORE.van,
      OwnerDefaultLoadWHID: STORE.main,
      AllowOnlineInvoice: 0,
      BindedCustomerID: role === 'salesman' ? SALESMAN_ACCOUNT : -1,
      OwnerMaxStockVal: 300_000,
      OwnerPendingSRVal: 0,
      PendingUnloadSRCount: 0,
      OwnerCreditLimitValue: 90_000,
      OwnerComprehensiveCreditLimitValue: 50_000,
      OwnerACKey: owners[role].OwnerID,
      UserACKey: owners[role].OwnerID,
      ReferenceUserID: loyaltyId(owners[role].OwnerID),
    },
  ]),
  rows(bfrdOwnerVan, [
    {
      VanID: 7,
      VanNumber: 'RYD 4821',
      ...inLan('VanDesc', ['Van 7', 'شاحنة 7', 'Véhicule 7']),
      VanBarcode: 'VAN-7',
      IsDefaultVan: 1,
      VanSpeedMeter: 12_000,
    },
    {
      VanID: 12,
      VanNumber: 'RYD 5530',
      ...inLan('VanDesc', ['Van 12 (spare)', 'شاحنة 12 (احتياط)', 'Véhicule 12 (réserve)']),
      VanBarcode: 'VAN-12',
      IsDefaultVan: 0,
      VanSpeedMeter: 91_744,
    },
  ]),
  rows(bfrdOwnerPrinter, [
    {
      PrinterID: 1,
      ...inLan('PrinterDesc', ['Van printer', 'طابعة الشاحنة', 'Imprimante du véhicule']),
      PrinterClassName: 'NativePrinter',
      // Its pages are measured in hundredths of an inch.
      PrinterDotPerInch: 100,
    },
    {
      PrinterID: 2,
      ...inLan('PrinterDesc', ['Belt printer', 'طابعة الحزام', 'Imprimante de ceinture']),
      PrinterClassName: 'EpsonEP2',
      PrinterBTAddress: '001B350C4A77',
      PrinterPinCode: '0000',
      PrinterSerialNo: 'EP2-20117',
      PrinterDotPerInch: 203,
    },
  ]),
]);
