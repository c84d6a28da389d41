/**
 * What is noted at the shelves of a customer in one visit is one document, whatever screen has noted it: a header for each location, with its
 * goods, displays, pictures and shares. It gets its number with the first save, and stays in use until he is left.
 *
 *   const saved = await saveTracking(this.app, this.approvals, async (tracking) => {
 *     await tracking.note(LocationID, { HasRotation: 1 });
 *     await tracking.noteItems([{ LocationID, ItemID, ItemQtyBeforeFilling: 12 }]);
 *     await tracking.replace(bfruLocationTrackSharing, { LocationID }, brands);
 *     await tracking.replacePictures(LocationID, this.savedPictures, pictures);
 *   });
 *
 * Each screen names its own columns only: what others have noted stays. `readNoted` reads it again, and `confirmTracking` saves it where a
 * screen closes with it.
 */
import type { App } from '../../app.ts';
import { TO_DELETE } from '../../core/images/Images.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { shelfCounters } from '../../core/product/dayCounters.ts';
import { unpost } from '../../core/product/ledger.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { type SqlValue, type Statement, sql } from '../../data/sql.ts';
import {
  bfruLocationTrackFillingDetail,
  bfruLocationTrackHeader,
  bfruLocationTrackPictures,
  type LocationTrackHeader,
  type LocationTrackLine,
  type LocationTrackPicture,
} from '../../data/tables/locationTrackings.ts';
import type { NewRow, Row, Table } from '../../data/tables/table.ts';
import { bfruPicturesData } from '../../data/tables/visits.ts';
import { confirmDocument, type DocumentPlan } from '../../documents/confirmDocument.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';

/** The columns by which all rows name the document. */
type TrackingName = Pick<LocationTrackHeader, 'LocationTrackTypeID' | 'LocationTrackNumber'>;
type Noted<T extends Table> = Omit<NewRow<T>, keyof TrackingName>;

type NotedLine = Partial<LocationTrackLine> & Pick<LocationTrackLine, 'LocationID' | 'ItemID'>;
export type NotedPicture = Pick<
  LocationTrackPicture,
  'PictureID' | 'PictureActionID' | 'PictureTakeTime' | 'PictureNotes'
> &
  Partial<Pick<LocationTrackPicture, 'ItemID' | 'PictureGroupIndex' | 'LocationPlanogramID'>> & {
    PictureRankID: number | null;
  };

// Reading -------------------------------------------------------------------------------------------------------------

const OF_VISIT = sql<LocationTrackHeader, [customerId: number, journey: number, visit: number]>`
  SELECT * FROM bfruLocationTrackHeader
  WHERE CustomerID = ? AND HHLogJourneyNo = ? AND HHLogVisitNo = ? ORDER BY Id LIMIT 1`;

/** That of the open visit; nothing before the first save. */
export async function findTracking({ action, core }: App, tx: Transaction) {
  const { LogJourneyID, LogVisitID } = action.getLogState(tx);
  const CustomerID = core.getIntSetting('VisitCustomerID', 0);
  // Whatever is read of the document asks for it.
  return (await tx.getKept(OF_VISIT, CustomerID, LogJourneyID, LogVisitID))[0];
}

/** What was noted in this visit of one kind: `readNoted(app, tx, bfruLocationTrackSharing)`. */
export async function readNoted<T extends Table>(app: App, tx: Transaction, table: T): Promise<Row<T>[]> {
  const tracking = await findTracking(app, tx);
  return tracking ? rowsOf(tx, table, tracking) : [];
}

function rowsOf<T extends Table>(
  tx: Transaction,
  { name }: T,
  { LocationTrackNumber, LocationTrackTypeID }: TrackingName,
  LocationID?: number,
): Promise<Row<T>[]> {
  const at = LocationID === undefined ? [] : [LocationID];
  const noted: Statement<Row<T>> = {
    text: `SELECT * FROM ${name} WHERE LocationTrackTypeID = ? AND LocationTrackNumber = ?
      ${at.map(() => 'AND LocationID = ?')} ORDER BY Id`,
  };
  return tx.getData(noted, LocationTrackTypeID, LocationTrackNumber, ...at);
}

