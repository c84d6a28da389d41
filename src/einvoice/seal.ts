/** Makes a tax document and looks whether the authority would take it, before anything is saved. */
import type { App } from '../app.ts';
import type { EInvoiceSet } from './dataSet.ts';
import type { Sealed } from './EInvoiceController.ts';
import { requestZatca, tokensOf } from './gateway.ts';
import './messages.ts';
import { isJordan } from './modes.ts';
import { getInvoiceXml, type TaxDocument } from './taxDocument.ts';

const STANDARD_RATE = 'S';
/** The rates that Jordan knows. */
const RATES = [1, 2, 3, 4, 5, 7, 8, 10, 16];

export async function seal(app: App, set: EInvoiceSet): Promise<Sealed> {
  const document = await getInvoiceXml(app, set);
  if (!document) return { ok: false, message: 'invalidZatca' };
  const rates = document.invoiceJsonData.InvoiceLines.filter(
    ({ ItemTaxCategoryID }) => ItemTaxCategoryID === STANDARD_RATE,
  ).map(({ ItemTaxPercent }) => ItemTaxPercent);
  if (rates.includes(0)) return { ok: false, message: 'allowanceVATCategoryCode' };
  if (isJordan(app) && !rates.every((rate) => RATES.includes(rate))) {
    return { ok: false, message: 'fotaraTaxMessage' };
  }
  const errors = await validate(app, set, document);
  if (!errors) return { ok: false };
  if (errors.length > 0) {
    const list = errors.map((error) => error.split(':').slice(0, 2).join(': ')).join('\n');
    return { ok: false, message: 'ZatcaValidationErrorMessage', params: [list] };
  }
  return { ok: true, sealed: { ...document, set } };
}

const VALIDATED = 1;

/** What the gateway finds wrong. When it does not answer, the user decides whether to go on: nothing says that he does not. */
async function validate(
  app: App,
  set: EInvoiceSet,
  { invoiceXmlCompress }: TaxDocument,
): Promise<string[] | undefined> {
  if (app.tolka.zatcaSetting?.ApplyZatcaValidation !== VALIDATED || isJordan(app)) return [];
  const asked = await requestZatca<{ errors?: string[] }>(app, {
    operation: '/Invoice/ValidateInvoiceXml',
    ...(await tokensOf(app, set.InvoiceHeader[0].LOBID)),
    params: { InvoiceXml: invoiceXmlCompress, InvoiceJson: JSON.stringify(set) },
  });
  if (asked.ok) return asked.reply.errors ?? [];
  const goesOn = await app.core.showConfirmMessage('unableToValidateInvoiceXmlMsg');
  return goesOn === true ? [] : undefined;
}
