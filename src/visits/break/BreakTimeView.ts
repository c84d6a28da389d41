/** Draws the break: above, how long it lasts; below, the code that starts or ends it. */
import { html, nothing, type TemplateResult } from 'lit';
import type { NewMessageBoxController } from '../../core/messages/core-newmessagebox.ts';
import { question, templates } from '../../core/messages/question.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { fact, scale } from '../../kit/parts.ts';
import { codeField, type SpeedMeterEntry, speedMeterField } from '../journey/journeyEntry.ts';
import {
  type Break,
  type BreakTimeController,
  newBreak,
  TotalAllowedBreakTime,
} from './BreakTimeController.ts';
import texts from './texts.ts';

/**
 * One layout serves both steps: running chooses between countdown and length, breakInOut the
 * captions and the setting for the code. Before the start the times come from a fresh newBreak at
 * each drawing, so they are only a preview; the break that is kept gets its times in #takeStep,
 * after the question and the odometer. Cancel is offered only before the start, since a running
 * break cannot be left.
 */
export function breakTimeView(screen: BreakTimeController): TemplateResult {
  const { onBreakInOutTimeLabelTap: tap, onBreakInOutTimeLabelChange: change } = screen;
  const isStart = screen.breakInOut === 1;
  return html`
    <div class="body"><div class="pack">
      ${screen.running ? countdown(screen, screen.running) : length(screen)}
      ${times(screen, screen.running ?? newBreak(screen.app))}
    </div></div>
    <form class="foot" ${label({ tap, change, input: change })}>
      ${codeField(screen, {
        key: 'BreakInOtPassword',
        caption: screen.text(isStart ? texts.startCode : texts.endCode),
        value: screen.BreakInOtPassword,
        setting: isStart ? 'LunchBreakManual' : 'EndLunchBreakManual',
      })}
      <div class="acts">
        <button type="button" class="btn" key="barcode" aria-label=${screen.text(texts.scan)}>${icon('scan')}</button>
        ${isStart ? html`<button type="button" class="btn" key="Exit">${screen.text('cancel')}</button>` : nothing}
        <button class="btn main" key="breakInOut" submitButton>${screen.text(isStart ? texts.startBreak : texts.endBreak)}</button>
      </div>
    </form>`;
}

function countdown(screen: BreakTimeController, { start, expectedEnd }: Break): TemplateResult {
  const name = screen.text(screen.exceedBreakTime ? texts.exceeded : texts.left);
  // RemainingTime comes without leading zeros: 0:4:5 is padded below to 0:04:05. The hours stay as
  // they are.
  const [hours, minutes = '', seconds = ''] = screen.RemainingTime.split(':');
  // The share of the allowed time that has passed: 10 of 30 minutes give a third, handed to the
  // scale as about 33. After the expected end it goes above 1.
  const past = (screen.time.getTime() - start.getTime()) / (expectedEnd.getTime() - start.getTime());
  return html`<div class="figure hero" role="timer" aria-label=${name}>
      <span class=${screen.exceedBreakTime ? 'state bad' : ''}>${name}</span>
      ${num(`${hours}:${minutes.padStart(2, '0')}:${seconds.padStart(2, '0')}`)}
    </div>
    ${scale(name, 100 * past)}`;
}

/**
 * Shown until a break runs. The setting is in hours, so 0.5 appears as 30 minutes.
 */
const length = (screen: BreakTimeController): TemplateResult =>
  html`<div class="figure hero"><span>${screen.text(texts.length)}</span>
    ${screen.utils.number(TotalAllowedBreakTime(screen.app), 0, screen.text(texts.minutes))}</div>`;

/**
 * The second time is the expected end, and it stays the same when the break runs over.
 */
function times(screen: BreakTimeController, { start, expectedEnd }: Break): TemplateResult {
  const time = (moment: Date) => num(screen.utils.toLocalizationString(moment, true));
  return html`<dl class="facts">
    ${fact(screen.text(texts.start), time(start))}
    ${fact(screen.text(texts.end), time(expectedEnd))}
  </dl>`;
}

/** The odometer reading is asked in a box of its own, around the break. */
templates({
  // The name must equal the tplMessage that askSpeedMeter passes, and this module must have been
  // loaded before that box opens. LabelData is the entry that askSpeedMeter made; only the key
  // "ok" hands it on to be logged, and any other answer gives up the whole step.
  StartBreakAdometer: (box: NewMessageBoxController<SpeedMeterEntry>) =>
    question(box, ['cancel', 'ok'], [], speedMeterField(box, box.LabelData)),
});