const PICTURES = sql<LocationTrackPicture & { PictureRankID: number | null }, [type: number, number: string]>`
  SELECT p.*, d.PictureRankID FROM bfruLocationTrackPictures p LEFT JOIN bfruPicturesData d ON d.PictureID = p.PictureID
  WHERE p.LocationTrackTypeID = ? AND p.LocationTrackNumber = ? ORDER BY p.Id`;

export async function readPictures(app: App, tx: Transaction) {
  const tracking = await findTracking(app, tx);
  return tracking ? tx.getData(PICTURES, tracking.LocationTrackTypeID, tracking.LocationTrackNumber) : [];
}

/** On how many of the places in a shop there are goods now, as far as somebody has looked. */
const FILLED = sql<{ filled: number; places: number }, [type: number, number: string, customerId: number]>`
  SELECT (SELECT COUNT(*) FROM bfruLocationTrackFillingDetail
      WHERE LocationTrackTypeID = ? AND LocationTrackNumber = ?
        AND COALESCE(ItemQtyAfterFilling, ItemIsAvailable = 1) > 0) AS filled,
    (SELECT COUNT(*) FROM bfrdLocationItem p JOIN bfrdLocation l ON l.LocationID = p.LocationID
        JOIN bfrdItem i ON i.ItemID = p.ItemID
      WHERE l.CustomerID = ? AND l.LocationRecordStatusID IS NOT 'D') AS places`;

// Saving --------------------------------------------------------------------------------------------------------------

export class VisitTracking {
  readonly name: TrackingName;
  /** Pictures that no longer belong to it. Their files go when it is saved. */
  readonly dropped: string[] = [];
  readonly #app: App;
  readonly #tx: Transaction;
  readonly #save: DocumentSave;
  /** That of a new location. */
  readonly #header: Noted<typeof bfruLocationTrackHeader>;

  private constructor(
    app: App,
    tx: Transaction,
    save: DocumentSave,
    name: TrackingName,
    header: Noted<typeof bfruLocationTrackHeader>,
  ) {
    this.#app = app;
    this.name = name;
    this.#header = header;
    this.#save = save;
    this.#tx = tx;
  }

  /** Goes on with that of the visit, or begins it under this number or the next one. */
  static async open(
    app: App,
    tx: Transaction,
    save: DocumentSave,
    given?: NumberedVoucher,
  ): Promise<VisitTracking> {
    const CustomerID = app.core.getIntSetting('VisitCustomerID', 0);
    const known = await findTracking(app, tx);
    if (known) await save.demandRight({ makes: ['LOCATIONTRACK'] });
    const { LocationTrackNumber, LocationTrackSerial, LocationTrackTypeID } =
      known ?? nameOf(given ?? (await save.takeNumber('LOCATIONTRACK')));
    await save.stampCustomer(CustomerID, '_LastLocationDate');
    const header = {
      ...save.madeBy,
      CustomerID,
      SupervisorID: (await app.tolka.getOwner(tx))?.SupervisorID ?? null,
      LocationID: 0,
      LocationTrackSerial,
      HasPhotos: 0 as const,
      HasExpiryTracking: 0 as const,
      HasRotation: 0 as const,
      LocationTrackStartTime: save.date,
      LocationTrackEndTime: save.date,
      LocationTrackDate: save.date,
      LocationTrackFiscDate: save.fiscDate,
      LocationTrackStatusID: 'A',
    };
    return new VisitTracking(app, tx, save, { LocationTrackTypeID, LocationTrackNumber }, header);
  }

