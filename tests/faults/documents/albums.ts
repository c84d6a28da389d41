import type { App } from '../../../src/app.ts';
import {
  type Album,
  type AlbumPicture,
  deleteAlbums,
  readAlbums,
  saveAlbum,
} from '../../../src/merch/side-images/albums.ts';
import { placeOfCustomer } from '../../../src/merch/side-images/place/askAlbumPlace.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';

const place = placeOfCustomer({
  CustomerID: 1,
  CustomerDescLan1: 'A shop',
  CustomerDescLan2: null,
  CustomerDescLan3: null,
  CustomerDescLan4: null,
});

const picture = (random: Random): AlbumPicture => ({
  PictureID: crypto.randomUUID(),
  PictureTakeTime: '20260302080000000',
  PictureNotes: null,
  PictureRankID: 1,
  PictureRate: random.below(6),
});

/** A new album, or one more picture in place of another; now and then one is deleted, as long as the company has not got it. */
async function save(app: App, random: Random): Promise<void> {
  const albums = await app.data.transaction((tx) => readAlbums(tx, app.core.getDate()));
  const open = random.pick(albums.filter(({ isSent }) => !isSent));
  if (open && random.isOnceIn(4)) await deleteAlbums(app, [open]);
  else {
    const begun: Album = { pictures: [], latitude: 24.7, longitude: 46.7 };
    const album = open && random.isOnceIn(2) ? open : begun;
    await saveAlbum(app, { ...album, place, pictures: [...album.pictures.slice(1), picture(random)] });
  }
}

/** No picture is shown by two albums, and none by an album that is not there. */
function check(rowsOf: (table: string) => object[]): void {
  const nameOf = ({ SideImageGroupID, SideImageNumber }: Record<string, unknown>) =>
    `${SideImageNumber} ${SideImageGroupID}`;
  const albums = new Set((rowsOf('bfruSideImageHeader') as Record<string, unknown>[]).map(nameOf));
  const pictures = rowsOf('bfruSideImageDetail') as Record<string, unknown>[];
  if (pictures.some((one) => !albums.has(nameOf(one)))) throw new Error('A picture has lost its album');
  if (new Set(pictures.map(({ PictureID }) => PictureID)).size < pictures.length)
    throw new Error('A picture is in two albums');
}

/** The album, and what the company hears of its picture. */
export default documentKind(save, check, { changesEarlier: 2 });
