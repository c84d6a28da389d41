/** Sets up the device at which customers pay with their wallets, and tries it: each key asks one thing of it, and its answer stands above. */
import { html, type TemplateResult } from 'lit';
import { addDays } from '../../base/dates.ts';
import { messages, texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { toFloat } from '../../core/utils/numbers.ts';
import type { PaymentAnswer } from '../../data/device/paymentDevices.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { answerText, askPatiently, endEarlier } from '../online/askWallet.ts';

/**
 * Ties the element's name to its controller type. The name is the `type` given to `screen` at the
 * end, with `tolka-` before it, so the two change together.
 */
declare global {
  interface Screens {
    'tolka-momkinregestration': WalletDeviceController;
  }
}

/**
 * Besides the title, the hint and the like, each step and `Pay` has its text here under its own
 * key. The view looks up both the button and the heading of an answer by that key, so a new step
 * needs a text of the same name.
 */
const own = texts({
  title: ['Wallet device', 'جهاز المحفظة', 'Appareil portefeuille'],
  hint: [
    'Set it up from top to bottom. What it answers stands here.',
    'اتبع الخطوات بالترتيب. سيظهر رد الجهاز هنا.',
    "Suivez les étapes dans l'ordre. Sa réponse s'affiche ici.",
  ],
  noAnswer: ['It has not answered.', 'لم يستجب الجهاز.', "Il n'a pas répondu."],
  Initialize: ['Sign in', 'تسجيل الدخول', 'Connecter'],
  CheckEligibility: [
    'Check whether it may take money',
    'التحقق من أهلية الجهاز',
    "Vérifier qu'il peut encaisser",
  ],
  InstallPermission: ['Allow it to install apps', 'السماح بتثبيت التطبيقات', "Autoriser l'installation"],
  InstallApps: ['Install its apps', 'تثبيت التطبيقات', 'Installer ses applications'],
  UpdateApps: ['Update its apps', 'تحديث التطبيقات', 'Mettre à jour ses applications'],
  ForceUpdateApps: ['Install them anew', 'إعادة تثبيت التطبيقات', 'Les réinstaller'],
  GetTransations: ['Payments of the last week', 'دفعات الأسبوع الماضي', 'Paiements de la semaine'],
  amount: ['Amount', 'المبلغ', 'Montant'],
  Pay: ['Test payment', 'دفعة تجريبية', "Paiement d'essai"],
});

messages({
  ThereIsNoEnteredValue: ['Enter an amount first', 'أدخل المبلغ أولًا', "Saisissez d'abord un montant"],
});

/** So many days of payments are listed. */
const WEEK = 7;

/**
 * A step gets the whole controller, as some need the settings or the clock besides the app. It
 * resolves to a `PaymentAnswer`, from which `#show` reads success and failure alike.
 */
type Step = (screen: WalletDeviceController) => Promise<PaymentAnswer>;

/** What can be asked of it, in the order in which a device is set up. */
const steps = {
  // The order of the two codes matters: they become the first and the second argument of
  // `momkinInitialize`. `map` yields a list of unknown length, so the cast tells the compiler that
  // there are exactly two.
  Initialize: ({ app, tolka }) => {
    const given = ['MomkinAccessKey', 'MomkinInitializeValue'].map((code) => tolka.getSetting(code, ''));
    return askPatiently(app, 'Loading', 'momkinInitialize', ...(given as [string, string]));
  },
  CheckEligibility: ({ app }) => askPatiently(app, 'Loading', 'momkinCheckEligibility'),
  InstallPermission: ({ app }) => askPatiently(app, 'Loading', 'momkinRequestInstallPermission'),
  InstallApps: ({ app }) => askPatiently(app, 'Loading', 'momkinInstallApps'),
  UpdateApps: ({ app }) => askPatiently(app, 'Loading', 'momkinUpdateApps'),
  ForceUpdateApps: ({ app }) => askPatiently(app, 'Loading', 'momkinForceUpdate'),
  GetTransations: (screen) => {
    // The clock is read once, so that both ends of the period are counted from the same moment:
    // from `addDays(now, -7)` to `now`.
    const now = screen.now();
    return askPatiently(screen.app, 'Loading', 'momkinGetTransactions', addDays(now, -WEEK), now);
  },
} satisfies Record<string, Step>;
/**
 * `satisfies` checks the steps but keeps their names, so this is a union of them. Had `steps` been
 * declared as a `Record<string, Step>`, it would be any string, and a missing text would go
 * unnoticed.
 */
type StepName = keyof typeof steps;

class WalletDeviceController extends ScreenController {
  /**
   * Stays the text that was typed; only `#pay` turns it into a number.
   */
  amount = '';
  /** The key that was tapped last, and what came of it. */
  last: { key: StepName | 'Pay'; result: string } | undefined;

  onMomkinLabelChange({ key, value }: LabelChange): void {
    if (key === 'Amount') this.amount = value;
  }

  /**
   * `Pay` is no step, because its amount has to be checked first. A key that is neither does
   * nothing.
   */
  async onMomkinLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'Pay') await this.#pay();
    else if (key in steps) this.#show(key as StepName, await steps[key as StepName](this));
  }

  async #pay(): Promise<void> {
    const { app, core } = this;
    const amount = toFloat(this.amount);
    // Put as a negation so that NaN is refused along with 0 and negative amounts; `amount <= 0`
    // would let NaN through. Nothing has been sent to the device by then.
    if (!(amount > 0)) return this.refuseField('Amount', 'ThereIsNoEnteredValue');
    // Or it could be taken for that of a customer who is still to pay the same sum.
    await core.busy('Loading', () => endEarlier(app, amount));
    this.#show('Pay', await askPatiently(app, 'CustomerIsPaying', 'momkinPay', amount));
  }

  /**
   * Success and failure end in the same place. It runs after the answer has come, so the earlier
   * one stays in `last` while a step is still under way.
   */
  #show(key: StepName | 'Pay', answer: PaymentAnswer): void {
    const result = answer.ok ? answerText(answer.answer) : this.text(answer.message);
    // With `||` an empty text also counts as no answer, which `??` would show as a blank
    // paragraph.
    this.last = { key, result: result || this.text(own.noAnswer) };
  }
}

