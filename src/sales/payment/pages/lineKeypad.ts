/** The keypad over the payments of a page: number, amount, and for other currencies the amount in them and their rate. */
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import { agree, type Check } from '../../model/asking.ts';
import texts from '../../voucher/payment/texts.ts';
import type { EditedLine } from '../entry/EditedLine.ts';
import { type RateChange, rateChecks } from '../entry/exchangeRate.ts';
import { CREDIT_CARD } from '../paymentKinds.ts';
import { lineFields } from './lineFields.ts';
import type PaymentLinesPage from './PaymentLines.ts';

/**
 * The first entry of lineFields with the key 'Number' whose kinds include this type names the
 * field; a type that no such entry lists falls back on texts.paymentNumber.
 */
const numberName = (type: number) =>
  lineFields.find(({ key, kinds }) => key === 'Number' && kinds.includes(type))?.name ?? texts.paymentNumber;

export function lineKeypad(page: PaymentLinesPage): UnitQuantity<EditedLine> {
  const { screen, type } = page;
  // Asked anew for each line, against the voucher's own currency: a line in that currency is
  // offered neither ValueInSelected nor ExchangeRate.
  const isForeign = ({ line }: EditedLine) => line.CurrencyID !== screen.voucher.terms.CurrencyID;
  const currencyOf = ({ line }: EditedLine) =>
    page.lookups.currencies.find(({ CurrencyID }) => CurrencyID === line.CurrencyID);
  /** One supervisor is enough for as long as the page is open. */
  const agreed = new Set<Check<RateChange>>();
  return new UnitQuantity<EditedLine>(screen, {
    itemStore: {
      // A getter, so that the keypad reads the page's present lines even after the page has put
      // another array in their place.
      get rows() {
        return page.lines;
      },
    },
    // On a cash page the line's currency is the title, so it has to be among
    // page.lookups.currencies.
    title: (edited) =>
      page.isCash ? screen.lan(currencyOf(edited)!, 'CurrencyName') : screen.lan(type, 'PaymentType'),
    fieldList: [
      {
        fieldName: 'Value',
        fieldType: 'money',
        title: texts.amount,
        confirm(edited, value) {
          edited.Value = value;
          page.changed(edited);
          return true;
        },
      },
      {
        fieldName: 'ValueInSelected',
        fieldType: 'float',
        title: texts.amount,
        isOffered: isForeign,
        confirm(edited, value) {
          edited.ValueInSelected = value;
          page.changed(edited);
          return true;
        },
      },
      {
        fieldName: 'ExchangeRate',
        fieldType: 'float',
        title: texts.rate,
        isOffered: isForeign,
        async confirm(edited, rate) {
          const { app, asker, voucher } = screen;
          const change = { app, voucher, payment: edited, currency: currencyOf(edited), rate };
          // The checks are awaited before the line is touched, so a rate that is not agreed to
          // leaves the line as it was and the page is not told of a change.
          if (!(await agree(rateChecks, change, asker, agreed))) return false;
          edited.exchangeAt(rate);
          page.changed(edited);
          return true;
        },
      },
      {
        fieldName: 'Number',
        fieldType: 'string',
        title: numberName(type.PaymentType),
        isOffered: () => !page.isCash,
        confirm(edited, typed) {
          const { lettersOfCardNumber: most } = page.rules;
          // Only credit cards have this limit, and a number of exactly that length still passes.
          // The refusal returns before edited.change, so the old number stays.
          if (type.PaymentType === CREDIT_CARD && typed.length > most)
            return screen.refuse('InvalidCCNumber', most);
          edited.change({ Number: typed });
          page.changed(edited);
          return true;
        },
      },
    ],
  });
}
