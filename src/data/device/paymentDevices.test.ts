import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp } from '../../../tests/app.ts';
import { networkTerminals } from '../../platform/device/networkTerminals.ts';
import { TestTerminals } from '../../platform/device/standIns.ts';

/**
 * Both kinds of terminal start as due, since their settings hold 1 and 2 and `isDue` only asks
 * whether the value differs from 0. The helpers ask for a reconciliation with 2, which matches the
 * default method here.
 */
async function withTerminals(ReconciliationMethod = 2) {
  const terminals = new TestTerminals();
  const t = await startTestApp({ device: { cardTerminals: terminals } });
  const { core, device, tolka } = t.app;
  tolka.geideaSetting = { ReconciliationMethod };
  tolka.geideaNearpaySetting = { ReconciliationMethod, PackageName: 'io.pay', AdminPin: '0000' };
  core.setSetting('geideaStartReconciliation', 1);
  core.setSetting('geideaNearpayStartReconciliation', 2);
  core.setSetting('nearpaySessionID', 'session');
  return {
    t,
    terminals,
    isDue: (name: 'geidea' | 'geideaNearpay') => core.getIntSetting(`${name}StartReconciliation`) !== 0,
    geidea: () => t.run(() => device.geideaPaymentGatewayReconciliation(2)),
    nearpay: () => t.run(() => device.geideaNearpayPaymentGatewayReconciliation(2)),
    answer: (name: string, text: string) => t.run(() => terminals.answer(name, text)),
    log: async () =>
      (await t.company.uploaded('PaymentTypeLog')).map((step) => [
        step.paymentType,
        step.paymentRequestHeader,
        step.paymentRequestJson,
        step.paymentResponseStatus,
      ]),
  };
}

test('a terminal adds up at the moment that the company wants, until it has done so', async () => {
  const { t, terminals, answer, geidea, isDue, log } = await withTerminals();
  // The company's method is 2, so a call with 3 must send nothing.
  await t.run(() => t.app.device.geideaPaymentGatewayReconciliation(3));
  expect(terminals.commands).toEqual([]);
  await geidea();
  expect(terminals.commands).toEqual([['reconciliation']]);
  await answer('nativeError', 'Battery');
  expect([t.message(), isDue('geidea')]).toEqual(['geideaOperationInterrupted', true]);
  await t.tap('ok');
  await answer('reconciliation', 'Failed');
  expect([t.message(), isDue('geidea')]).toEqual(['GeideaReconciliationStatus', true]);
  await t.tap('ok');
  await answer('reconciliation', 'Approved');
  expect(isDue('geidea')).toBe(false);
  await t.tap('ok');
  // Nothing is due any more, so this call leaves no trace: the log below holds one request and its
  // three answers, not a second request.
  await geidea();
  expect(await log()).toEqual([
    ['13', 'geideaPaymentGatewayReconciliation', '2', null],
    ['13', 'answer nativeError', 'Battery', null],
    ['13', 'answer reconciliation', '2', 'Failed'],
    ['13', 'answer reconciliation', '2', 'Approved'],
  ]);
});

// Only an answer with a result settles the reconciliation. A validation error in words reaches the
// user as it is; a list such as [9], or text that is not JSON, gives the general message.
test.each([
  ['{"result":{"id":"r1"}}', undefined, false, 'Success'],
  ['{"error":{"validation_error":"Wrong PIN"}}', 'Wrong PIN', true, 'Error'],
  ['{"error":{"health_check_error":[9]}}', 'GeideaNearpayOperationInterrupted', true, 'Error'],
  ['<html>', 'GeideaNearpayOperationInterrupted', true, 'Error'],
])('card payments by phone: %s', async (text, message, isStillDue, status) => {
  const { t, terminals, answer, isDue, log, nearpay } = await withTerminals();
  await nearpay();
  expect(terminals.commands).toEqual([['nearpayReconciliation', 'io.pay', '0000', 'session']]);
  await answer('nearpayReconciliation', text);
  expect([t.message(), isDue('geideaNearpay')]).toEqual([message, isStillDue]);
  expect((await log()).at(-1)).toEqual(['34', 'answer nearpayReconciliation', '2', status]);
});

test('a terminal that takes no request says why', async () => {
  const { t, terminals, geidea, isDue } = await withTerminals();
  terminals.refusal = 'No terminal app';
  await geidea();
  expect([t.message(), isDue('geidea')]).toEqual(['No terminal app', true]);
});

test('a wallet terminal answers in its own form, or says why not', async () => {
  const momkinPay = async (amount: number) => {
    if (amount > 100) throw new Error('Limit');
    return { paid: amount };
  };
  const t = await startTestApp({ device: { paymentDevices: { momkinPay } as never } });
  expect(await t.app.device.askPaymentDevice('momkinPay', 12.5)).toEqual({
    ok: true,
    answer: { paid: 12.5 },
  });
  // 500 is above the limit of 100, so the device throws, and the caller gets the error's text as a
  // failed outcome instead of a rejection.
  expect(await t.app.device.askPaymentDevice('momkinPay', 500)).toEqual({ ok: false, message: 'Limit' });
});

test('a request that the browser repeats by itself takes the money once', async () => {
  const company = createCompany();
  const ask = (...request: Parameters<typeof fetch>) => company.fetch(...request);
  const deployment = await ask('http://company.example/deployment.json');
  const { PaymentTerminalUrl } = (await deployment.json()) as { PaymentTerminalUrl: string };
  // Sends the same request a second time, but only when the first one rejects; an error status
  // would pass through unrepeated.
  const repeats = (...request: Parameters<typeof fetch>) => ask(...request).catch(() => ask(...request));
  const terminals = networkTerminals(repeats, PaymentTerminalUrl);
  company.fail('purchase', 'lose');
  // The listener has to be in place before the purchase is sent, or its answer could be missed.
  const answer = new Promise((purchase) => terminals.listen({ purchase }));
  await terminals.send('purchase', [5, 'order']);
  expect(await answer).toBe('Approved');
  // One entry despite the repeat: the customer pays 5 once, not 10.
  expect(await company.uploaded('PaymentLedger')).toHaveLength(1);
});
