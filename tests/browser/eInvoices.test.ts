/*
 * Sells the same way four times under different e-invoicing settings, and checks what becomes of
 * the document: cleared, held back by rules, turned from a delivery note into an invoice, or
 * rejected and reissued. The settings are changed on the company's side before the download that
 * brings them to the app. From there each test takes an item, goes to the summary and on to the
 * question whether to save.
 */
import { test } from 'vitest';
import { eInvoicing, unregistered } from '../../sandbox/eInvoicing.ts';
import { openBrowser } from './browser.ts';

test('an invoice is signed in the browser, and cleared through the gateway', async () => {
  const t = await openBrowser();
  t.company.change(eInvoicing(1, { ZatcaB2CDirectClearanceModeID: 2 }));
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  // Takes one piece of the first item and goes on to the summary.
  for (const key of ['item', '1', 'ok', 'Next']) await t.tap(key);
  await t.sees('Summary');
  await t.tap('Next');
  await t.tap('yes');
  await t.sees('Saved and cleared');
});

/** As the tax authority writes them: a report with what a document breaks. */
const RULES = `<xsl:stylesheet version="2.0" xmlns:xsl="http://www.w3.org/1999/XSL/Transform"
  xmlns:svrl="http://purl.oclc.org/dsdl/svrl">
  <xsl:template match="/"><svrl:schematron-output>
    <xsl:if test="exists(//*[local-name() = 'Invoice'])"><svrl:failed-assert>
      <svrl:text>BR-07: The invoice names no agent</svrl:text>
    </svrl:failed-assert></xsl:if>
  </svrl:schematron-output></xsl:template>
</xsl:stylesheet>`;

test('where the gateway is silent, an invoice is held against the rules that the company has sent', async () => {
  const t = await openBrowser();
  // The stylesheet reports a failure whenever the document has an element `Invoice`, in whatever
  // namespace, as `local-name()` ignores it. So every invoice breaks this rule, and the outcome
  // does not depend on what was sold.
  t.company.change(eInvoicing(1, { ApplyZatcaValidation: 1, ZatcaKsaRule: RULES }));
  // Browsers send a dropped request more than once.
  t.company.fail('ValidateInvoiceXml', 'drop', { times: 9 });
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  for (const key of ['item', '1', 'ok', 'Next']) await t.tap(key);
  await t.sees('Summary');
  await t.tap('Next');
  // The sale stops here: the text of the rule is shown after `Next`, and no `yes` is tapped.
  await t.sees('The invoice names no agent');
  await t.isAccessible();
});

test('what was delivered is invoiced on a screen that everybody can use', async () => {
  const t = await openBrowser();
  // With this generate mode the sale leaves a delivery note, DLV00001, where the first test got a
  // cleared invoice at once. The invoice is made only on the conversion screen.
  t.company.change(eInvoicing(1, { ZatcaGenerateModeID: 2, ZatcaB2CDirectClearanceModeID: 2 }));
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  for (const key of ['item', '1', 'ok', 'Next']) await t.tap(key);
  await t.sees('Summary');
  await t.tap('Next');
  await t.tap('yes');
  await t.sees(/DLV00001/);
  await t.run((app) => void app.core.addPanel('sales-deliverynoteconversion'));
  // The note just saved is chosen and confirmed, and becomes INV00007.
  await t.tap('note');
  await t.isAccessible();
  await t.tap('Confirm');
  await t.tap('yes');
  await t.sees('INV00007 is cleared by the tax authority');
  await t.isAccessible();
  await t.tap('Print');
  await t.sees('Tax invoice');
});

test('everybody can register the device, and have a rejected invoice corrected', async () => {
  const t = await openBrowser();
  // The customer gets a delivery note in place of the rejected invoice. A browser without a window cannot ask for its printer.
  await t.context.addInitScript(() => Object.assign(window, { print: () => {} }));
  t.company.change(eInvoicing(1, { ZatcaB2CDirectClearanceModeID: 2 }));
  // Applied on top of the change before it; this is what makes the app ask for a registration once
  // the invoice is to be saved.
  t.company.change(unregistered);
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  for (const key of ['item', '1', 'ok', 'Next']) await t.tap(key);
  await t.sees('Summary');
  await t.tap('Next');
  await t.sees('This device is not registered for e-invoices');
  await t.tap('yes');
  await t.type('Otp', '123456');
  await t.isAccessible();
  // The refusal is ordered before the invoice is sent, so that it is waiting when the last `yes`
  // is tapped.
  t.company.taxAuthority.order({ kind: 'reject', message: 'No such street' });
  await t.tap('Ok');
  // Registering leads back to the summary, so the sale goes on from there with `Next` and does not
  // start again.
  await t.sees('Summary');
  await t.tap('Next');
  await t.tap('yes');
  await t.sees('No such street');
  await t.isAccessible();
  await t.run((app) => void app.core.addPanel('tolka-zatcacertificaterequest'));
  await t.tap('ok');
  await t.sees('This device is registered');
  await t.isAccessible();
  // The rejected invoice is picked from its own list and issued again. The one refusal ordered
  // above is used up by then, so this time it is cleared.
  await t.run((app) => void app.core.addPanel('sales-zatcarejectvoucher'));
  await t.tap('Select');
  await t.isAccessible();
  await t.tap('Reissue');
  await t.tap('yes');
  await t.sees('1 e-invoice is cleared');
});
