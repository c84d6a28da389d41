/**
 * Pictures that the company must see at once: of a shelf, or of the shop as a whole. Each is saved as soon as it is taken. Those that are marked
 * are sent on the spot; the others go with the next synchronisation.
 */
import { PictureAction, PictureKind } from '../../core/images/album.ts';
import { MenuState } from '../../core/menu/menuEntries.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { type Done, done, failed } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { SYNC_FIELDS } from '../../data/sync/companyService.ts';
import type { PictureRank } from '../../data/tables/locations.ts';
import type { PictureData } from '../../data/tables/visits.ts';
import type { KeyTap } from '../../kit/label.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { PICTURE_RANKS } from '../../ui/pictures/pictureRanks.ts';
import type { AtLocation } from '../tracking/LocationPager.ts';

const PICTURES = sql<EmergencyPicture, [customerId: number]>`
  SELECT * FROM bfruPicturesData WHERE PictureActionID = 6 AND CustomerID = ? ORDER BY Id`;
const SENT = 1;
/** The company answers at once, or not at all. */
const TIMEOUT = 500;

type EmergencyPicture = PictureData & { CustomerID: number; _IsUploaded?: number | null };

export class EmergencyPicturesController extends ScreenController<AtLocation> {
  ranks: readonly PictureRank[] = [];
  /** Of this visit's customer: those of the shelf that it was opened at, or all. */
  pictures: readonly EmergencyPicture[] = [];
  chosen: 'UnSentImage' | 'SendImage' = 'UnSentImage';
  readonly unsent = this.#grid(({ _IsUploaded }) => _IsUploaded !== SENT);
  readonly sent = this.#grid(({ _IsUploaded }) => _IsUploaded === SENT);

  async initPanel(): Promise<unknown> {
    if (this.tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    this.ranks = await this.data.transaction((tx) => tx.getKept(PICTURE_RANKS));
    await this.#read();
    return undefined;
  }

  async #read(): Promise<void> {
    const all = await this.data.transaction((tx) => tx.getData(PICTURES, this.#customerId));
    const { LocationID } = this.config;
    this.pictures = all.filter((one) => LocationID === undefined || one.LocationID === LocationID);
  }
  get #customerId(): number {
    return this.core.getIntSetting('VisitCustomerID', 0);
  }

  get shown(): PictureGrid<EmergencyPicture> {
    return this.chosen === 'SendImage' ? this.sent : this.unsent;
  }

  #grid(isIts: (one: EmergencyPicture) => boolean): PictureGrid<EmergencyPicture> {
    const grid: PictureGrid<EmergencyPicture> = new PictureGrid<EmergencyPicture>(this, {
      pictures: () => this.pictures.filter(isIts),
      change: (pictures) => this.#save(this.pictures.filter(isIts), pictures),
      make: (PictureID) => ({
        ...grid.newPicture(PictureID),
        PictureActionID: PictureAction.emergency,
        CustomerID: this.#customerId,
        LocationID: this.config.LocationID ?? null,
        HHUserID: this.core.getIntSetting('HHUserID', 0),
      }),
      imageType: () => PictureKind.location,
      ranks: () => this.ranks,
      canChange: () => grid !== this.sent,
    });
    return grid;
  }

  /** Whatever has changed of them: one was taken, ranked, annotated or deleted. */
  async #save(before: readonly EmergencyPicture[], now: readonly EmergencyPicture[]): Promise<void> {
    await this.data.transaction(async (tx) => {
      for (const one of before.filter((picture) => !now.includes(picture)))
        await tx.deleteData({ bfruPicturesData: { PictureID: one.PictureID } });
      for (const one of now.filter((picture) => !before.includes(picture))) {
        const { HHUserID, PictureActionID, PictureID, PictureNotes, PictureRankID, PictureTakeTime } = one;
        const { CustomerID, LocationID } = one;
        const row = { HHUserID, PictureID, PictureActionID, PictureTakeTime, PictureNotes, PictureRankID };
        await tx.insertData({ bfruPicturesData: [{ ...row, LocationID, CustomerID }] });
      }
      if (now.length > 0) this.menu.storeOperationState(tx, 'merch-emergencyimage', MenuState.Finished);
    });
    this.menu.reloadMenuStatus();
    await this.#read();
  }

  // Sending ---------------------------------------------------------------------------------------------------------

  async onFootTap(tap: KeyTap): Promise<void> {
    if (await this.shown.tap(tap)) return;
    if (tap.key === 'DoSendImage') await this.#sendSelected();
    else if (tap.key === 'Close') await this.core.removePanel(this);
  }
  onViewTap({ key }: KeyTap): void {
    if (key === 'UnSentImage' || key === 'SendImage') this.chosen = key;
  }

  async #sendSelected(): Promise<void> {
    const { core, unsent } = this;
    // One alone is meant without a mark.
    const wanted = unsent.pictures.length === 1 ? unsent.pictures : unsent.selected;
    if (wanted.length === 0) return core.showMessage('PleaseSelectImageFirst');
    if (!(await core.showConfirmMessage('SendEmergencyImage', [wanted.length]))) return;
    let fault: string | undefined;
    for (const one of wanted) {
      const sent = await this.#send(one);
      if (sent.ok) continue;
      fault = sent.message;
      // One that is not taken holds up no other.
      if (fault !== 'uploadNotTaken') break;
    }
    await this.#read();
    if (fault) await core.showMessage(fault);
    else core.tell('sendingEmergencyImagesuccessfully', [wanted.length]);
  }

  /** First its facts, then the picture itself. What fails on the way goes with the next synchronisation. */
  async #send(picture: EmergencyPicture): Promise<Done> {
    const { action, core, data, sync } = this;
    const { LocationID, PictureActionID, PictureID, PictureNotes, PictureRankID, PictureTakeTime } = picture;
    const told = await sync.request(
      'UploadEmergencyImage',
      {
        hhUserId: core.getIntSetting('HHUserID', 0),
        customerId: picture.CustomerID,
        pictureId: PictureID,
        pictureActionId: PictureActionID,
        pictureNotes: PictureNotes,
        pictureRankId: PictureRankID,
        locationId: LocationID,
        pictureTakeTime: PictureTakeTime,
      },
      { timeout: TIMEOUT, standard: SYNC_FIELDS },
    );
    if (!told.ok) return failed('InvalidConnection');
    const sent = await sync.syncUploadImage({ imageId: PictureID });
    if (!sent.ok) return sent;
    await data.transaction(async (tx) => {
      await tx.updateData({ bfruPicturesData: [{ pk: { PictureID }, dt: { _IsUploaded: SENT } }] });
      await action.onSendEmergencyPicture(tx, picture.CustomerID, PictureID, LocationID ?? 0);
    });
    return done;
  }
}
