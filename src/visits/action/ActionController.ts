/**
 * Everything that the activity log can tell of (`this.action`). A step is logged in the transaction of its work:
 *
 *   await tx.insertData({ bfruPricingHeader: [header] });
 *   await action.onConfirmPricing(tx, PricingType, PricingNumber, now);
 *
 * A new kind of step is one more member: the next free number, and the columns that its arguments go to. Most kinds say
 * the same as others, see `StepFields`. Whoever reads the log counts on these customs: the customer stands in the first
 * text, the document in the `HHLogTrans` columns, and the second whole number is 0 for something new and 1 for something
 * changed. The next free number is 402.
 *
 * Numbers 24 and 93 belong to shelving and expiry tracking, which write their rows with `insertUserLog`.
 */
import type { Moment } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/types.ts';
import type { VisitedCustomer } from '../customer/CustomerController.ts';
import { ActivityLog, type Logged, START_JOURNEY, VISIT_CUSTOMER } from './ActivityLog.ts';
import { PRINTS, type PrintActionID } from './prints.ts';
import { type Document, type Flag, type Note, StepFields, type Text } from './StepFields.ts';

export class ActionController extends ActivityLog {
  #fields = new StepFields(this.app);

  // The app and its user --------------------------------------------------------------------------------------------

  onStartApplication = this.step(1, () => {
    const { device } = this.app;
    return {
      HHLogCustomCharField1: device.getDeviceId(),
      ...this.#fields.versions,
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
    ...this.#fields.versions,
    HHLogCustomIntField1: 1,
    HHLogCustomIntField2: flag,
    HHLogTransNumber: note,
    HHLogTransType: this.app.core.getIntSetting('menuLevel', 1),
  }));
  onEODSync = this.step(313, (kind: string) => ({ HHLogCustomCharField1: kind }));

  // The working day -------------------------------------------------------------------------------------------------

