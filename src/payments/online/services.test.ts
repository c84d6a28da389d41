/*
 * Checks how the settings of a payment service become a request, and how its reply is read back.
 * The gateway test goes through database rows made by startRules, while the terminal tests pass
 * their parameters directly.
 */
import { expect, test } from 'vitest';
import { startRules } from '../../core/product/testRules.ts';
import { GEIDEA, HALA, TAMARA } from '../../ui/payment/paymentKinds.ts';
import {
  type Charge,
  gatewayRequest,
  getPaymentParameters,
  isRegistered,
  readReply,
  services,
  terminalRequest,
} from './services.ts';

/**
 * Invoice and receipt carry different numbers, so the tests show which one a request takes.
 */
const charge: Charge = {
  PaymentType: HALA,
  CustomerID: 7,
  documentId: 'd1',
  paymentAmount: 40,
  transactionAmount: 69,
  transactionDate: '20270101100000000',
  invoice: { VouNumber: 'INV1', VouTypeID: 1 },
  receipt: { VouNumber: 'REC1', VouTypeID: 9 },
};
const parameters = (PaymentType: number, values: object) => ({
  PaymentType,
  PaymentTypeParamJsonValue: JSON.stringify(values),
});

test('a gateway is told where to go by the salesman first, then by the company', async () => {
  const { data } = await startRules({
    bfrdPaymentTypeConfig: [parameters(HALA, { URL: 'company', Token: 'secret' })],
    bfrdOwnerPaymentTypeConfig: [parameters(HALA, { URL: 'own' })],
  });
  const found = await data.transaction((tx) => getPaymentParameters(tx, HALA));
  // The token comes from the company because the salesman's row has none. Gateway 1 is the
  // default, as neither row names one.
  const told = { paymentUrl: 'own', token: 'secret', paymentGatewayID: 1, transactionNumber: 'INV1' };
  expect(gatewayRequest(charge, found)).toMatchObject(told);
  // Without rows the parameters are an empty object, not an error.
  expect(await data.transaction((tx) => getPaymentParameters(tx, TAMARA))).toEqual({});
});

test.each([
  ['1', true],
  [1, true],
  ['0', false],
  ['', false],
  [undefined, false],
])('a terminal whose IsActive is %j', (IsActive, isActive) => {
  expect(isRegistered(services[GEIDEA]!, { IsActive })).toBe(isActive);
});

test('a terminal knows the payment by its attempt, and only a reply that names the payment counts', () => {
  expect(terminalRequest(charge, { TID: 'T1' }, 'a1')).toMatchObject({
    TID: 'T1',
    transactionNumber: 'REC1',
    paymentUniqueID: '7_a1',
  });
  const read = (json?: string) => readReply(services[GEIDEA]!, json);
  // The amount turns from text into a number, the reference from a number into text.
  expect(read('{"amount":"40.5","rrn":123}')).toEqual({ amount: 40.5, reference: '123' });
  // None of these holds an `rrn`.
  for (const silence of [undefined, '', 'null', '{"ORDER_ID":"9"}', 'no JSON'])
    expect(read(silence)).toBeUndefined();
});
