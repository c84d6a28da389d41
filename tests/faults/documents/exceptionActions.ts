/*
 * Settles a random exception with a random action, reason and up to two pictures. The same
 * exception can come up again in a later run. The check afterwards compares the saved reasons with
 * the notes of the tasks, and the pictures shown with the picture data.
 */
import { ACTIONS, settleException } from '../../../src/exceptions/settling/settleException.ts';
import { documentKind } from '../documentKind.ts';
import { EXCEPTIONS } from '../smallCompany.ts';

/**
 * The note is made from the reason alone, so the check can work out from a saved reason which note
 * its task must have.
 */
const noteFor = (reason: unknown): string => `For reason ${reason}`;

/** Somebody settles an exception, and soon another way. The company has the reason, the state and the note of the last time. */
export default documentKind(
  async (app, random) => {
    const ExceptionResultID = random.pick(EXCEPTIONS);
    const text = `SELECT 1 FROM bfrdExceptionTrackingResult WHERE ExceptionResultID = ${ExceptionResultID}`;
    // The device may be that of somebody who has none.
    if (!(await app.data.transaction((tx) => tx.getRecord({ text })))) return undefined;
    const ReasonUseACID = random.below(99);
    const images = Array.from({ length: random.below(3) }, () => ({
      PictureID: `exception-${random.below(1e9)}`,
      PictureTakeTime: '20260302080000000',
      PictureNotes: null,
      PictureRankID: null,
      IsSelected: 0 as const,
      _IsAttachment: 0 as const,
    }));
    const actionID = random.pick(Object.values(ACTIONS));
    return settleException(app, {
      ExceptionResultID,
      actionID,
      ReasonUseACID,
      images,
      note: noteFor(ReasonUseACID),
    });
  },
  (rowsOf) => {
    const reasons = rowsOf('bfruExceptionTrackingResultReason').map(({ ReasonUseACID }) =>
      noteFor(ReasonUseACID),
    );
    const notes = rowsOf('bfruUserTask').map(({ TaskNote }) => TaskNote);
    // Sorting makes the order of the rows irrelevant: reasons 5 and 12 give "For reason 12,For
    // reason 5" on both sides. A note left from an earlier settling makes the two texts differ.
    if (String(reasons.sort()) !== String(notes.sort()))
      throw new Error(`Exceptions were settled ${reasons}, but their tasks say ${notes}`);
    const shown = rowsOf('bfruExceptionTrackingResultPictures').map(({ PictureID }) => PictureID);
    const taken = rowsOf('bfruPicturesData').map(({ PictureID }) => PictureID);
    const lost = shown.find((id) => !taken.includes(id));
    if (lost) throw new Error(`The company does not know who has taken ${lost}`);
  },
  { changesEarlier: 2 },
);
