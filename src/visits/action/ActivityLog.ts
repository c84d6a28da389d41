/**
 * How a step of the salesman's work becomes a row of the activity log. The row is written in the transaction of the
 * work that it records, so that both are kept or neither.
 */
import type { App } from '../../app.ts';
import { type Moment, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { screenTypeOf } from '../../core/screens/ScreenStack.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { UserLog } from '../../data/tables/activityLog.ts';

/** What a step says of itself; the rest of the row is the same for every step. */
export type LogFields = Partial<
  Pick<
    UserLog,
    | 'HHLogCustomCharField1'
    | 'HHLogCustomCharField2'
    | 'HHLogCustomCharField3'
    | 'HHLogCustomCharField4'
    | 'HHLogCustomIntField1'
    | 'HHLogCustomIntField2'
    | 'HHLogCustomNumField'
    | 'HHLogACCode'
    | 'HHLogTransNumber'
    | 'HHLogTransType'
  >
> & { HHLogTransDate?: Moment };

type LogRecord = LogFields & {
  HHActionID: number;
  /** Who did it, where that is not yet the user of the device. */
  HHUserID?: number;
};

export type Logged = { ok: true; serial: number } | { ok: false; message: string };

/** What happens now, in device settings of the same names; 0 for none. The first three are serials of the log. */
interface LogState {
  hhLogSerial: number;
  LogJourneyID: number;
  LogVisitID: number;
  VisitCustomerID: number;
}

export const START_JOURNEY = 11;
export const VISIT_CUSTOMER = 13;

export class ActivityLog {
  /**
   * The number of the last row written since the app started. It stays taken when the transaction of that row failed;
   * what refers to a row asks `getLogState`.
   */
  lastLogVou: NumberedVoucher | undefined;

  protected readonly app: App;

  constructor(app: App) {
    this.app = app;
  }

  /** Fails only when the company has not given the salesman numbers for his log; nothing is written then. */
  async insertUserLog(tx: Transaction, record: LogRecord): Promise<Logged> {
    const { core, device, tolka, utils } = this.app;
    const numbered = await tolka.getOwnerVou(tx, 'LOGSERIAL');
    if (!numbered.ok) return numbered;

    // Rows written side by side read the same number before either has taken it. So there must be no waiting between
    // the comparison with the last one and its replacement.
    const last = this.lastLogVou;
    const isTaken = last !== undefined && last.CurrentSerial >= numbered.vou.CurrentSerial;
    const vou = isTaken ? tolka.getNextOwnerVou(last) : numbered.vou;
    this.lastLogVou = vou;
    const serial = vou.CurrentSerial;

    // A journey and a visit are known by the row that began them, which is the first to carry its serial.
    const began: Partial<LogState> = {};
    if (record.HHActionID === START_JOURNEY) began.LogJourneyID = serial;
    if (record.HHActionID === VISIT_CUSTOMER) began.LogVisitID = serial;
    this.setLogState(tx, { hhLogSerial: serial, ...began });
    const { LogJourneyID, LogVisitID } = this.getLogState(tx);

    const now = core.getDate();
    const transDate = toTolkaDate(record.HHLogTransDate);
    const row: UserLog = {
      HHActionID: record.HHActionID,
      HHLogSerial: serial,
      HHLogJourneyID: LogJourneyID,
      HHLogVisitID: LogVisitID,
      HHUserID: record.HHUserID ?? core.getIntSetting('HHUserID', 0),
      HHComponentID: core.activePanel ? screenTypeOf(core.activePanel.panelCode) : 'init',
      HHLogCustomCharField1: record.HHLogCustomCharField1 ?? null,
      HHLogCustomCharField2: record.HHLogCustomCharField2 ?? null,
      HHLogCustomCharField3: record.HHLogCustomCharField3 ?? null,
      HHLogCustomCharField4: record.HHLogCustomCharField4 ?? null,
      HHLogCustomIntField1: record.HHLogCustomIntField1 ?? null,
      HHLogCustomIntField2: record.HHLogCustomIntField2 ?? null,
      HHLogCustomNumField: record.HHLogCustomNumField ?? null,
      IsUsingAC: record.HHLogACCode ? 1 : 0,
      HHLogACCode: record.HHLogACCode || null,
      HHLogTransNumber: record.HHLogTransNumber ?? null,
      HHLogTransType: record.HHLogTransType ?? null,
      HHLogTransDate: transDate ? toTolkaString(transDate) : null,
      HHLogDate: toTolkaString(now),
      Longitude: device.lastPosition.longitude,
      Latitude: device.lastPosition.latitude,
      HHLogTransFiscDate: transDate ? toTolkaString(utils.toFiscDate(transDate)) : null,
      HHLogFiscDate: toTolkaString(utils.toFiscDate(now)),
    };
    await tx.insertData({ bfruHHUserLog: [row] });
    await tolka.incOwnerVou(tx, vou);
    return { ok: true, serial };
  }

  /**
   * The journey, the visit and the log row that rows of this transaction refer to. The settings change with its commit,
   * so a document or an approval that is saved together with the start of its journey or visit finds them only here.
   */
  getLogState(tx: Transaction): LogState {
    const serial = (key: keyof LogState): number => Number(tx.getSetting(key) ?? 0);
    return {
      hhLogSerial: serial('hhLogSerial'),
      LogJourneyID: serial('LogJourneyID'),
      LogVisitID: serial('LogVisitID'),
      VisitCustomerID: serial('VisitCustomerID'),
    };
  }

  protected setLogState(tx: Transaction, changes: Partial<LogState>): void {
    for (const [key, value] of Object.entries(changes)) tx.setSetting(key, value);
  }

  /** Declares a kind of step: its number, and what its arguments say in the row. It is called with the transaction first. */
  protected step<Args extends unknown[]>(HHActionID: number, fieldsOf: (...args: Args) => LogFields) {
    return (tx: Transaction, ...args: Args): Promise<Logged> =>
      this.insertUserLog(tx, { HHActionID, ...fieldsOf(...args) });
  }
}