  /** Of one location, or of the whole shop. */
  read<T extends Table>(table: T, LocationID?: number): Promise<Row<T>[]> {
    return rowsOf(this.#tx, table, this.name, LocationID);
  }

  /** Columns of a location's header, which it has from now on. */
  async note(LocationID: number, columns: Partial<LocationTrackHeader> = {}): Promise<void> {
    const [known] = await this.read(bfruLocationTrackHeader, LocationID);
    const dt = { LocationTrackEndTime: this.#save.date, ...columns };
    if (known) await this.#change(bfruLocationTrackHeader, [{ pk: { LocationID }, dt }]);
    else await this.#add(bfruLocationTrackHeader, [{ ...this.#header, ...dt, LocationID }]);
  }

  /**
   * Columns of items at their locations, the same of all. `known` are the lines as the screen has read them: what it has not changed
   * since may have been noted on another screen, and stays.
   */
  async noteItems(lines: readonly NotedLine[], known: readonly NotedLine[] = []): Promise<void> {
    const placeOf = ({ ItemID, LocationID }: NotedLine) => `${LocationID} ${ItemID}`;
    const present = new Set((await this.read(bfruLocationTrackFillingDetail)).map(placeOf));
    const before = new Map(known.map((line) => [placeOf(line), line]));
    const changes = lines
      .filter((line) => present.has(placeOf(line)))
      .map(({ ItemID, LocationID, ...columns }) => ({
        pk: { LocationID, ItemID },
        dt: changedIn(columns, before.get(placeOf({ ItemID, LocationID }))),
      }))
      .filter(({ dt }) => Object.keys(dt).length > 0);
    await this.#change(bfruLocationTrackFillingDetail, changes);
    const { CustomerID } = this.#header;
    const added = lines.filter((line) => !present.has(placeOf(line)));
    await this.#add(
      bfruLocationTrackFillingDetail,
      added.map((line) => ({ CustomerID, ...line })),
    );
    await this.#countFilling();
  }

  /** Home tells how full the shelves are. What was noted last in a visit holds. */
  async #countFilling(): Promise<void> {
    const { LocationTrackNumber: VouNumber, LocationTrackTypeID: VouTypeID } = this.name;
    const { CustomerID } = this.#header;
    const document = { VouTypeID, VouNumber };
    await unpost(this.#app, this.#tx, [document]);
    const found = (await this.#tx.getRecord(FILLED, VouTypeID, VouNumber, CustomerID))!;
    await this.#save.post(await shelfCounters(this.#tx, this.#save.date, document, CustomerID, found));
  }

  /** Puts these rows in the place of those that were there. */
  async replace<T extends Table>(
    table: T,
    of: Readonly<Record<string, SqlValue>>,
    rows: readonly Noted<T>[],
  ): Promise<void> {
    await this.#tx.deleteData({ [table.name]: { ...this.name, ...of } });
    await this.#add(table, rows);
  }

  /** Puts pictures in the place of those that the screen has known. What another screen has taken meanwhile stays. */
  async replacePictures(
    LocationID: number,
    known: readonly Pick<NotedPicture, 'PictureID'>[],
    pictures: readonly NotedPicture[],
  ): Promise<void> {
    const own = new Set([...known, ...pictures].map(({ PictureID }) => PictureID));
    const taken = await this.read(bfruLocationTrackPictures, LocationID);
    const before = taken.filter(({ PictureID }) => own.has(PictureID));
    for (const { PictureID } of before)
      await this.#tx.deleteData({ bfruLocationTrackPictures: { ...this.name, PictureID } });
    const { CustomerID, HHUserID, RouteID, SupervisorID, TodayRouteID, VanID } = this.#header;
    await this.#add(
      bfruLocationTrackPictures,
      pictures.map((picture) => ({
        PictureID: picture.PictureID,
        PictureActionID: picture.PictureActionID,
        PictureTakeTime: picture.PictureTakeTime,
        PictureNotes: picture.PictureNotes,
        ItemID: picture.ItemID ?? WHOLE,
        PictureGroupIndex: picture.PictureGroupIndex ?? null,
        LocationPlanogramID: picture.LocationPlanogramID ?? null,
        LocationID,
        CustomerID,
        HHUserID,
        RouteID,
        SupervisorID,
        TodayRouteID,
        VanID,
        LocationTrackDate: this.#save.date,
        LocationTrackFiscDate: this.#save.fiscDate,
        LocationTrackStatusID: 'A',
      })),
    );
    const ids = before.map(({ PictureID }) => PictureID);
    await this.replacePicturesData(LocationID, ids, pictures);
    const left = await this.read(bfruLocationTrackPictures, LocationID);
    await this.note(LocationID, { HasPhotos: left.length > 0 ? 1 : 0 });
  }

  /** What belongs to pictures besides their files. Those that are there no more are dropped. */
  async replacePicturesData(
    LocationID: number,
    before: readonly string[],
    pictures: readonly NotedPicture[],
  ): Promise<void> {
    const { CustomerID, HHUserID } = this.#header;
    for (const PictureID of before) await this.#tx.deleteData({ bfruPicturesData: { PictureID } });
    this.dropped.push(...before.filter((id) => !pictures.some(({ PictureID }) => PictureID === id)));
    await this.#save.insert(
      bfruPicturesData,
      pictures.map(({ PictureActionID, PictureID, PictureNotes, PictureRankID, PictureTakeTime }) => ({
        PictureID,
        PictureActionID,
        PictureTakeTime,
        PictureNotes,
        PictureRankID,
        LocationID,
        CustomerID,
        HHUserID,
      })),
    );
  }

