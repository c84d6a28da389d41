/** Draws the start of a journey on three pages: the code and the odometer, the plan of the day, and its change. */
import { html, nothing, type TemplateResult } from 'lit';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { fact } from '../../kit/parts.ts';
import { codeField, speedMeterField } from '../journey/journeyEntry.ts';
import { type StartJourneyController, StartPage } from './StartJourneyController.ts';
import { DayKind, needsPlan } from './surveyPlan.ts';
import texts from './texts.ts';

/**
 * Draws the page that `StartJourneyTab` names. The `key` of a button or input on these pages must
 * be one that the controller's two handlers test for, since they pass over a key they don't know.
 */
export function startJourneyView(dialog: StartJourneyController): TemplateResult {
  const { onStartJourneyLabelTap: tap, onStartJourneyLabelChange: change } = dialog;
  // Only the chosen function is called, so the plan's pages run once their fields are filled. A
  // new value in `StartPage` needs its function here too.
  const page = { [StartPage.Entry]: entryPage, [StartPage.Plan]: planPage, [StartPage.EditPlan]: editPage };
  return html`<form ${label({ tap, change, input: change })}>
    ${page[dialog.journeyData.StartJourneyTab](dialog)}
  </form>`;
}

/**
 * The first button keeps the key `cancel` even where it reads as back: `onBackButtonTap` asks the
 * same `hasPageBefore`, and steps back or closes. Without `edit` the middle button is left out.
 */
const actions = (
  dialog: StartJourneyController,
  ok: string,
  edit?: string,
): TemplateResult => html`<div class="acts">
  <button type="button" class="btn" key="cancel">${dialog.text(dialog.hasPageBefore ? 'back' : 'cancel')}</button>
  ${edit ? html`<button type="button" class="btn" key="edit">${edit}</button>` : nothing}
  <button class="btn main" key="ok" submitButton>${ok}</button>
</div>`;

function entryPage(dialog: StartJourneyController): TemplateResult {
  const { journeyData } = dialog;
  // With no code and no reading to ask for, a short text takes their place. Where a plan is
  // needed, this shows when `initPanel` could not load it; ok then tries to load it again.
  return html`
    ${
      journeyData.ShowStartJourneyCode
        ? codeField(dialog, {
            key: 'StartJourneyCode',
            caption: dialog.text(texts.startCode),
            value: journeyData.StartJourneyCode,
            setting: 'StartJourneyManual',
          })
        : nothing
    }
    ${speedMeterField(dialog, journeyData)}
    ${dialog.asksEntry ? nothing : html`<p>${dialog.text(texts.ready)}</p>`}
    ${actions(dialog, dialog.text(needsPlan(dialog.app) ? texts.showPlan : texts.start))}`;
}

/** What each kind of day leads to: the field of the plan, and its name. */
const AIMS: Record<number, [field: 'Geo' | 'Owner', name: keyof typeof texts]> = {
  [DayKind.Area]: ['Geo', 'area'],
  [DayKind.Accompany]: ['Owner', 'salesman'],
  [DayKind.Training]: ['Owner', 'trainee'],
};

function planPage(dialog: StartJourneyController): TemplateResult {
  const { journeyData: plan } = dialog;
  // A kind of day without an entry in `AIMS` gives undefined, though the type does not say so. Its
  // row is then left out.
  const aim = AIMS[plan.SurveyTypeID ?? 0];
  // The plan begins its date with the year. Users read the day first, as everywhere.
  const day = plan.PlanDate?.split('/').reverse().join('/') ?? '';
  // A target of 0, the default of its setting, hides its row, while 0 customers are shown.
  return html`
    <dl class="facts">
      ${fact(dialog.text(texts.plan), dialog.lan(plan, 'SurveyTypeDesc'))}
      ${fact(dialog.text(texts.day), num(day))}
      ${aim ? fact(dialog.text(texts[aim[1]]), dialog.lan(plan, `${aim[0]}Desc`)) : nothing}
      ${fact(dialog.text(texts.customers), num(plan.CustomerInGeoCount ?? 0))}
      ${plan.NumberOfTargetCustomersPerDay ? fact(dialog.text(texts.target), num(plan.NumberOfTargetCustomersPerDay)) : nothing}
    </dl>
    ${plan.DayPlanNotes ? html`<p dir="auto">${plan.DayPlanNotes}</p>` : nothing}
    ${actions(dialog, dialog.text(texts.start), plan.ShowEditPlan ? dialog.text(texts.change) : undefined)}`;
}

/**
 * Works on the `Edit` copies that `showEditPlan` made, so going back leaves the plan as it was.
 */
function editPage(dialog: StartJourneyController): TemplateResult {
  const { journeyData: plan } = dialog;
  // `key` is both what the tap handler switches on and the stem of the field shown: `Geo` reads
  // `EditGeoDesc`.
  const choice = (key: 'SurveyType' | 'Geo' | 'Owner', name: keyof typeof texts): TemplateResult =>
    html`<div class="field">
      <span id=${`plan-${key}`}>${dialog.text(texts[name])}</span>
      <button type="button" class="entry" key=${key} aria-labelledby=${`plan-${key} plan-${key}-value`} aria-haspopup="listbox">
        <span id=${`plan-${key}-value`}>${dialog.lan(plan, `Edit${key}Desc`) || dialog.text(texts.choose)}</span>
      </button>
    </div>`;
  // Follows the kind chosen on this page, so the second field changes along with it.
  const aim = AIMS[plan.EditSurveyTypeID ?? 0];
  return html`
    ${choice('SurveyType', 'plan')}
    ${aim ? choice(...aim) : nothing}
    <label class="field">
      ${dialog.text(texts.notes)}
      <span class="entry"
        ><input key="EditDayPlanNotes" dir="auto" maxlength="200" .value=${plan.EditDayPlanNotes ?? ''}
      /></span>
    </label>
    ${actions(dialog, dialog.text(texts.sendChange))}`;
}
