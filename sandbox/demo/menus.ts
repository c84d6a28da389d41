/** The side menu of each role: what he can do in the company, on the road and at a customer's. */
import { bfrdHHUserMenu, type HHUserMenu } from '../../src/data/tables/menu.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';
import { AGING, type MenuCode, menuEntries } from './menuEntries.ts';
import type { Role } from './owners.ts';
import { users } from './users.ts';

/**
 * A node of the menu tree. The lists below may hold bare codes as a shorthand; by the time
 * levelRows walks them they have all become entries.
 */
interface Entry {
  code: MenuCode;
  /**
   * Its presence makes a folder, even if the list is empty, since levelRows asks only whether it
   * is there. A plain entry has to leave it undefined.
   */
  entries?: Entry[];
  /** Locked until this one of the same level is done. */
  after?: MenuCode;
  /** Where it stands, if not on the main tab. */
  tab?: keyof typeof TABS;
}

/** The values of `MenuType`. */
const TABS = { main: 0, extra: 1, settings: 2 };

/**
 * Bare codes become entries here, while ready ones pass unchanged, so `after` and `extra` can be
 * used inside a folder. The function `entry` stands below but is needed as soon as a folder is
 * built, so folders may only be built after its declaration.
 */
const folder = (code: MenuCode, ...entries: (MenuCode | Entry)[]): Entry => ({
  code,
  entries: entries.map(entry),
});
/**
 * The needed entry has to come earlier in the same level, be it in another folder, because
 * levelRows looks up its number while it walks down the list. With the two swapped there would be
 * no number to find yet.
 */
const after = (needed: MenuCode, code: MenuCode): Entry => ({ code, after: needed });
/**
 * Moves an entry to the extra tab together with everything below it. Each row carries a tab of its
 * own, so marking the folder alone would leave its children on the main tab:
 * extra(folder('orders', 'sales-order')) marks both.
 */
const extra = (of: MenuCode | Entry): Entry => {
  // What remains in `own`, such as `after`, survives the move.
  const { entries, ...own } = entry(of);
  // For a plain entry `entries` stays undefined, so it does not turn into a folder. The tab comes
  // last and replaces one that was set before.
  return { ...own, entries: entries?.map(extra), tab: 'extra' };
};
/**
 * Brings both ways of writing to one shape; an entry that is one already is returned as it is, not
 * copied.
 */
const entry = (of: MenuCode | Entry): Entry => (typeof of === 'string' ? { code: of } : of);

/**
 * The three lists have to be written in this order in each menu, because the level number is taken
 * from their position: company is 1, travelling 2 and customer 3.
 */
type Menu = Record<'company' | 'travelling' | 'customer', (MenuCode | Entry)[]>;

/** What a supervisor decides about the vans of her team. */
const vans = folder(
  'stock',
  'store-autoload',
  'store-autounload',
  'store-sentbackautoload',
  'store-sentbackautounload',
  'store-loadunload',
  'store-teamvanstock',
);

/**
 * Spread at the start of the travelling lists, so these three keep the places 1 to 3 there. The
 * roles that do not travel have an empty list instead.
 */
const onTheRoad: Menu['travelling'] = [
  'tolka-customerlist',
  'tolka-endjourney',
  extra('core-synchronization'),
];

/** The working day and its money. Colleagues meet on the road, and banks are there. */
const money = folder(
  'money',
  'sales-openworkingday',
  'sales-cashtransfer',
  'sales-bankdeposit',
  'sales-cashcollection',
  'sales-closeworkingday',
);

/**
 * Two roles share this object, and `money` stands in two of its levels. That works because
 * building the rows only reads the entries: each user and level gets rows with numbers of its own.
 * Within a list the order is the order of the menu, and an entry with `after` has to stay below
 * the one it waits for.
 */
