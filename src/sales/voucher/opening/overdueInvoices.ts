/** Who has not paid what was due gets no more, or only with an approval: as the company wants it. */
import { messages } from '../../../base/translations.ts';
import { leftToPay } from '../../../data/tables/customers.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  OwnerExceedOverDueInvoiceDateMessage: [
    'Overdue invoices: {0}',
    'فواتير متأخرة السداد: {0}',
    'Factures en retard : {0}',
  ],
  'OwnerExceedOverDueInvoiceDateMessage.more': [
    'Collect what is due first. Then the customer can buy again.',
    'حصّل المبالغ المستحقة أولًا، ثم يمكن للعميل الشراء من جديد.',
    "Encaissez d'abord ce qui est dû. Le client pourra alors acheter de nouveau.",
  ],
  LISTCUSTOVERDUE: [
    'The customer has overdue invoices',
    'لدى العميل فواتير متأخرة السداد',
    'Le client a des factures en retard',
  ],
});

/** The values of `CustomerOverDueInvoicesMode` that hold the salesman up. */
const Mode = { refuses: 2, asks: 3 };

/**
 * Without overdue invoices the voucher passes in every mode. Otherwise 2 refuses, 3 asks for an
 * approval, and other values, including the fallback 0, let it through.
 */
const isPaid: Check<InvoiceController> = (screen) => {
  const { overdue } = screen.context;
  const mode = screen.tolka.getSetting('CustomerOverDueInvoicesMode', 0);
  if (overdue.length === 0) return undefined;
  if (mode === Mode.refuses) {
    // The count fills `{0}` in the text: two overdue invoices read as 'Overdue invoices: 2'.
    return { message: 'OwnerExceedOverDueInvoiceDateMessage', params: [overdue.length] };
  }
  if (mode !== Mode.asks) return undefined;
  // `covers` ties the approval to the invoice numbers and the amount open on each. Invoices that
  // share a number would end up as one entry, holding the amount of the last.
  return {
    message: 'LISTCUSTOVERDUE',
    approval: 'LISTCUSTOVERDUE',
    covers: Object.fromEntries(overdue.map((one) => [one.InvoiceNumber, leftToPay(one)])),
    // The details are gathered when `readDetails` is called, so checking alone starts no
    // transaction. They travel as one JSON string in a single field.
    readDetails: async () => ({ ACCustomField9: JSON.stringify(await describe(screen)) }),
  };
};
export default isPaid;

/** What the supervisor sees of it. */
async function describe({ context, customerData, data, tolka }: InvoiceController): Promise<object> {
  // There may be no user. His id and name are then undefined, and `JSON.stringify` leaves both
  // out.
  const user = await data.transaction((tx) => tolka.getHHUser(tx));
  const { CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4, CustomerNumber } =
    customerData;
  return {
    ...{ CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4, CustomerNumber },
    HHUserID: user?.HHUserID,
    HHUserName: user?.HHUserName,
    OverDueInvoicesRecords: context.overdue,
    totalOverDueRecord: context.overdue.length,
  };
}
