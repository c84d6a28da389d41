/** The kinds of saved documents that a list has, whichever feature they belong to: each is a file in a folder `kinds/`. */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { readSavedDocument, type SavedDocument, type SavedKind, type SavedList } from './savedKind.ts';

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
  const kind = all.find(({ codes }) => codes.includes(VoucherCode));
  const name = { VouTypeID: VoucherType, VouNumber: VoucherNumber };
  const document = kind && (await data.transaction((tx) => readSavedDocument(tx, kind, name)));
  if (document) await kind.view?.(screen, document);
}
