/** Pictures that the salesman takes of what a document is about, such as damaged goods, or the receipt on paper. */
import type { App } from '../app.ts';
import { type Gallery, type Picture, PictureKind, showAlbum } from '../core/images/album.ts';
import { TO_DELETE, TO_UPLOAD } from '../core/images/Images.ts';
import { isShown } from '../core/images/shownPictures.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { Item } from '../data/tables/items.ts';
import type { VoucherPictureData } from '../data/tables/visits.ts';
import type { Options } from '../ui/options/OptionsController.ts';

export type VoucherPicture = Picture;

/** The entry that the dialog for a document's details wants before the pictures. */
const ALBUM = { PictureGroupIndex: 0, BeforePicList: [], AfterPicList: [] };

export const albumOf = (pictures: readonly VoucherPicture[]): NonNullable<Options['VoucherImages']> =>
  pictures.length > 0 ? [ALBUM, ...pictures] : [];

export const picturesIn = ([, ...pictures]: NonNullable<Options['VoucherImages']> = []) => pictures;

const PICTURES = sql<VoucherPictureData, [type: number, number: string]>`
  SELECT * FROM bfruVoucherPicturesData WHERE VoucherTypeID = ? AND VoucherNumber = ? ORDER BY Id`;

/** Those that were attached to a document. */
export const readPictures = async (
  tx: Transaction,
  type: number,
  number: string,
): Promise<VoucherPicture[]> => (await tx.getData(PICTURES, type, number)).map(pictureOf);

const SHOP_PICTURES = sql<
  { PictureID: string } & Pick<Item, `ItemNameLan${1 | 2 | 3}`>,
  [type: number, number: string]
>`
  SELECT p.ImageGuid AS PictureID, i.ItemNameLan1, i.ItemNameLan2, i.ItemNameLan3
  FROM bfruMerchPictures p LEFT JOIN bfrdItem i ON i.ItemID = p.ItemID
  WHERE p.VoucherType = ? AND p.VoucherNumber = ? ORDER BY p.Id`;

/** All that a saved document shows. Those of a check in a shop have the name of the item that was found there. */
export async function readShownPictures(
  { core }: App,
  tx: Transaction,
  type: number,
  number: string,
): Promise<VoucherPicture[]> {
  const ofShop = await tx.getData(SHOP_PICTURES, type, number);
  return [
    ...(await readPictures(tx, type, number)),
    ...ofShop.map(
      ({ PictureID, ...item }): VoucherPicture => ({
        PictureID,
        PictureTakeTime: '',
        PictureNotes: core.lan(item, 'ItemName') || null,
        PictureRankID: null,
        IsSelected: 0,
        _IsAttachment: 0,
      }),
    ),
  ];
}

export const pictureOf = (picture: VoucherPictureData): VoucherPicture => ({
  PictureID: picture.PictureID,
  PictureTakeTime: picture.PictureTakeTime,
  PictureNotes: picture.PictureNotes,
  PictureRankID: picture.PictureRankID,
  IsSelected: 0,
  _IsAttachment: picture.IsAttachment,
  ...(picture.FileName && { fileName: picture.FileName }),
});

/** They are only looked at. */
export const showPictures = (
  app: App,
  pictures: readonly VoucherPicture[],
  customerId: number | null,
): Promise<Gallery | undefined> =>
  showAlbum(app, {
    kind: PictureKind.document,
    pictures: albumOf(pictures),
    CustomerID: customerId ?? undefined,
    canEdit: 1,
  });

/** As rows of `bfruVoucherPicturesData`. */
export const pictureRows = (
  { VouNumber, VouTypeID }: DocumentName,
  by: Pick<VoucherPictureData, 'HHUserID' | 'CustomerID'>,
  pictures: readonly VoucherPicture[],
) =>
  pictures.map((picture) => ({
    VoucherTypeID: VouTypeID,
    VoucherNumber: VouNumber,
    PictureID: picture.PictureID,
    HHUserID: by.HHUserID,
    PictureTakeTime: picture.PictureTakeTime,
    PictureNotes: picture.PictureNotes,
    PictureRankID: picture.PictureRankID,
    CustomerID: by.CustomerID,
    IsAttachment: picture._IsAttachment,
    FileName: picture.fileName ?? null,
    FilePath: null,
  }));

/**
 * The user has left a document, saved or not: pictures that no saved one shows are not needed. What was dropped from a saved one that stays as it
 * was comes back.
 */
export async function dropUnusedPictures({ core, data }: App, ids: readonly string[]): Promise<void> {
  const { images } = core;
  for (const id of ids) {
    if (!(await data.transaction((tx) => isShown(tx, id)))) images.setImageStatus(id, TO_DELETE);
    else if (images.getImageStatus(id) === TO_DELETE) images.setImageStatus(id, TO_UPLOAD);
  }
}

/** The same for all that were taken for some unsaved work, wherever they stand in it. */
export function dropPicturesIn(app: App, work: object): Promise<void> {
  const text = JSON.stringify(work);
  return dropUnusedPictures(
    app,
    app.core.images.waiting.filter((id) => text.includes(id)),
  );
}
