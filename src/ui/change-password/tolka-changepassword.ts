/**
 * Asks the signed-in user for a new password, which whoever opened it stores. What is typed is kept until the dialog closes
 * and no longer. Opened with `tolka.showChangePassword`.
 */
import { html, type TemplateResult } from 'lit';
import type { Tried } from '../../core/login/WrongTries.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { Form, type FormField } from '../form/Form.ts';
import { formActs, formFields } from '../form/formFields.ts';
import texts from './texts.ts';

interface Passwords {
  CurrentPass: string;
  NewPass: string;
  RepeatedPass: string;
}

const FIELDS: readonly FormField<Passwords>[] = [
  { name: 'CurrentPass', type: 'password', label: texts.current },
  { name: 'NewPass', type: 'password', label: texts.new },
  { name: 'RepeatedPass', type: 'password', label: texts.repeated },
];

export class ChangePasswordController extends ScreenController<object, { NewPass: string }> {
  /**
   * Every opening makes a new controller and with it a form of empty passwords, so nothing typed
   * earlier comes back.
   */
  readonly form = new Form<Passwords>(this, FIELDS, { CurrentPass: '', NewPass: '', RepeatedPass: '' });

  async onChangePasswordLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'cancel') this.close();
    if (key !== 'ok') return;
    // The refusal is worked out first and shown only after the busy notice is done. After a
    // refusal the dialog stays open with what was typed, so that the user can correct it.
    const refusal = await this.core.busy('checkingPassword', () => this.#refusal(this.form.values));
    if (refusal) await this.core.showMessage(...refusal);
    else this.close({ NewPass: this.form.values.NewPass });
  }

  /**
   * Answers nothing when the change may go ahead, else the arguments for showMessage. The current
   * password is tested before the new one is looked at, so whoever does not know it learns nothing
   * about the rules for the new one.
   */
  async #refusal(passwords: Passwords): Promise<[message: string, params?: readonly unknown[]] | undefined> {
    const { CurrentPass, NewPass, RepeatedPass } = passwords;
    const user = await this.data.transaction((tx) => this.tolka.getHHUser(tx));
    // At least 1, so that an empty new password is refused even where the user's record asks for
    // no length: 0 becomes 1, while 4 stays 4.
    const shortest = Math.max(user?.MinPasswordLength ?? 0, 1);
    if (!user) return ['wrongPassword'];
    const check = async (): Promise<Tried> =>
      (await this.device.isPassword(CurrentPass, user.HHUserPassword))
        ? { ok: true }
        : { ok: false, message: 'wrongPassword' };
    // The comparison is handed over as a function and its outcome is read from what the test
    // answers, which brings its own message and parameters.
    const checked = await this.core.tries.test('password', check, user.HHUserID);
    if (!checked.ok) return [checked.message, checked.params];
    if (NewPass.length < shortest) return ['passwordTooShort', [shortest]];
    // Both are compared as typed, which is enough here because CurrentPass has just been found
    // right.
    if (NewPass === CurrentPass) return ['samePassword'];
    return NewPass === RepeatedPass ? undefined : ['passwordsDiffer'];
  }
}

/** On a desktop it lies at the edge of the window, elsewhere it is a screen of its own. */
function changePasswordView(dialog: ChangePasswordController): TemplateResult {
  const { core, form } = dialog;
  const on = label({ tap: dialog.onChangePasswordLabelTap, input: form.onChange, change: form.onChange });
  const acts = formActs(dialog, dialog.text(texts.change));
  if (core.deviceType === 'Desktop') return html`<form ${on}>${formFields(form)} ${acts}</form>`;
  // The buttons lie beside the form here and not in it, so their taps do not bubble through it:
  // both elements need the listeners.
  return html`<form class="body pack" ${on}>${formFields(form)}</form>
    <div class="foot" ${on}>${acts}</div>`;
}

declare global {
  interface Screens {
    'tolka-changepassword': ChangePasswordController;
  }
}

export default screen({
  type: 'changepassword',
  controller: ChangePasswordController,
  view: changePasswordView,
  titlebar: { title: texts.title },
});
