/** What the company wants to know of its goods in shops, by `DefaultDistributionType`: whether they are there, and how many where. */
import type { App } from '../../../app.ts';
import pictures from '../../../ui/pictures/texts.ts';
import { HOME } from '../../../ui/unit-quantity/KeypadTarget.ts';
import type { FoundUse } from '../../model/entries/foundQuantity.ts';
import type { Line } from '../../model/lines.ts';
import { isAsOrdered } from '../../model/sources/orderDelivery.ts';
import { isAsQuoted } from '../../model/sources/quotedOrder.ts';
import type { Voucher } from '../../model/Voucher.ts';
import { openOrderedLine } from '../delivery/changeDelivery.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { openQuotedLine } from '../quotations/editQuotation.ts';
import { isRequested, openRequestedLine } from '../requests/openRequestedLine.ts';
import { choosesInvoices } from '../returns/returnedSales.ts';
import texts from '../texts.ts';
import { takePicture } from './foundPictures.ts';

const WANTED: Readonly<Record<number, readonly FoundUse[]>> = {
  2: ['ShelfQty'],
  3: ['StoreQty'],
  4: ['ShelfQty', 'StoreQty'],
};

/** None where it is enough that they are there. */
export const countedPlaces = ({ tolka }: App): readonly FoundUse[] =>
  WANTED[tolka.getSetting('DefaultDistributionType', 1)] ?? [];

/** Where scanned goods are counted, by `DefaultDistributionPlace`; else in the store room, if that is wanted. */
const SCANNED: Readonly<Record<number, FoundUse>> = { 1: 'ShelfQty', 2: 'StoreQty' };

export function scannedPlace(app: App): FoundUse | undefined {
  const places = countedPlaces(app);
  const wanted = SCANNED[app.tolka.getSetting('DefaultDistributionPlace', 3)];
  return places.find((place) => place === wanted) ?? places.at(-1);
}

export const isFound = ({ Distribution: { IsExist, TotalQty } }: Line): boolean =>
  IsExist === 1 || TotalQty > 0;

/** It is there after all, or it is not, whatever was counted. */
export function toggleFound(voucher: Voucher, line: Line): void {
  const nothing = { ShelfQty: 0, StoreQty: 0, counts: [] };
  voucher.enter(line, 'Distribution', isFound(line) ? { ...nothing, IsExist: 0 } : { IsExist: 1 });
}

/** On the keypad of a line. Serials and dates need the room. */
export const foundKeys = (screen: InvoiceController) => ({
  keys: (line: Line) =>
    screen.keypad.feature === HOME
      ? [
          { key: 'IsExist', text: screen.text(texts.isThere), isPressed: isFound(line) },
          {
            key: 'TakePicture',
            text: screen.text(line.Distribution.PictureID === null ? pictures.take : texts.newPicture),
          },
        ]
      : [],
  onUnitQuantityTap: (key: string, line: Line) =>
    key === 'TakePicture' ? takePicture(screen, line) : toggleFound(screen.voucher, line),
});

/** The voucher only says whether goods are there. */
export const isOnlySeen = ({ app, voucher }: InvoiceController): boolean =>
  voucher.kind.isInShop && countedPlaces(app).length === 0;

export function openLine(screen: InvoiceController, line: Line): unknown {
  const { keypad, voucher } = screen;
  if (isAsOrdered(screen.app, voucher, line)) return openOrderedLine(screen, line);
  if (choosesInvoices(voucher, line)) return screen.pages.selectInvoice.showSelectInvoiceScreen(line);
  if (isRequested(voucher)) return openRequestedLine(screen, line);
  if (isAsQuoted(voucher)) return openQuotedLine(screen, line);
  if (isOnlySeen(screen)) return toggleFound(voucher, line);
  // What stands on the invoice has been brought back.
  const isBrought = voucher.kind.isReplacement && line.rfi !== undefined && !keypad.itemRecord;
  return isBrought ? keypad.show(line, 'ReturnItemQty') : keypad.show(line);
}
