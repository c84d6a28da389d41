/** When the company wants to hear of its people by itself. */
import { bfrdSynchEvent, bfrdSynchSchedule, Scope } from '../../src/data/tables/sync.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';

const atEndOfDay = {
  SynchEventCode: 'ENDJOURNEY',
  SynchScopeID: Scope.UploadWithPictures,
  SynchEventModeID: 0,
};

export default demo(() => [rows(bfrdSynchEvent, [atEndOfDay])]);

// Only where people try the app: these would come in between in tests that live through a day.

export const noonUpload = rows(bfrdSynchSchedule, [
  {
    ScheduleSynchID: 1,
    SynchScopeID: Scope.Upload,
    SynchTime: '19000101120000000',
    SynchScopeDescLan1: 'Work of the morning',
    SyncViolationModeID: 0,
  },
]);

/** What was done at a customer's goes out when he is left, and a working day when it is closed. */
export const dayUploads = rows(bfrdSynchEvent, [
  atEndOfDay,
  { SynchEventCode: 'CUSTOMEREXIT', SynchScopeID: Scope.Upload, SynchEventModeID: 0 },
  { SynchEventCode: 'EOD', SynchScopeID: Scope.Sync, SynchEventModeID: 0 },
]);
