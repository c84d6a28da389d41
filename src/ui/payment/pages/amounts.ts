/** Kinds of payments that are one amount, such as cash or what was paid in advance: the keypad for it, and what it becomes. */
import type { AdvanceNote } from '../../../data/tables/payments.ts';
import type { Objection } from '../../asking/agree.ts';
import { UnitQuantity } from '../../unit-quantity/UnitQuantity.ts';
import { ownCash, type PaymentLine } from '../payment.ts';
import { ADVANCE_NOTE, CASH, LOYALTY_POINTS } from '../paymentKinds.ts';
import type { OfferedPaymentType } from '../paymentTypes.ts';
import texts from './texts.ts';
import type { WaysToPay } from './WaysToPay.ts';

/** A kind of payment with what is paid in it. */
interface Amount {
  type: OfferedPaymentType;
  readonly Value: number;
}

/**
 * The rest is worked out once, before the keypad opens, so the key that offers an amount and the
 * check in confirm measure against the same figure. What is confirmed goes to ways as payment
 * lines.
 */
export function askAmount(ways: WaysToPay, type: OfferedPaymentType): Promise<boolean> {
  const { screen } = ways;
  const { utils } = screen;
  const rest = ways.restWithout(type.PaymentType);
  const keypad = new UnitQuantity<Amount>(screen, {
    title: () => screen.lan(type, 'PaymentType'),
    about: () => ways.about(type),
    keys: () => {
      // With 80 left to pay and 50 available the key offers 50 as all of it; with 200 available it
      // offers 80 as the rest. At zero or below there is no key.
      const value = Math.min(rest, ways.available(type.PaymentType));
      const name = value === rest ? texts.theRest : texts.allOfIt;
      return value > 0 ? [{ key: 'rest', text: screen.text(name, utils.moneyText(value)), value }] : [];
    },
    fieldList: [
      {
        fieldName: 'Value',
        fieldType: 'money',
        title: texts.amount,
        confirm: async (_, value) => {
          // The check comes before ways.enter, so a refused amount does not replace what was
          // entered earlier.
          const fault = faultOf(ways, type, value, rest);
          if (fault) return screen.refuse(fault.message, ...(fault.params ?? []));
          ways.enter(type.PaymentType, linesOf(ways, type, value));
          return true;
        },
      },
    ],
  });
  const amount: Amount = {
    type,
    // A getter, so that each reading takes the present state of ways and not the amount from when
    // the keypad opened.
    get Value() {
      return ways.askedOf(type.PaymentType)?.Value ?? ways.document.payment.totalOf(type.PaymentType);
    },
  };
  return keypad.ask(amount);
}

/** More cash than is due may have been counted; everything else is taken of something. */
function faultOf(
  ways: WaysToPay,
  { PaymentType }: OfferedPaymentType,
  value: number,
  rest: number,
): Objection | undefined {
  const { utils } = ways.screen;
  // Cash leaves before both bounds: 100 may be typed where 80 is due.
  if (PaymentType === CASH) return undefined;
  // The rest is checked before the balance, so 120 against a rest of 100 and a balance of 50 is
  // refused because of the rest.
  if (value > rest) return { message: 'ExceedTotalSelectedInvoices', params: [utils.moneyText(rest)] };
  const available = ways.available(PaymentType);
  if (value <= available) return undefined;
  const isOfPoints = PaymentType === LOYALTY_POINTS;
  return {
    message: isOfPoints ? 'PaymentExceedsCustomerPointBalance' : 'ExceedCustomerBalance',
    params: [utils.moneyText(available)],
  };
}

function linesOf(
  { document: { terms }, facts }: WaysToPay,
  { PaymentType }: OfferedPaymentType,
  value: number,
): PaymentLine[] {
  const line: PaymentLine = { ...ownCash(terms), PaymentTypeID: PaymentType };
  if (PaymentType === ADVANCE_NOTE) return spentNotes(facts.notes, value, line, terms.toMoney);
  // Zero cash still makes a line with Value 0, while zero of another kind gives an empty list.
  return value > 0 || PaymentType === CASH ? [{ ...line, Value: value }] : [];
}

/** The oldest goes first. */
export function spentNotes(
  notes: readonly AdvanceNote[],
  value: number,
  line: PaymentLine,
  toMoney: (value: number) => number,
): PaymentLine[] {
  let left = value;
  const spent: PaymentLine[] = [];
  // Notes are taken in the order given, without sorting: 60 from notes of 30 and 50 gives two
  // lines of 30. If the notes hold less than value, the lines come to less as well.
  for (const { AdvanceNoteNumber, AdvanceNoteRemainingVal } of notes) {
    const Value = toMoney(Math.min(left, AdvanceNoteRemainingVal));
    if (Value <= 0) continue;
    spent.push({ ...line, Number: AdvanceNoteNumber, Value });
    // Goes through toMoney again because a plain subtraction leaves traces: 0.3 - 0.1 is
    // 0.19999999999999998.
    left = toMoney(left - Value);
  }
  return spent;
}