const vanSales: Menu = {
  company: [
    'tolka-startjourney',
    folder(
      'stock',
      'store-mystock',
      'store-stockrequest',
      'store-confirmautoload',
      'store-manualload',
      'store-manualunload',
      'store-stocktaking',
      // What goes back is known when the van is counted.
      after('store-stocktaking', 'store-stockunloadrequest'),
      'store-stockadjustment',
      'store-itemexchange',
      'store-itemexchangev2',
      'store-viewstockvou',
    ),
    money,
    'notifications-notificationlist',
    'core-synchronization',
    'tolka-EODSynch',
    extra('sales-cashtransfers'),
    extra('sales-dailysalesreport'),
    extra('tolka-salestarget'),
    extra('sales-yearlytargetplan'),
    extra(AGING),
    extra('sales-outstandinginvoice'),
    extra('sales-viewsales'),
    extra('sales-vouchertracking'),
    extra('sales-zatcarejectvoucher'),
    extra('tolka-zatcacertificaterequest'),
    extra('tolka-momkinregestration'),
    extra('sales-deliverynoteconversion'),
  ],
  travelling: [
    ...onTheRoad,
    'tolka-customernew',
    'store-mystock',
    money,
    'sales-outstandinginvoice',
    'notifications-notificationlist',
    extra("sales-invoice.{featureCode:'Y'}"),
    extra('tolka-myroute'),
    extra('tolka-customergps'),
    extra('tolka-inactivecustomers'),
    extra('sales-invoicepromotion'),
    extra('sales-cashpaymentmanagement'),
    extra(AGING),
    extra('tolka-salestarget'),
    extra('sales-yearlytargetplan'),
    extra('sales-viewsales'),
    extra('merch-viewmerch'),
  ],
  customer: [
    'sales-invoice',
    "sales-invoice.{featureCode:'O'}",
    "sales-invoice.{featureCode:'Y'}",
    "sales-invoice.{featureCode:'R'}",
    folder(
      'money',
      'sales-collection',
      'sales-advancedpayment',
      'sales-outstandinginvoice',
      'sales-cashpaymentmanagement',
      'sales-customercredittransaction',
      AGING,
    ),
    folder(
      'shop',
      "sales-invoice.{featureCode:'D'}",
      "sales-invoice.{featureCode:'SO'}",
      'merch-locationtracking',
      'merch-pricing',
      'merch-fixturecheck',
      after('merch-pricing', 'merch-sideimage'),
      'merch-marketsurvey',
    ),
    'exitCustomer',
    extra(
      folder(
        'orders',
        'sales-order',
        'sales-order.{isFree:true}',
        'sales-pricequotation',
        'sales-pricequotationprocessing',
        "sales-invoice.{featureCode:'CO'}",
      ),
    ),
    extra(
      folder(
        'returns',
        "sales-invoice.{featureCode:'F'}",
        'sales-multiinvoicereturn',
        "sales-invoice.{featureCode:'IF'}",
        "sales-invoice.{featureCode:'IR'}",
        "sales-invoice.{featureCode:'R' , isReturnRequest:1}",
        'sales-creditnoterequest',
        'sales-vouchersreversal',
      ),
    ),
    extra(
      folder(
        'gifts',
        'sales-invoicepromotion',
        'sales-specialdiscount',
        "sales-invoice.{featureCode:'V'}",
        "sales-invoice.{featureCode:'GT'}",
        'sales-coupontechnician',
        'foil-redemption',
        'foil-technicianregistration',
        'sales-waterdelivery',
      ),
    ),
    extra(folder('customer', 'tolka-customerinfo', 'tolka-customernote', 'tolka-customeredit')),
    extra('sales-invoicedelivery'),
    extra('tolka-customersalestarget'),
    extra('notifications-notificationlist'),
    extra('sales-viewsales'),
    extra('merch-viewmerch'),
    extra('sales-vouchertracking'),
    extra('sales-zatcarejectvoucher'),
    extra('sales-deliverynoteconversion'),
  ],
};

/**
 * The Record type makes the compiler ask for a menu when a role is added to `owners`. An empty
 * list stands for a level without a menu: withHelp adds no help button to it, so no rows arise.
 */
