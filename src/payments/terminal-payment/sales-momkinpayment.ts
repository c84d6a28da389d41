/** The customer pays with his wallet at a device that answers at once. */
import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, label } from '../../kit/label.ts';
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
});

export interface WalletPaymentConfig extends Pick<AttemptAtHand, 'find'> {
  amountValue: number;
}

class WalletPaymentController extends ScreenController<WalletPaymentConfig, ServiceEnd> {
  async onMomkinLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'cancel') return this.close({ status: 'refused' });
    if (key !== 'Pay') return;
    const { amountValue, find } = this.config;
    // The device may never answer. Who gives up waiting hears all the same whether the customer has paid.
    let stop = (): void => {};
    const stopped = new Promise<{ ok: false; message: '' }>((resolve) => {
      stop = () => resolve({ ok: false, message: '' });
    });
    const answered = this.device.askPaymentDevice('momkinPay', amountValue);
    const paid = await this.core.busy('CustomerIsPaying', () => Promise.race([answered, stopped]), {
      abort: stop,
    });
    if (paid.ok && paid.answer) {
      const reply = typeof paid.answer === 'string' ? paid.answer : JSON.stringify(paid.answer);
      return this.close({ status: 'approved', reply });
    }
    // Whatever it says, it may have failed only after it had taken the money.
    const found = await this.core.busy('Loading', find);
    if (found?.status === 'Approved') return this.close({ status: 'approved', reply: found.reply });
    // It refuses in its own words. Without any, nobody knows what it is still doing.
    if (found && !paid.ok && paid.message) return this.core.showMessage(paid.message);
    await this.core.showMessage('WalletIsSilent');
    this.close();
  }
  onBackButtonTap(): true {
    this.close({ status: 'refused' });
    return true;
  }
}

const walletPaymentView = (dialog: WalletPaymentController): TemplateResult => html`
  <div class="fields">
    <div class="figure hero"><span>${dialog.text(own.hint)}</span>${dialog.utils.money(dialog.config.amountValue)}</div>
  </div>
  <div class="acts" ${label({ tap: dialog.onMomkinLabelTap })}>
    <button class="btn" key="cancel">${dialog.text('cancel')}</button>
    <button class="btn main" key="Pay">${dialog.text(own.pay)}</button>
  </div>`;

export default screen({
  type: 'momkinpayment',
  controller: WalletPaymentController,
  view: walletPaymentView,
  titlebar: { title: own.title },
});
