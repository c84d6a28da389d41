/** When the company wants to hear of its people by itself. */
import { bfrdSynchEvent, bfrdSynchSchedule, Scope } from '../../src/data/tables/sync.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';

export default demo(() => [
  rows(bfrdSynchEvent, [
    { SynchEventCode: 'ENDJOURNEY', SynchScopeID: Scope.UploadWithPictures, SynchEventModeID: 0 },
  ]),
]);

/** Only where people try the app: it would come in between in tests that live through a day. */
export const noonUpload = rows(bfrdSynchSchedule, [
  {
    ScheduleSynchID: 1,
    SynchScopeID: Scope.Upload,
    SynchTime: '19000101120000000',
    SynchScopeDescLan1: 'Work of the morning',
    SyncViolationModeID: 0,
  },
]);
