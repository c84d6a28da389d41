/** Draws the questions: the open one with its answers, the others as rows. */
import { html, nothing, type TemplateResult } from 'lit';
import { ref } from 'lit/directives/ref.js';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { pick, tick } from '../../kit/parts.ts';
import type { QuestionList } from './QuestionList.ts';
import { AnswerType, isChosen, type Question } from './questions.ts';
import texts from './texts.ts';

/**
 * The handlers are given once, on the outer element. The buttons and fields drawn in this file
 * carry only a `key` that says what was touched, so a changed key has to be changed where `list`
 * handles it too.
 */
export function questionsView(list: QuestionList): TemplateResult {
  const { isSingle, open, survey } = list;
  // A single view shows the first question of the path while none is open, and then as a row,
  // since only the open one is drawn in full. In the list, the open question stays even where
  // `isListed` would leave it out.
  const shown = isSingle
    ? [open ?? survey.path[0]!]
    : survey.path.filter((question) => question === open || list.isListed(question));
  return html`<div ${label({ tap: list.onTap, input: list.onInput, change: list.onChange })}>
    ${shown.map((question) => (question === open ? openQuestion(list, question) : questionRow(list, question)))}
  </div>`;
}

/**
 * A closed question: its number, its text, and below them what was said. Its key is the same as
 * that of the open question's heading, so a tap on either names the same question.
 */
export function questionRow(list: QuestionList, question: Question): TemplateResult {
  const { screen, survey } = list;
  const isDone = survey.isAnswered(question);
  const { note, pictures = [] } = survey.answerOf(question);
  // Empty parts are dropped first, so a comment without an answer stands alone, with no separator
  // before it.
  const said = [list.textOf(question), note].filter(Boolean).join(' · ');
  return html`<button class="row ${isDone ? 'past' : ''}" key=${`question_${question.MSIssueID}`} aria-expanded="false">
    <span class="lead">${survey.numberOf(question)}</span>
    <span class="name">${screen.lan(question, 'MSIssueDesc')}
      ${said ? html`<small><bdi>${said}</bdi></small>` : nothing}</span>
    ${isDone ? icon('check', 'end') : nothing}
    ${pictures.length > 0 ? html`<span class="meta"><span class="state">${icon('camera')}${screen.text(texts.pictures, pictures.length)}</span></span>` : nothing}
  </button>`;
}

// The open one ------------------------------------------------------------------------------------------------------------

function openQuestion(list: QuestionList, question: Question): TemplateResult {
  const { isSingle, screen, survey } = list;
  // The heading carries this id, and the section, the choices and the field take their accessible
  // name from it. It has to be unique on the page, hence the question's id in it.
  const id = `question-${question.MSIssueID}`;
  const caption = screen.text(
    question.MSIssueIsMust === 1 ? texts.mustNumber : texts.number,
    survey.numberOf(question),
  );
  // Made once and placed in one of two frames below: a plain one in the single view, where there
  // is nothing to fold, or a button that is marked as expanded.
  const name = html`<span>${caption}</span><h2 class="asked" id=${id}>${screen.lan(question, 'MSIssueDesc')}</h2>`;
  // Choices are drawn as rows as long as there are no more than `shownChoices`; beyond that
  // `entry` draws a button for them. The two tests below must stay exact opposites, or a question
  // would get both or neither. With a limit of 6, six choices are rows and seven are behind the
  // button.
  return html`<section ${ref(list.bring)} aria-labelledby=${id}>
    <div class="pack">
      ${
        isSingle
          ? html`<div class="figure">${name}</div>`
          : html`<button class="figure" key=${`question_${question.MSIssueID}`} aria-expanded="true">${name}</button>`
      }
      ${isChosen(question) && question.choices.length <= list.shownChoices ? nothing : entry(list, question, id)}
    </div>
    ${list.facts(question)}
    ${isChosen(question) && question.choices.length <= list.shownChoices ? choiceRows(list, question, id) : nothing}
    ${extras(list, question)}
  </section>`;
}