function walletDeviceView(screen: WalletDeviceController): TemplateResult {
  const { amount, last } = screen;
  // Put on both the body and the footer below, as the steps stand in the one and the amount with
  // its key in the other.
  const taps = label({ tap: screen.onMomkinLabelTap, input: screen.onMomkinLabelChange });
  // The hint gives way to the first answer. Lit inserts the result as text, so markup in it is not
  // rendered, and `dir="auto"` lets the browser choose the direction by the words themselves,
  // Arabic or Latin.
  const answer = last
    ? html`<h2>${screen.text(own[last.key])}</h2><p class="lines" dir="auto">${last.result}</p>`
    : html`<p class="quiet">${screen.text(own.hint)}</p>`;
  // The buttons follow the order of the keys in `steps`, so moving a step there moves it on the
  // screen. The last one tapped is marked once its answer is in.
  return html`<div class="body" ${taps}>
      <div class="pack" role="status">${answer}</div>
      ${(Object.keys(steps) as StepName[]).map(
        (key) => html`<button class="row ${last?.key === key ? 'on' : ''}" key=${key}>
          <span class="name">${screen.text(own[key])}</span>
        </button>`,
      )}
    </div>
    <footer class="foot" ${taps}>
      <label class="field">${screen.text(own.amount)}
        <span class="entry"><input key="Amount" inputmode="decimal" autocomplete="off" .value=${amount} /></span>
      </label>
      <div class="acts"><button class="btn main" key="Pay" submitButton>${screen.text(own.Pay)}</button></div>
    </footer>`;
}

export default screen({
  type: 'momkinregestration',
  controller: WalletDeviceController,
  view: walletDeviceView,
  titlebar: { title: own.title },
});