const menus: Record<Role, Menu> = {
  salesman: vanSales,
  colleague: vanSales,
  merchandiser: {
    company: [
      'tolka-startjourney',
      'notifications-notificationlist',
      'core-synchronization',
      'tolka-EODSynch',
      extra('merch-viewmerch'),
    ],
    travelling: [
      ...onTheRoad,
      'notifications-notificationlist',
      extra('merch-sideimage'),
      extra('merch-viewmerch'),
    ],
    customer: [
      "sales-invoice.{featureCode:'D'}",
      'merch-locationtrackingsmart',
      folder(
        'shelves',
        'merch-locationtracking',
        'merch-locationtrackingexpiry',
        'merch-locationrotation',
        'merch-emergencyimage',
        'merch-location',
        'merch-outletquantity',
        'merch-planogrambuilder',
        "merch-comprehensivemarketsurvey.{featureCode:'LCMS'}",
      ),
      'merch-pricing',
      'merch-expirydamagetracking',
      folder('shop', 'merch-shelving', 'merch-fixturecheck', 'merch-fixturerequest'),
      'merch-returntovendor',
      after('merch-locationtrackingsmart', 'merch-sideimage'),
      'merch-comprehensivemarketsurvey',
      'merch-marketsurvey',
      extra("merch-marketsurvey.{featureCode:'PS'}"),
      'merch-promoteractivity',
      'sales-order',
      'exitCustomer',
      extra('tolka-customerinfo'),
      extra('tolka-customernote'),
      extra('notifications-notificationlist'),
      extra('merch-viewmerch'),
      extra('sales-viewsales'),
    ],
  },
  supervisor: {
    company: [
      'tolka-startjourney',
      'supervisor-accesscardrequest',
      'notifications-notificationlist',
      'survey-todolistcheck',
      vans,
      'supervisor-teamytdsales',
      'sales-outstandinginvoice',
      'core-synchronization',
      extra('supervisor-accesscardgenerator'),
    ],
    travelling: [
      ...onTheRoad,
      'supervisor-accesscardrequest',
      'notifications-notificationlist',
      'survey-todolistcheck',
      vans,
      'sales-outstandinginvoice',
      extra('merch-viewmerch'),
      extra('supervisor-accesscardgenerator'),
    ],
    customer: [
      'merch-marketsurvey',
      'merch-locationtracking',
      'merch-pricing',
      'merch-fixturecheck',
      'merch-sideimage',
      'supervisor-accesscardrequest',
      'taskmanagement-task',
      'exitCustomer',
      extra('notifications-notificationlist'),
      extra('merch-viewmerch'),
      extra('supervisor-accesscardgenerator'),
    ],
  },
  surveyor: {
    company: [
      'survey-clockin',
      folder(
        'PreFieldCheck',
        "survey-qusyesno.{option:'PreFieldSynchDone'}",
        "survey-qusyesno.{option:'PreFieldReadingReport'}",
        "survey-qusyesno.{option:'PreFieldUniform'}",
        "survey-qusyesno.{option:'PreFieldTeamDiscuss'}",
        "survey-qusyesno.{option:'PreFieldCashPayment'}",
        "survey-qusyesno.{option:'PreFieldLoading'}",
        'survey-qusselectsalesman',
      ),
      'survey-vanauditsalesman',
      folder(
        'vans',
        "survey-vanmaintenance.{option:'Electrical'}",
        "survey-vanmaintenance.{option:'Mechanical'}",
        "survey-vanmaintenance.{option:'Cleaning'}",
        "survey-vanmaintenance.{option:'OdometerReading'}",
      ),
      'tolka-startjourney',
      'survey-todolistcheck',
      'survey-clockout',
      'notifications-notificationlist',
      'core-synchronization',
    ],
    travelling: [...onTheRoad, 'survey-todolistcheck', 'notifications-notificationlist'],
    customer: [
      folder(
        'shopChecks',
        "survey-qusyesno.{option:'InvVald'}",
        "survey-qusyesno.{option:'CollVald'}",
        "survey-qusyesno.{option:'Balance'}",
        "survey-qusyesno.{option:'VistConst'}",
        "survey-qusyesno.{option:'ActImplement'}",
        "survey-qusyesno.{option:'DispStatus'}",
        "survey-qusyesno.{option:'CompActivity'}",
        "survey-qusyesno.{option:'BrcStatus'}",
        "survey-qusyesno.{option:'VisitRemark'}",
      ),
      "survey-qusselectitem.{option:'Distribution'}",
      "survey-qusselectitemoption.{option:'Freshness'}",
      'exitCustomer',
      // On most days she comes alone.
      folder(
        'accompanyChecks',
        "survey-qusyesno.{option:'Greeting'}",
        "survey-qusyesno.{option:'StoreCheck'}",
        "survey-qusyesno.{option:'DisplaySItems'}",
        "survey-qusyesno.{option:'IdentifySales'}",
        "survey-qusyesno.{option:'IssuInv'}",
        "survey-qusyesno.{option:'CrdtCollCheck'}",
      ),
      extra('survey-todolistcheck'),
      extra('notifications-notificationlist'),
    ],
  },
  storekeeper: {
    company: [
      'store-managevanloadoperations',
      'store-processvanloadoperations',
      'store-confirmvanloadoperations',
      'store-warehousequantity',
      'store-stocktaking',
      'store-mystock',
      'notifications-notificationlist',
      'core-synchronization',
    ],
    travelling: [],
    customer: [],
  },
  cashier: {
    company: [
      'sales-openworkingday',
      'sales-closeworkingday',
      'notifications-notificationlist',
      'core-synchronization',
      extra('sales-spanmachinemanagementDesktop'),
      extra('sales-zatcarejectvoucher'),
      extra('tolka-zatcacertificaterequest'),
    ],
    travelling: [],
    customer: [
      'sales-posinvoice',
      'sales-invoice',
      'sales-viewsales',
      'sales-openworkingday',
      'sales-closeworkingday',
      'notifications-notificationlist',
      extra('core-synchronization'),
      extra('sales-spanmachinemanagementDesktop'),
    ],
  },
};

