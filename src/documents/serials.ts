/**
 * Serials are read from the goods themselves: typed or scanned. Whether they may also be picked from a list, the company says by
 * `SerialNumberSelectionAndEntryMode`. These are checks for whatever document takes them.
 */
import type { App } from '../app.ts';
import { namesFrom } from '../base/names.ts';
import type { Item } from '../data/tables/items.ts';
import type { Check } from '../ui/asking/agree.ts';
import { askSerialStatus } from '../ui/serials/askSerialStatus.ts';
import { type StockPlace, trackingOf } from './places.ts';

/** A serial that is about to be taken, or given back with a value of 0. */
export interface PickedSerial {
  app: App;
  line: Pick<
    Item,
    'ItemID' | 'ItemNumber' | `ItemNameLan${1 | 2 | 3 | 4}` | 'ItemTypeID' | 'BatchTrackingModeID'
  >;
  value: number;
  place?: (Pick<StockPlace, 'ItemBatch'> & { isChanged?: boolean }) | undefined;
  /** Tapped in a list, not read from the goods. */
  isByHand?: boolean;
  /** Typed from the goods, which some companies take for a choice by hand. */
  isTyped?: boolean | undefined;
}

const PickMode = {
  never: [2, 4],
  /** Of those: nor are they typed. */
  scanned: 4,
  /** After a question, and an approval for each serial that was not touched before. */
  eachApproved: 6,
  /** The same, with one approval for the document. */
  onceApproved: 7,
};

const modeOf = ({ app }: Pick<PickedSerial, 'app'>): number =>
  app.tolka.getSetting('SerialNumberSelectionAndEntryMode', 1);

export const mayPick: Check<PickedSerial> = (picked) => {
  const mode = modeOf(picked);
  const isRefused = picked.isTyped ? mode === PickMode.scanned : PickMode.never.includes(mode);
  return picked.isByHand && isRefused ? { message: 'ManualselectionNotAllow' } : undefined;
};

/** Some companies want them scanned. */
const SCANNED_ONLY = [3, 4, 6, 7];

export const mayType: Check<Pick<PickedSerial, 'app' | 'isTyped'>> = (picked) =>
  picked.isTyped && SCANNED_ONLY.includes(modeOf(picked)) ? { message: 'EnterSerialNotAllow' } : undefined;

const isAsked = (picked: PickedSerial): boolean =>
  Boolean(picked.isByHand) && [PickMode.eachApproved, PickMode.onceApproved].includes(modeOf(picked));

export const isSeen: Check<PickedSerial> = (picked) => {
  const { app, place } = picked;
  return isAsked(picked) && place
    ? {
        message: 'ChangeSerialStatusMsg',
        params: [place.ItemBatch],
        ask: async () => (await askSerialStatus(app.core, place)) !== undefined,
      }
    : undefined;
};

// What a supervisor allows --------------------------------------------------------------------------------------------

/** What she sees beside the serial: the name of the operation, which the company reads in the same words of every device, and more. */
type About<Picked> = (picked: Picked) => object | Promise<object>;

export const operation = (name: string, arabic: string) => ({
  OperationDescLan1: name,
  OperationDescLan2: arabic,
  OperationDescLan3: name,
  OperationDescLan4: name,
});

export const isPickApproved =
  <Picked extends PickedSerial>(about: About<Picked>): Check<Picked> =>
  (picked) => {
    const { place, value } = picked;
    if (!place || value === 0 || !isAsked(picked)) return undefined;
    const isForEach = modeOf(picked) === PickMode.eachApproved;
    if (isForEach && place.isChanged) return undefined;
    return {
      message: 'ManualselectionNotAllow',
      approval: 'CHANGESERSTATUS',
      covers: isForEach ? { [place.ItemBatch]: 1 } : 'all',
      readDetails: () => describe(picked, about, place.ItemBatch),
    };
  };

/** A whole document of them at once. */
export const mayTakeAll =
  <Picked extends PickedSerial>(about: About<Picked>): Check<Picked> =>
  (picked) => {
    const mode = modeOf(picked);
    if (trackingOf(picked.line) !== 'Serial' || mode < PickMode.eachApproved) return undefined;
    const message = 'AddSerialNotAllowed';
    if (mode !== PickMode.onceApproved) return { message };
    return {
      message,
      approval: 'CHANGESERSTATUS',
      covers: 'all',
      readDetails: () => describe(picked, about),
    };
  };

async function describe<Picked extends PickedSerial>(
  picked: Picked,
  about: About<Picked>,
  serialID?: string,
) {
  const { app, line } = picked;
  const user = await app.data.transaction((tx) => app.tolka.getHHUser(tx));
  const seen = {
    serialID,
    itemID: line.ItemID,
    ItemNumber: line.ItemNumber,
    HHUserID: user?.HHUserID,
    HHUserName: user?.HHUserName,
    ...namesFrom(user, 'HHUserDesc'),
    ...namesFrom(line, 'ItemName'),
    ...(await about(picked)),
    serialNumberSelectionAndEntryMode: modeOf(picked),
  };
  return { ACCustomField3: null, ACCustomField9: JSON.stringify(seen) };
}
