/** The company's people in the field. Each of their devices belongs to one of them, its owner. */
import { bfrdCompany, bfrdOwner, bfrdOwnerPrinter, bfrdOwnerVan } from '../../src/data/tables/owner.ts';
import { inLan, type Names, rows } from '../data.ts';
import { demo } from './demo.ts';
import { STORE } from './stores.ts';

export const COMPANY_ID = 1;
const BRANCH_ID = 1;

const VAN_SALESMAN = 1;
const MERCHANDISER = 5;

const person = (OwnerID: number, OwnerTypeID: number, names: Names) => ({
  OwnerID,
  OwnerTypeID,
  ...inLan('OwnerDesc', names),
});
export type Person = ReturnType<typeof person>;

/** All of them, by their numbers. */
export const staff = {
  sami: person(101, VAN_SALESMAN, ['Sami Haddad', 'سامي حداد', 'Sami Haddad']),
  maya: person(102, MERCHANDISER, ['Maya Karam', 'مايا كرم', 'Maya Karam']),
  huda: person(103, 4, ['Huda Nasser', 'هدى ناصر', 'Houda Nasser']),
  walid: person(104, 7, ['Walid Amin', 'وليد أمين', 'Walid Amine']),
  carla: person(105, 8, ['Carla Saad', 'كارلا سعد', 'Carla Saad']),
  omar: person(106, VAN_SALESMAN, ['Omar Khalil', 'عمر خليل', 'Omar Khalil']),
  youssef: person(107, VAN_SALESMAN, ['Youssef Amer', 'يوسف عامر', 'Youssef Amer']),
  tariq: person(108, VAN_SALESMAN, ['Tariq Salem', 'طارق سالم', 'Tariq Salem']),
  nadia: person(109, 9, ['Nadia Farah', 'نادية فرح', 'Nadia Farah']),
  rami: person(111, VAN_SALESMAN, ['Rami Khoury', 'رامي خوري', 'Rami Khoury']),
  lina: person(121, MERCHANDISER, ['Lina Aoun', 'لينا عون', 'Lina Aoun']),
  ramiSaab: person(122, MERCHANDISER, ['Rami Saab', 'رامي صعب', 'Rami Saab']),
  nour: person(123, MERCHANDISER, ['Nour Aziz', 'نور عزيز', 'Nour Aziz']),
};

/** Whose work can be tried: each of them has a device. */
export const owners = {
  salesman: staff.sami,
  merchandiser: staff.maya,
  supervisor: staff.huda,
  storekeeper: staff.walid,
  cashier: staff.carla,
  /** Another van salesman, for what takes two. */
  colleague: staff.omar,
  /** She checks salesmen, their vans and their customers. */
  surveyor: staff.nadia,
};
export type Role = keyof typeof owners;

export const roleOfOwner = (ownerId: number): Role | undefined =>
  (Object.keys(owners) as Role[]).find((role) => owners[role].OwnerID === ownerId);

/** Decides about the supervisor. She has no phone here, and answers all the same. */
export const manager = person(100, 0, ['Salma Rahal', 'سلمى رحال', 'Salma Rahal']);
const superiorOf = (role: Role): Person => (role === 'supervisor' ? manager : owners.supervisor);

/** Whom the supervisor leads. */
export const team = [
  staff.sami,
  staff.maya,
  staff.walid,
  staff.carla,
  staff.omar,
  staff.youssef,
  staff.tariq,
];
/** Those of them who have a van. */
export const salesmen = team.filter(({ OwnerTypeID }) => OwnerTypeID === VAN_SALESMAN);

/** For columns that call him otherwise: `inLan('ToOwnerDesc', nameOf(staff.omar))`. */
export const nameOf = ({ OwnerDescLan1, OwnerDescLan2, OwnerDescLan3 }: Person): Names => [
  OwnerDescLan1,
  OwnerDescLan2,
  OwnerDescLan3,
];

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
      SupervisorID: superiorOf(role).OwnerID,
      ...inLan('SupervisorName', nameOf(superiorOf(role))),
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
