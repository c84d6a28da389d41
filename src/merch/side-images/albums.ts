/**
 * Albums of pictures, each of one shop or another place. Those of a day have one number, and each is a document of its own: it is changed or
 * deleted alone, until the company has it.
 */
import type { App } from '../../app.ts';
import { grouped } from '../../base/arrays.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import { namesFrom } from '../../base/names.ts';
import { messages } from '../../base/translations.ts';
import { PictureAction } from '../../core/images/album.ts';
import { TO_DELETE } from '../../core/images/Images.ts';
import { MenuState } from '../../core/menu/menuEntries.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { IS_ONLY_HERE, isOwn } from '../../data/sync/upload/queries.ts';
import {
  bfruSideImageDetail,
  bfruSideImageHeader,
  type SideImageDetail,
  type SideImageHeader,
} from '../../data/tables/sideImages.ts';
import { bfruPicturesData } from '../../data/tables/visits.ts';
import type { AlbumPlace } from './place/askAlbumPlace.ts';

messages({
  AlbumWasSent: [
    'The new pictures are saved as an album of their own',
    'تم حفظ الصور الجديدة في ألبوم مستقل',
    'Les nouvelles photos forment un album à part',
  ],
  'AlbumWasSent.more': [
    'The company has received the first one in the meantime, as it was.',
    'استلمت الشركة الألبوم الأول في هذه الأثناء كما كان.',
    "L'entreprise a reçu entre-temps le premier, tel qu'il était.",
  ],
});

type AlbumName = Pick<SideImageHeader, 'SideImageTypeID' | 'SideImageNumber' | 'SideImageGroupID'>;

export interface AlbumPicture {
  PictureID: string;
  PictureTakeTime: string;
  PictureNotes: string | null;
  PictureRankID: number | null;
  /** Its stars; 0 without any. */
  PictureRate: number;
}

export interface Album {
  /** Once it is saved. */
  name?: AlbumName;
  place?: AlbumPlace | undefined;
  /** In the order in which they were taken. */
  pictures: readonly AlbumPicture[];
  /** Those with which it was saved. The device may forget them when the company has got them. */
  savedIds?: readonly string[];
  /** Where the first of them was taken, if the device knew. */
  latitude: number | null;
  longitude: number | null;
}

export interface SavedAlbum extends Album {
  /** Its first picture, by which it is shown among others. */
  PictureID: string;
  name: AlbumName;
  place: AlbumPlace;
  date: string;
  /** The company has it, or may have it: it stays as it is. */
  isSent: boolean;
  /** 1 when the company has it for certain. */
  _IsUploaded: number;
}

/**
 * Nothing can take an album back from the company: it is changed and deleted as long as the company cannot have heard of it. Also of one that it
 * has refused it may know the pictures.
 */
const IS_OPEN = `(${IS_ONLY_HERE} AND _OwnerID IS NULL)`;

// Reading -------------------------------------------------------------------------------------------------------------

/** Those of a day, and earlier ones that still wait. */
const ALBUMS = sql<SideImageHeader & { IsOpen: 0 | 1; _IsUploaded: number }, [day: string]>`
  SELECT *, ${IS_OPEN} AS IsOpen FROM bfruSideImageHeader
  WHERE (SideImageDate >= ? OR _IsUploaded <> 1) AND ${isOwn()} ORDER BY SideImageDate DESC, SideImageGroupID DESC`;
const PICTURES = sql<SideImageDetail & { PictureRankID: number | null }, [day: string]>`
  SELECT d.*, p.PictureRankID FROM bfruSideImageDetail d LEFT JOIN bfruPicturesData p ON p.PictureID = d.PictureID
  WHERE (d.SideImageDate >= ? OR d._IsUploaded <> 1) AND ${isOwn('d.')} ORDER BY d.PictureTakeTime, d.Id`;

/** How people know it: by the number of its day, and its place there. */
export const numberOfAlbum = ({ SideImageGroupID, SideImageNumber }: AlbumName): string =>
  `${SideImageNumber}-${SideImageGroupID}`;

/** The latest first. */
export async function readAlbums(tx: Transaction, now: Date): Promise<SavedAlbum[]> {
  const today = toDateTolkaString(now);
  const pictures = grouped(await tx.getData(PICTURES, today), numberOfAlbum);
  return (await tx.getData(ALBUMS, today)).map((header) => {
    const own = (pictures.get(numberOfAlbum(header)) ?? []).map(pictureOf);
    return {
      PictureID: own[0]?.PictureID ?? '',
      name: nameOf(header),
      place: placeOf(header),
      pictures: own,
      savedIds: own.map(({ PictureID }) => PictureID),
      latitude: header.SideImageCurrentLatitude,
      longitude: header.SideImageCurrentLongitude,
      date: header.SideImageDate,
      isSent: header.IsOpen === 0,
      _IsUploaded: header._IsUploaded,
    };
  });
}