  #change({ name }: Table, changes: readonly { pk: Noted<Table>; dt: Noted<Table> }[]): Promise<void> {
    return this.#tx.updateData({
      [name]: changes.map(({ dt, pk }) => ({ pk: { ...this.name, ...pk }, dt })) as never,
    });
  }

  #add<T extends Table>(table: T, rows: readonly Noted<T>[]): Promise<void> {
    return this.#save.insertData({ [table.name]: rows.map((row) => ({ ...this.name, ...row })) });
  }
}

/** What was found, what was filled and what is there now hang together: where one of them has changed, all are written. */
const COUNTS: ReadonlySet<string> = new Set<keyof LocationTrackLine>([
  'ItemQtyBeforeFilling',
  'ItemQtyAfterFilling',
  'ItemQtyShortage',
  'ItemFilledQty',
  'ItemIsAvailable',
]);

function changedIn(columns: Partial<LocationTrackLine>, known: Partial<LocationTrackLine> = {}) {
  const isChanged = ([name, value]: [string, unknown]) => value !== known[name as keyof LocationTrackLine];
  const all = Object.entries(columns);
  const isCounted = all.some((column) => COUNTS.has(column[0]) && isChanged(column));
  return Object.fromEntries(all.filter((column) => (COUNTS.has(column[0]) ? isCounted : isChanged(column))));
}

/** In the place of an item: the picture is of the whole location. */
const WHOLE = -1;

const nameOf = ({ CurrentSerial, VouNumber, VouTypeID }: NumberedVoucher) => ({
  LocationTrackTypeID: VouTypeID,
  LocationTrackNumber: VouNumber,
  LocationTrackSerial: CurrentSerial,
});

type Write = (tracking: VisitTracking, tx: Transaction, save: DocumentSave) => Promise<unknown>;

/** Saves what was noted while the screen stays open. Nothing when it was refused, which the user knows. */
export async function saveTracking(
  app: App,
  approvals: Approvals | undefined,
  write: Write,
): Promise<VisitTracking | undefined> {
  const saved = await app.tolka.saveDocument(async (tx, save) => {
    const tracking = await VisitTracking.open(app, tx, save);
    await write(tracking, tx, save);
    const { LocationTrackNumber: number, LocationTrackTypeID: type } = tracking.name;
    await approvals?.save(tx, { type, number, date: save.date });
    return tracking;
  });
  if (!saved) return undefined;
  dropFiles(app, saved);
  // The screen stays open with them, and they stand with the document once.
  approvals?.restore(approvals.saved);
  return saved;
}

const dropFiles = ({ core }: App, { dropped }: VisitTracking): void => {
  for (const id of dropped) core.images.setImageStatus(id, TO_DELETE);
};

/** Saves what was noted on a screen that closes with it. */
export async function confirmTracking<Facts extends object>(
  screen: ScreenController,
  { write, ...plan }: Omit<DocumentPlan<Facts>, 'vou' | 'write'> & { write: Write },
): Promise<boolean> {
  const { app, core, data, tolka } = screen;
  const found = await data.transaction(async (tx) => ({
    known: await findTracking(app, tx),
    next: await tolka.getOwnerVou(tx, 'LOCATIONTRACK'),
  }));
  if (!found.next.ok) {
    await core.showMessage(found.next.message);
    return false;
  }
  const { known, next } = found;
  let tracking: VisitTracking | undefined;
  const saved = await confirmDocument<Facts>(screen, {
    ...plan,
    vou: known
      ? { ...next.vou, VouNumber: known.LocationTrackNumber, CurrentSerial: known.LocationTrackSerial }
      : next.vou,
    ...(known && { isNumbered: true }),
    write: async (tx, save, { vou }) => {
      tracking = await VisitTracking.open(app, tx, save, vou);
      await write(tracking, tx, save);
    },
    follow: [() => tracking && dropFiles(app, tracking), ...(plan.follow ?? [])],
  });
  return saved !== undefined;
}
