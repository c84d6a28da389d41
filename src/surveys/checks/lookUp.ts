import type { App } from '../../app.ts';

/** What can be asked of the company while something is checked. Unless a field says otherwise, it is about the visited customer. */
type SurveyOperation =
  | 'SurveyLastInvoice'
  | 'SurveyLastReceipt'
  | 'SurveyLastVisit'
  | 'SurveyLastDist'
  | 'SurveyLastDistCategory'
  | 'SurveyCustomerOutstanding'
  | 'SurveyCustomerBalance'
  | 'SurveyVanAudit';

interface Told {
  data?: unknown;
  data1?: unknown;
}

/** What the company tells, for `asRows`. Nothing when it does not answer: the user knows, unless nobody has asked for it. */
export async function lookUp(
  { core, sync }: App,
  operation: SurveyOperation,
  fields: Record<string, number> = {},
  { silent = false } = {},
): Promise<Told | undefined> {
  const customerId = core.getIntSetting('VisitCustomerID', 0);
  const told = await sync.request<Told>(operation, { customerId, ...fields }, { silent });
  if (told.ok) return told.reply;
  if (!silent) await core.showMessage('ServerNotAvailable');
  return undefined;
}