const nameOf = ({ SideImageGroupID, SideImageNumber, SideImageTypeID }: AlbumName): AlbumName => ({
  SideImageTypeID,
  SideImageNumber,
  SideImageGroupID,
});

const placeOf = (header: SideImageHeader): AlbumPlace => ({
  CustomerID: header.CustomerID,
  ...namesFrom(header, '_CustomerDesc', 'CustomerDesc'),
  SideImageLocationNote: header.SideImageLocationNote,
  SideImageSelectedLatitude: header.SideImageSelectedLatitude,
  SideImageSelectedLongitude: header.SideImageSelectedLongitude,
  SideImageLocationAddress: header._SideImageLocationAddress,
});

const pictureOf = (row: SideImageDetail & { PictureRankID: number | null }): AlbumPicture => ({
  PictureID: row.PictureID,
  PictureTakeTime: row.PictureTakeTime,
  PictureNotes: row.PictureNotes,
  PictureRankID: row.PictureRankID,
  PictureRate: row.PictureRate,
});

// Saving --------------------------------------------------------------------------------------------------------------

const SAVED = sql<SideImageHeader, [type: number, number: string, group: number]>`
  SELECT * FROM bfruSideImageHeader
  WHERE SideImageTypeID = ? AND SideImageNumber = ? AND SideImageGroupID = ? AND ${IS_OPEN}`;
const PICTURE_IDS = sql<{ PictureID: string }, [type: number, number: string, group: number]>`
  SELECT PictureID FROM bfruSideImageDetail WHERE SideImageTypeID = ? AND SideImageNumber = ? AND SideImageGroupID = ?`;
const LAST_OF_DAY = sql<AlbumName & Pick<SideImageHeader, 'SideImageSerial'>, [day: string, user: number]>`
  SELECT SideImageTypeID, SideImageNumber, SideImageSerial, MAX(SideImageGroupID) AS SideImageGroupID FROM bfruSideImageHeader
  WHERE substr(SideImageDate, 1, 8) = ? AND HHUserID = ?
  GROUP BY SideImageTypeID, SideImageNumber, SideImageSerial ORDER BY MAX(Id) DESC LIMIT 1`;

const keyOf = (name: AlbumName) =>
  [name.SideImageTypeID, name.SideImageNumber, name.SideImageGroupID] as const;

/** Saves a new album, or a changed one. Its number; nothing when it was not saved, which the user knows. */
export async function saveAlbum(app: App, album: Album & { place: AlbumPlace }): Promise<string | undefined> {
  let dropped: readonly string[] = [];
  const number = await app.tolka.saveDocument(async (tx, save) => {
    await save.demandRight({ makes: ['MERCHIMAGE'] });
    const saved = album.name && (await tx.getRecord(SAVED, ...keyOf(album.name)));
    const known = album.name ? await pictureIds(tx, album.name) : [];
    const before = [...known, ...(album.savedIds ?? [])];
    const added = album.pictures.filter(({ PictureID }) => !before.includes(PictureID));
    if (album.name && !saved) {
      // An upload has taken it while it was changed. What was taken since is not lost.
      if (added.length === 0) save.refuse('VoucherIsUploaded');
      save.tellWhenSaved('AlbumWasSent');
    }
    if (saved) {
      dropped = known.filter((id) => !album.pictures.some(({ PictureID }) => PictureID === id));
      await deletePictures(tx, saved, known);
      await tx.updateData({ bfruSideImageHeader: [{ pk: nameOf(saved), dt: aboutPlace(album) }] });
    }
    const header = saved ?? (await newHeader(app, tx, save));
    if (!saved) await save.insert(bfruSideImageHeader, [{ ...header, ...aboutPlace(album) }]);
    await insertPictures(save, header, saved ? album.pictures : added);
    await log(app, tx, save, header, !saved);
    app.menu.storeOperationState(tx, 'merch-sideimage', MenuState.Finished, documentOf(header));
    return numberOfAlbum(header);
  });
  if (number) dropFiles(app, dropped);
  return number;
}

const pictureIds = async (tx: Transaction, name: AlbumName): Promise<string[]> =>
  (await tx.getData(PICTURE_IDS, ...keyOf(name))).map(({ PictureID }) => PictureID);

