/** Vouchers that will be tracked once the company has them: they wait on this device for their upload. */
import type { App } from '../../app.ts';
import { namesFrom } from '../../base/names.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Statement } from '../../data/sql.ts';
import { ROW_REFUSED } from '../../data/sync/upload/deviceRows.ts';
import {
  CANCELLED,
  kindOf,
  type SavedDocument,
  savedDocuments,
  UPLOADED,
} from '../../documents/saved/savedKind.ts';
import { savedKinds } from '../../documents/saved/savedKinds.ts';
import { type TrackedVoucher, trackedKinds } from './trackedVouchers.ts';

/** What the list shows of a voucher, wherever it is. */
export type ListedVoucher = TrackedVoucher | WaitingVoucher;
type Names = `CustomerDescLan${1 | 2 | 3 | 4}`;
export interface WaitingVoucher
  extends Pick<TrackedVoucher, 'VouType' | 'VouNumber' | 'VouDate' | 'VouTotalVal' | 'CustomerID' | Names> {
  saved: SavedDocument;
}

const kinds = savedKinds('sales').filter(({ codes }) =>
  trackedKinds.some(({ code }) => codes.includes(code)),
);
const WAITING: Statement<SavedDocument, []> = savedDocuments(kinds);

export async function readWaiting({ data }: App): Promise<WaitingVoucher[]> {
  const documents = await data.transaction((tx) => tx.getData(WAITING));
  return documents
    .filter(
      ({ _IsUploaded, VoucherType }) =>
        _IsUploaded !== UPLOADED && trackedKinds.some(({ VouTypeID }) => VouTypeID === VoucherType),
    )
    .map((saved) => ({
      saved,
      VouType: saved.VoucherType,
      VouNumber: saved.VoucherNumber,
      VouDate: saved.VoucherDate,
      VouTotalVal: Math.abs(saved.VoucherValue ?? 0),
      CustomerID: saved.CustomerID,
      ...namesFrom(saved, 'PartyDesc', 'CustomerDesc'),
    }));
}

/** The company does not want it as it is. */
export const isRefused = ({ saved: { _IsUploaded, StatusID } }: WaitingVoucher): boolean =>
  _IsUploaded === ROW_REFUSED && StatusID !== CANCELLED;

/** Why it was refused, with the way to send it again; of all others what is in them. */
export function openWaiting(screen: ScreenController, voucher: WaitingVoucher): unknown {
  if (isRefused(voucher)) return screen.core.addPanel('core-refuseddocuments');
  return kindOf(kinds, voucher.saved)?.view?.(screen, voucher.saved);
}

const nameOf = ({ VouNumber, VouType }: ListedVoucher): string => `${VouType} ${VouNumber}`;

/**
 * Each voucher once, those that wait behind the others. Of one that the company has, but the device does not know that yet, the company knows more;
 * unless it was cancelled here since. What was cancelled before anybody has heard of it is no matter any more. One that was refused is told in
 * any case: his other phone may have sent another voucher with its number.
 */
export function together(
  told: readonly TrackedVoucher[],
  waiting: readonly WaitingVoucher[],
): ListedVoucher[] {
  const known = new Set(told.map(nameOf));
  const isCancelled = ({ saved }: WaitingVoucher) => saved.StatusID === CANCELLED;
  const here = waiting.filter((one) => isRefused(one) || known.has(nameOf(one)) === isCancelled(one));
  const cancelled = new Set(here.filter(isCancelled).map(nameOf));
  return [...told.filter((one) => !cancelled.has(nameOf(one))), ...here];
}
