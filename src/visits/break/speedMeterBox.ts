/** Asks the odometer reading around a break, where the company wants it. */
import type { App } from '../../app.ts';
import type { NewMessageBoxController } from '../../core/messages/core-newmessagebox.ts';
import { question, templates } from '../../core/messages/question.ts';
import {
  checkSpeedMeter,
  newSpeedMeterEntry,
  type SpeedMeterEntry,
  speedMeterField,
} from '../journey/journeyEntry.ts';

templates({
  StartBreakAdometer: (box: NewMessageBoxController<SpeedMeterEntry>) =>
    question(box, ['cancel', 'ok'], [], speedMeterField(box, box.LabelData)),
});

/** The reading, also where none is asked; nothing when the user turned away. */
export async function askSpeedMeter(app: App): Promise<SpeedMeterEntry | undefined> {
  const entry = newSpeedMeterEntry(app);
  if (!entry.ShowSpeedMeter) return entry;
  const answer = await app.core.showNewMessageBox({
    tplMessage: 'StartBreakAdometer',
    LabelData: entry,
    refusal: (data) => checkSpeedMeter(app, data),
  });
  return answer?.key === 'ok' ? answer.data : undefined;
}
