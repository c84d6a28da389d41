/** What was found of the company's goods in a customer's shop. It has no prices. */
import { sumOf } from '../../base/arrays.ts';
import { toTolkaDate } from '../../base/dates.ts';
import { namesAs, sql } from '../../data/sql.ts';
import { completeHeader } from '../headers.ts';
import { type NamedItem, namesOf, totalUnitText, unitNames, unitText } from '../lines.ts';
import type { PrintRow } from '../printData.ts';
import { printedDocument } from '../printedDocument.ts';

interface Header extends PrintRow {
  CustomerID: number;
  LOBID: null;
  DistributionDate: string;
}

type Key = [type: number, number: string];

const HEADER = sql<Header, [...Key, ownerId: number]>`
  SELECT h.DistType AS DistributionTypeID, h.DistNumber AS DistributionNumber, h.DistDate AS DistributionDate, h.CustomerID,
    NULL AS LOBID, h.DistNote AS DistributionNote, ${namesAs('s.StoreDesc', 'StoreDesc')},
    k.CustomerCategoryID, k.CustomerCategoryNumber, ${namesAs('k.CustomerCategoryDesc', 'CustomerCategoryDesc')}
  FROM bfruDistributionHeader h
  LEFT JOIN bfrdCustomer c ON c.CustomerID = h.CustomerID
  LEFT JOIN bfrdCustomerCategory k ON k.CustomerCategoryID = c.HCategoryID
  LEFT JOIN bfrdOwner o ON o.OwnerID = ?3
  LEFT JOIN bfrdStore s ON s.StoreID = o.StoreID
  WHERE h.DistType = ?1 AND h.DistNumber = ?2`;

interface Line extends NamedItem {
  DistributionShelfQty: number;
  DistributionStoreQty: number;
  DistributionTotalQty: number;
}

/** Dates and serials of an item are one line. */
const LINES = sql<Line, Key>`
  SELECT i.*, sum(d.DistShelfQty) AS DistributionShelfQty, sum(d.DistStoreQty) AS DistributionStoreQty,
    sum(d.DistShelfQty + d.DistStoreQty) AS DistributionTotalQty, 1 AS IsExist
  FROM bfruDistributionDetail d JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE d.DistType = ? AND d.DistNumber = ? GROUP BY d.ItemID ORDER BY min(d.Id)`;

export default printedDocument({
  codes: ['DISTRIBUTION', 'SALESOUTCHK'],
  layout: 23,
  needs: ['DistributionHeader', 'DistributionDetail'],
  async read(reader) {
    const { app, tx, VoucherNumber, VoucherType } = reader;
    const stored = await tx.getRecord(
      HEADER,
      VoucherType,
      VoucherNumber,
      app.core.getIntSetting('ownerId', 0),
    );
    const lines = await tx.getData(LINES, VoucherType, VoucherNumber);
    const total = (field: keyof Line & `Distribution${string}`) => sumOf(lines, (line) => line[field]);
    const header = stored && {
      ...(await completeHeader(reader, 'Distribution', stored)),
      DistributionDate: toTolkaDate(stored.DistributionDate),
      DistributionShelfQty: total('DistributionShelfQty'),
      DistributionStoreQty: total('DistributionStoreQty'),
      DistributionTotalQty: total('DistributionTotalQty'),
      InvoiceTotalQtyStr: totalUnitText(app, lines, 'DistributionTotalQty'),
    };
    return {
      DistributionHeader: header ? [header] : [],
      DistributionDetail: lines.map((line) => ({
        ...line,
        ...namesOf(app, line),
        ...unitNames(app, 'ItemDistUnit', line.ItemDefaultDistUnitID),
        ItemDistributionShelfQtyDesc: unitText(app, line, line.DistributionShelfQty, true),
        ItemDistributionStoreQtyDesc: unitText(app, line, line.DistributionStoreQty, true),
        ItemDistributionTotalQtyDesc: unitText(app, line, line.DistributionTotalQty, true),
      })),
    };
  },
  log: {
    saved: 'distribution',
    draft: 'distributionDraft',
    value: 'DistributionTotalQty',
    type: 'DistributionTypeID',
    number: 'DistributionNumber',
    date: 'DistributionDate',
  },
});
