/**
 * Everything that the activity log can tell of (`this.action`). A step is logged in the transaction of its work:
 *
 *   await tx.insertData({ bfruPricingHeader: [header] });
 *   await action.onConfirmPricing(tx, PricingType, PricingNumber, now);
 *
 * A new kind of step is one more member: the next free number from 402 on, and the columns that its arguments go to. Whoever
 * reads the log counts on these customs: the customer stands in the first text, the document in the `HHLogTrans`
 * columns, and the second whole number is 0 for something new and 1 for something changed. What a user typed to prove
 * that he may do something is not written.
 *
 * Numbers 24 and 93 belong to shelving and expiry tracking, which write their rows with `insertUserLog`.
 */
import { getDateFormat, type Moment, toTolkaDate } from '../../core/utils/dates.ts';
import type { Transaction } from '../../data/database/types.ts';
import type { VisitedCustomer } from '../customer/CustomerController.ts';
import { ActivityLog, type LogFields, type Logged, START_JOURNEY, VISIT_CUSTOMER } from './ActivityLog.ts';
import { PRINTS, type PrintActionID } from './prints.ts';

type Document = [type: number, number: string, date: Moment];
type Text = string | null;
/** Screens hold their marks in both forms. */
type Flag = boolean | 0 | 1;
type Note = [
  customerId: number,
  text2: Text,
  text3: Text | number,
  number: string,
  type: number,
  value: number,
  date: Moment,
];
type LocationWork = [locationId: number, ...track: Document, start: Moment, end: Moment];

export class ActionController extends ActivityLog {
  /** The kinds of prints, for `PrintAction`. */
  readonly prints = PRINTS;

  // What several kinds of steps say alike ---------------------------------------------------------------------------

