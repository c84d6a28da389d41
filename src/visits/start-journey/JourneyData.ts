/** All that the dialog shows, on its three pages. */
import type { SurveyPlan, SurveyType } from '../../surveys/SurveyController.ts';
import type { SpeedMeterEntry } from '../journey/journeyEntry.ts';

export const Page = { Entry: 0, Plan: 1, EditPlan: 2 } as const;

/** What a survey supervisor can do with his day, besides work that takes him to no customer. */
export const DayKind = { Area: 1, Accompany: 2, Training: 3 } as const;

/** The plan of his day, with the name of its kind. */
export type DayPlan = SurveyPlan & Partial<SurveyType>;

type Edited<Fields> = { [Name in keyof Fields & string as `Edit${Name}`]: Fields[Name] };

/** The same values as the user may change them: `GeoID` becomes `EditGeoID`. */
export const edited = <Fields extends object>(fields: Fields): Edited<Fields> =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [`Edit${name}`, value])) as Edited<Fields>;

export interface JourneyData extends SpeedMeterEntry, Partial<DayPlan>, Partial<Edited<DayPlan>> {
  StartJourneyTab: (typeof Page)[keyof typeof Page];
  /** A journey that is started by a barcode needs no code. */
  ShowStartJourneyCode: boolean;
  StartJourneyBarcode: string | undefined;
  StartJourneyCode: string;
  /** The plan may be changed until the first journey of the day. */
  ShowEditPlan: boolean;
  PlanDate?: string;
  CustomerInGeoCount?: number;
  NumberOfTargetCustomersPerDay?: number;
  EditPlanDate?: string;
}
