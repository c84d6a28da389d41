/**
 * Lets a supervisor choose whose figures she sees: `askWhose(app, { salesmen: await readTeam(app) }, { owners: [106] })`. With `days` she chooses
 * these as well, and with `categories` of which goods.
 */
import type { App } from '../../app.ts';
import { namesFrom } from '../../base/names.ts';
import type { Translations } from '../../base/translations.ts';
import type { Salesman } from '../../core/product/askTeam.ts';
import type { Whose } from '../../core/product/collectionPlan.ts';
import {
  type CheckListTab,
  captionOf,
  checkedIn,
  checkList,
  type DatesTab,
  showDynamicFilter,
} from './showDynamicFilter.ts';
import texts from './texts.ts';

interface Listed {
  salesmen: readonly Salesman[];
  customers?: readonly { CustomerID: number }[];
  categories?: readonly { CategoryID: number }[];
  /** One day, or the first and the last. */
  days?: 'one' | 'period' | undefined;
}

export interface Chosen extends Whose {
  categories?: readonly number[] | undefined;
  from?: Date | undefined;
  to?: Date | undefined;
}

/** Nothing when she has left the filter, or nobody is known yet. */
export async function askWhose(
  app: App,
  { categories = [], customers = [], days, salesmen }: Listed,
  before: Chosen,
): Promise<Chosen | undefined> {
  // An empty team ends here even when customers or categories were given, and the caller gets the
  // same undefined as when she leaves the filter.
  if (salesmen.length === 0) {
    await app.core.showMessage('NoDefinedDataToFilter');
    return undefined;
  }
  const ofTeam = tabOf(texts.salesTeam, salesmen, 'Owner', before.owners);
  const ofCustomers = tabOf(texts.customers, customers, 'Customer', before.customers);
  const ofGoods = tabOf(texts.categories, categories, 'Category', before.categories);
  // A kind without rows gets no tab, yet its object is still read for the answer below. Its empty
  // store has a count of 0 and a total of 0, so `checkedIn` gives undefined for it, the same as
  // for no choice.
  const lists = [ofTeam, ofCustomers, ofGoods].filter(({ FilterStore }) => FilterStore.totalCount > 0);
  const filter = await showDynamicFilter(app, {
    FilterList: days ? [...lists, tabOfDays(days, before)] : lists,
  });
  if (!filter) return undefined;
  const { fromDate, singleFilteredDate, toDate } = filter;
  // The answer is read from the tabs built above, since the filter leaves the checked rows showing
  // in their stores. With 2 of 5 salesmen checked, `owners` holds those 2 ids; with all 5 it is
  // undefined.
  return {
    owners: checkedIn(ofTeam),
    customers: checkedIn(ofCustomers),
    categories: checkedIn(ofGoods),
    from: days === 'one' ? singleFilteredDate : fromDate,
    to: days === 'one' ? singleFilteredDate : toDate,
  };
}

/**
 * A single day is preset from `to` alone. The answer puts the chosen day into both `from` and
 * `to`, so it can be handed back as `before`.
 */
const tabOfDays = (days: 'one' | 'period', { from, to }: Chosen): DatesTab => ({
  ...captionOf(texts.days),
  Selected: 0,
  filterType: 2,
  ...(days === 'one'
    ? { filterMessage: 'DateFilterTplMessage', singleFilteredDate: to }
    : { filterMessage: 'FromToDateFilterTplMessage', fromDate: from, toDate: to }),
});

type Named = Record<string, string | number>;

/** Those of a kind, each once. */
function tabOf(
  name: Translations,
  rows: readonly object[],
  kind: 'Owner' | 'Customer' | 'Category',
  chosen: readonly number[] | undefined,
): CheckListTab {
  // Keyed by id, a repeated row keeps its first place but takes its last content: 106, 107, 106
  // becomes 106, 107, with the names of the third row.
  const all = new Map((rows as Named[]).map((row) => [row[`${kind}ID`]!, row]));
  const entries = [...all].map(([FilterID, row]) => ({
    FilterID,
    ...namesFrom(row, `${kind}Desc`, 'FilterDesc'),
  }));
  return checkList(name, entries, chosen);
}
