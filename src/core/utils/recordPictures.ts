/** Which file shows a record: a picture taken on this device, or one that the company has sent. */
import type { App } from '../../app.ts';
import { serviceAddress } from '../../data/sync/companyService.ts';

/** The kinds of pictures that the company has of its records, as far as screens name them. */
export const PictureOf = {
  item: 1,
  planogram: 3,
  customer: 5,
  promotion: 6,
  category: 7,
  salesman: 23,
} as const;

/** What the names of the company's files begin with, by the kind of picture. */
const PREFIXES: Readonly<Record<number, string>> = {
  1: 'Item_',
  2: 'ItemInfo_',
  3: 'Planogram_',
  4: 'ItemBrand_',
  5: 'Customer_',
  6: 'Promotion_',
  7: 'ItemCategory_',
  8: 'LocationItemStatus_',
  9: 'Exception_',
  10: 'ToOwner_',
  11: 'Competitor_',
  12: 'CompetitorCheck_',
  13: 'ScoreboardOwner_',
  15: 'ItemCategory1_',
  16: 'ItemCategory2_',
  17: 'ItemCategory3_',
  18: 'ItemCategory4_',
  19: 'ItemCategory5_',
  20: 'ItemCategory6_',
  21: 'ItemCategory7_',
  22: 'ItemCategory8_',
  23: 'SupervisorOwner_',
  24: 'ExchangeOwner_',
  25: 'HHUser_',
  26: 'PaymentType_',
};
const ITEM_INFO = 2;
const FIRST_LEVEL = 15;

/** The kind of the pictures of categories. The company has one for each level of them that it may sell by. */
export const picturesOfLevel = (level: number): number =>
  level > 0 ? FIRST_LEVEL + level - 1 : PictureOf.category;
export const categoryPictures = ({ tolka }: Pick<App, 'tolka'>): number =>
  picturesOfLevel(tolka.getSetting('UseItemCategory', 0));

export type Id = string | number | null;

export function imageName(
  { core, tolka }: App,
  record: object | undefined,
  fieldName: string,
  mediaType?: number,
  mediaId?: Id,
  secondId?: Id,
): string {
  if (mediaType === -1 || mediaType === 0) {
    const id = (record as Record<string, Id> | undefined)?.[fieldName];
    const isThumbnail = tolka.getSetting('ControlPictureResolution', 1) === 1;
    return id ? `images/${id}${isThumbnail ? '_' : ''}` : '';
  }
  const prefix = mediaType && PREFIXES[mediaType];
  const ids = mediaType === ITEM_INFO ? [mediaId, secondId] : [mediaId];
  if (!prefix || ids.some((id) => id === undefined || id === null || id === '')) return '';
  return `media/${prefix}${ids.join('_')}${core.getSetting('ImgsURLParam', '')}`;
}

export function onlineImageAddress({ core, sync }: App, keys: Record<string, Id>): string {
  const fields = new URLSearchParams({
    dbVersion: core.getSetting('dbVersion', 'Tolka'),
    companyId: core.getSetting('companyId', ''),
  });
  for (const [name, key] of Object.entries(keys)) fields.append(name, String(key));
  return `${serviceAddress(sync.url, 'GetMedia')}?${fields}`;
}
