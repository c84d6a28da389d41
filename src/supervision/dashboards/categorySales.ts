/** What her team has sold, less what came back: by category and by salesman, and the items of each. */
import { sumOf } from '../../base/arrays.ts';
import { type InLanguages, namesFrom } from '../../base/names.ts';
import type { Lists, TeamQuestion } from '../../core/product/askTeam.ts';
import { salesByCategory } from '../../core/product/teamFigures.ts';
import { cutDecimals, exact } from '../../core/utils/numbers.ts';
import { PictureOf, picturesOfLevel } from '../../core/utils/recordPictures.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { decimal, inLanguages, int, text } from '../../data/tables/table.ts';

export interface Sales {
  net: number;
  /** How much came back, in percent of what was sold. Nothing where the company has not told it. */
  returned: number | undefined;
  /** How much of all sales it is, in percent. */
  share: number | undefined;
}

export interface SalesRow extends Sales, InLanguages<'Name'> {
  id: number;
  /** The company's kind of pictures of it. */
  mediaType: number;
}

export interface SoldItem extends SalesRow {
  ItemNumber: string;
}

export const VIEWS = ['category', 'salesman'] as const;
export type View = (typeof VIEWS)[number];

export interface CategorySales extends Record<View, SalesRow[]> {
  total: Sales;
  decimals: number;
  /** Of a category or a salesman: read when they are looked at, since there may be many thousands. */
  itemsOf: (view: View, id: number) => SoldItem[];
  /** Home was only told what was sold of each category: nothing of returns, salesmen and items. */
  isOfHome: boolean;
}

const header = {
  TotalNetSales: decimal,
  ReturnPercent: decimal,
  ContributionPercentage: decimal,
  NumberOfFractionDigits: int,
};
const seller = {
  OwnerID: int,
  ...inLanguages('OwnerDesc'),
  OwnerTotalNetSales: decimal,
  OwnerReturnPercent: decimal,
  ContributionPercentage: decimal,
};
const category = {
  ItemCategoryID: int,
  ...inLanguages('ItemCategoryDesc'),
  CategoryTotalNetSales: decimal,
  CategoryReturnPercent: decimal,
  CategorySetting: int,
};
const item = {
  ItemID: int,
  ItemNumber: text,
  ...inLanguages('ItemName'),
  CategoryItemTotalNetSales: decimal,
  CategoryItemReturnPercent: decimal,
  OwnerItemTotalNetSales: decimal,
  OwnerItemReturnPercent: decimal,
  ContributionPercentage: decimal,
};

/** In which list an answer has the items, and what their columns begin with. */
const ITEMS = {
  category: { list: 'data4', of: 'ItemCategoryID', start: 'CategoryItem' },
  salesman: { list: 'data2', of: 'OwnerID', start: 'OwnerItem' },
} as const;

export const categorySales: TeamQuestion<CategorySales> = {
  ...salesByCategory,
  fields: (asked) => ({ ...salesByCategory.fields(asked), salesByCategoryPar: 2 }),
  team: 'data1',
  read(answer) {
    const [told] = asRows({ columns: header }, answer.data, ['TotalNetSales']);
    if (!told) return ofHome(answer);
    const decimals = told.NumberOfFractionDigits;
    const cut = (value: number) => cutDecimals(value, decimals);
    const sales = (net: number, returned: number, share: number): Sales => ({
      net: cut(net),
      returned: cut(returned),
      share: cut(share),
    });
    const { TotalNetSales: whole } = told;
    return {
      decimals,
      isOfHome: false,
      total: sales(whole, told.ReturnPercent, told.ContributionPercentage),
      salesman: asRows({ columns: seller }, answer.data1, ['OwnerID'])
        .filter((one) => one.OwnerReturnPercent > 0 || one.OwnerTotalNetSales > 0)
        .map((one) => ({
          id: one.OwnerID,
          mediaType: PictureOf.salesman,
          ...namesFrom(one, 'OwnerDesc', 'Name'),
          ...sales(one.OwnerTotalNetSales, one.OwnerReturnPercent, one.ContributionPercentage),
        })),
      category: asRows({ columns: category }, answer.data3, ['ItemCategoryID']).map((one) => {
        const { CategorySetting: setting, CategoryTotalNetSales: net } = one;
        return {
          id: one.ItemCategoryID,
          mediaType: picturesOfLevel(setting),
          ...namesFrom(one, 'ItemCategoryDesc', 'Name'),
          ...sales(net, one.CategoryReturnPercent, whole > 0 ? exact((100 * net) / whole) : 0),
        };
      }),
      itemsOf(view, id) {
        const { list, of, start } = ITEMS[view];
        const all = Array.isArray(answer[list]) ? (answer[list] as (Record<string, unknown> | null)[]) : [];
        const own = all.filter((row) => row?.[of] === id);
        return asRows({ columns: item }, own, ['ItemID']).map((one) => ({
          id: one.ItemID,
          ItemNumber: one.ItemNumber,
          mediaType: PictureOf.item,
          ...namesFrom(one, 'ItemName', 'Name'),
          ...sales(one[`${start}TotalNetSales`], one[`${start}ReturnPercent`], one.ContributionPercentage),
        }));
      },
    };
  },
};

function ofHome(answer: Lists): CategorySales | undefined {
  const categories = salesByCategory.read(answer);
  return (
    categories && {
      decimals: categories[0]!.NumberOfFractionDigits,
      isOfHome: true,
      total: {
        net: exact(sumOf(categories, ({ InvoiceValWithoutTax }) => InvoiceValWithoutTax)),
        returned: undefined,
        share: undefined,
      },
      category: categories.map((one) => ({
        id: one.ItemCategoryID,
        mediaType: PictureOf.category,
        ...namesFrom(one, 'ItemCategoryDesc', 'Name'),
        net: one.InvoiceValWithoutTax,
        returned: undefined,
        share: one.ValuePercentage,
      })),
      salesman: [],
      itemsOf: () => [],
    }
  );
}

/** What some salesmen have sold together. How much came back the company tells of each alone. */
export const totalOf = (rows: readonly SalesRow[]): Sales => ({
  net: exact(sumOf(rows, ({ net }) => net)),
  returned: rows.length === 1 ? rows[0]!.returned : undefined,
  share: exact(sumOf(rows, ({ share = 0 }) => share)),
});
