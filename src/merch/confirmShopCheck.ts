/**
 * Saves a check of a customer's shop. They are alike but for what is found, so what differs otherwise stands in one table:
 *
 *   await confirmShopCheck(this, 'EXPIRYDAMAGE', {
 *     total: () => this.text('itemCount', entered.length),
 *     write: (tx, save, { vou, CustomerID }) => save.insert(bfruItemExpiryTrackHeader, [{ …, CustomerID }]),
 *   });
 */
import type { NumberedVoucher } from '../core/numbering/numbering.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import type { customerStamps } from '../data/tables/customerStamps.ts';
import type { VoucherCode } from '../data/tables/vouchers.ts';
import { confirmDocument, type DocumentPlan } from '../documents/confirmDocument.ts';

interface ShopCheck {
  /** Its entry of the menu. */
  menuCode: string;
  /** The last question, with what was found. */
  question: string;
  /** Tells when it was last made at the customer. */
  stamp: keyof typeof customerStamps;
  /** The number of its step in the activity log. */
  HHActionID: number;
}

const shopChecks = {
  EXPIRYDAMAGE: {
    menuCode: 'merch-expirydamagetracking',
    question: 'ConfirmExpiryDamageMessage',
    stamp: '_LastExpiryDate',
    HHActionID: 93,
  },
} satisfies Partial<Record<VoucherCode, ShopCheck>>;

interface Found<Facts extends object>
  extends Pick<DocumentPlan<Facts>, 'asker' | 'checks' | 'facts' | 'total'> {
  write: (
    tx: Transaction,
    save: DocumentSave,
    check: { vou: NumberedVoucher; CustomerID: number },
  ) => Promise<unknown>;
}

export function confirmShopCheck<Facts extends object>(
  screen: ScreenController,
  code: keyof typeof shopChecks,
  { write, ...found }: Found<Facts>,
): Promise<NumberedVoucher | undefined> {
  const { action, core } = screen;
  const { HHActionID, menuCode, question, stamp } = shopChecks[code];
  const CustomerID = core.getIntSetting('VisitCustomerID', 0);
  return confirmDocument<Facts>(screen, {
    ...found,
    ...{ vou: code, menuCode, question: { message: question, params: [found.total()] } },
    write: async (tx, save, { vou }) => {
      await write(tx, save, { vou, CustomerID });
      await save.demand(
        action.insertUserLog(tx, {
          HHActionID,
          HHLogCustomCharField1: String(CustomerID),
          HHLogTransNumber: vou.VouNumber,
          HHLogTransType: vou.VouTypeID,
          HHLogTransDate: save.date,
        }),
      );
      await save.stampCustomer(CustomerID, stamp);
    },
  });
}
