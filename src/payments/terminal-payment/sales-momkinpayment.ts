/** The customer pays with his wallet at a device that answers at once. What wallets have paid before is there to compare with, until the company has it. */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import type { ReceiptDetail } from '../../data/tables/receipts.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { code } from '../../kit/number.ts';
import { fact } from '../../kit/parts.ts';
import { WALLET } from '../../ui/payment/paymentKinds.ts';
import { answerText, waitFor } from '../online/askWallet.ts';
import type { AttemptAtHand, ServiceEnd } from '../online/services.ts';
import '../online/terminalMessages.ts';

declare global {
  interface Screens {
    'sales-momkinpayment': WalletPaymentController;
  }
}

const own = texts({
  title: ['Wallet payment', 'الدفع بالمحفظة', 'Paiement par portefeuille'],
  hint: [
    'The customer pays with his wallet at the device.',
    'يدفع العميل بمحفظته على الجهاز.',
    "Le client paie sur l'appareil avec son portefeuille.",
  ],
  pay: ['Pay now', 'ادفع الآن', 'Payer'],
  change: ['Change the amount', 'تغيير المبلغ', 'Changer le montant'],
  before: ['Paid by wallet, not sent yet', 'مدفوع بالمحفظة ولم يُرسل بعد', 'Payé ainsi, pas encore envoyé'],
});

type WalletLine = Pick<ReceiptDetail, 'PaymentNumber' | 'PaymentVal'>;

/** Of all customers. */
const WAITING = sql<WalletLine, [paymentType: number]>`
  SELECT PaymentNumber, PaymentVal FROM bfruReceiptDetail WHERE PaymentType = ?1 AND _IsUploaded IS NOT 1
  UNION ALL SELECT PaymentNumber, PaymentVal FROM bfruAdvanceNoteDetail WHERE PaymentType = ?1 AND _IsUploaded IS NOT 1`;

export interface WalletPaymentConfig extends Pick<AttemptAtHand, 'find' | 'hearLate'> {
  amountValue: number;
}

class WalletPaymentController extends ScreenController<WalletPaymentConfig, ServiceEnd> {
  transactions: readonly WalletLine[] = [];

  async initPanel(): Promise<void> {
    this.transactions = await this.data.transaction((tx) => tx.getData(WAITING, WALLET));
  }

  get totalPaidValue(): number {
    return sumOf(this.transactions, ({ PaymentVal }) => PaymentVal);
  }

  async onMomkinLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'cancel') return this.close({ status: 'refused' });
    if (key === 'AmountValue') return this.close({ status: 'otherAmount' });
    if (key !== 'Pay') return;
    const { amountValue, find, hearLate } = this.config;
    // Who gives up waiting hears all the same whether the customer has paid.
    const answered = this.device.askPaymentDevice('momkinPay', amountValue);
    const paid = await waitFor(this.app, 'CustomerIsPaying', answered);
    this.core.run(async () => {
      const late = await answered;
      if (late !== paid && late.ok && late.answer) await hearLate(answerText(late.answer));
    });
    if (paid.ok && paid.answer) return this.close({ status: 'approved', reply: answerText(paid.answer) });
    // Whatever it says, it may have failed only after it had taken the money.
    const refusal = paid.ok ? '' : paid.message;
    const found = await this.core.busy('Loading', () => find(refusal));
    if (found?.status === 'Approved') return this.close({ status: 'approved', reply: found.reply });
    // It refuses in its own words. Without any, nobody knows what it is still doing.
    if (found && refusal) return this.core.showMessage(refusal);
    // They have looked at the wallet.
    if (found?.status === 'Aborted') return this.close({ status: 'refused' });
    await this.core.showMessage('WalletIsSilent');
    this.close();
  }
  onBackButtonTap(): true {
    this.close({ status: 'refused' });
    return true;
  }
}

function walletPaymentView(dialog: WalletPaymentController): TemplateResult {
  const { config, totalPaidValue, transactions, utils } = dialog;
  const taps = label({ tap: dialog.onMomkinLabelTap });
  return html`<div class="fields" ${taps}>
      <div class="figure hero"><span>${dialog.text(own.hint)}</span>${utils.money(config.amountValue)}</div>
      <button class="btn" key="AmountValue">${dialog.text(own.change)}</button>
      ${
        transactions.length > 0
          ? html`<dl class="facts">
              ${fact(dialog.text(own.before), utils.money(totalPaidValue))}
              ${transactions.map(
                ({ PaymentNumber, PaymentVal }) =>
                  html`<div><dt class="quiet">${code(PaymentNumber)}</dt><dd>${utils.money(PaymentVal)}</dd></div>`,
              )}
            </dl>`
          : nothing
      }
    </div>
    <div class="acts" ${taps}>
      <button class="btn" key="cancel">${dialog.text('cancel')}</button>
      <button class="btn main" key="Pay">${dialog.text(own.pay)}</button>
    </div>`;
}

export default screen({
  type: 'momkinpayment',
  controller: WalletPaymentController,
  view: walletPaymentView,
  titlebar: { title: own.title },
});