async function deletePictures(tx: Transaction, album: AlbumName, ids: readonly string[]): Promise<void> {
  for (const PictureID of ids) await tx.deleteData({ bfruPicturesData: { PictureID } });
  await tx.deleteData({ bfruSideImageDetail: nameOf(album) });
}

/** Albums of one day go on with its number. */
async function newHeader(app: App, tx: Transaction, save: DocumentSave) {
  const { HHUserID, RouteID, TodayRouteID, VanID } = save.madeBy;
  const last = await tx.getRecord(LAST_OF_DAY, save.date.slice(0, 8), HHUserID);
  const vou = last ? undefined : await save.takeNumber('MERCHIMAGE');
  return {
    SideImageTypeID: last?.SideImageTypeID ?? vou!.VouTypeID,
    SideImageNumber: last?.SideImageNumber ?? vou!.VouNumber,
    SideImageSerial: last?.SideImageSerial ?? vou!.CurrentSerial,
    SideImageGroupID: (last?.SideImageGroupID ?? 0) + 1,
    SupervisorID: (await app.tolka.getOwner(tx))?.SupervisorID ?? null,
    HHUserID,
    VanID,
    RouteID,
    TodayRouteID,
    SideImageDate: save.date,
  };
}

const aboutPlace = ({ latitude, longitude, place }: Album & { place: AlbumPlace }) => ({
  CustomerID: place.CustomerID,
  SideImageLocationNote: place.SideImageLocationNote,
  SideImageSelectedLongitude: place.SideImageSelectedLongitude,
  SideImageSelectedLatitude: place.SideImageSelectedLatitude,
  SideImageCurrentLongitude: longitude,
  SideImageCurrentLatitude: latitude,
  ...namesFrom(place, 'CustomerDesc', '_CustomerDesc'),
  _SideImageLocationAddress: place.SideImageLocationAddress,
});

type Header = Awaited<ReturnType<typeof newHeader>>;

async function insertPictures(
  save: DocumentSave,
  header: Header,
  pictures: readonly AlbumPicture[],
): Promise<void> {
  const { HHUserID, RouteID, SideImageDate, SupervisorID, TodayRouteID, VanID } = header;
  const PictureActionID = PictureAction.side;
  await save.insert(
    bfruSideImageDetail,
    pictures.map(({ PictureID, PictureNotes, PictureRate, PictureTakeTime }) => ({
      ...nameOf(header),
      SupervisorID,
      HHUserID,
      VanID,
      RouteID,
      TodayRouteID,
      PictureID,
      PictureRate,
      PictureActionID,
      PictureTakeTime,
      PictureNotes,
      SideImageDate,
    })),
  );
  await save.insert(
    bfruPicturesData,
    pictures.map(({ PictureID, PictureNotes, PictureRankID, PictureTakeTime }) => ({
      HHUserID,
      PictureID,
      PictureActionID,
      PictureTakeTime,
      PictureNotes,
      PictureRankID,
      LocationID: null,
      CustomerID: null,
    })),
  );
}

const log = (
  { action }: App,
  tx: Transaction,
  save: DocumentSave,
  { SideImageNumber, SideImageTypeID }: AlbumName,
  isNew: boolean,
) => save.demand(action.onSideImage(tx, SideImageTypeID, SideImageNumber, save.date, isNew));

/** The menu keeps the name of the album that its entry was done with. */
const documentOf = (name: AlbumName): DocumentName => ({
  VouTypeID: name.SideImageTypeID,
  VouNumber: numberOfAlbum(name),
});

/** Deletes albums with their pictures, all of them or none. */
export async function deleteAlbums(app: App, albums: readonly SavedAlbum[]): Promise<boolean> {
  const dropped: string[] = [];
  const isDone = await app.tolka.saveDocument(async (tx, save) => {
    for (const { name } of albums) {
      if (!(await tx.getRecord(SAVED, ...keyOf(name)))) save.refuse('VoucherIsUploaded');
      const ids = await pictureIds(tx, name);
      await deletePictures(tx, name, ids);
      await tx.deleteData({ bfruSideImageHeader: name });
      await log(app, tx, save, name, false);
      app.menu.reopenOperation(tx, documentOf(name));
      dropped.push(...ids);
    }
    return true;
  });
  if (isDone) dropFiles(app, dropped);
  return isDone === true;
}

/** The company does not get pictures that no album shows. */
function dropFiles({ core }: App, ids: readonly string[]): void {
  for (const id of ids) core.images.setImageStatus(id, TO_DELETE);
}
