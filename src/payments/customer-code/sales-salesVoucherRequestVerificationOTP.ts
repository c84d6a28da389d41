import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import { code } from '../../kit/number.ts';
import { verificationFieldView } from '../../ui/verification-field/VerificationField.ts';
import { CustomerCodeController } from './CustomerCodeController.ts';

declare global {
  interface Screens {
    'sales-salesVoucherRequestVerificationOTP': CustomerCodeController;
  }
}

const own = texts({
  title: ['The customer confirms', 'تأكيد العميل', 'Le client confirme'],
  sentTo: [
    'He was sent a code. What does it say?',
    'أُرسل رمز إلى العميل. ما هو؟',
    'Un code lui a été envoyé. Quel est-il ?',
  ],
  again: ['Send a new code', 'إرسال رمز جديد', 'Envoyer un autre code'],
  without: ['Without a code', 'بدون رمز', 'Sans code'],
});

const customerCodeView = (dialog: CustomerCodeController): TemplateResult => html`
  <div class="fields">
    <p>${dialog.text(own.sentTo)}</p>
    <p class="quiet">${code(dialog.config.mobileNumber)}<br /><bdi>${dialog.config.NotificationMessageBody}</bdi></p>
    ${verificationFieldView(dialog.field)}
  </div>
  <div class="acts" ${label({ tap: dialog.onResendLabelTap })}>
    <button class="btn" key="skip">${dialog.text(own.without)}</button>
    <button class="btn" key="tryAgain" ?disabled=${!dialog.isExpired}>${dialog.text(own.again)}</button>
  </div>`;

export default screen({
  type: 'salesVoucherRequestVerificationOTP',
  controller: CustomerCodeController,
  view: customerCodeView,
  titlebar: { title: own.title },
});
