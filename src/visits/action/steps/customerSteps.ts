/** Customers and their technicians, and the work at their shelves. */
import type { Moment } from '../../../base/dates.ts';
import { type LogDocument, type LogFlag, type LogText, steps } from '../LogSteps.ts';

/**
 * Builders such as fields.visitDocument are handed over without their object, which works because
 * they are arrow functions bound to fields; as ordinary methods they would lose it. The visited
 * customer is a getter read inside each builder, so it is the one at the time of the call. On
 * leaving a customer a barcode is stored as 1 and anything else as 2, the reverse of
 * fields.allowedByCode. A location comes in latitude first but is stored longitude first: 24.5 and
 * 46.7 become "46.7_24.5", and two nulls become "_".
 */
const kinds = steps(({ step, fields }) => ({
  onExitCustomer: step(28, (isBarcode: LogFlag = false) => ({
    HHLogCustomCharField1: fields.visitCustomer,
    HHLogCustomIntField2: isBarcode ? 1 : 2,
    HHLogCustomNumField: fields.battery,
  })),
  onEditCustomerInfo: step(330, (customerId: number, date: Moment) => ({
    HHLogCustomCharField1: String(customerId),
    HHLogTransDate: date,
  })),
  onEditCustomerLocation: step(
    331,
    (
      acCode: LogText,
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
  ),

  // Loyalty of technicians ------------------------------------------------------------------------------------------

  onCreateTechnician: step(400, (customerId: number, int1: number, int2: number, systemUserId: string) => ({
    HHLogCustomCharField1: String(customerId),
    HHLogCustomCharField2: systemUserId,
    HHLogCustomIntField1: int1,
    HHLogCustomIntField2: int2,
  })),
  onFoilRedemption: step(
    401,
    (requestId: string, type: number, date: Moment, isCash: LogFlag, int2: number) => ({
      ...fields.visitDocument(type, requestId, date),
      HHLogCustomIntField1: isCash ? 1 : 0,
      HHLogCustomIntField2: int2,
    }),
  ),

  // Shelves, prices and surveys -------------------------------------------------------------------------------------

  onConfirmPricing: step(390, fields.visitDocument),
  onConfirmCMS: step(391, fields.visitDocument),
  onConfirmMarketSurvey: step(392, (groupId: number, ...report: LogDocument) => ({
    ...fields.visitDocument(...report),
    HHLogCustomIntField1: groupId,
  })),
  onConfirmLocationsharing: step(393, (locationId: number, ...document: LogDocument) => ({
    ...fields.visitDocument(...document),
    HHLogCustomIntField1: locationId,
  })),
  onConfirmFixtureCheck: step(394, fields.savedDocument),
  onConfirmFixtureRequest: step(395, fields.savedDocument),
  onSideImage: step(396, fields.savedDocument),
  onSendEmergencyPicture: step(397, (customerId: number, pictureId: string, locationId: number) => ({
    HHLogCustomCharField1: String(customerId),
    HHLogCustomCharField2: pictureId,
    HHLogCustomIntField1: locationId,
  })),
  onCreatePromoterActivitySurvey: step(398, (text2: string, text3: string) => ({
    HHLogCustomCharField1: fields.visitCustomer,
    HHLogCustomCharField2: text2,
    HHLogCustomCharField3: text3,
  })),
  onLocationNew: step(399, (locationId: number, start: Moment, end: Moment) => ({
    HHLogCustomCharField1: fields.visitCustomer,
    ...fields.period(start, end),
    HHLogCustomIntField1: locationId,
  })),
  onLocationFilling: step(90, fields.locationWork),
  onLocationSTAfter: step(91, fields.locationWork),
  onLocationRotation: step(92, fields.locationWork),
}));
/**
 * This is the function that builds the steps, not the finished object, which is why the type below
 * goes through ReturnType.
 */
export default kinds;

/**
 * Adds the names and parameters of these steps to LogSteps for the type checker only; nothing here
 * runs. The types are inferred from the object above, so a changed parameter list reaches the
 * callers' types without a second edit here.
 */
declare module '../LogSteps.ts' {
  interface LogSteps extends ReturnType<typeof kinds> {}
}
