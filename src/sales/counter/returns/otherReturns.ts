/** Goods come back at the counter too: with their invoice, or without it where a supervisor allows that. */
import { namesFrom } from '../../../base/names.ts';
import type { ScreenAction } from '../../../documents/MoreKeys.ts';
import type { CounterConfig, POSInvoiceController } from '../POSInvoiceController.ts';
import texts from './texts.ts';

type CounterAction = ScreenAction<POSInvoiceController>;

const counters = {
  I: 'sales-posinvoice.{featureCode:"I"}',
  R: 'sales-posinvoice.{ featureCode: "R" }',
  F: 'sales-posinvoice.{featureCode:"F"}',
} as const;
type CounterCode = keyof typeof counters;

/** Opens another counter, which takes the place of this one. What is on the screen stays on hold. */
export function turnTo(
  { core }: POSInvoiceController,
  featureCode: CounterCode,
  begun?: CounterConfig,
): Promise<POSInvoiceController | undefined> {
  return core.addPanel(counters[featureCode], { featureCode, ...begun });
}

/** F4: the customer has brought something back. What is being asked or saved is settled first. */
export async function takeBack(screen: POSInvoiceController): Promise<unknown> {
  const dialog = screen.core.getActiveModal();
  if (screen.saving || (dialog && !dialog.inFootOf)) return undefined;
  if (screen.kind.isReturnFromInvoice) return screen.lead('invoicePicker');
  return (await screen.keypad.leave()) && turnTo(screen, 'F');
}

export const returnGoods: CounterAction = {
  key: 'ReturnFromInvoice',
  icon: 'goodsBack',
  text: texts.return,
  isOffered: ({ kind }) => kind.isInvoice,
  tap: takeBack,
};

/** It lasts as long as the counter stays open. */
export const WITHOUT_INVOICE = 'ALLOWSALESRTN';

/** Nobody finds the invoice. The approval is saved with each return. */
export const withoutInvoice: CounterAction = {
  key: 'SalesReturn',
  icon: 'goodsBack',
  text: texts.withoutInvoice,
  async tap(screen) {
    const { asker, data, tolka, voucher } = screen;
    const user = await data.transaction((tx) => tolka.getHHUser(tx));
    const approval = await asker.approvals.ask(WITHOUT_INVOICE, {
      covers: 'all',
      reasons: 'ifWanted',
      ACCustomField3: voucher.terms.CustomerID,
      ACCustomField4: null,
      // Not the whole record: his password is on it.
      ACCustomField9: JSON.stringify({ HHUserID: user?.HHUserID, ...namesFrom(user, 'HHUserDesc') }),
    });
    if (!approval) return;
    const next = await turnTo(screen, 'R', { CustomerID: voucher.terms.CustomerID });
    next?.asker.approvals.add(approval, undefined, { covers: 'all' });
  },
};
