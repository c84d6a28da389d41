/**
 * Terminals and gateways that take money: which screen each opens, what it is told, and what its reply says. All of them are
 * rows of one table.
 */
import type { App } from '../../app.ts';
import { readObject } from '../../base/encodings.ts';
import { messages } from '../../base/translations.ts';
import { toFloat, toInt } from '../../core/utils/numbers.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { GEIDEA, GEIDEA_NEARPAY, HALA, SPAN, TAMARA, WALLET } from '../../ui/payment/paymentKinds.ts';

messages({
  IncorrectGeideaRegistration: [
    'This card terminal is not registered',
    'جهاز الدفع بالبطاقات غير مسجّل',
    "Ce terminal de paiement n'est pas enregistré",
  ],
  IncorrectGeideaNearpayRegistration: [
    'Card payments on this phone are not registered',
    'الدفع بالبطاقات على هذا الهاتف غير مسجّل',
    "Le paiement par carte sur ce téléphone n'est pas enregistré",
  ],
});

/** What a gateway or a terminal has to know of the document. */
export interface Charge {
  PaymentType: number;
  CustomerID: number;
  /** Tells the document from others as long as it is not saved. */
  documentId: string;
  paymentAmount: number;
  /** The document's total. */
  transactionAmount: number;
  transactionDate: string;
  invoice: { VouNumber: string; VouTypeID: number };
  receipt: { VouNumber: string; VouTypeID: number };
}

/** What the company has set for a service. It may hold a token: it is read right before the service opens, handed to it, and kept nowhere. */
type ServiceParameters = Readonly<Record<string, unknown>>;

const PARAMETERS = sql<{ General: string | null; Own: string | null }, [paymentType: number]>`
  SELECT (SELECT PaymentTypeParamJsonValue FROM bfrdPaymentTypeConfig WHERE PaymentType = ?1) AS General,
    (SELECT PaymentTypeParamJsonValue FROM bfrdOwnerPaymentTypeConfig WHERE PaymentType = ?1) AS Own`;

/** The salesman's own, and the company's where he has none. */
export async function getPaymentParameters(tx: Transaction, paymentType: number): Promise<ServiceParameters> {
  const found = await tx.getRecord(PARAMETERS, paymentType);
  return { ...readObject(found?.General), ...readObject(found?.Own) };
}

export const tokenOf = async ({ data }: App, paymentType: number): Promise<string> =>
  String((await data.transaction((tx) => getPaymentParameters(tx, paymentType))).Token ?? '');

export interface GatewayRequest {
  paymentUrl: string;
  token: string;
  paymentGatewayID: number;
  paymentAmount: number;
  mobileNumber: string;
  transactionNumber: string;
  transactionType: number;
  transactionDate: string;
  transactionAmount: number;
}

export interface TerminalRequest {
  TID: string;
  customerID: number;
  paymentAmount: number;
  transactionNumber: string;
  transactionType: number;
  transactionAmount: number;
  /** The attempt. */
  transactionPaymentUniqueID: string;
  /** The name by which the terminal knows it. */
  paymentUniqueID: string;
}

interface Service {
  PaymentType: number;
  /** Whom one asks what came of a payment: a gateway takes it for a code, a customer says yes on his phone, a machine stands on the counter. */
  kind: 'customer' | 'gateway' | 'machine' | 'terminal' | 'wallet';
  /** Refuses terminals that the company has not switched on. */
  unregistered?: string;
  /** The fields of the reply that say how much was paid, and under which number. */
  amount: string;
  reference: string;
}

export const services: Readonly<Record<number, Service>> = {
  [WALLET]: { PaymentType: WALLET, kind: 'wallet', amount: 'amount', reference: 'id' },
  [HALA]: { PaymentType: HALA, kind: 'gateway', amount: 'amount', reference: 'id' },
  [TAMARA]: { PaymentType: TAMARA, kind: 'customer', amount: 'amount', reference: 'id' },
  [GEIDEA]: {
    PaymentType: GEIDEA,
    kind: 'terminal',
    unregistered: 'IncorrectGeideaRegistration',
    amount: 'amount',
    reference: 'rrn',
  },
  [GEIDEA_NEARPAY]: {
    PaymentType: GEIDEA_NEARPAY,
    kind: 'terminal',
    unregistered: 'IncorrectGeideaNearpayRegistration',
    amount: 'amount_authorized_value',
    reference: 'retrieval_reference_number',
  },
  [SPAN]: { PaymentType: SPAN, kind: 'machine', amount: 'Amount', reference: 'RRN' },
};