  /** The journey runs from the commit of this row on. */
  onStartJourney = this.step(
    START_JOURNEY,
    (startCode: string, isBarcode: Flag, routeId: number, value: number) => ({
      HHLogCustomCharField1: startCode,
      HHLogCustomCharField2: this.app.core.hhVersion,
      HHLogCustomCharField3: String(routeId),
      HHLogCustomIntField1: value,
      HHLogCustomIntField2: isBarcode ? 2 : 1,
      HHLogCustomNumField: this.#fields.battery,
    }),
  );
  async onEndJourney(
    tx: Transaction,
    endCode: string,
    isBarcode: Flag,
    isReplenishment: Flag,
  ): Promise<Logged> {
    const logged = await this.insertUserLog(tx, {
      HHActionID: 33,
      ...this.#fields.allowedByCode(endCode, isBarcode),
      HHLogCustomIntField1: isReplenishment ? 1 : 0,
      HHLogCustomNumField: this.#fields.battery,
    });
    if (logged.ok) this.setLogState(tx, { LogJourneyID: 0 });
    return logged;
  }
  onStartSpeedMeter = this.step(12, this.#fields.speedMeter);
  onEndSpeedMeter = this.step(34, this.#fields.speedMeter);
  onStartLaunchBreak = this.step(320, this.#fields.launchBreak);
  onEndLaunchBreak = this.step(321, this.#fields.launchBreak);
  onClockIn = this.step(322, this.#fields.allowedByCode);
  onClockOut = this.step(323, this.#fields.allowedByCode);
  onOpenWorkingDay = this.step(324, this.#fields.workingDay);
  onCloseWorkingDay = this.step(325, this.#fields.workingDay);

  // Customers and their visits --------------------------------------------------------------------------------------

  /** The visit is open from the commit of this row on. */
  async onVisitCustomer(tx: Transaction, customer: VisitedCustomer): Promise<Logged> {
    const { CustomerID, Longitude, Latitude } = customer;
    const gpsErrorMargin = this.app.tolka.getCustomerSetting('GpsErrorMargin', CustomerID, 0);
    const logged = await this.insertUserLog(tx, {
      HHActionID: VISIT_CUSTOMER,
      HHLogCustomCharField1: String(CustomerID),
      HHLogCustomIntField1: customer.IsStandby ? 3 : customer.isNew ? 2 : customer.InTodayRoute,
      HHLogCustomIntField2: customer.isBarcode ? 1 : 2,
      HHLogCustomNumField: this.#fields.battery,
      HHLogACCode: customer.acCode,
      HHLogTransNumber: [Longitude, Latitude, gpsErrorMargin].join('_'),
    });
    if (logged.ok) {
      this.setLogState(tx, { VisitCustomerID: CustomerID });
      tx.setSetting('VisitCustomerIsCompleted', customer.IsConfirmed);
    }
    return logged;
  }
  onExitCustomer = this.step(28, (isBarcode: Flag = false) => ({
    HHLogCustomCharField1: this.#fields.visitCustomer,
    HHLogCustomIntField2: isBarcode ? 1 : 2,
    HHLogCustomNumField: this.#fields.battery,
  }));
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

  onConfirmOrderTaking = this.step(18, this.#fields.savedValue);
  onConfirmInvoice = this.step(55, this.#fields.savedValue);
  onConfirmReturn = this.step(58, this.#fields.savedValue);
  onConfirmGiftIssue = this.step(156, this.#fields.savedValue);
  onConfirmReturnRequest = this.step(
    340,
    (type: number, number: string, total: number, date: Moment, isNew: Flag) =>
      this.#fields.savedValue(total, type, number, date, isNew),
  );
  onConfirmMerchDistribution = this.step(341, this.#fields.savedNumber);
  onConfirmSalesOut = this.step(342, this.#fields.savedNumber);
  onCreatePOD = this.step(343, this.#fields.savedNumber);
  onCreateRTV = this.step(344, this.#fields.savedNumber);
  onCancelVoucher = this.step(345, this.#fields.savedValue);
  onCancelReturnRequest = this.step(346, this.#fields.savedDocument);

  onChangeBonusQty = this.step(350, this.#fields.restrictedChange);
  onChangeCashDiscount = this.step(351, this.#fields.restrictedChange);
  onChangeClassDiscount = this.step(352, this.#fields.restrictedChange);
  onChangeExtraCharge = this.step(353, this.#fields.restrictedChange);
  onChangeTax = this.step(354, this.#fields.restrictedChange);
  onChangeOrderItemPrice = this.step(355, this.#fields.restrictedChange);
  onChangeReturnItemPrice = this.step(356, this.#fields.restrictedChange);
  onExeedWHQty = this.step(357, this.#fields.restrictedChange);
  OnDecreasePromotion = this.step(358, (number: string, type: number) =>
    this.#fields.visitDocument(type, number, null),
  );

  onConfirmRTVRequest = this.step(360, this.#fields.customerDocument);
  onRejectRTVRequest = this.step(361, this.#fields.customerDocument);
  onRejectDelivery = this.step(362, this.#fields.customerDocument);
  onSendBackDelivery = this.step(363, this.#fields.customerDocument);
  onRejectGift = this.step(
    364,
    (customerId: number, orderType: number, orderNumber: string, orderDate: Moment, acCode: Text | 0) => ({
      ...this.#fields.customerDocument(customerId, orderType, orderNumber, orderDate),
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
      ...this.#fields.customerDocument(customerId, noteType, noteNumber, date),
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
      ...this.#fields.visitDocument(type, number, date),
      HHLogCustomCharField2: text2,
      HHLogCustomCharField3: text3,
      HHLogCustomIntField1: flag1 ? 1 : 0,
      HHLogCustomIntField2: flag2 ? 1 : 0,
      HHLogCustomNumField: value,
      HHLogACCode: acCode,
    }),
  );
  onConfirmAdvancePayment = this.step(370, (value: number, ...document: Document) => ({
    ...this.#fields.visitDocument(...document),
    HHLogCustomNumField: value,
  }));
  onCancelAdvancePayment = this.step(371, this.#fields.savedValue);
  onConfirmCreditNote = this.step(134, this.#fields.note);
  onConfirmDebitNote = this.step(244, (...note: Note) => ({
    ...this.#fields.note(...note),
    HHLogCustomIntField1: this.#fields.visitState(note[0]),
  }));
  /** An invoice was marked as unpaid, or as paid after all. */
  onCashPaymentManagement = this.step(
    197,
    (customerId: number, isUnpaid: Flag, value: number, ...invoice: Document) => ({
      ...this.#fields.customerDocument(customerId, ...invoice),
      HHLogCustomIntField1: this.#fields.visitState(),
      HHLogCustomIntField2: isUnpaid ? 0 : 1,
      HHLogCustomNumField: value,
    }),
  );
  onRejectCashTransfer = this.step(372, (number: string, type: number, date: Moment) =>
    this.#fields.document(type, number, date),
  );
  /** A card machine was set up. */
  onConfirmSpanMachine = this.step(
    373,
    (date: Moment, description: string, deviceModel: string, deviceNumber: string) => ({
      HHLogCustomCharField2: description,
      HHLogCustomCharField3: deviceModel,
      HHLogCustomCharField4: deviceNumber,
      HHLogTransDate: date,
    }),
  );

  // Stock -----------------------------------------------------------------------------------------------------------

  /** The end of the day may ask for one. */
  onConfirmStocktaking = this.step(65, this.#fields.document);
  ConfirmStockRequest = this.step(380, this.#fields.savedNumber);
  DeleteStockRequest = this.step(381, (ownerId: number) => ({ HHLogCustomIntField1: ownerId }));
  CreateAutoLoadUnloadOrder = this.step(382, this.#fields.automaticLoad);
  DeleteAutoLoadUnLoad = this.step(383, this.#fields.automaticLoad);
  SendBackAutoLoadUnLoad = this.step(384, this.#fields.automaticLoad);
  onCancelStockVoucher = this.step(385, this.#fields.document);
  onCancelSTD = this.step(386, this.#fields.document);

  // Merchandising and surveys ---------------------------------------------------------------------------------------

  onConfirmPricing = this.step(390, this.#fields.visitDocument);
  onConfirmCMS = this.step(391, this.#fields.visitDocument);
  onConfirmMarketSurvey = this.step(392, (groupId: number, ...report: Document) => ({
    ...this.#fields.visitDocument(...report),
    HHLogCustomIntField1: groupId,
  }));
  onConfirmLocationsharing = this.step(393, (locationId: number, ...document: Document) => ({
    ...this.#fields.visitDocument(...document),
    HHLogCustomIntField1: locationId,
  }));
  onConfirmFixtureCheck = this.step(394, this.#fields.savedDocument);
  onConfirmFixtureRequest = this.step(395, this.#fields.savedDocument);
  onSideImage = this.step(396, this.#fields.savedDocument);
  onSendEmergencyPicture = this.step(397, (customerId: number, pictureId: string, locationId: number) => ({
    HHLogCustomCharField1: String(customerId),
    HHLogCustomCharField2: pictureId,
    HHLogCustomIntField1: locationId,
  }));
  onCreatePromoterActivitySurvey = this.step(398, (text2: string, text3: string) => ({
    HHLogCustomCharField1: this.#fields.visitCustomer,
    HHLogCustomCharField2: text2,
    HHLogCustomCharField3: text3,
  }));
  onLocationNew = this.step(399, (locationId: number, start: Moment, end: Moment) => ({
    HHLogCustomCharField1: this.#fields.visitCustomer,
    ...this.#fields.period(start, end),
    HHLogCustomIntField1: locationId,
  }));
  onLocationFilling = this.step(90, this.#fields.locationWork);
  onLocationSTAfter = this.step(91, this.#fields.locationWork);
  onLocationRotation = this.step(92, this.#fields.locationWork);

  // Loyalty of technicians ------------------------------------------------------------------------------------------

  onCreateTechnician = this.step(
    400,
    (customerId: number, int1: number, int2: number, systemUserId: string) => ({
      HHLogCustomCharField1: String(customerId),
      HHLogCustomCharField2: systemUserId,
      HHLogCustomIntField1: int1,
      HHLogCustomIntField2: int2,
    }),
  );
  onFoilRedemption = this.step(
    401,
    (requestId: string, type: number, date: Moment, isCash: Flag, int2: number) => ({
      ...this.#fields.visitDocument(type, requestId, date),
      HHLogCustomIntField1: isCash ? 1 : 0,
      HHLogCustomIntField2: int2,
    }),
  );

  // Prints ----------------------------------------------------------------------------------------------------------

  /** The kinds of prints, by name. */
  readonly prints = PRINTS;

  /** A print, also one that failed: `action.PrintAction(tx, action.prints.receipt, 1, isPrinted, value, …)`. */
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
      ...this.#fields.visitDocument(...document),
      HHLogCustomCharField2: isPrinted ? String(count) : '0',
      HHLogCustomCharField3: this.app.core.getSetting('VanID'),
      HHLogCustomIntField1: isPrinted ? 1 : 0,
      HHLogCustomIntField2: this.#fields.journeyState,
      HHLogCustomNumField: value,
    });
  }
}
