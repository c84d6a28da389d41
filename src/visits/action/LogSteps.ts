/**
 * The kinds of steps that the activity log tells of, a file for each subject in `steps/`, found by its being there:
 *
 *   const kinds = steps(({ step, fields }) => ({ onConfirmStocktaking: step(65, fields.document) }));
 *   export default kinds;
 *
 *   declare module '../LogSteps.ts' {
 *     interface LogSteps extends ReturnType<typeof kinds> {}
 *   }
 *
 * A step has a number and says with its arguments what stands in which column. Most say the same as others, see
 * `StepFields`. Whoever reads the log counts on these customs: the customer stands in the first text, the document in the
 * `HHLogTrans` columns, and the second whole number is 0 for something new and 1 for something changed.
 *
 * A new kind takes the next free number of its subject; a new subject begins with the next free ten from 410 on. Numbers
 * 24 and 93 belong to shelving and expiry tracking, which write their rows with `insertUserLog`.
 */
import type { App } from '../../app.ts';
import { getDateFormat, type Moment, toTolkaDate } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { LogFields, Logged } from './ActivityLog.ts';

/** Every kind, by name: `action.onConfirmStocktaking(tx, …)`. Each subject adds its own. */
// biome-ignore lint/suspicious/noEmptyInterface: the files in steps/ fill it
export interface LogSteps {}

type Step<Args extends unknown[]> = (tx: Transaction, ...args: Args) => Promise<Logged>;

export interface StepContext {
  step<Args extends unknown[]>(HHActionID: number, fieldsOf: (...args: Args) => LogFields): Step<Args>;
  fields: StepFields;
  app: App;
}

/** Declares the kinds of a subject. */
export const steps = <Kinds extends Record<string, Step<never>>>(kinds: (context: StepContext) => Kinds) =>
  kinds;

// What several kinds say alike ----------------------------------------------------------------------------------------

export type LogDocument = [type: number, number: string, date: Moment];
export type LogText = string | null;
/** A mark, in both forms in which screens hold it. */
export type LogFlag = boolean | 0 | 1;
export type LogNote = [
  customerId: number,
  text2: LogText,
  text3: LogText | number,
  number: string,
  type: number,
  value: number,
  date: Moment,
];
type LocationWork = [locationId: number, ...track: LogDocument, start: Moment, end: Moment];

/** In which columns of the log documents, customers, times and versions stand. */
export class StepFields {
  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  // Documents -------------------------------------------------------------------------------------------------------

  document = (...[type, number, date]: LogDocument): LogFields => ({
    HHLogTransNumber: number,
    HHLogTransType: type,
    HHLogTransDate: date,
  });

  customerDocument = (customerId: number, ...document: LogDocument): LogFields => ({
    HHLogCustomCharField1: String(customerId),
    ...this.document(...document),
  });

  /** A document that was made at the visited customer's. Who corrects one of another customer names him. */
  visitDocument = (
    type: number,
    number: string,
    date: Moment,
    customerId = Number(this.visitCustomer),
  ): LogFields => this.customerDocument(customerId, type, number, date);

  savedDocument = (
    type: number,
    number: string,
    date: Moment,
    isNew: LogFlag,
    customerId?: number,
  ): LogFields => ({
    ...this.visitDocument(type, number, date, customerId),
    HHLogCustomIntField2: isNew ? 0 : 1,
  });

  /** `savedDocument` for callers that name the number first. */
  savedNumber = (
    number: string,
    type: number,
    date: Moment,
    isNew: LogFlag,
    customerId?: number,
  ): LogFields => this.savedDocument(type, number, date, isNew, customerId);

  /**
   * A document with its value. The customer is the visited one, or without a visit the given one; `customerOverride` goes
   * before both.
   */
  savedValue = (
    value: number,
    type: number,
    number: string,
    date: Moment,
    isNew: LogFlag,
    text2?: LogText,
    text3?: LogText,
    int1?: number | null,
    customerId?: number | null,
    customerOverride?: number | null,
  ): LogFields => ({
    ...this.savedDocument(type, number, date, isNew),
    HHLogCustomCharField1: String(customerOverride || Number(this.visitCustomer) || customerId || 0),
    HHLogCustomCharField2: text2,
    HHLogCustomCharField3: text3,
    HHLogCustomIntField1: int1,
    HHLogCustomNumField: value,
  });

