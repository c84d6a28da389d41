/** A salesman with a card terminal, for the simulation: what he taps there, and whether its ledger agrees with the documents. */
import type { Company } from '../../sandbox/company.ts';
import type { Charged } from '../../sandbox/operations/terminals.ts';
import type { App } from '../../src/app.ts';
import { sql } from '../../src/data/sql.ts';
import { ownerOfData } from '../../src/data/sync/upload/deviceRows.ts';
import type { AdvanceNoteDetail } from '../../src/data/tables/onlinePayments.ts';
import type { ReceiptDetail, ReceiptHeader } from '../../src/data/tables/receipts.ts';
import { geidea } from '../../src/payments/online/geidea.ts';
import type { ServiceEnd, TerminalRequest } from '../../src/payments/online/services.ts';
import { TerminalLink, TerminalRefusal } from '../../src/payments/online/TerminalLink.ts';

export const TERMINAL_COMMANDS = ['register', 'purchase', 'getTransactionDetailsBasedOnOrderID'];

/** Stands in the place of the dialog that waits for the card. */
export function useTerminal(app: App): void {
  app.core.setSetting('PaymentTerminalUrl', 'http://company/terminal');
  app.core.addPanelModal = (async (_: string, config: { geideaPaymentInfo: TerminalRequest }) => {
    const link = new TerminalLink(app, geidea, config.geideaPaymentInfo);
    try {
      await geidea.prepare(link);
    } catch {
      return { status: 'refused' } satisfies ServiceEnd;
    }
    try {
      const outcome = await geidea.purchase(link);
      return outcome?.status === 'Approved' ? { status: 'approved', reply: outcome.reply } : undefined;
    } catch (error) {
      return error instanceof TerminalRefusal ? { status: 'refused' } : undefined;
    }
  }) as typeof app.core.addPanelModal;
}

/** What a salesman is told about payments, and reads. */
const NOTICES = /Refused: (PaymentIsUnknown|AdvanceNoteMomkn)/;

export async function told<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
  try {
    return await work();
  } catch (error) {
    if (!NOTICES.test(String(error))) throw error;
    return undefined;
  }
}

const OF_OTHERS = sql<{ PaymentUniqueID: string }, [ownerId: number]>`
  SELECT PaymentUniqueID FROM bfruVoucherPaymentTransaction WHERE _OwnerID <> ?`;

/** Each sum that a customer was charged stands on one document, and on none that he was not. */
export async function checkLedger(company: Company, { data }: App): Promise<void> {
  const rows = async <Row>(table: string) => (await company.uploaded(table)) as object[] as Row[];
  const charged = await rows<Charged>('PaymentLedger');
  const orderOf = ({ MomknPaymentInfo }: Pick<ReceiptDetail, 'MomknPaymentInfo'>): string =>
    (JSON.parse(MomknPaymentInfo!) as { order_id: string }).order_id;
  const isOnline = ({ MomknPaymentInfo }: Pick<ReceiptDetail, 'MomknPaymentInfo'>) => MomknPaymentInfo;
  const receipts = await rows<ReceiptHeader>('bfruReceiptHeader');
  const received = (await rows<ReceiptDetail>('bfruReceiptDetail')).filter(isOnline);
  const inAdvance = (await rows<AdvanceNoteDetail>('bfruAdvanceNoteDetail')).filter(isOnline);
  // What a cancelled receipt has told of becomes an advance payment, once its salesman has his device again.
  const isMoved = (payment: ReceiptDetail) =>
    receipts.some(
      ({ ReceiptNumber, ReceiptStatusID }) =>
        ReceiptNumber === payment.ReceiptNumber && ReceiptStatusID === 'C',
    ) && inAdvance.some((one) => orderOf(one) === orderOf(payment));
  const payments = [...received.filter((one) => !isMoved(one)), ...inAdvance];
  const told = new Set(payments.map(orderOf));
  // The device is somebody else's now: whoever has taken the money asks about it when he has it again.
  const waiting = await data.transaction(async (tx) => tx.getData(OF_OTHERS, await ownerOfData(tx)));
  const isWaiting = ({ OrderID }: Charged) =>
    !told.has(OrderID) && waiting.some(({ PaymentUniqueID }) => PaymentUniqueID === OrderID);
  const sum = (all: string[]) => JSON.stringify(all.sort());
  const taken = sum(
    charged.filter((one) => !isWaiting(one)).map(({ Amount, OrderID }) => `${OrderID} ${Amount}`),
  );
  const documented = sum(payments.map((one) => `${orderOf(one)} ${one.PaymentVal}`));
  if (taken !== documented)
    throw new Error(`The terminal has taken\n${taken}\nbut documents tell of\n${documented}`);
}
