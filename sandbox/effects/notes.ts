/** Notes that were written or changed on the road, with an id from the company. */
import type { ChangedNote, Note } from '../../src/data/tables/notes.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

const FIRST_ID = 1_001;

export default effect((data, { uploaded }) => {
  const notes = tableOf<Note>(data, 'bfrdNote');
  for (const [index, { HHUserID: _, HHNoteID, ...note }] of uploaded<ChangedNote>('bfruNote').entries()) {
    const known = notes.find((one) => one.HHNoteID === HHNoteID || one.NoteGuid === note.NoteGuid);
    if (known) Object.assign(known, note);
    else notes.push({ ...note, HHNoteID: FIRST_ID + index });
  }
});