  /** A document made at the visited customer's. */
  #document = (...document: Document): LogFields => ({
    HHLogCustomCharField1: this.#visitCustomer,
    ...documentFields(...document),
  });

  #savedDocument = (type: number, number: string, date: Moment, isNew: Flag): LogFields => ({
    ...this.#document(type, number, date),
    HHLogCustomIntField2: isNew ? 0 : 1,
  });

  /** The same for callers that name the number first. */
  #savedNumber = (number: string, type: number, date: Moment, isNew: Flag): LogFields =>
    this.#savedDocument(type, number, date, isNew);

  /** Without a visit the document's own customer counts; `customerOverride` counts always. */
  #savedValue = (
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
    ...this.#savedDocument(type, number, date, isNew),
    HHLogCustomCharField1: String(customerOverride || Number(this.#visitCustomer) || customerId || 0),
    HHLogCustomCharField2: text2,
    HHLogCustomCharField3: text3,
    HHLogCustomIntField1: int1,
    HHLogCustomNumField: value,
  });

  /** A restricted value of a document was changed, with the code of the access card where one allowed it. */
  #restrictedChange = (acCode: Text, ...document: Document): LogFields => ({
    ...this.#document(...document),
    HHLogACCode: acCode,
  });

  // The app and its user --------------------------------------------------------------------------------------------

  onStartApplication = this.step(1, () => {
    const { device } = this.app;
    return {
      HHLogCustomCharField1: device.getDeviceId(),
      ...this.#versions,
      HHLogTransNumber: [device.getDevicePlatform(), device.getDeviceModel(), device.getDeviceVersion()].join(
        '_',
      ),
    };
  });

  /** The user becomes the one of the device, together with the row that says so. */
  async onLogin(tx: Transaction, userId: number): Promise<Logged> {
    const logged = await this.insertUserLog(tx, { HHActionID: 310, HHUserID: userId });
    if (logged.ok) tx.setSetting('HHUserID', userId);
    return logged;
  }
  onLogout = this.step(311, () => ({}));
  onChangePassword = this.step(312, () => ({}));

  /** Kinds are "fullSync", "fullUpload", "DownloadExceptions" and "ConfirmAutoLoad". */
  onFinishSync = this.step(71, (kind: string, flag: 0 | 1, note?: Text) => ({
    HHLogCustomCharField1: kind,
    ...this.#versions,
    HHLogCustomIntField1: 1,
    HHLogCustomIntField2: flag,
    HHLogTransNumber: note,
    HHLogTransType: this.app.core.getIntSetting('menuLevel', 1),
  }));
  onEODSync = this.step(313, (kind: string) => ({ HHLogCustomCharField1: kind }));

  // The working day -------------------------------------------------------------------------------------------------

  onStartJourney = this.step(
    START_JOURNEY,
    (startCode: string, isBarcode: Flag, routeId: number, value: number) => ({
      HHLogCustomCharField1: startCode,
      HHLogCustomCharField2: this.app.core.hhVersion,
      HHLogCustomCharField3: String(routeId),
      HHLogCustomIntField1: value,
      HHLogCustomIntField2: isBarcode ? 2 : 1,
      HHLogCustomNumField: this.#battery,
    }),
  );
  async onEndJourney(
    tx: Transaction,
    _endCode: string,
    isBarcode: Flag,
    isReplenishment: Flag,
  ): Promise<Logged> {
    const logged = await this.insertUserLog(tx, {
      HHActionID: 33,
      HHLogCustomCharField2: this.app.core.hhVersion,
      HHLogCustomIntField1: isReplenishment ? 1 : 0,
      HHLogCustomIntField2: isBarcode ? 2 : 1,
      HHLogCustomNumField: this.#battery,
    });
    if (logged.ok) this.setLogSerials(tx, { LogJourneyID: 0 });
    return logged;
  }

  #speedMeter = (reading: number, note?: Text): LogFields => ({
    HHLogCustomCharField1: String(this.app.core.getIntSetting('VanID', -1)),
    HHLogCustomCharField2: String(reading),
    HHLogCustomCharField3: note || null,
  });
  onStartSpeedMeter = this.step(12, this.#speedMeter);
  onEndSpeedMeter = this.step(34, this.#speedMeter);

  onStartLaunchBreak = this.step(320, breakFields);
  onEndLaunchBreak = this.step(321, breakFields);
  onClockIn = this.step(322, clockFields);
  onClockOut = this.step(323, clockFields);
  onOpenWorkingDay = this.step(324, cashFields);
  onCloseWorkingDay = this.step(325, cashFields);

  // Customers and their visits --------------------------------------------------------------------------------------

  async onVisitCustomer(tx: Transaction, customer: VisitedCustomer): Promise<Logged> {
    const { CustomerID, Longitude, Latitude } = customer;
    const gpsErrorMargin = this.app.tolka.getCustomerSetting('GpsErrorMargin', CustomerID, 0);
    const logged = await this.insertUserLog(tx, {
      HHActionID: VISIT_CUSTOMER,
      HHLogCustomCharField1: String(CustomerID),
      HHLogCustomIntField1: customer.IsStandby ? 3 : customer.isNew ? 2 : customer.InTodayRoute,
      HHLogCustomIntField2: customer.isBarcode ? 1 : 2,
      HHLogCustomNumField: this.#battery,
      HHLogACCode: customer.acCode,
      HHLogTransNumber: [Longitude, Latitude, gpsErrorMargin].join('_'),
    });
    if (logged.ok) {
      tx.setSetting('VisitCustomerID', CustomerID);
      tx.setSetting('VisitCustomerIsCompleted', customer.IsConfirmed);
    }
    return logged;
  }
  async onExitCustomer(tx: Transaction, isBarcode: Flag = false): Promise<Logged> {
    const logged = await this.insertUserLog(tx, {
      HHActionID: 28,
      HHLogCustomCharField1: this.#visitCustomer,
      HHLogCustomIntField2: isBarcode ? 1 : 2,
      HHLogCustomNumField: this.#battery,
    });
    if (logged.ok) {
      this.setLogSerials(tx, { LogVisitID: 0 });
      tx.setSetting('VisitCustomerID', 0);
    }
    return logged;
  }

  onEditCustomerInfo = this.step(330, (customerId: number, date: Moment) => ({
    HHLogCustomCharField1: String(customerId),
    HHLogTransDate: date,
  }));
  onEditCustomerLocation = this.step(
    331,
    (
      acCode: Text,
      customerId: number,
      oldLatitude: number | null,
      oldLongitude: number | null,
      newLatitude: number | null,
      newLongitude: number | null,
      date: Moment,
    ) => ({
      HHLogCustomCharField1: String(customerId),
      HHLogCustomCharField2: [oldLongitude, oldLatitude].join('_'),
      HHLogCustomCharField3: [newLongitude, newLatitude].join('_'),
      HHLogACCode: acCode,
      HHLogTransDate: date,
    }),
  );

  // Sales and returns -----------------------------------------------------------------------------------------------

  onConfirmOrderTaking = this.step(18, this.#savedValue);
  onConfirmInvoice = this.step(55, this.#savedValue);
  onConfirmReturn = this.step(58, this.#savedValue);
  onConfirmGiftIssue = this.step(156, this.#savedValue);
  onConfirmReturnRequest = this.step(
    340,
    (type: number, number: string, total: number, date: Moment, isNew: Flag) =>
      this.#savedValue(total, type, number, date, isNew),
  );
  onConfirmMerchDistribution = this.step(341, this.#savedNumber);
  onConfirmSalesOut = this.step(342, this.#savedNumber);
  onCreatePOD = this.step(343, this.#savedNumber);
  onCreateRTV = this.step(344, this.#savedNumber);
  onCancelVoucher = this.step(345, this.#savedValue);
  onCancelReturnRequest = this.step(346, this.#savedDocument);

  onChangeBonusQty = this.step(350, this.#restrictedChange);
  onChangeCashDiscount = this.step(351, this.#restrictedChange);
  onChangeClassDiscount = this.step(352, this.#restrictedChange);
  onChangeExtraCharge = this.step(353, this.#restrictedChange);
  onChangeTax = this.step(354, this.#restrictedChange);
  onChangeOrderItemPrice = this.step(355, this.#restrictedChange);
  onChangeReturnItemPrice = this.step(356, this.#restrictedChange);
  onExeedWHQty = this.step(357, this.#restrictedChange);
  OnDecreasePromotion = this.step(358, (number: string, type: number) => this.#document(type, number, null));

  onConfirmRTVRequest = this.step(360, customerDocument);
  onRejectRTVRequest = this.step(361, customerDocument);
  onRejectDelivery = this.step(362, customerDocument);
  onSendBackDelivery = this.step(363, customerDocument);
  onRejectGift = this.step(
    364,
    (customerId: number, orderType: number, orderNumber: string, orderDate: Moment, acCode: Text | 0) => ({
      ...customerDocument(customerId, orderType, orderNumber, orderDate),
      HHLogACCode: acCode || null,
    }),
  );
  /** A delivery note became an invoice. */
  onConfirmConvertDN = this.step(
    365,
    (
      noteType: number,
      noteNumber: string,
      date: Moment,
      invoiceNumber: string,
      invoiceType: number,
      customerId: number,
    ) => ({
      ...customerDocument(customerId, noteType, noteNumber, date),
      HHLogCustomCharField2: invoiceNumber,
      HHLogCustomIntField1: invoiceType,
    }),
  );

  // Money -----------------------------------------------------------------------------------------------------------

  onConfirmPayment = this.step(
    21,
    (
      value: number,
      type: number,
      number: string,
      date: Moment,
      flag2: Flag,
      text2?: Text,
      text3?: Text,
      flag1?: Flag,
      acCode?: Text,
    ) => ({
      ...this.#document(type, number, date),
      HHLogCustomCharField2: text2,
      HHLogCustomCharField3: text3,
      HHLogCustomIntField1: flag1 ? 1 : 0,
      HHLogCustomIntField2: flag2 ? 1 : 0,
      HHLogCustomNumField: value,
      HHLogACCode: acCode,
    }),
  );
  onConfirmAdvancePayment = this.step(370, (value: number, ...document: Document) => ({
    ...this.#document(...document),
    HHLogCustomNumField: value,
  }));
  onCancelAdvancePayment = this.step(371, this.#savedValue);

  #note = (...[customerId, text2, text3, number, type, value, date]: Note): LogFields => ({
    ...customerDocument(customerId, type, number, date),
    HHLogCustomCharField2: text2,
    HHLogCustomCharField3: textOf(text3),
    HHLogCustomIntField1: this.#visitState(),
    HHLogCustomNumField: value,
  });
  onConfirmCreditNote = this.step(134, this.#note);
  onConfirmDebitNote = this.step(244, (...note: Note) => ({
    ...this.#note(...note),
    HHLogCustomIntField1: this.#visitState(note[0]),
  }));
  /** An invoice was marked as unpaid, or paid after all. */
  onCashPaymentManagement = this.step(
    197,
    (customerId: number, isUnpaid: Flag, value: number, ...document: Document) => ({
      ...customerDocument(customerId, ...document),
      HHLogCustomIntField1: this.#visitState(),
      HHLogCustomIntField2: isUnpaid ? 0 : 1,
      HHLogCustomNumField: value,
    }),
  );
  onRejectCashTransfer = this.step(372, (number: string, type: number, date: Moment) =>
    documentFields(type, number, date),
  );
  /** The card machine was set up. */
  onConfirmSpanMachine = this.step(
    373,
    (date: Moment, description: string, deviceModel: string, deviceNumber: string) => ({
      HHLogCustomCharField1: description,
      HHLogCustomCharField2: deviceModel,
      HHLogCustomCharField3: deviceNumber,
      HHLogTransDate: date,
    }),
  );

  // Stock -----------------------------------------------------------------------------------------------------------

  /** The end of the day may ask for one. */
  onConfirmStocktaking = this.step(65, documentFields);
  ConfirmStockRequest = this.step(380, this.#savedNumber);
  DeleteStockRequest = this.step(381, (ownerId: number) => ({ HHLogCustomIntField1: ownerId }));
  CreateAutoLoadUnloadOrder = this.step(382, loadFields);
  DeleteAutoLoadUnLoad = this.step(383, loadFields);
  SendBackAutoLoadUnLoad = this.step(384, loadFields);
  onCancelStockVoucher = this.step(385, documentFields);
  onCancelSTD = this.step(386, documentFields);

  // The shop: merchandising and surveys -----------------------------------------------------------------------------

  onConfirmPricing = this.step(390, this.#document);
  onConfirmCMS = this.step(391, this.#document);
  onConfirmMarketSurvey = this.step(392, (groupId: number, ...document: Document) => ({
    ...this.#document(...document),
    HHLogCustomIntField1: groupId,
  }));
  onConfirmLocationsharing = this.step(393, (locationId: number, ...document: Document) => ({
    ...this.#document(...document),
    HHLogCustomIntField1: locationId,
  }));
  onConfirmFixtureCheck = this.step(394, this.#savedDocument);
  onConfirmFixtureRequest = this.step(395, this.#savedDocument);
  onSideImage = this.step(396, this.#savedDocument);
  onSendEmergencyPicture = this.step(397, (customerId: number, pictureId: string, locationId: number) => ({
    HHLogCustomCharField1: String(customerId),
    HHLogCustomCharField2: pictureId,
    HHLogCustomIntField1: locationId,
  }));
  onCreatePromoterActivitySurvey = this.step(398, (text2: Text | number, text3: Text | number) => ({
    HHLogCustomCharField1: this.#visitCustomer,
    HHLogCustomCharField2: textOf(text2),
    HHLogCustomCharField3: textOf(text3),
  }));

  onLocationNew = this.step(399, (locationId: number, start: Moment, end: Moment) => ({
    HHLogCustomCharField1: this.#visitCustomer,
    HHLogCustomCharField2: clockText(start),
    HHLogCustomCharField3: clockText(end),
    HHLogCustomIntField1: locationId,
  }));
  #locationWork = (...[locationId, type, number, date, start, end]: LocationWork): LogFields => ({
    ...this.#document(type, number, date),
    HHLogCustomCharField2: clockText(start),
    HHLogCustomCharField3: clockText(end),
    HHLogCustomIntField1: locationId,
  });
  onLocationFilling = this.step(90, this.#locationWork);
  onLocationSTAfter = this.step(91, this.#locationWork);
  onLocationRotation = this.step(92, this.#locationWork);

  // Technicians' loyalty --------------------------------------------------------------------------------------------

  onCreateTechnician = this.step(
    400,
    (customerId: number, int1: number, int2: number, systemUserId: number | string) => ({
      HHLogCustomCharField1: String(customerId),
      HHLogCustomCharField2: String(systemUserId),
      HHLogCustomIntField1: int1,
      HHLogCustomIntField2: int2,
    }),
  );
  onFoilRedemption = this.step(
    401,
    (requestId: number | string, type: number, date: Moment, isCash: Flag, int2: number) => ({
      ...this.#document(type, String(requestId), date),
      HHLogCustomIntField1: isCash ? 1 : 0,
      HHLogCustomIntField2: int2,
    }),
  );

  // Prints ----------------------------------------------------------------------------------------------------------

  /** A print, also one that failed: `action.PrintAction(tx, action.prints.receipt, 1, printed, …)`. */
  PrintAction(
    tx: Transaction,
    actionId: PrintActionID,
    count: number,
    isPrinted: boolean,
    value: number,
    ...document: Document
  ): Promise<Logged> {
    return this.insertUserLog(tx, {
      HHActionID: actionId,
      ...this.#document(...document),
      HHLogCustomCharField2: isPrinted ? String(count) : '0',
      HHLogCustomCharField3: this.app.core.getSetting('VanID'),
      HHLogCustomIntField1: isPrinted ? 1 : 0,
      HHLogCustomIntField2: this.#journeyState,
      HHLogCustomNumField: value,
    });
  }

  // What the device knows -------------------------------------------------------------------------------------------

  get #visitCustomer(): string {
    return this.app.core.getSetting('VisitCustomerID', '0');
  }

  /** 3 without a journey, 2 between visits, 1 in a visit. */
  get #journeyState(): number {
    const { core } = this.app;
    if (core.getIntSetting('LogJourneyID', 0) === 0) return 3;
    return core.getIntSetting('LogVisitID', 0) === 0 ? 2 : 1;
  }

  /** 0 without a journey, 1 without a customer, 2 with one. */
  #visitState(customerId = Number(this.#visitCustomer)): number {
    if (this.app.core.getIntSetting('LogJourneyID', 0) === 0) return 0;
    return customerId === 0 ? 1 : 2;
  }

  get #battery(): number {
    return this.app.device.batteryStatus.level;
  }

  get #versions(): LogFields {
    const { core, device } = this.app;
    const updateLabel = core.getSetting(
      core.deviceType === 'Desktop' ? 'KyUpdateVersion' : 'appCenterVersion',
    );
    return {
      HHLogCustomCharField2: core.getSetting('dbVersion', 'Tolka'),
      HHLogCustomCharField3: core.hhBuild,
      HHLogCustomCharField4: JSON.stringify({
        // There is no native shell around the web app, nor a build of it.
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

const documentFields = (...[type, number, date]: Document): LogFields => ({
  HHLogTransNumber: number,
  HHLogTransType: type,
  HHLogTransDate: date,
});

const customerDocument = (customerId: number, ...document: Document): LogFields => ({
  HHLogCustomCharField1: String(customerId),
  ...documentFields(...document),
});

const cashFields = (number: string, type: number, cash: number, date: Moment): LogFields => ({
  ...documentFields(type, number, date),
  HHLogCustomNumField: cash,
});

const loadFields = (requestNumber: string, type: 32 | 38, isUnload: Flag): LogFields => ({
  HHLogCustomIntField1: isUnload ? 1 : 0,
  HHLogTransNumber: requestNumber,
  HHLogTransType: type,
});

const clockFields = (_code: string, isBarcode: Flag): LogFields => ({
  HHLogCustomIntField2: isBarcode ? 2 : 1,
});

const breakFields = (code: string, isBarcode: Flag, breakStart: Moment, expectedEnd: Moment): LogFields => ({
  ...clockFields(code, isBarcode),
  HHLogCustomCharField2: clockText(breakStart),
  HHLogCustomCharField3: clockText(expectedEnd),
});

const textOf = (value: Text | number): Text => (value === null ? null : String(value));

/** "14/3/2025 5:05:09 PM", whatever the user's language. */
function clockText(moment: Moment): Text {
  const date = toTolkaDate(moment);
  return date ? getDateFormat(date, 'd/M/yyyy h:mm:ss tt') : null;
}
