/** The keypad over the payments of a page: number, amount, and for other currencies the amount in them and their rate. */
import { Approvals } from '../../access-card/Approvals.ts';
import { agree } from '../../asking/agree.ts';
import { UserAsker } from '../../asking/UserAsker.ts';
import { UnitQuantity } from '../../unit-quantity/UnitQuantity.ts';
import type { EditedLine } from '../entry/EditedLine.ts';
import { OTHER_RATE, type RateChange, rateChecks } from '../entry/exchangeRate.ts';
import { CREDIT_CARD } from '../paymentKinds.ts';
import { lineFields } from './lineFields.ts';
import type { PaymentLines } from './PaymentLines.ts';
import texts from './texts.ts';

/**
 * The name comes from the number field that lineFields has for this kind, so keypad and page call
 * it the same; a kind without such a field gets the general name.
 */
const numberName = (type: number) =>
  lineFields.find(({ key, kinds }) => key === 'Number' && kinds.includes(type))?.name ?? texts.paymentNumber;

/**
 * Builds one keypad over all lines of the page. Each confirm writes to the edited line first and
 * then calls page.changed, so the page sees the new value; a confirm that refuses leaves the line
 * as it was.
 */
export function lineKeypad(page: PaymentLines): UnitQuantity<EditedLine> {
  const { screen, type, ways } = page;
  // Judged by the line and not by the page, since lines may differ in currency: the foreign amount
  // and the rate are offered only where this holds.
  const isForeign = ({ line }: EditedLine) => line.CurrencyID !== page.terms.CurrencyID;
  const currencyOf = ({ line }: EditedLine) =>
    page.lookups.currencies.find(({ CurrencyID }) => CurrencyID === line.CurrencyID);
  /** Named where there is another one to type an amount in. */
  const own = page.lookups.currencies.length > 1 ? page.lookups.currencies[0] : undefined;
  /** One approval is enough for as long as the keypad is open. */
  let allowed = new Approvals(screen.app);
  // The closed promise of the keypad at the last rate confirmation. It serves as a mark of that
  // opening and is compared, not awaited.
  let opened: Promise<boolean> | undefined;
  const keypad = new UnitQuantity<EditedLine>(screen, {
    itemStore: {
      // Read anew each time, so the keypad follows page.lines when the page puts another list in
      // its place.
      get rows() {
        return page.lines;
      },
    },
    title: (edited) =>
      page.isCash ? screen.lan(currencyOf(edited)!, 'CurrencyName') : screen.lan(type, 'PaymentType'),
    fieldList: [
      {
        fieldName: 'Value',
        fieldType: 'money',
        title: own ? screen.text(texts.amountIn, own.CurrencySymbol) : texts.amount,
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
          const { document } = ways;
          const { customer } = document;
          const change = {
            app: screen.app,
            customer,
            document,
            payment: edited,
            currency: currencyOf(edited),
            rate,
          };
          // Another closed promise means that the keypad was opened again, so earlier approvals no
          // longer count. Within one opening the same Approvals object goes to each UserAsker, and
          // a second rate can rest on the first approval.
          if (opened !== keypad.closed) allowed = new Approvals(screen.app);
          opened = keypad.closed;
          // Nothing is written before all rate checks have agreed; on a refusal the line keeps its
          // old rate.
          if (!(await agree<RateChange>(rateChecks, change, new UserAsker(screen.app, allowed))))
            return false;
          // An approval exists only where the checks asked for one. It is copied to the document
          // because allowed is replaced at the next opening.
          const approval = allowed.get(OTHER_RATE);
          if (approval) document.approvals.add(approval);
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
          // Only credit cards have this bound, and it counts typed characters: with a most of 12,
          // a number of 13 is refused.
          if (type.PaymentType === CREDIT_CARD && typed.length > most)
            return screen.refuse('InvalidCCNumber', most);
          edited.change({ Number: typed });
          page.changed(edited);
          return true;
        },
      },
    ],
  });
  return keypad;
}
