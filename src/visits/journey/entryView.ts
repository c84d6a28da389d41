/** The fields for the code and the odometer reading. Enter goes from the first to the second, and from there on. */
import { html, nothing, type TemplateResult } from 'lit';
import { live } from 'lit/directives/live.js';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { SpeedMeterEntry } from './entry.ts';
import texts from './texts.ts';

interface CodeEntry {
  key: string;
  caption: string;
  value: string;
  /** The company's setting with the code. */
  setting: string;
}

export function codeField(
  { tolka }: ScreenController,
  { key, caption, value, setting }: CodeEntry,
): TemplateResult {
  // A phone offers its digits alone only where the code has no letters.
  const inputMode = /^\d+$/.test(tolka.getSetting(setting, '')) ? 'numeric' : 'text';
  return html`<label class="field">
    ${caption}
    <span class="entry code"
      ><input key=${key} tabindex="1" autofocus inputmode=${inputMode} autocomplete="off" autocapitalize="none"
        spellcheck="false" .value=${live(value)}
    /></span>
  </label>`;
}

export function speedMeterField(
  screen: ScreenController,
  { ShowSpeedMeter, PreviousSpeedMeter, SpeedMeter }: SpeedMeterEntry,
): TemplateResult | typeof nothing {
  if (!ShowSpeedMeter) return nothing;
  const unit = screen.text(texts.kilometres);
  return html`<label class="field">
      ${screen.text(texts.speedMeter)}
      <span class="entry code"
        ><input key="SpeedMeter" tabindex="2" inputmode="numeric" maxlength="9" autocomplete="off"
          .value=${live(String(SpeedMeter ?? ''))} /><small>${unit}</small></span
      >
    </label>
    ${
      PreviousSpeedMeter === undefined
        ? nothing
        : html`<dl class="facts">
            <div><dt>${screen.text(texts.previousSpeedMeter)}</dt><dd>${screen.utils.number(PreviousSpeedMeter, 0, unit)}</dd></div>
          </dl>`
    }`;
}
