/** The keypad of the counter: that of every voucher, on which a line can be taken off as well. */
import type { KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { Line } from '../model/lines.ts';
import { keypadFields } from '../voucher/keypadFields.ts';
import { lineKeypad } from '../voucher/lineKeypad.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';
import texts from './texts.ts';
import { isQuantity, removeLine } from './voiding.ts';

export const counterKeypad = (screen: POSInvoiceController) =>
  lineKeypad(screen, screen.kind, {
    fieldList: keypadFields(screen, screen.kind).map((field) => watched(screen, field)),
    keys: (line) =>
      screen.voucher.filled.includes(line) ? [{ key: 'DeleteItem', text: screen.text(texts.remove) }] : [],
    async onUnitQuantityTap(_, line) {
      if (await removeLine(screen, line)) screen.keypad.close();
    },
  });

/** What is taken off by typing nothing is taken off all the same. */
function watched(screen: POSInvoiceController, field: KeypadField<Line>): KeypadField<Line> {
  const confirm = field.confirm as (line: Line, value: number) => unknown;
  const watch = async (line: Line, value: number) => {
    screen.goods.latest = line;
    const isRemoved = value === 0 && isQuantity(field) && screen.voucher.filled.includes(line);
    const isTaken = isRemoved ? await removeLine(screen, line) : await confirm.call(screen, line, value);
    if (isTaken === true) screen.refusals.settle(line);
    return isTaken;
  };
  return { ...field, confirm: watch } as KeypadField<Line>;
}
