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
import type { Transaction } from '../../data/database/Transaction.ts';
import type { LogFields, Logged } from './ActivityLog.ts';
import type { StepFields } from './StepFields.ts';

/** Every kind, by name: `action.onConfirmStocktaking(tx, …)`. Each subject adds its own. */
// biome-ignore lint/suspicious/noEmptyInterface: the files in steps/ fill it
export interface LogSteps {}

type Step<Args extends unknown[]> = (tx: Transaction, ...args: Args) => Promise<Logged>;

export interface StepContext {
  step<Args extends unknown[]>(HHActionID: number, fieldsOf: (...args: Args) => LogFields): Step<Args>;
  fields: StepFields;
  app: App;
}

export const steps = <Kinds extends Record<string, Step<never>>>(kinds: (context: StepContext) => Kinds) =>
  kinds;
