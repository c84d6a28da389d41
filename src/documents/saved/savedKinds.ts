/** The kinds of saved documents that a list has, whichever feature they belong to: each is a file in a folder `kinds/`. */
import type { App } from '../../app.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { PrintRecord } from '../../printing/printedDocument.ts';
import { printThroughGate } from './printGate.ts';
import {
  kindOf,
  readSavedDocument,
  type SavedDocument,
  type SavedKind,
  type SavedList,
} from './savedKind.ts';

const found = import.meta.glob<{ default: SavedKind | SavedKind[] }>('../../*/**/kinds/*.ts', {
  eager: true,
});

const all = Object.values(found).flatMap((module) => module.default);

export const savedKinds = (list: SavedList): SavedKind[] => all.filter(({ lists }) => lists.includes(list));

/** Opens another document, such as one that has settled a count. */
export async function viewSaved(
  screen: ScreenController,
  {
    VoucherCode,
    VoucherNumber,
    VoucherType,
  }: Pick<SavedDocument, 'VoucherCode' | 'VoucherNumber' | 'VoucherType'>,
): Promise<void> {
  const { core, data, tolka } = screen;
  if (!(await tolka.getVouPri(VoucherCode, tolka.VouPrivilegView)))
    return core.showMessage('NoPrivilegeToAccess');
  const kind = kindOf(all, { VoucherCode });
  const name = { VouTypeID: VoucherType, VouNumber: VoucherNumber };
  const document = kind && (await data.transaction((tx) => readSavedDocument(tx, kind, name)));
  if (document) await kind.view?.(screen, document);
}

/** Prints a document of this device that is known by its number, where its row in a list may be printed. Answers as `print` does. */
export async function printAgain(
  app: App,
  record: PrintRecord,
  isAtOnce: boolean,
): Promise<boolean | undefined> {
  const { core, data, printing } = app;
  const { IsDeliveryNote, VoucherNumber, VoucherType } = record;
  const kind = kindOf(all, record);
  if (!kind) return printing.print(record, isAtOnce);
  const name = { VouTypeID: VoucherType, VouNumber: VoucherNumber };
  const read = () => data.transaction((tx) => readSavedDocument(tx, kind, name));
  const document = await read();
  if (!document) return void (await core.showMessage('PaperNotHere'));
  return printThroughGate(app, document, {
    gate: 'row',
    read,
    isAtOnce,
    isNote: IsDeliveryNote === 1,
    more: record,
  });
}
