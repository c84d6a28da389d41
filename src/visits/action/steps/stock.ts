/** The van's stock and the warehouse. */
import { steps } from '../LogSteps.ts';

const kinds = steps(({ step, fields }) => ({
  /** The end of the day may ask for one. */
  onConfirmStocktaking: step(65, fields.document),
  ConfirmStockRequest: step(380, fields.savedNumber),
  DeleteStockRequest: step(381, (ownerId: number) => ({ HHLogCustomIntField1: ownerId })),
  CreateAutoLoadUnloadOrder: step(382, fields.automaticLoad),
  DeleteAutoLoadUnLoad: step(383, fields.automaticLoad),
  SendBackAutoLoadUnLoad: step(384, fields.automaticLoad),
  onCancelStockVoucher: step(385, fields.document),
  onCancelSTD: step(386, fields.document),
}));
export default kinds;

declare module '../LogSteps.ts' {
  interface LogSteps extends ReturnType<typeof kinds> {}
}
