/**
 * The picture of a menu entry: that it cannot be opened, else what it does. The company may name one of the
 * app's icons; what it usually sends is a sign of a font that the app does not have.
 */
import type { IconName } from '../../kit/icon.ts';
import * as icons from '../../kit/icons.ts';
import { screenTypeOf } from '../screens/ScreenStack.ts';
import { type MenuEntry, MenuState } from './menuEntries.ts';

/**
 * Looked up by the screen type of the entry's own code, not by the result of screenCodeOf. So
 * 'sales-pricequotation' keeps a picture of its own although it opens a variant of the invoice
 * screen.
 */
const ICONS: Record<string, IconName> = {
  aboutButton: 'info',
  settingButton: 'settings',
  helpButton: 'help',
  exitCustomer: 'signOut',
  'core-synchronization': 'sync',
  'tolka-EODSynch': 'moon',

  'tolka-startjourney': 'go',
  'tolka-endjourney': 'moon',
  'tolka-customerlist': 'route',
  'tolka-customernote': 'message',
  'tolka-customerinfo': 'store',
  'tolka-newcustomer': 'addUser',
  'tolka-cashinhand': 'cash',

  'sales-invoice': 'invoice',
  'sales-order': 'list',
  'sales-pricequotation': 'price',
  'sales-multiinvoicereturn': 'goodsBack',
  'sales-return': 'goodsBack',
  'sales-collection': 'cash',
  'sales-advancedpayment': 'card',
  'sales-outstandinginvoice': 'due',
  'sales-creditagingdetails': 'due',
  'sales-viewsales': 'calendar',
  'sales-openworkingday': 'calendar',
  'sales-closeworkingday': 'moon',
  'sales-dailysalesreport': 'chart',

  'store-mystock': 'box',
  'store-manualload': 'truck',
  'store-manualunload': 'truck',
  'store-confirmautoload': 'truck',
  'store-stocktaking': 'count',
  'store-itemexchange': 'sync',
  'store-warehousequantity': 'warehouse',

  'merch-distribution': 'box',
  'merch-pricing': 'price',
  'merch-expirydamagetracking': 'due',
  'merch-marketsurvey': 'list',
  'merch-comprehensivemarketsurvey': 'store',
  'merch-shelving': 'shelf',
  'merch-fixturecheck': 'fridge',
  'merch-fixturerequest': 'plus',
  'merch-sideimage': 'camera',
  'merch-viewmerch': 'eye',
  'merch-locationtrackingsmart': 'shelf',
  'merch-locationtracking': 'shelf',
  'merch-locationshelfsharing': 'chart',
  'merch-generalgallery': 'camera',
  'merch-returntovendor': 'goodsBack',
};

/** The icons of the other screens of a family. */
const FAMILIES: Record<string, IconName> = {
  sales: 'list',
  store: 'box',
  merch: 'store',
  survey: 'list',
  supervisor: 'user',
  notifications: 'message',
  taskmanagement: 'list',
  exceptionmanagement: 'warn',
  scoreboardmanagement: 'chart',
  foil: 'award',
};

/**
 * States not named here yield undefined, and the entry keeps its usual picture.
 */
const STATES: Record<number, IconName> = {
  [MenuState.Locked]: 'lock',
  [MenuState.Disabled]: 'ban',
};

/**
 * Goes from the most pressing to the most general: state, icon named by the company, screen,
 * family, and at last 'list', so there is a picture for unknown codes too.
 */
export function menuIcon({ MenuCode, MenuIcon, MenuOperationState, MenuIsFolder }: MenuEntry): IconName {
  // A folder can be locked or disabled through its children, for example by one enabled and one
  // disabled child, yet it can still be opened. So its state does not change its picture.
  const state = MenuIsFolder ? undefined : STATES[MenuOperationState];
  if (state) return state;
  // The names exported by the icons module are the test, which is what permits the cast. Any other
  // value, such as the '0x' of the app's own entries, falls through to the tables.
  if (MenuIcon in icons) return MenuIcon as IconName;
  const screenType = screenTypeOf(MenuCode);
  // The family is what stands before the first hyphen: 'merch' for 'merch-pricing'. A type without
  // a hyphen is its own family.
  const [family = ''] = screenType.split('-', 1);
  return ICONS[screenType] ?? FAMILIES[family] ?? 'list';
}
