import type { App } from '../../app.ts';

/** What the company can be asked during a check. Unless a field says otherwise, it is about the visited customer. */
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

/** The company's answer, for `asRows`; nothing when there is none. The user is told why, unless the question was `silent`. */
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
