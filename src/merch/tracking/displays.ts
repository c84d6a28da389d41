/** Whether the display at a location is as agreed, and the areas on it that the company pays for. */
import type { Gallery } from '../../core/images/album.ts';
import type { RentalArea } from '../../data/tables/locations.ts';

/** 1 correct, 2 wrong; null until somebody has looked. */
export type DisplayState = 1 | 2 | null;

export interface DisplayCheck {
  LocationDisplayStatusID: DisplayState;
  LocationDisplayNote: string | null;
  pictures: Gallery | [];
  rentals: readonly RentalCheck[];
}

export interface RentalCheck extends Pick<RentalArea, 'RentalAreaID' | 'RentalDetails'> {
  RentalLocationDisplayStatusID: DisplayState;
  RentalAreaNote: string | null;
  /** Why it is wrong. */
  ReasonUseACID: number | null;
  pictures: Gallery | [];
}

export const nothingChecked = (rentals: readonly RentalArea[]): DisplayCheck => ({
  LocationDisplayStatusID: null,
  LocationDisplayNote: null,
  pictures: [],
  rentals: rentals.map(({ RentalAreaID, RentalDetails }) => ({
    RentalAreaID,
    RentalDetails,
    RentalLocationDisplayStatusID: null,
    RentalAreaNote: null,
    ReasonUseACID: null,
    pictures: [],
  })),
});

/** Something that must be done is red until it is, and then green; what may be done is grey, and then blue. */
export type Duty = 'due' | 'done' | 'possible' | 'extra';
export const dutyOf = (isMust: boolean, isDone: boolean): Duty =>
  isMust ? (isDone ? 'done' : 'due') : isDone ? 'extra' : 'possible';

export const displayDuty = ({ LocationDisplayStatusID, rentals }: DisplayCheck): Duty =>
  rentals.length > 0
    ? dutyOf(
        true,
        rentals.every((rental) => rental.RentalLocationDisplayStatusID !== null),
      )
    : dutyOf(false, LocationDisplayStatusID !== null);
