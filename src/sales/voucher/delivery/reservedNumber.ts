/**
 * Some companies number the invoices of their deliveries themselves, since an order may change hands. The number is reserved
 * before the save and confirmed after it. Whoever does not save in the end has it for the next time.
 */
import { tellWhy } from '../../../data/outcomes.ts';
import { sql } from '../../../data/sql.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import type { Delivery } from '../../../data/tables/deliveries.ts';
import { text } from '../../../data/tables/table.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

/** The values of `DeliveryNumberingMode`, with the kinds of deliveries that the company numbers. */
const NUMBERED: Readonly<Record<number, readonly string[]>> = { 2: ['Y'], 3: ['Y', 'V'] };

const isNumbered = ({ tolka, voucher: { kind } }: VoucherScreen): boolean =>
  NUMBERED[tolka.getSetting('DeliveryNumberingMode', 1)]?.includes(kind.featureCode) ?? false;

const numbers = { columns: { ReservedVoucherNumber: text } };

const LATEST = sql<{ InvoiceStatusID: string }, [type: number, number: string]>`
  SELECT InvoiceStatusID FROM bfruInvoiceHeader WHERE OrderType = ? AND OrderNumber = ? ORDER BY Id DESC LIMIT 1`;

/** Asks the company for the number, or tells it that the invoice is made. Nothing without an answer, which the user knows. */
async function getOrderDeliveryNumber(
  { core, data, sync }: VoucherScreen,
  { CurrentLiableOwnerID, OrderID, OrderNumber, OrderType }: Delivery,
  isCreated: boolean,
): Promise<string | undefined> {
  const latest = isCreated
    ? undefined
    : await data.transaction((tx) => tx.getRecord(LATEST, OrderType, OrderNumber));
  const asked = await sync.request<{ data: unknown }>(
    'GetOrderDeliveryVoucherNumber',
    {
      voucherID: OrderID,
      currentLiableOwnerID: CurrentLiableOwnerID,
      latestInvoiceStatus: latest?.InvoiceStatusID ?? null,
      isCreated,
    },
    { standard: ['dbVersion', 'companyId'] },
  );
  const [reserved] = asked.ok ? asRows(numbers, asked.reply.data, ['ReservedVoucherNumber']) : [];
  if (reserved) return reserved.ReservedVoucherNumber;
  if (!asked.ok) return tellWhy(core, asked);
  // Of an invoice that is made the company need not say more than that it knows.
  if (isCreated) return undefined;
  return void (await core.showMessage('ServerNotAvailable'));
}

/** Before the save. False when the company does not answer: the delivery is not saved then. */
export async function reserveNumber(screen: VoucherScreen): Promise<boolean> {
  const { delivery } = screen.voucher;
  if (!delivery || delivery.reservedNumber || !isNumbered(screen)) return true;
  const reservedNumber = await getOrderDeliveryNumber(screen, delivery.order, false);
  if (reservedNumber) screen.voucher.deliver({ ...delivery, reservedNumber });
  return reservedNumber !== undefined;
}

/** After the save. */
export async function confirmNumber(screen: VoucherScreen): Promise<void> {
  const { delivery } = screen.voucher;
  if (delivery && isNumbered(screen)) await getOrderDeliveryNumber(screen, delivery.order, true);
}