function choiceRows(list: QuestionList, question: Question, id: string): TemplateResult {
  const { choices: chosen } = list.survey.answerOf(question);
  // Only `choice` takes a single answer. `choices` and `checklist` are both drawn as checkboxes,
  // with the mark before the name instead of after it.
  const isOne = question.MSCustomFieldTypeID === AnswerType.choice;
  const key = `${isOne ? 'Radio' : 'check'}_${question.MSIssueID}`;
  return html`<div role=${isOne ? 'radiogroup' : 'group'} aria-labelledby=${id}>
    ${question.choices.map((choice) => {
      const isOn = chosen?.includes(choice.MSChoiceID) === true;
      const name = html`<span class="name">${list.screen.lan(choice, 'MSChoiceDesc')}</span>`;
      return html`<button class="row ${isOn ? 'on' : ''}" key=${`${key}_${choice.MSChoiceID}`}
        role=${isOne ? 'radio' : 'checkbox'} aria-checked=${isOn}>${isOne ? [name, pick(isOn)] : [tick(isOn), name]}</button>`;
    })}
  </div>`;
}

/** What is typed, or chosen in a dialog. */
function entry(list: QuestionList, question: Question, id: string): TemplateResult {
  const { screen, survey, typed } = list;
  // Without a key there is no field to type into, and a button that opens a dialog or a list takes
  // its place.
  const key = list.fieldOf(question);
  const { MSCustomFieldTypeID: type, MSIssueID } = question;
  if (!key) {
    const opens = type === AnswerType.date ? 'Date' : 'Choices';
    const text = list.textOf(question);
    // The button is named by the question and its present value together, so both are read out.
    return html`<span class="entry"><button key=${`${opens}_${MSIssueID}`} aria-labelledby=${`${id} ${id}-value`}
      aria-haspopup=${type === AnswerType.date ? 'dialog' : 'listbox'}>
      <span id=${`${id}-value`} class=${text ? '' : 'none'}>${text || screen.text(texts.choose)}</span></button></span>`;
  }
  // Text still held in `typed` wins over the saved answer, so drawing again does not overwrite it.
  // It counts only for its own question; another one shows what the survey has, or an empty field.
  const value = typed?.question === question ? typed.text : (survey.answerOf(question).value ?? '');
  // A length of 0 or null leaves `maxlength` out altogether, and kinds other than text never get
  // one. The value is set as a property, because the attribute would no longer change a field once
  // somebody has typed in it.
  return html`<label class="entry">
    <input key=${key} dir="auto" autocomplete="off" aria-labelledby=${id} inputmode=${list.keyboardOf(question) ?? nothing}
      maxlength=${(type === AnswerType.text && question.MSCustomFieldMaxLength) || nothing}
      aria-required=${question.MSIssueIsMust === 1} .value=${value} />
  </label>`;
}

/** What can be said besides the answer. */
function extras(list: QuestionList, question: Question): TemplateResult {
  const { noted, pictures: grid, screen, survey } = list;
  const { note, pictures = [] } = survey.answerOf(question);
  const id = question.MSIssueID;
  const missing = survey.picturesMissing(question);
  // The field appears as soon as a comment is begun, while it is still empty, and stays while
  // there is one. The chip that offers a comment is hidden for just as long.
  const hasNote = noted === question || Boolean(note);
  const can = list.extras(question);
  // A question that must be answered can be changed but not cleared, and an unanswered one has
  // nothing to clear.
  const canClear = question.MSIssueIsMust !== 1 && survey.isAnswered(question);
  // Pictures already taken are shown even where `can` offers no new ones. The chip for deleting
  // appears only while some are selected, and names how many.
  return html`
    ${
      hasNote
        ? html`<div class="pack"><label class="entry">${icon('message')}<input key=${`Note_${id}`} dir="auto" autocomplete="off"
            aria-label=${screen.text(texts.note)} placeholder=${screen.text(texts.note)} .value=${note ?? ''} /></label></div>`
        : nothing
    }
    ${pictures.length > 0 ? grid.tiles() : nothing}
    <div class="chips">
      ${
        can.includes('pictures')
          ? html`<button class="chip" key="capture">${icon('camera')}${
              missing > 0 ? screen.text(texts.picturesNeeded, missing) : screen.text(texts.picture)
            }</button>`
          : nothing
      }
      ${
        grid.selectedItemsCount > 0
          ? html`<button class="chip" key="delete">${icon('delete')}${screen.text(texts.deletePictures, grid.selectedItemsCount)}</button>`
          : nothing
      }
      ${hasNote || !can.includes('note') ? nothing : html`<button class="chip" key=${`NoteImg_${id}`}>${icon('message')}${screen.text(texts.note)}</button>`}
      ${canClear ? html`<button class="chip" key=${`Clear_${id}`}>${icon('close')}${screen.text(texts.clear)}</button>` : nothing}
    </div>`;
}
