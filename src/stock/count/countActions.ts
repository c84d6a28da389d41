/** The rarer keys of a count. */
import { DocumentSave } from '../../core/product/saveDocument.ts';
import { listKeys } from '../../documents/ItemList.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import type { StocktakingController as Screen } from './StocktakingController.ts';
import texts from './texts.ts';
import { insertCount } from './writeCount.ts';

type Action = ScreenAction<Screen>;

/** Of the goods in one state, as the list shows them: what nobody has found is not there. Or all of them are to be counted again. */
async function checkAll({ core, count, items }: Screen): Promise<void> {
  // The same tap works both ways: while one line is not fully checked it fills in zeros, and once
  // all are at 1 it wipes them. An empty list passes `every` as well and takes the wiping path,
  // where the loop has nothing to do.
  const rows = items.meant;
  const isAll = rows.every(({ IsChecked }) => IsChecked === 1);
  // Wiping is the one path that asks first, and any answer but `true` leaves the count as it was.
  if (isAll && (await core.showConfirmMessage('DataWillBeLost')) !== true) return;
  count.together(() => {
    for (const line of rows) {
      if (isAll) count.forget(line);
      else if (line.IsChecked === 0)
        for (const place of line.places) count.enterAt(line, place, { ItemQty: 0 });
    }
  });
  items.store.refresh();
}

const keys = listKeys<Screen>(({ items }) => items);

export const countActions: readonly Action[] = [
  {
    key: 'VanStockFilter',
    icon: 'truck',
    text: texts.onVanOnly,
    // The flag is turned before `look` and `filter` run, so both work with the new value.
    isOn: ({ VanStockFilter }) => VanStockFilter,
    tap: (screen) => {
      screen.VanStockFilter = !screen.VanStockFilter;
      screen.count.look();
      screen.items.filter();
    },
  },
  {
    key: 'AllItemsChecked',
    icon: 'check',
    text: texts.restIsMissing,
    // This has to stay the same test as `isAll` in `checkAll`, so that the key shows as on exactly
    // when a tap would wipe the count.
    isOn: ({ items }) => items.meant.every(({ IsChecked }) => IsChecked === 1),
    isOffered: ({ count, items }) => count.state !== undefined && items.store.rows.length > 0,
    tap: checkAll,
  },
  keys.categories,
  keys.orderBy,
];

async function printDraft({ app, core, data, draft, tolka }: Screen): Promise<void> {
  if (!(await tolka.getVouPri('STOCKTAKING', tolka.VouPrivilegPrintDraft)))
    return core.showMessage('NoPrivilegeToAccess');
  // The number comes from a transaction of its own, before printing starts. If none is given, its
  // message is shown and nothing is printed.
  const numbered = await data.transaction((tx) => tolka.getOwnerVou(tx, 'STOCKTAKING'));
  if (!numbered.ok) return core.showMessage(numbered.message);
  const { vou } = numbered;
  const record = {
    VoucherCode: 'STOCKTAKING',
    VoucherType: vou.VouTypeID,
    VoucherNumber: vou.VouNumber,
  };
  await app.printing.printDraft(record, (tx) =>
    insertCount(new DocumentSave(app, tx), draft, { vou, signed: {} }),
  );
}

export const summaryActions: readonly Action[] = [
  { key: 'PrintDraft', icon: 'print', text: texts.draft, tap: printDraft },
];
