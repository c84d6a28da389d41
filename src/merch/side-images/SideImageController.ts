/**
 * Albums of pictures that merchandisers take of a shop or another place. The first page shows those of today; the other one holds an album while
 * its pictures are taken, rated and annotated. Nothing of it is saved before the user says so, and nothing is lost if the camera ends the app.
 */
import { sumOf } from '../../base/arrays.ts';
import { type GeoPoint, isValidLocation } from '../../base/geoPoint.ts';
import { PictureKind } from '../../core/images/album.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { PictureRank } from '../../data/tables/locations.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { PICTURE_RANKS } from '../../ui/pictures/pictureRanks.ts';
import {
  type Album,
  type AlbumPicture,
  deleteAlbums,
  numberOfAlbum,
  readAlbums,
  type SavedAlbum,
  saveAlbum,
} from './albums.ts';
import { type AlbumPlace, askAlbumPlace, placeOfCustomer } from './place/askAlbumPlace.ts';
import texts from './texts.ts';

const EMPTY: Album = { pictures: [], latitude: null, longitude: null };

interface AlbumsConfig {
  /** The number of one that is opened at once. */
  album?: string;
}

export class SideImageController extends ScreenController<AlbumsConfig> {
  readonly asker = new UserAsker(this.app);
  ranks: readonly PictureRank[] = [];
  /** Those of today and earlier ones that wait, the latest first. */
  albums: readonly SavedAlbum[] = [];
  /** The open one, as it would be saved. */
  album: Album = EMPTY;

  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ album: this.album }),
    isMissed: (): boolean => this.isChanged,
    question: () => 'cancelChanges',
  });

  /** The albums, each by its first picture. */
  readonly covers: PictureGrid<SavedAlbum> = new PictureGrid<SavedAlbum>(this, {
    pictures: () => this.albums,
    change: (albums) => this.#delete(this.albums.filter((one) => !albums.includes(one))),
    isLocked: ({ isSent }) => isSent,
    isSaved: () => true,
    open: (album) => this.#open(album),
    question: (albums) => ['DeleteAlbums', albums.length, sumOf(albums, ({ pictures }) => pictures.length)],
  });
  readonly grid: PictureGrid<AlbumPicture> = new PictureGrid<AlbumPicture>(this, {
    pictures: () => this.album.pictures,
    change: (pictures) => this.#setPictures(pictures),
    make: (PictureID) => ({ ...this.grid.newPicture(PictureID), PictureRate: 0 }),
    imageType: () => PictureKind.message,
    ranks: () => this.ranks,
    isRated: true,
    canChange: () => !this.isSent,
    isSaved: ({ PictureID }) => this.album.savedIds?.includes(PictureID) === true,
    takeKey: 'Camera',
  });

  right = (): Right => ({ makes: ['MERCHIMAGE'] });

  async initPanel(config: AlbumsConfig): Promise<void> {
    this.ranks = await this.data.transaction((tx) => tx.getKept(PICTURE_RANKS));
    await this.#read();
    this.openPage({ name: 'albums', titlebar: this.definition.titlebar });
    const kept = this.unsaved.takeUp()?.album;
    if (kept && kept.pictures.length > 0 && !this.#wasSaved(kept)) this.#open(kept);
    else await this.refreshPanel(config);
  }
  /** Asked for one album. Another one in work stays, and is not taken for it. */
  async refreshPanel({ album }: AlbumsConfig): Promise<void> {
    const wanted = this.#find(album);
    if (!wanted || wanted === this.saved) return;
    if (this.page?.name === 'albums') this.#open(wanted);
    else await this.core.showMessage('closeOpenPanel');
  }

  async #read(): Promise<void> {
    this.albums = await this.data.transaction((tx) => readAlbums(tx, this.core.getDate()));
  }
  /** A synchronisation has sent some. */
  onPanelChange = (): Promise<void> => this.#read();

  /** The app was killed in the moment of its save. */
  #wasSaved({ name, pictures }: Album): boolean {
    const [first] = pictures;
    const ids = this.albums.flatMap((album) => album.pictures.map(({ PictureID }) => PictureID));
    return !name && ids.includes(first!.PictureID);
  }

  #find(number: string | undefined): SavedAlbum | undefined {
    return this.albums.find(({ name }) => numberOfAlbum(name) === number);
  }

  // The open album --------------------------------------------------------------------------------------------------

  /** The open one, as it is saved. */
  get saved(): SavedAlbum | undefined {
    const { name } = this.album;
    return name && this.#find(numberOfAlbum(name));
  }
  get isChanged(): boolean {
    const contentOf = ({ pictures = [], place }: Partial<Album> = {}) => JSON.stringify([place, pictures]);
    return this.album.pictures.length > 0 && contentOf(this.album) !== contentOf(this.saved);
  }
  /** The company has it. What was taken while it was sent is still to be saved. */
  get isSent(): boolean {
    return this.saved?.isSent === true && !this.isChanged;
  }

  #open(album: Album): void {
    this.album = album;
    const title = album.name ? texts.album : texts.newAlbum;
    this.openPage({ name: 'album', titlebar: { title }, confirmContainer: () => this.#mayLeave() });
  }

  /** A new one, which begins with its first picture. In a visit it is clear which shop that shows. */
  async #begin(): Promise<void> {
    const visited = this.core.getIntSetting('VisitCustomerID', 0);
    const customer = await this.data.transaction((tx) => this.customer.getCustomer(tx, visited));
    this.#open({ ...EMPTY, place: customer && placeOfCustomer(customer) });
    await this.grid.take();
    if (this.album.pictures.length === 0) await this.closePage();
  }

  #put(changed: Partial<Album>): void {
    this.album = { ...this.album, ...changed };
    this.unsaved.keep();
  }

  async #setPictures(pictures: readonly AlbumPicture[]): Promise<void> {
    const isBegun = this.album.pictures.length > 0;
    const { saved } = this;
    this.#put({ pictures });
    if (!isBegun) this.run(() => this.#locate(this.album));
    if (pictures.length > 0) return;
    // Without a picture there is no album.
    if (saved && !(await this.#delete([saved]))) this.#put(saved);
    else await this.#close();
  }

  /** Albums lie where their first picture was taken. The device may need a while to find out. */
  async #locate({ pictures: [first] }: Album): Promise<void> {
    const put = ({ latitude, longitude }: GeoPoint) => {
      const isOpen = this.album.pictures[0]?.PictureID === first?.PictureID;
      if (isOpen && isValidLocation(latitude, longitude)) this.#put({ latitude, longitude });
    };
    put(this.device.lastPosition);
    const found = await this.device.getPosition({ silent: true });
    if (found?.ok) put(found.position);
  }

  async onAlbumTap({ key }: KeyTap): Promise<void> {
    if (key === 'ChooseLocation') await this.#askPlace();
  }
  async #askPlace(): Promise<AlbumPlace | undefined> {
    const place = await askAlbumPlace(this, this.album.place);
    if (place) this.#put({ place });
    return place;
  }

  async onAlbumFootTap(tap: KeyTap): Promise<void> {
    if (await this.grid.tap(tap)) return;
    if (tap.key === 'Confirm') await this.#save();
  }

  async #save(): Promise<void> {
    const { app, core } = this;
    if (!this.isChanged) return void (await this.closePage());
    const place = this.album.place ?? (await this.#askPlace());
    if (!place) return;
    const { album } = this;
    const number = await core.busy('SavingAlbum', () => saveAlbum(app, { ...album, place }));
    if (!number) return;
    await this.#close();
    // The company may have got the others by themselves.
    const count = this.#find(number)!.pictures.length;
    core.tell('documentSaved', [nameOfPlace(this, place), number, this.text(texts.pictures, count)]);
    this.menu.reloadMenuStatus();
  }

  /** There is nothing left to save. */
  async #close(): Promise<void> {
    this.#forget();
    await this.#read();
    await this.closePage();
  }
  #forget(): void {
    this.album = EMPTY;
    this.unsaved.keep();
  }

  async #mayLeave(): Promise<boolean> {
    if (!(await this.unsaved.mayGiveUp())) return false;
    this.grid.giveUp();
    this.#forget();
    return true;
  }

  // The albums ------------------------------------------------------------------------------------------------------

  async onAlbumsFootTap({ key }: KeyTap): Promise<void> {
    if (key === 'Camera') await this.#begin();
    else await this.covers.tap({ key });
  }

  async #delete(albums: readonly SavedAlbum[]): Promise<boolean> {
    const isDone = await deleteAlbums(this.app, albums);
    await this.#read();
    this.menu.reloadMenuStatus();
    return isDone;
  }
}

export const nameOfPlace = (screen: ScreenController, place: AlbumPlace): string =>
  place.SideImageLocationNote ?? screen.lan(place, 'CustomerDesc');
