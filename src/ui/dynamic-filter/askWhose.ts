/** Lets a supervisor choose whose figures she sees: `askWhose(app, { salesmen: await readTeam(app) }, { owners: [106] })`. */
import type { App } from '../../app.ts';
import type { Translations } from '../../base/translations.ts';
import type { Whose } from '../../core/product/collectionPlan.ts';
import type { Salesman } from '../../core/product/teamFigures.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { type CheckListTab, checkedIn, type FilterRow, showDynamicFilter } from './showDynamicFilter.ts';
import texts from './texts.ts';

interface Listed {
  salesmen: readonly Salesman[];
  customers?: readonly { CustomerID: number }[];
}

/** Nothing when she has left the filter, or nobody is known yet. */
export async function askWhose(
  app: App,
  { customers = [], salesmen }: Listed,
  before: Whose,
): Promise<Whose | undefined> {
  if (salesmen.length === 0) {
    await app.core.showMessage('NoDefinedDataToFilter');
    return undefined;
  }
  const ofTeam = tabOf(texts.salesTeam, salesmen, 'Owner', before.owners);
  const ofCustomers = tabOf(texts.customers, customers, 'Customer', before.customers);
  const FilterList = customers.length > 0 ? [ofTeam, ofCustomers] : [ofTeam];
  if (!(await showDynamicFilter(app, { FilterList }))) return undefined;
  return { owners: checkedIn(ofTeam), customers: checkedIn(ofCustomers) };
}

/** Those of a kind, each once. */
function tabOf(
  [english, arabic, french]: Translations,
  rows: readonly object[],
  kind: 'Owner' | 'Customer',
  chosen: readonly number[] | undefined,
): CheckListTab {
  const entries = new Map<number, FilterRow>();
  for (const row of rows as Record<string, number & string>[]) {
    const FilterID = row[`${kind}ID`]!;
    if (entries.has(FilterID)) continue;
    entries.set(FilterID, {
      FilterID,
      FilterDescLan1: row[`${kind}DescLan1`]!,
      FilterDescLan2: row[`${kind}DescLan2`]!,
      FilterDescLan3: row[`${kind}DescLan3`]!,
      isChecked: chosen?.includes(FilterID) === false ? 0 : 1,
    });
  }
  return {
    FilterDescLan1: english,
    FilterDescLan2: arabic,
    FilterDescLan3: french,
    Selected: kind === 'Owner' ? 1 : 0,
    filterType: 1,
    FilterStore: new RecordStore(entries.values()),
  };
}
