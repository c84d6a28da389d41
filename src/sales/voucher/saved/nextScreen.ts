/** After a look at what the customer has left, he buys. */
import type { Follow } from '../save.ts';

const ORDER = "sales-invoice.{featureCode:'O'}";

const openNext: Follow = async ({ core, follower, menu }) => {
  if (!follower) return;
  if (follower === 'O') return void (await core.addPanel(ORDER));
  // Where orders have a screen of their own, an invoice may hold all sorts of goods.
  const how = menu.offers(ORDER) ? { normalInvoiceScreen: true } : { ignoreDistScreen: true };
  const config = { featureCode: follower, ...how, invoiceScreenShownAfterDist: true };
  await core.addPanel(`sales-invoice.{featureCode:"${follower}"}`, config);
};
export default openNext;
