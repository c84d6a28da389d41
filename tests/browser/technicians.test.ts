/*
 * Registers a technician and pays out a reward, mostly by keyboard, with accessibility checks
 * between the steps. The registration goes from the form through a missing answer and a wrong code
 * to his consent, and the payment follows in a panel of its own.
 */
import { test } from 'vitest';
import { stranger, TECHNICIANS_PLACE } from '../../sandbox/demo/technicians.ts';
import { openBrowser } from './browser.ts';

test('everybody registers technicians and pays them their rewards, with a thumb or with a keyboard alone', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  const { loyalty } = t.company;
  // The imported place is not known inside a function that runs in the page, so it is handed over
  // as a global before that function reads it.
  await t.page.evaluate(`globalThis.place = ${TECHNICIANS_PLACE}`);
  await t.run(async (app) => {
    const text = 'SELECT CustomerID FROM bfrdCustomer WHERE InTodayRoute = 1 ORDER BY CustomerSequence';
    const route = await app.data.transaction((tx) => tx.getData<{ CustomerID: number }, []>({ text }));
    const { place } = globalThis as unknown as { place: number };
    // The place counts from 1 and the array from 0.
    app.core.setSetting('VisitCustomerID', route[place - 1]!.CustomerID);
    void app.core.addPanel('foil-technicianregistration');
  });
  await t.key('Verify').waitFor();
  await t.isAccessible();

  /** Not so fast that it is taken for a scanner. */
  const type = async (text: string) => {
    await t.settled();
    await t.page.keyboard.type(text, { delay: 100 });
  };
  await t.press('Control+Enter');
  await type('Rami');
  await t.press('Enter');
  await type(stranger.mobile);
  // Past his identity card, which nobody has to name. His work is missing still.
  await t.press('Enter', 'Enter');
  await t.sees('What is his work?');
  // These keys lead from the message to the list of kinds of work, and take one from it.
  await t.press('Enter', 'Enter', 'ArrowDown', 'Enter');
  await t.sees('Repairer');
  await t.isAccessible();
  await t.press('Control+Enter');
  await t.key('verificationField').waitFor();
  await type('0000');
  await t.sees('This is not the right code');
  await t.isAccessible();
  // Nothing deletes the refused 0000 first, so the field must accept the right code after it
  // without help. No Enter follows: the full code is enough.
  await type(loyalty.codeOf(stranger.mobile)!);
  await t.sees('agrees to work here');
  await t.isAccessible();
  await t.press('Enter');
  await t.key('technician', 'Rami').waitFor();

  await t.run((app) => void app.core.addPanel('foil-redemption'));
  await t.key('pay').waitFor();
  await t.isAccessible();
  await t.press('Control+Enter');
  await t.sees('Give 75.00 SAR');
  // The amount has only just appeared, and the same keys confirm it. The pause keeps the second
  // press apart from the first.
  await t.page.waitForTimeout(300);
  await t.press('Control+Enter');
  await t.sees('To be confirmed');
  await t.isAccessible();
  await t.run((app) => void app.core.addPanel('foil-giveawaystock'));
  await t.key('OrderBy').waitFor();
  await t.isAccessible();
});
