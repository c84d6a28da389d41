/**
 * A fixture that stands in a shop and is not on the customer's list may be known elsewhere. The company finds it by its serial:
 *
 *   const found = await findFixtureOnline(this, barcode);
 *   if (found) this.add(found);
 */
import { messages } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { tellWhy } from '../../data/outcomes.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { inLanguages, int, type Row, type Table, text } from '../../data/tables/table.ts';

messages({
  NoSerialFound: [
    'The company does not know this serial',
    'الشركة لا تعرف هذا الرقم التسلسلي',
    "L'entreprise ne connaît pas ce numéro de série",
  ],
  'NoSerialFound.more': [
    'It was {0}. Read it once more, or add the fixture by hand.',
    'الرقم هو {0}. اقرأه مرة أخرى أو أضف التجهيز يدويًا.',
    "C'était {0}. Relisez-le, ou ajoutez l'équipement à la main.",
  ],
});

/** What the company tells: the fixture, and the customer where it should stand. */
const columns = {
  ItemID: int,
  ItemBatch: text,
  ItemNumber: text.null,
  ...inLanguages('ItemName'),
  ItemUnitBarcode1: text.null,
  ItemUnitBarcode2: text.null,
  ItemUnitBarcode3: text.null,
  ItemUnitBarcode4: text.null,
  ItemExtraBarcode: text.null,
  CouponBarcode: text.null,
  ItemUnitListID: int.null,
  ItemTypeID: int,
  CustomerID: int.null,
  CustomerNumber: text.null,
  ...inLanguages('CustomerDesc'),
  CustomerAddress: text.null,
  CustomerContactPerson1: text.null,
  CustomerMobile1: text.null,
  GeoID: int.null,
};
export type OnlineFixture = Row<Table<typeof columns>>;

/** The one that the user reports as standing here. Nothing when he does not, or when the company cannot tell: then he has heard why. */
export async function findFixtureOnline(
  { core, sync }: ScreenController,
  barcode: string,
): Promise<OnlineFixture | undefined> {
  const asked = await sync.request<{ data: unknown }>(
    'GetOnlineFixtures',
    { barcode },
    { standard: ['hhVersion', 'dbVersion', 'companyId'] },
  );
  if (!asked.ok) return tellWhy(core, asked);
  const fixtures = asRows({ columns }, asked.reply.data, ['ItemID']).map((found) => ({
    ...found,
    ItemBatch: found.ItemBatch || barcode,
  }));
  if (fixtures.length === 0) return void (await core.showMessage('NoSerialFound', [barcode]));
  return core.addPanelModal('merch-onlineFixtures', { fixtures, hideOnMaskTap: true });
}
