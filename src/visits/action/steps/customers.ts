/** Customers and their data. */
import type { Moment } from '../../../base/dates.ts';
import { steps } from '../LogSteps.ts';
import type { Flag, Text } from '../StepFields.ts';

/**
 * The customer's number comes from the argument when data is edited, but from the running visit on
 * exit, where the battery level is stored too. Coordinates swap places on the way: old latitude 10
 * and longitude 20 are stored as "20_10". A missing coordinate leaves its side empty, so latitude
 * null gives "20_".
 */
const kinds = steps(({ step, fields }) => ({
  onExitCustomer: step(28, (isBarcode: Flag = false) => ({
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
  ),
}));
export default kinds;

declare module '../LogSteps.ts' {
  interface LogSteps extends ReturnType<typeof kinds> {}
}