  /**
   * A restricted value of a document was changed, with the code of the access card where one allowed it. The customer is the visited one, unless
   * another is given.
   */
  restrictedChange = (
    acCode: LogText,
    type: number,
    number: string,
    date: Moment,
    customerId = Number(this.visitCustomer),
  ): LogFields => ({
    ...this.customerDocument(customerId, type, number, date),
    HHLogACCode: acCode,
  });

  /** Credit and debit notes. */
  note = (...[customerId, text2, text3, number, type, value, date]: LogNote): LogFields => ({
    ...this.customerDocument(customerId, type, number, date),
    HHLogCustomCharField2: text2,
    HHLogCustomCharField3: text3 === null ? null : String(text3),
    HHLogCustomIntField1: this.visitState(),
    HHLogCustomNumField: value,
  });

  workingDay = (number: string, type: number, cash: number, date: Moment): LogFields => ({
    ...this.document(type, number, date),
    HHLogCustomNumField: cash,
  });

  automaticLoad = (requestNumber: string, type: 32 | 38, isUnload: LogFlag): LogFields => ({
    HHLogCustomIntField1: isUnload ? 1 : 0,
    HHLogTransNumber: requestNumber,
    HHLogTransType: type,
  });

  // Times and places ------------------------------------------------------------------------------------------------

  /** A step that a code has allowed. The code itself stays secret. */
  allowedByCode = (_code: string, isBarcode: LogFlag): LogFields => ({
    HHLogCustomIntField2: isBarcode ? 2 : 1,
  });

  launchBreak = (code: string, isBarcode: LogFlag, breakStart: Moment, expectedEnd: Moment): LogFields => ({
    ...this.allowedByCode(code, isBarcode),
    ...this.period(breakStart, expectedEnd),
  });

  period = (start: Moment, end: Moment): LogFields => ({
    HHLogCustomCharField2: clockText(start),
    HHLogCustomCharField3: clockText(end),
  });

  locationWork = (...[locationId, type, number, date, start, end]: LocationWork): LogFields => ({
    ...this.visitDocument(type, number, date),
    ...this.period(start, end),
    HHLogCustomIntField1: locationId,
  });

  speedMeter = (reading: number, note?: LogText): LogFields => ({
    HHLogCustomCharField1: String(this.#app.core.getIntSetting('VanID', -1)),
    HHLogCustomCharField2: String(reading),
    HHLogCustomCharField3: note || null,
  });

  // What the device knows -------------------------------------------------------------------------------------------

  get visitCustomer(): string {
    return this.#app.core.getSetting('VisitCustomerID', '0');
  }

  /** Where the salesman is in his day: 3 without a journey, 2 between visits, 1 in a visit. */
  get journeyState(): number {
    const { core } = this.#app;
    if (core.getIntSetting('LogJourneyID', 0) === 0) return 3;
    return core.getIntSetting('LogVisitID', 0) === 0 ? 2 : 1;
  }

  /** The same with numbers of its own: 0 without a journey, 1 without a customer, 2 with one. */
  visitState(customerId = Number(this.visitCustomer)): number {
    if (this.#app.core.getIntSetting('LogJourneyID', 0) === 0) return 0;
    return customerId === 0 ? 1 : 2;
  }

  get battery(): number {
    return this.#app.device.batteryStatus.level;
  }

  get versions(): LogFields {
    const { core, device } = this.#app;
    const updateLabel = core.getSetting(
      core.deviceType === 'Desktop' ? 'KyUpdateVersion' : 'appCenterVersion',
    );
    return {
      HHLogCustomCharField2: core.getSetting('dbVersion', 'Tolka'),
      HHLogCustomCharField3: core.hhBuild,
      HHLogCustomCharField4: JSON.stringify({
        // The web app has no native shell around it.
        NativeVersion: null,
        SmartVersion: core.hhBuild,
        ApplicationName: core.hhType,
        OSAndVersion: `${device.getDevicePlatform()} ${device.getDeviceVersion()}`,
        DeviceModel: device.getDeviceModel(),
        BuildType: null,
      }),
      HHLogCustomNumField: Number(updateLabel) || null,
    };
  }
}

/** A time such as "14/3/2025 5:05:09 PM", whatever the user's language. */
function clockText(moment: Moment): LogText {
  const date = toTolkaDate(moment);
  return date ? getDateFormat(date, 'd/M/yyyy h:mm:ss tt') : null;
}
