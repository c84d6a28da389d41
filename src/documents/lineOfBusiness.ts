/** Some companies keep their lines of business apart: a document holds goods of one of them, and has a number of its series. */
import { messages, texts } from '../base/translations.ts';
import type { TolkaController } from '../core/product/TolkaController.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { LineOfBusiness } from '../data/tables/owner.ts';

const { which } = texts({ which: ['Line of business', 'خط العمل', "Branche d'activité"] });

messages({
  NoLOBItems: [
    'There are no items of this line of business',
    'لا توجد أصناف لخط العمل هذا',
    "Il n'y a pas d'articles de cette branche",
  ],
});

/** One that a customer buys of. */
export type LineOfTrade = Pick<LineOfBusiness, 'LOBID' | `LOBDescLan${1 | 2 | 3 | 4}` | 'LOBOrder'>;

const LINES = sql<LineOfTrade, [customerId: number]>`
  SELECT l.LOBID, l.LOBDescLan1, l.LOBDescLan2, l.LOBDescLan3, l.LOBDescLan4, l.LOBOrder
  FROM bfrdCustomerLineOfBusiness c JOIN bfrdLineOfBusiness l ON l.LOBID = c.LOBID
  WHERE c.CustomerID = ? AND l.isActive = 1 ORDER BY l.LOBOrder`;

export const readLinesOfBusiness = (tx: Transaction, customerId: number): Promise<LineOfTrade[]> =>
  tx.getData(LINES, customerId);

/** The value of `ItemLineOfBusinessAllowMix` with which a document holds goods of several. */
const MAY_MIX = 2;

export const hasOneLineOfBusiness = (tolka: TolkaController): boolean =>
  tolka.getSetting('ItemLineOfBusinessMode', 0) !== 0 &&
  tolka.getSetting('ItemLineOfBusinessAllowMix', 0) !== MAY_MIX;

/** Nobody is asked where the customer has only one. Nothing when the user has left the question. */
export async function askLineOfBusiness(
  screen: ScreenController,
  lines: readonly LineOfTrade[],
): Promise<LineOfTrade | undefined> {
  if (lines.length <= 1) return lines[0];
  return screen.core.showMenuList({
    rows: lines,
    valueField: 'LOBID',
    displayField: 'LOBDesc',
    title: screen.text(which),
  });
}
