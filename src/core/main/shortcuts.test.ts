/*
 * Runs the whole test app by keyboard and checks where the focus lands, which message is shown and
 * which panel is active. Each test starts its own app, and its steps build on one another, so
 * their order matters.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

const focused = () => document.activeElement?.getAttribute('key');

test('a visit begins without a mouse: arrows lead into the list, Ctrl and Enter go on, Escape goes back', async () => {
  const t = await startTestApp({ user: 'sami', settings: { ChangeHHNote: 2 } });
  await t.startJourney();
  await t.open('tolka-customerlist');
  await t.press('ArrowDown');
  expect(focused()).toBe('customer');
  await t.type('customerSearch', 'hilal');
  // While the field still holds text, Escape must not go back, so the customer list stays active.
  await t.press('Escape', 'customerSearch');
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-customerlist');
  await t.tap('customer', 'Al Hilal Grocery');
  await t.press('Control+Enter');
  // A finger that comes down twice answers nothing unread.
  await t.press('Control+Enter');
  expect(t.message()).toBe('NearDueOutstandingInvoicesNotification');
  // The second press came within the 300 ms of `TO_READ` and was dropped. A full second later the
  // same keys count as a new step and answer the message.
  await t.wait(1000);
  await t.press('Control+Enter');
  expect(t.message()).toBeUndefined();
  await t.open('tolka-customernote');
  await t.press('Escape');
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
});

test('Escape leaves a dialog whose only way out is its own key', async () => {
  const t = await startTestApp({ user: 'sami' });
  const asked = await t.run(() => t.app.core.addPanelModal('core-itemcategory', { itemStore: { rows: [] } }));
  // The call made by `addPanelModal` is still open here. It is done only when Escape has closed
  // the dialog.
  await t.press('Escape');
  expect(asked.isDone).toBe(true);
});

test('on a desktop the next item is typed, also after one of the list, and when what had the focus is gone', async () => {
  const t = await startTestApp({ user: 'sami', device: { deviceType: 'Desktop' } });
  await t.startJourney();
  await t.open('sales-invoice', { CustomerID: 102 });
  await t.press('ArrowDown');
  expect(focused()).toBe('item');
  await t.tap('item');
  await t.tap('1');
  await t.tap('ok');
  expect(focused()).toBe('searchtext');
  // Reset itself has the focus when it is tapped. After the answer the focus must be in the search
  // field again, not lost with the old element.
  document.querySelector<HTMLElement>('[key=Reset]')!.focus();
  await t.tap('Reset');
  await t.tap('yes');
  expect(focused()).toBe('searchtext');
  // The Tab key leads out of the app, and nothing brings the user back.
  (document.activeElement as HTMLElement).blur();
  await t.run(() => t.app.core.redraw());
  expect(document.activeElement).toBe(document.body);
});