/** Wherever there is something to do, it can be explained. */
const withHelp = (entries: (MenuCode | Entry)[]): Entry[] =>
  entries.length > 0 ? [...entries.map(entry), { code: 'helpButton', tab: 'settings' }] : [];

/** The entries of one level as rows, a folder before its entries. */
function levelRows(HHUserID: number, MenuLevel: number, entries: Entry[], firstId: number): HHUserMenu[] {
  // One counter for the whole level, shared by the nested calls of `add`, so the numbers run on
  // through the folders without gaps. From 101100, a folder in first place gets 101100, its two
  // children 101101 and 101102, and the next entry beside the folder 101103.
  let nextId = firstId;
  // The numbers given so far, by code. The map is new for each level, so `after` cannot refer to
  // an entry of another level. It spans the folders of its level, though, and a code that occurs
  // twice is found under its later number.
  const ids = new Map<MenuCode, number>();
  const list: HHUserMenu[] = [];
  // Walks one list of siblings and calls itself for folders. Rows, numbers and codes are collected
  // in the variables above, so it returns nothing.
  const add = (siblings: Entry[], ParentMenuId: number) => {
    siblings.forEach(({ code, entries, after, tab = 'main' }, index) => {
      // Taken before the children are walked, since they need it as their ParentMenuId. A parent's
      // number is therefore lower than those of its children.
      const MenuId = nextId++;
      ids.set(code, MenuId);
      // The first element is the icon, the others are the names by language. The same names serve
      // for the title and for the full description.
      const [MenuIcon, ...names] = menuEntries[code];
      // Index, first and last are counted among all siblings, whatever their tab. In a travelling
      // list the synchronization on the extra tab has MenuIndex 3, though it opens that tab, and
      // MenuIsFirst 0. At the top of a level the help button is the last one, so MenuIsLast falls
      // to it. A RequireMenuId of 0 means that the entry waits for none.
      list.push({
        HHUserID,
        MenuId,
        ParentMenuId,
        MenuLevel,
        MenuType: TABS[tab],
        MenuCode: code,
        ...inLan('Menu', names),
        MenuLan4: null,
        ...inLan('MenuFullDesc', names),
        MenuFullDescLan4: null,
        MenuIcon,
        MenuIconStyle: '',
        MenuIndex: index + 1,
        MenuHaveChild: entries ? 1 : 0,
        MenuIsFolder: entries ? 1 : 0,
        RequireMenuId: after ? ids.get(after)! : 0,
        MenuIsBlocked: 0,
        MenuIsExtra: tab === 'extra' ? 1 : 0,
        MenuIsFirst: index === 0 ? 1 : 0,
        MenuIsLast: index === siblings.length - 1 ? 1 : 0,
        MenuOperationState: 0,
        MenuOpenState: 0,
        MenuChecked: 0,
      });
      // The children follow directly after their folder and before its next sibling, which keeps
      // rows and numbers in the same order.
      if (entries) add(entries, MenuId);
    });
  };
  // The top entries have no folder above them, which ParentMenuId 0 expresses.
  add(entries, 0);
  return list;
}

/**
 * Each user gets a copy of the menu of his role. A user with number 101 has the company's entries
 * from 101100, those for travelling from 101200 and those at a customer's from 101300. This leaves
 * 100 numbers for a level, folders, their entries and the help button included; with more, the
 * numbers would run into those of the next level.
 */
export default demo(() => [
  rows(
    bfrdHHUserMenu,
    users.flatMap(({ HHUserID, role }) =>
      Object.values(menus[role]).flatMap((entries, index) =>
        levelRows(HHUserID, index + 1, withHelp(entries), HHUserID * 1000 + (index + 1) * 100),
      ),
    ),
  ),
]);
