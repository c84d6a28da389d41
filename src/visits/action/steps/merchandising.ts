/** Shelves, prices and surveys at the customer's. */
import type { Moment } from '../../../base/dates.ts';
import { steps } from '../LogSteps.ts';
import type { Document } from '../StepFields.ts';

/**
 * The market survey and location sharing take their own ID first and gather the rest as type,
 * number and date for fields.visitDocument. The steps built by fields.savedDocument store 0 for a
 * new document and 1 for a saved one. An emergency picture names its customer itself; the other
 * steps use the visited one. For work at a location, fields.locationWork puts the location in the
 * first integer field and start and end as text in character fields 2 and 3, leaving the
 * customer's field untouched.
 */
const kinds = steps(({ step, fields }) => ({
  onConfirmPricing: step(390, fields.visitDocument),
  onConfirmCMS: step(391, fields.visitDocument),
  onConfirmMarketSurvey: step(392, (groupId: number, ...report: Document) => ({
    ...fields.visitDocument(...report),
    HHLogCustomIntField1: groupId,
  })),
  onConfirmLocationsharing: step(393, (locationId: number, ...document: Document) => ({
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
export default kinds;

declare module '../LogSteps.ts' {
  interface LogSteps extends ReturnType<typeof kinds> {}
}
