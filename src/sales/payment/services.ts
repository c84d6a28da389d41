/**
 * Gateways and terminals that take the money while the voucher is saved: which screen each opens, what it is told, and what
 * its reply says. All of them are rows of one table.
 */
import { readObject } from '../../base/json.ts';
import { messages } from '../../base/texts.ts';
import { toFloat, toInt } from '../../core/utils/numbers.ts';
import type { Payment } from './payment.ts';
import { GEIDEA, GEIDEA_NEARPAY, HALA, TAMARA } from './paymentKinds.ts';
import type { Parameters } from './paymentTypes.ts';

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
  OneOnlinePaymentOnly: [
    'Only one online payment per voucher',
    'يُسمح بعملية دفع إلكتروني واحدة فقط لكل مستند',
    'Un seul paiement en ligne par document',
  ],
});

/** What a gateway or a terminal has to know of the voucher. */
export interface Charge {
  CustomerID: number;
  paymentAmount: number;
  /** The voucher's total. */
  transactionAmount: number;
  transactionDate: string;
  invoice: { VouNumber: string; VouTypeID: number };
  receipt: { VouNumber: string; VouTypeID: number };
  /** Made once for each attempt and stored before the screen opens, so that a repeated attempt is known as the same. */
  transactionPaymentUniqueID: string;
}

interface Service {
  PaymentType: number;
  screen: string;
  /** The names by which the screen takes what it is told, and whom it answers. */
  info: string;
  callback: string;
  request(charge: Charge, parameters: Parameters): object;
  /** Refuses terminals that the company has not switched on. */
  unregistered?: string;
  /** Where the reply says how much was paid, and under which number. */
  amount: string;
  reference: string;
}

const gatewayRequest: Service['request'] = (charge, { URL, Token, PaymentGatewayID }) => ({
  paymentUrl: URL,
  token: Token,
  paymentGatewayID: PaymentGatewayID ?? 1,
  paymentAmount: charge.paymentAmount,
  mobileNumber: '',
  transactionNumber: charge.invoice.VouNumber,
  transactionType: charge.invoice.VouTypeID,
  transactionDate: charge.transactionDate,
  transactionAmount: charge.transactionAmount,
});

const terminalRequest: Service['request'] = (charge, { TID }) => ({
  TID,
  customerID: charge.CustomerID,
  paymentAmount: charge.paymentAmount,
  transactionNumber: charge.receipt.VouNumber,
  transactionType: charge.receipt.VouTypeID,
  transactionAmount: charge.transactionAmount,
  transactionPaymentUniqueID: charge.transactionPaymentUniqueID,
});

const services: readonly Service[] = [
  {
    PaymentType: HALA,
    screen: 'tolka-halapaymentgateway',
    info: 'halaPaymentInfo',
    callback: 'halaPaymentCallback',
    request: gatewayRequest,
    amount: 'amount',
    reference: 'id',
  },
  {
    PaymentType: TAMARA,
    screen: 'tolka-tamarapaymentgateway',
    info: 'tamaraPaymentInfo',
    callback: 'tamaraPaymentCallback',
    request: gatewayRequest,
    amount: 'amount',
    reference: 'id',
  },
  {
    PaymentType: GEIDEA,
    screen: 'sales-geideapaymentgateway',
    info: 'geideaPaymentInfo',
    callback: 'geideaPaymentCallback',
    request: terminalRequest,
    unregistered: 'IncorrectGeideaRegistration',
    amount: 'amount',
    reference: 'rrn',
  },
  {
    PaymentType: GEIDEA_NEARPAY,
    screen: 'sales-geideanearpaypaymentgateway',
    info: 'geideaNearpayPaymentInfo',
    callback: 'geideaNearpayPaymentCallback',
    request: terminalRequest,
    unregistered: 'IncorrectGeideaNearpayRegistration',
    amount: 'amount_authorized_value',
    reference: 'retrieval_reference_number',
  },
];

export type Choice = { ok: true; service: Service | undefined } | { ok: false; message: string };

/** Whoever takes money for this payment. One at most: of two, one could fail after the other had charged the customer. */
export function serviceFor(payment: Pick<Payment, 'totalOf'>): Choice {
  const [service, another] = services.filter(({ PaymentType }) => payment.totalOf(PaymentType) > 0);
  return another ? { ok: false, message: 'OneOnlinePaymentOnly' } : { ok: true, service };
}

export type Opening = { ok: true; info: object } | { ok: false; message: string };

export function openingOf(service: Service, charge: Charge, parameters: Parameters): Opening {
  const isActive = toInt(String(parameters.IsActive ?? '')) === 1;
  if (service.unregistered && !isActive) return { ok: false, message: service.unregistered };
  return { ok: true, info: service.request(charge, parameters) };
}

export interface Reply {
  amount: number;
  reference: string;
}

/** Nothing where it does not say what was paid: a terminal that fell silent names its order and no more. */
export function readReply({ amount, reference }: Service, json: string | undefined): Reply | undefined {
  const reply = readObject(json);
  return reply[reference]
    ? { amount: toFloat(String(reply[amount])), reference: String(reply[reference]) }
    : undefined;
}