export const gatewayRequest = (charge: Charge, parameters: ServiceParameters): GatewayRequest => ({
  paymentUrl: String(parameters.URL ?? ''),
  token: String(parameters.Token ?? ''),
  paymentGatewayID: Number(parameters.PaymentGatewayID ?? 1),
  paymentAmount: charge.paymentAmount,
  mobileNumber: '',
  transactionNumber: charge.invoice.VouNumber,
  transactionType: charge.invoice.VouTypeID,
  transactionDate: charge.transactionDate,
  transactionAmount: charge.transactionAmount,
});

export const terminalRequest = (
  charge: Charge,
  parameters: ServiceParameters,
  attemptId: string,
): TerminalRequest => ({
  TID: String(parameters.TID ?? ''),
  customerID: charge.CustomerID,
  paymentAmount: charge.paymentAmount,
  transactionNumber: charge.receipt.VouNumber,
  transactionType: charge.receipt.VouTypeID,
  transactionAmount: charge.transactionAmount,
  transactionPaymentUniqueID: attemptId,
  paymentUniqueID: `${charge.CustomerID}_${attemptId}`,
});

export const isRegistered = ({ unregistered }: Service, { IsActive }: ServiceParameters): boolean =>
  !unregistered || toInt(String(IsActive ?? '')) === 1;

interface ServiceReply {
  amount: number;
  reference: string;
}

/** Nothing where it does not say what was paid: a terminal that fell silent names its order and no more. */
export function readReply(
  { amount, reference }: Service,
  json: string | null | undefined,
): ServiceReply | undefined {
  const reply = readObject(json);
  return reply[reference]
    ? { amount: toFloat(String(reply[amount])), reference: String(reply[reference]) }
    : undefined;
}

/** What has become of a payment, as far as a terminal or a wallet knows. "NotExist": it has never heard of it. */
export type PaymentOutcome =
  | { status: 'Approved'; reply: string }
  | { status: 'Declined' | 'Aborted' | 'NotExist' | 'Failed'; reply: string }
  /** It is still at it, or does not say. */
  | undefined;

/** What a screen needs of the attempt that it makes. */
export interface AttemptAtHand {
  /** Keeps what the gateway can be asked again with. */
  remember(confirmation: object): Promise<void>;
  /** Looks for the payment at the wallet, which may just have refused it in words of its own. */
  find(refusal: string): Promise<PaymentOutcome>;
  /** The wallet has taken the money when nobody waited for its answer any more. */
  hearLate(reply: string): Promise<void>;
}

/** Opens the screen that takes the money. */
export function openService(
  { core, sales }: App,
  charge: Charge,
  parameters: ServiceParameters,
  attemptId: string,
  { find, hearLate, remember }: AttemptAtHand,
): Promise<ServiceEnd | undefined> {
  const gateway = () => gatewayRequest(charge, parameters);
  const { CustomerID } = charge;
  const terminal = () => terminalRequest(charge, parameters, attemptId);
  switch (charge.PaymentType) {
    case WALLET:
      return core.addPanelModal('sales-momkinpayment', { amountValue: charge.paymentAmount, find, hearLate });
    case HALA:
      return core.addPanelModal('tolka-halapaymentgateway', {
        halaPaymentInfo: gateway(),
        CustomerID,
        remember,
      });
    case TAMARA:
      return core.addPanelModal('tolka-tamarapaymentgateway', {
        tamaraPaymentInfo: gateway(),
        CustomerID,
        remember,
      });
    case GEIDEA:
      return sales.atTerminal(() =>
        core.addPanelModal('sales-geideapaymentgateway', { geideaPaymentInfo: terminal() }),
      );
    default:
      return sales.atTerminal(() =>
        core.addPanelModal('sales-geideanearpaypaymentgateway', { geideaNearpayPaymentInfo: terminal() }),
      );
  }
}

/** What a screen answers that was to take money. One that is left without an answer knows nothing. */
export type ServiceEnd =
  /** `value` is what was really taken, where that is another amount. */
  | { status: 'approved'; reply: string; value?: number | undefined }
  | { status: 'refused'; reply?: string | undefined }
  /** Nobody was asked yet: the customer wants to pay another amount so. */
  | { status: 'otherAmount' }
  /** It knows of no payment so far. */
  | { status: 'notFound'; reply: string }
  /** It has fallen silent, and the company wants the document all the same. */
  | { status: 'unanswered' };
