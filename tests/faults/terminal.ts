/** A salesman with a card terminal, for the simulation: what he taps there, and whether its ledger agrees with the documents. */
import type { Company } from '../../sandbox/company.ts';
import type { Charged } from '../../sandbox/operations/terminals.ts';
import type { App } from '../../src/app.ts';
import type { AdvanceNoteDetail } from '../../src/data/tables/onlinePayments.ts';
import type { ReceiptDetail } from '../../src/data/tables/receipts.ts';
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

/** Each sum that a customer was charged stands on one document, and on none that he was not. */
export async function checkLedger(company: Company): Promise<void> {
  const rows = async <Row>(table: string) => (await company.uploaded(table)) as object[] as Row[];
  const charged = await rows<Charged>('PaymentLedger');
  const payments = [
    ...(await rows<ReceiptDetail>('bfruReceiptDetail')),
    ...(await rows<AdvanceNoteDetail>('bfruAdvanceNoteDetail')),
  ].filter(({ MomknPaymentInfo }) => MomknPaymentInfo);
  const sum = (all: string[]) => JSON.stringify(all.sort());
  const taken = sum(charged.map(({ Amount, OrderID }) => `${OrderID} ${Amount}`));
  const documented = sum(
    payments.map(({ MomknPaymentInfo, PaymentVal }) => {
      const { order_id } = JSON.parse(MomknPaymentInfo!) as { order_id: string };
      return `${order_id} ${PaymentVal}`;
    }),
  );
  if (taken !== documented)
    throw new Error(`The terminal has taken\n${taken}\nbut documents tell of\n${documented}`);
}
