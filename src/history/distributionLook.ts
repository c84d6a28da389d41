/** How it is told what was found of the company's goods in a shop: on the shelf and in the store room, with the serials and dates there. */
import { grouped, sumOf } from '../base/arrays.ts';
import { fold } from '../base/fold.ts';
import { namesOf } from '../base/names.ts';
import { texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { UnitItem } from '../core/utils/units.ts';
import { sql } from '../data/sql.ts';
import type { DistributionDetail } from '../data/tables/distributions.ts';
import type { PaperLook, PaperPart } from '../documents/saved/paperLook.ts';
import { words } from '../kit/search.ts';
import type { PrintRow } from '../printing/printData.ts';
import { unitsIn } from './countedUnits.ts';

const names = texts({
  shelf: ['Shelf', 'الرف', 'Rayon'],
  store: ['Store room', 'المخزن', 'Réserve'],
  isThere: ['In the shop', 'موجود في المتجر', 'En magasin'],
  dates: ['{0|1 date|# dates}', '{0|تاريخ واحد|تاريخان|# تواريخ|# تاريخًا|# تاريخ}', '{0|1 date|# dates}'],
  serials: [
    '{0|1 serial|# serials}',
    '{0|رقم تسلسلي واحد|رقمان تسلسليان|# أرقام تسلسلية|# رقمًا تسلسليًا|# رقم تسلسلي}',
    '{0|1 série|# séries}',
  ],
  others: ['Others', 'أخرى', 'Autres'],
  note: ['Note', 'ملاحظة', 'Note'],
});

/** Where goods are found. */
const places = [
  { name: names.shelf, column: 'DistributionShelfQty', stored: 'DistShelfQty' },
  { name: names.store, column: 'DistributionStoreQty', stored: 'DistStoreQty' },
] as const;

type Found = Pick<DistributionDetail, 'ItemID' | 'ItemBatch' | 'DistShelfQty' | 'DistStoreQty'>;

/** An item, with what was told of it one by one. */
export interface FoundItem extends PrintRow, UnitItem {
  ItemID: number;
  DistributionTotalQty: number;
  found: readonly Found[];
}

const FOUND = sql<Found, [type: number, number: string]>`
  SELECT ItemID, ItemBatch, DistShelfQty, DistStoreQty FROM bfruDistributionDetail 
  WHERE DistType = ? AND DistNumber = ? AND DistShelfQty + DistStoreQty > 0 ORDER BY Id`;

/** How documents name a date. */
const DATE = /^(\d\d)-(\d\d)-(\d{4}) .*/;
/** A serial, or a date. */
const nameOf = ({ ItemBatch }: Pick<Found, 'ItemBatch'>): string => ItemBatch.replace(DATE, '$1/$2/$3');

const hitsIn = (line: readonly unknown[], typed: string): number => {
  const text = fold(line.join(' '));
  return sumOf(words(typed).map(fold), (word) => text.split(word).length - 1);
};

/** What holds any of the typed words, and first what holds most of them. */
const mostHits =
  (textsOf: (line: PrintRow) => readonly unknown[]): PaperPart['find'] =>
  (lines, typed) =>
    lines
      .map((line) => ({ line, hits: hitsIn(textsOf(line), typed) }))
      .filter(({ hits }) => hits > 0)
      .sort((one, other) => other.hits - one.hits)
      .map(({ line }) => line);

export const distributionLook: PaperLook = {
  header: 'DistributionHeader',
  parts: [
    {
      list: 'DistributionDetail',
      line(screen, item: FoundItem) {
        const counts = places
          .filter(({ column }) => Number(item[column]) > 0)
          .map(
            ({ column, name }) => `${screen.text(name)} ${screen.utils.unitText(item, Number(item[column]))}`,
          );
        const told = item.found.filter(({ ItemBatch }) => ItemBatch !== '');
        const ofWhat = told.some(({ ItemBatch }) => DATE.test(ItemBatch)) ? names.dates : names.serials;
        return {
          name: screen.lan(item, 'ItemName'),
          end: screen.utils.unitCounts(item, item.DistributionTotalQty) ?? screen.text(names.isThere),
          meta: [
            counts.join(' · '),
            told.length > 1 ? screen.text(ofWhat, told.length) : told.map(nameOf).join(),
          ],
        };
      },
      find: mostHits((item) => [...namesOf(item, 'ItemName'), item.ItemNumber]),
    },
  ],
  async complete({ tolka }, tx, paper) {
    const { DistributionNumber, DistributionTypeID } = paper.DistributionHeader![0]!;
    const noBatch = tolka.getSetting('ItemBatchStaticValue', '');
    const rows = await tx.getData(FOUND, Number(DistributionTypeID), String(DistributionNumber));
    const found = grouped(
      rows.map((row) => (row.ItemBatch === noBatch ? { ...row, ItemBatch: '' } : row)),
      ({ ItemID }) => ItemID,
    );
    const toldOf = (ItemID: unknown): readonly Found[] => {
      const ofItem = found.get(Number(ItemID)) ?? [];
      return ofItem.some(({ ItemBatch }) => ItemBatch !== '') ? ofItem : [];
    };
    return {
      ...paper,
      DistributionDetail: paper.DistributionDetail!.map((item) => ({
        ...item,
        found: toldOf(item.ItemID),
      })),
    };
  },
  facts: (screen, { DistributionNote }) => [[screen.text(names.note), DistributionNote as string | null]],
  sums: (screen, _, { DistributionDetail: items = [] }) =>
    places.map(({ column, name }) => [
      screen.text(name),
      unitsIn(screen, items, (item) => Number(item[column])),
    ]),
};

/** The serials or dates of an item, place by place. */
export const foundLook = (item: FoundItem): PaperLook => {
  const [shelf, store] = places.map(
    ({ name, stored }): PaperPart => ({
      name,
      list: stored,
      line: (screen: ScreenController, one) => ({
        name: nameOf(one as PrintRow & Found) || screen.text(names.others),
        end: screen.utils.unitCounts(item, Number(one[stored])),
      }),
      find: mostHits(({ ItemBatch }) => [ItemBatch]),
    }),
  );
  return { header: '', parts: [shelf!, store!] };
};

/** Their lists, for that look. */
export const foundLists = ({ found }: FoundItem) =>
  Object.fromEntries(
    places.map(({ stored }) => [stored, found.filter((one) => one[stored] > 0).map((one) => ({ ...one }))]),
  );
