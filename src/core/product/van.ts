/** The van that the salesman drives, and its odometer. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { OWNER_VANS, SPEED_METER } from './queries.ts';

const NO_VAN = -1;
/** Values of the setting `ReadVanBarcodeMode`. In the others the van stays as it is. */
const SCANNED_LATER = 1;
const DEFAULT_VAN = [2, 4];

export async function setVanSetting({ tolka }: App, tx: Transaction): Promise<void> {
  const van = await tx.getRecord(OWNER_VANS);
  const mode = tolka.getSetting('ReadVanBarcodeMode', 0);
  if (!van || mode === SCANNED_LATER) tx.setSetting('VanID', NO_VAN);
  else if (DEFAULT_VAN.includes(mode)) {
    tx.setSetting('VanID', van.VanID);
    await tolka.setPreviousSpeedMeter(tx, van.VanID);
  }
}

export async function setPreviousSpeedMeter(tx: Transaction, vanId: number): Promise<void> {
  if (vanId === NO_VAN) return;
  const reading = await tx.getRecord(SPEED_METER, vanId);
  if (reading) tx.setSetting('PreviousSpeedMeter', reading.SpeedMeter);
}
