/** What several kinds of steps say alike: in which columns documents, customers, times and versions stand. */
import type { App } from '../../app.ts';
import { getDateFormat, type Moment, toTolkaDate } from '../../base/dates.ts';
import type { LogFields } from './ActivityLog.ts';

export type Document = [type: number, number: string, date: Moment];
export type Text = string | null;
/** Screens hold their marks in both forms. */
export type Flag = boolean | 0 | 1;
export type Note = [
  customerId: number,
  text2: Text,
  text3: Text | number,
  number: string,
  type: number,
  value: number,
  date: Moment,
];
type LocationWork = [locationId: number, ...track: Document, start: Moment, end: Moment];

export class StepFields {
  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  // Documents -------------------------------------------------------------------------------------------------------

  document = (...[type, number, date]: Document): LogFields => ({
    HHLogTransNumber: number,
    HHLogTransType: type,
    HHLogTransDate: date,
  });

  customerDocument = (customerId: number, ...document: Document): LogFields => ({
    HHLogCustomCharField1: String(customerId),
    ...this.document(...document),
  });

  /** Made at the visited customer's. */
  visitDocument = (...document: Document): LogFields => ({
    HHLogCustomCharField1: this.visitCustomer,
    ...this.document(...document),
  });

  savedDocument = (type: number, number: string, date: Moment, isNew: Flag): LogFields => ({
    ...this.visitDocument(type, number, date),
    HHLogCustomIntField2: isNew ? 0 : 1,
  });

  /** The same for callers that name the number first. */
  savedNumber = (number: string, type: number, date: Moment, isNew: Flag): LogFields =>
    this.savedDocument(type, number, date, isNew);

  /** The customer is the visited one, or without a visit the given one; `customerOverride` goes before both. */
  savedValue = (
    value: number,
    type: number,
    number: string,
    date: Moment,
    isNew: Flag,
    text2?: Text,
    text3?: Text,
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

  /** A restricted value of a document was changed, with the code of the access card where one allowed it. */
  restrictedChange = (acCode: Text, ...document: Document): LogFields => ({
    ...this.visitDocument(...document),
    HHLogACCode: acCode,
  });

  /** Credit and debit notes. */
  note = (...[customerId, text2, text3, number, type, value, date]: Note): LogFields => ({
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

  automaticLoad = (requestNumber: string, type: 32 | 38, isUnload: Flag): LogFields => ({
    HHLogCustomIntField1: isUnload ? 1 : 0,
    HHLogTransNumber: requestNumber,
    HHLogTransType: type,
  });

  // Times and places ------------------------------------------------------------------------------------------------

  /** The code is what allowed it, and stays secret. */
  allowedByCode = (_code: string, isBarcode: Flag): LogFields => ({
    HHLogCustomIntField2: isBarcode ? 2 : 1,
  });

  launchBreak = (code: string, isBarcode: Flag, breakStart: Moment, expectedEnd: Moment): LogFields => ({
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

  speedMeter = (reading: number, note?: Text): LogFields => ({
    HHLogCustomCharField1: String(this.#app.core.getIntSetting('VanID', -1)),
    HHLogCustomCharField2: String(reading),
    HHLogCustomCharField3: note || null,
  });

  // What the device knows -------------------------------------------------------------------------------------------

  get visitCustomer(): string {
    return this.#app.core.getSetting('VisitCustomerID', '0');
  }

  /** 3 without a journey, 2 between visits, 1 in a visit. */
  get journeyState(): number {
    const { core } = this.#app;
    if (core.getIntSetting('LogJourneyID', 0) === 0) return 3;
    return core.getIntSetting('LogVisitID', 0) === 0 ? 2 : 1;
  }

  /** 0 without a journey, 1 without a customer, 2 with one. */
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

/** "14/3/2025 5:05:09 PM", whatever the user's language. */
function clockText(moment: Moment): Text {
  const date = toTolkaDate(moment);
  return date ? getDateFormat(date, 'd/M/yyyy h:mm:ss tt') : null;
}
