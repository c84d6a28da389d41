/**
 * The company may want to know what a customer has left in his shop, before anything is sold to him. Then the screen first makes a distribution, and
 * the voucher that was meant follows it.
 */
import { VOUCHER_CUSTOMER } from '../../model/queries.ts';
import { type FeatureCode, kindOf } from '../../model/voucherKinds.ts';
import type { InvoiceConfig, VoucherScreen } from '../VoucherScreen.ts';

/** The values of `DistributionBeforeInvoice`: the invoice follows, or an order in its place. */
const Followed = { byInvoice: 1, byOrder: 2 };

/** The voucher that follows a distribution; nothing where none is wanted, or it has been made in this visit. */
export async function followerOf(
  { data, tolka }: VoucherScreen,
  { featureCode, ignoreDistScreen, normalInvoiceScreen }: InvoiceConfig,
  customerId: number,
): Promise<FeatureCode | undefined> {
  const kind = kindOf(featureCode);
  const mode = tolka.getCustomerSetting('DistributionBeforeInvoice', customerId, 0);
  const isWanted = kind.followsDistribution && Object.values(Followed).includes(mode);
  if (!isWanted || ignoreDistScreen || normalInvoiceScreen) return undefined;
  const customer = await data.transaction((tx) => tx.getRecord(VOUCHER_CUSTOMER, customerId));
  const { _LastDistributionDate: last, _LastVisitDate: visit } = customer ?? {};
  if (last && last >= (visit ?? '')) return undefined;
  return mode === Followed.byOrder ? 'O' : kind.featureCode;
}

const ORDER_SCREEN = "sales-invoice.{featureCode:'O'}";

/** When the distribution is saved, the voucher opens that follows it. */
export async function openFollower({ core, follower, menu }: VoucherScreen) {
  if (!follower) return;
  if (follower === 'O') return void (await core.addPanel(ORDER_SCREEN));
  // Where orders have a screen of their own, an invoice may hold all sorts of goods.
  const how = menu.offers(ORDER_SCREEN) ? { normalInvoiceScreen: true } : { ignoreDistScreen: true };
  const config = { featureCode: follower, ...how, invoiceScreenShownAfterDist: true };
  await core.addPanel(`sales-invoice.{featureCode:"${follower}"}`, config);
}
