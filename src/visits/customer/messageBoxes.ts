/** The questions of a visit that offer more than yes and no. */
import './texts.ts';
import { html, type TemplateResult } from 'lit';
import type { NewMessageBoxController as MessageBox } from '../../core/messages/core-newmessagebox.ts';
import { question, templates } from '../../core/messages/question.ts';
import { pictureEntry } from '../../core/messages/questionEntries.ts';
import { tabs } from '../../kit/parts.ts';

// The keys are the names that callers pass as tplMessage, as askExitQuestion does with
// ExitCustomerMessage, so both have to change together.
templates({
  ActiveSessionMessage: (box: MessageBox) => question(box, ['cancel', 'button1']),
  // Working offline is offered as button2 just when CanWorkOffline is 1; with 0 the user can
  // cancel or take button1.
  InvalidConnectionMessage: (box: MessageBox<{ CanWorkOffline: 0 | 1 }>) =>
    question(box, box.LabelData.CanWorkOffline ? ['cancel', 'button2', 'button1'] : ['cancel', 'button1']),
  RedemptionProcess: (box: MessageBox<{ Technicians: number; Coupons: number }>) =>
    question(box, ['button1', 'button2'], [box.LabelData.Technicians, box.LabelData.Coupons]),
  RequestNumber: (box: MessageBox<{ RequestNumber: number; CustomerNumber: number }>) =>
    question(box, ['cancel', 'ok'], [box.LabelData.RequestNumber, box.LabelData.CustomerNumber]),
  ExitCustomerMessage: (box: MessageBox) => question(box, ['cancel', 'ok'], [], exitEntry(box)),
});

/**
 * Whatever is not a set button1Active shows the second answer as chosen. askExitQuestion reads the
 * same field to decide whether a picture is needed.
 */
function exitEntry(box: MessageBox): TemplateResult {
  const { button1Active } = box.LabelData;
  const answers = ['button1', 'button2'].map((key) => ({
    key,
    text: box.text(`ExitCustomerMessage.${key}`),
  }));
  return html`${tabs(box.text('ExitCustomerMessage'), button1Active ? 'button1' : 'button2', answers)}
    ${pictureEntry(box)}`;
}
