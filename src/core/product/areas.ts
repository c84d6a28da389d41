/** Where a customer is, by the areas that the company divides its country into. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Geo, GeoLevel } from '../../data/tables/customers.ts';

/** An area and those that it lies in, up to ten, the smallest first. */
const AREAS = sql<Geo & GeoLevel, [geoId: number | null]>`
  WITH RECURSIVE Area (GeoID, Step) AS (
    SELECT ?, 1 UNION ALL
    SELECT g.GeoParentID, Step + 1 FROM Area a JOIN bfrdGeo g ON g.GeoID = a.GeoID WHERE Step < 10
  )
  SELECT g.*, l.GeoLevelDescLan1, l.GeoLevelDescLan2
  FROM Area a JOIN bfrdGeo g ON g.GeoID = a.GeoID JOIN bfrdGeoLevel l ON l.GeoLevelNo = g.GeoLevelNo ORDER BY Step`;

export const areasAround = (tx: Transaction, geoId: number | null): Promise<(Geo & GeoLevel)[]> =>
  tx.getData(AREAS, geoId);

/** These areas as an address names them. */
export const areaText = (areas: readonly Geo[], language: `Lan${1 | 2 | 3 | 4}`): string =>
  areas
    .map((area) => area[`GeoDesc${language}`])
    .filter(Boolean)
    .join(language === 'Lan2' ? '، ' : ', ');
