/**
 * What the app keeps in memory of the company's data. It is read at the start of the app and after every download, by
 * the same function, so that a restarted app knows what it knew before.
 */
import type { App } from '../../app.ts';
import { readObject } from '../../base/encodings.ts';
import type { Transaction } from '../database/Transaction.ts';
import { keepEInvoicing, paymentTerminals } from './queries.ts';

export async function readMasterData(app: App): Promise<void> {
  await app.data.transaction((tx) => readRules(app, tx));
  await app.tolka.readHeldInvoices();
}

/** Reads the company's rules. This comes before everything that asks for a setting of the company. */
export async function readRules(app: App, tx: Transaction): Promise<void> {
  const { sync, tolka } = app;
  await tolka.initTolka(tx);
  sync.Colors = await tolka.updateSystemColors(tx);
  await setZatcaUrl(app, tx);
  await setGeideaSetting(app, tx);
}

/** The gateway of the company's e-invoices. Where its last download names none, that of the deployment holds. */
async function setZatcaUrl({ core, sync, tolka }: App, tx: Transaction): Promise<void> {
  const sent = await keepEInvoicing(tx);
  const others = [core.getSetting('ZatcaGatewayUrl'), tolka.zatcaSetting?.ZatcaGatewayUrl];
  sync.ZatcaGatewayUrl = [sent?.ZatcaGatewayUrl, ...others].find(Boolean) ?? '';
}

const GEIDEA = 13;
const GEIDEA_NEARPAY = 34;

/** The owner's own parameters of the payment terminals; the company's fill what he has not or has left empty. */
async function setGeideaSetting({ tolka }: App, tx: Transaction): Promise<void> {
  for (const { PaymentType, General, Own } of await paymentTerminals(tx)) {
    const merged = readObject(Own);
    for (const [name, value] of Object.entries(readObject(General))) merged[name] ||= value;
    if (PaymentType === GEIDEA) tolka.geideaSetting = merged;
    if (PaymentType === GEIDEA_NEARPAY) tolka.geideaNearpaySetting = merged;
  }
}
