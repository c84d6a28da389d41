/** The company may want to know what a customer has left, before anything is sold to him: the voucher itself comes after that. */
import { VOUCHER_CUSTOMER } from '../../model/queries.ts';
import { type FeatureCode, kindOf } from '../../model/voucherKinds.ts';
import type { InvoiceConfig, InvoiceController } from '../InvoiceController.ts';

/** The values of `DistributionBeforeInvoice`: the invoice follows, or an order in its place. */
const Followed = { byInvoice: 1, byOrder: 2 };

/** What comes after the distribution; nothing where none is wanted, or it has been made in this visit. */
export async function followerOf(
  { data, tolka }: InvoiceController,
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
