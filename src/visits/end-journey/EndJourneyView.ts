/** Draws the end of a journey: what was visited, then the code and the odometer reading. */
import { html, nothing, type TemplateResult } from 'lit';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { fact, tick } from '../../kit/parts.ts';
import { codeField, speedMeterField } from '../journey/journeyEntry.ts';
import type { EndJourneyController } from './EndJourneyController.ts';
import texts from './texts.ts';

/**
 * Both codes are typed into one field with the key `EndJourneyCode`; the tick only changes its
 * caption and the setting it belongs to. When a barcode opened the dialog, tick and code field are
 * left out and just the reading is asked.
 */
export function endJourneyView(dialog: EndJourneyController): TemplateResult {
  const { journeyData, onEndJourneyLabelTap: tap, onEndJourneyLabelChange: change } = dialog;
  const isReplenishment = journeyData.IsReplenishment === 1;
  // One handler serves `change` and `input`, so `journeyData` follows the typing and is up to date
  // when `ok` is tapped. The keys of the buttons are what the tap handler compares. `cancel` and
  // the tick are of type `button`, since a plain button in a form would submit it.
  return html`<form ${label({ tap, change, input: change })}>
    <dl class="facts">
      ${fact(dialog.text(texts.visited), num(dialog.VisitedCustomers))}
      ${fact(dialog.text(texts.notVisited), num(dialog.UnvisitedCustomers))}
    </dl>
    ${
      journeyData.ShowEndJourneyCode
        ? html`<button type="button" class="row check" role="checkbox" aria-checked=${isReplenishment} key="IsReplenishment">
              ${tick(isReplenishment)}<span class="name">${dialog.text(texts.replenishment)}</span>
            </button>
            ${codeField(dialog, {
              key: 'EndJourneyCode',
              caption: dialog.text(isReplenishment ? texts.replenishmentCode : texts.endCode),
              value: journeyData.EndJourneyCode,
              setting: isReplenishment ? 'StartReplenishmentManual' : 'EndJourneyManual',
            })}`
        : nothing
    }
    ${speedMeterField(dialog, journeyData)}
    <div class="acts">
      <button type="button" class="btn" key="cancel">${dialog.text('cancel')}</button>
      <button class="btn main" key="ok" submitButton>${dialog.text(texts.end)}</button>
    </div>
  </form>`;
}
