/** Loyalty of technicians. */
import type { Moment } from '../../../base/dates.ts';
import { steps } from '../LogSteps.ts';
import type { Flag } from '../StepFields.ts';

/**
 * A redemption takes the request's ID before its type, while fields.visitDocument wants the type
 * first, so the two are swapped in the call. It belongs to the visited customer, whereas a new
 * technician is stored under the customer passed in.
 */
const kinds = steps(({ step, fields }) => ({
  onCreateTechnician: step(400, (customerId: number, int1: number, int2: number, systemUserId: string) => ({
    HHLogCustomCharField1: String(customerId),
    HHLogCustomCharField2: systemUserId,
    HHLogCustomIntField1: int1,
    HHLogCustomIntField2: int2,
  })),
  onFoilRedemption: step(
    401,
    (requestId: string, type: number, date: Moment, isCash: Flag, int2: number) => ({
      ...fields.visitDocument(type, requestId, date),
      HHLogCustomIntField1: isCash ? 1 : 0,
      HHLogCustomIntField2: int2,
    }),
  ),
}));
export default kinds;

declare module '../LogSteps.ts' {
  interface LogSteps extends ReturnType<typeof kinds> {}
}
