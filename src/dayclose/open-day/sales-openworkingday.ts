/*
 * Draws the dialog that opens a working day and registers it as a screen. The view only reads the
 * controller: who begins, at what time and with how much money. A tap on a button goes to the
 * controller with that button's key, and everything else is decided there.
 */
import { html, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import { initials } from '../../kit/parts.ts';
import { OpenWorkingDayController } from './OpenWorkingDayController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-openworkingday': OpenWorkingDayController;
  }
}

function view(dialog: OpenWorkingDayController): TemplateResult {
  const { core, HHUserData, StartWorkingDayBalance, utils } = dialog;
  // Empty as long as the controller has not read a user.
  const name = HHUserData ? dialog.lan(HHUserData, 'HHUserDesc') : '';
  // The keys Cancel and Start must match those that the controller compares with.
  return html`
    <div class="row" style="padding: 0">
      <span class="lead" aria-hidden="true">${initials(name)}</span>
      <span class="name">${name}</span>
      <span class="meta">${utils.toLocalizationString(core.getDate())}</span>
    </div>
    <div class="figure hero"><span>${dialog.text(texts.balance)}</span>${utils.money(StartWorkingDayBalance)}</div>
    <div class="acts" ${label({ tap: dialog.onOpenWorkingDayButtomLabelTap })}>
      <button class="btn" key="Cancel">${dialog.text('cancel')}</button>
      <button class="btn main" key="Start">${dialog.text(texts.start)}</button>
    </div>`;
}

export default screen({
  type: 'openworkingday',
  controller: OpenWorkingDayController,
  view,
  titlebar: { title: texts.title },
});
