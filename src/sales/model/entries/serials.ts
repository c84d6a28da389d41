/**
 * Serials are read from the goods themselves: typed or scanned. Whether they may also be picked from a list, the company says by
 * `SerialNumberSelectionAndEntryMode`.
 */
import { type PlacedQuantities, trackingOf } from '../../../documents/places.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import { askSerialStatus } from '../../../ui/serials/askSerialStatus.ts';
import type { Line } from '../lines.ts';
import { VOUCHER_CUSTOMER } from '../queries.ts';
import type { Entry } from './lineEntry.ts';

export interface PickedEntry extends Entry {
  place?: PlacedQuantities | undefined;
  /** Tapped in a list, not read from the goods. */
  isByHand?: boolean;
  /** Typed from the goods, which some companies take for a choice by hand. */
  isTyped?: boolean | undefined;
}
type PickCheck = Check<PickedEntry>;

// Typed or scanned ----------------------------------------------------------------------------------------------------

export interface ReadSerial {
  line: Line;
  serial: string;
}

const readChecks: readonly Check<ReadSerial>[] = [
  ({ serial }) => (serial ? undefined : { message: 'PleaseEnterItemSerialFirst' }),
  (read) => (placeOf(read) ? undefined : { message: 'SerialNotOnVan', params: [read.serial] }),
];

const placeOf = ({ line, serial }: ReadSerial): PlacedQuantities | undefined =>
  line.Invoice.places.find(({ ItemBatch }) => ItemBatch === serial);

/** Where it lies; nothing when it is not there, which the user is told. */
export const findSerial = async (
  read: ReadSerial,
  asker: Asker<ReadSerial>,
): Promise<PlacedQuantities | undefined> =>
  (await agree(readChecks, read, asker)) ? placeOf(read) : undefined;

// Picked from a list --------------------------------------------------------------------------------------------------

const PickMode = {
  never: [2, 4],
  /** Of those: nor are they typed. */
  scanned: 4,
  /** After a question, and an approval for each serial that was not touched before. */
  eachApproved: 6,
  /** The same, with one approval for the voucher. */
  onceApproved: 7,
};

const modeOf = ({ app }: Pick<Entry, 'app'>): number =>
  app.tolka.getSetting('SerialNumberSelectionAndEntryMode', 1);

export const mayPick: PickCheck = (entry) => {
  const mode = modeOf(entry);
  const isRefused = entry.isTyped ? mode === PickMode.scanned : PickMode.never.includes(mode);
  return entry.isByHand && isRefused ? { message: 'ManualselectionNotAllow' } : undefined;
};

/** Some companies want them scanned. */
const SCANNED_ONLY = [3, 4, 6, 7];

export const mayType: Check<Pick<Entry, 'app'> & { isTyped?: boolean | undefined }> = (entry) =>
  entry.isTyped && SCANNED_ONLY.includes(modeOf(entry)) ? { message: 'EnterSerialNotAllow' } : undefined;

const isAsked = (entry: PickedEntry): boolean =>
  Boolean(entry.isByHand) && [PickMode.eachApproved, PickMode.onceApproved].includes(modeOf(entry));

const isTaken = async ({ app }: Pick<Entry, 'app'>, { ItemBatch }: PlacedQuantities): Promise<boolean> =>
  (await askSerialStatus(app.core, { ItemBatch })) !== undefined;

export const isSeen: PickCheck = (entry) =>
  isAsked(entry) && entry.place
    ? {
        message: 'ChangeSerialStatusMsg',
        params: [entry.place.ItemBatch],
        ask: () => isTaken(entry, entry.place!),
      }
    : undefined;

export const isPickApproved: PickCheck = (entry) => {
  const { place, value } = entry;
  if (!place || value === 0 || !isAsked(entry)) return undefined;
  const isForEach = modeOf(entry) === PickMode.eachApproved;
  if (isForEach && place.isChanged) return undefined;
  return {
    message: 'ManualselectionNotAllow',
    approval: 'CHANGESERSTATUS',
    covers: isForEach ? { [place.ItemBatch]: 1 } : 'all',
    readDetails: async () => ({
      ACCustomField3: null,
      ACCustomField9: JSON.stringify(await describe(entry, place.ItemBatch)),
    }),
  };
};

/** A whole invoice of them at once. */
export const mayTakeAll: PickCheck = (entry) => {
  const mode = modeOf(entry);
  if (trackingOf(entry.line) !== 'Serial' || mode < PickMode.eachApproved) return undefined;
  const message = 'AddSerialNotAllowed';
  if (mode !== PickMode.onceApproved) return { message };
  const readDetails = async () => ({
    ACCustomField3: null,
    ACCustomField9: JSON.stringify(await describe(entry)),
  });
  return { message, approval: 'CHANGESERSTATUS', covers: 'all', readDetails };
};

/** What the supervisor sees of it. */
async function describe({ app, line, voucher }: PickedEntry, serialID?: string): Promise<object> {
  const [user, customer] = await app.data.transaction((tx) =>
    Promise.all([app.tolka.getHHUser(tx), tx.getRecord(VOUCHER_CUSTOMER, voucher.terms.CustomerID)]),
  );
  return {
    serialID,
    itemID: line.ItemID,
    ItemNumber: line.ItemNumber,
    HHUserID: user?.HHUserID,
    HHUserName: user?.HHUserName,
    CustomerNumber: customer?.CustomerNumber,
    ...inLanguages(user, 'HHUserDesc'),
    ...inLanguages(line, 'ItemName'),
    ...inLanguages(customer, 'CustomerDesc'),
    ...inLanguages(voucher.rfi ? returned : sold, 'OperationDesc'),
    serialNumberSelectionAndEntryMode: modeOf({ app }),
  };
}

/** The company reads the same words of every device. */
const named = (name: string, arabic: string) => ({
  ...{ OperationDescLan1: name, OperationDescLan2: arabic },
  ...{ OperationDescLan3: name, OperationDescLan4: name },
});
const sold = named('Invoice', 'فاتورة');
const returned = named('Return from invoice', 'الترجيع من فاتورة');

const inLanguages = (row: object | undefined, name: string): object =>
  Object.fromEntries(
    [1, 2, 3, 4].map((number) => [`${name}Lan${number}`, (row as Row | undefined)?.[`${name}Lan${number}`]]),
  );
type Row = Record<string, unknown>;
