/** Draws the time, and the code with which a supervisor comes or goes. */
import { html, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import type { ClockingController } from './ClockingController.ts';
import texts from './texts.ts';

export function clockingView(screen: ClockingController): TemplateResult {
  const now = screen.now();
  const { onClockingChange: input, onConfirmButtonTap: tap } = screen;
  // A phone offers its digits alone only where the code has no letters.
  const isDigits = /^\d+$/.test(screen.tolka.getSetting(screen.step.setting, ''));
  return html`<form class="body" ${label({ input, change: input, tap })}>
      <div class="pack">
        <div class="figure hero">
          <span>${screen.utils.dateText(now, { weekday: 'long', day: 'numeric', month: 'long' })}</span>
          <b class="num">${screen.utils.toLocalizationString(now, true)}</b>
        </div>
        <label class="field">${screen.text(texts.code)}
          <span class="entry code"><input key="code" type="password" inputmode=${isDigits ? 'numeric' : 'text'}
            autocomplete="off" .value=${screen.code} /></span>
        </label>
      </div>
    </form>
    <footer class="foot" ${label({ tap })}>
      <button class="btn main" key="confirmButton" submitButton>${icon('clock')}${screen.text(screen.step.act)}</button>
    </footer>`;
}
