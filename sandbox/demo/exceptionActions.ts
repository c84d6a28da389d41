/** For which reasons exceptions are settled, and what was done about some of them before. */
import {
  bfrdExceptionReason,
  bfrdExceptionTrackingResultLog,
  bfrdExceptionTrackingResultReasonLog,
} from '../../src/data/tables/exceptionActions.ts';
import { TaskStatus } from '../../src/data/tables/exceptions.ts';
import { inLan, type Names, rows } from '../data.ts';
import { demo } from './demo.ts';
import { owners } from './owners.ts';

/** The same ones for all exceptions. */
const reasons: readonly (readonly [status: number, name: Names])[] = [
  [TaskStatus.completed, ['Settled with the customer', 'تم الاتفاق مع العميل', 'Réglé avec le client']],
  [TaskStatus.completed, ['Goods exchanged', 'تم استبدال البضاعة', 'Marchandise échangée']],
  [TaskStatus.completed, ['Shelves filled up', 'تمت تعبئة الرفوف', 'Rayons remplis']],
  [TaskStatus.ignored, ['Agreed so before', 'متفق عليه مسبقًا', 'Convenu ainsi avant']],
  [TaskStatus.ignored, ['Only for the season', 'بسبب الموسم فقط', 'Seulement pour la saison']],
  [TaskStatus.sentBack, ['Not my customer', 'ليس عميلي', "Ce n'est pas mon client"]],
  [TaskStatus.sentBack, ['I need more details', 'أحتاج إلى تفاصيل أكثر', 'Il me faut plus de détails']],
  [TaskStatus.closed, ['The shop has closed down', 'أُغلق المتجر نهائيًا', 'Le magasin a fermé']],
  [TaskStatus.closed, ['Noticed twice', 'رُصد مرتين', 'Remarqué deux fois']],
];
const reasonRow = (index: number) => ({
  ReasonUseACID: index + 1,
  ...inLan('ReasonUseACDesc', reasons[index]![1]),
});

/**
 * Each of these exceptions gets its own copy of the nine reasons, 45 rows in all. An exception
 * whose number is absent here has no reasons to be settled with.
 */
const EXCEPTIONS = [1, 2, 3, 4, 5];
/**
 * Each log row names these two users, whoever made the change; that is told by ChangeByOwnerID
 * alone.
 */
const [SAMI, MAYA] = [1, 2];

/** Nobody but these has done anything yet. */
const earlier = [
  {
    ExceptionResultID: 5_001,
    by: owners.merchandiser,
    reason: 6,
    daysAgo: 0,
    Note: 'The manager asks for Sami.',
  },
  { ExceptionResultID: 5_005, by: owners.merchandiser, reason: 1, daysAgo: 2, Note: null },
  {
    ExceptionResultID: 5_005,
    by: owners.salesman,
    reason: 6,
    daysAgo: 1,
    Note: 'Which boxes were exchanged?',
  },
  { ExceptionResultID: 5_004, by: owners.salesman, reason: 5, daysAgo: 0, Note: 'The shelf is yours, Maya.' },
];

/**
 * The two logs belong together by LogID, which both take from the position in `earlier`, so they
 * have to walk the same list in the same order. The status of a log row is not written down but
 * read from its reason: the second entry for result 5005 has position 6 and so becomes sent back,
 * one day after position 1 had made it completed.
 */
export default demo(({ days }) => [
  rows(
    bfrdExceptionReason,
    EXCEPTIONS.flatMap((ExceptionID) =>
      reasons.map(([StatusID], index) => ({ ExceptionID, StatusID, ...reasonRow(index) })),
    ),
  ),
  rows(
    bfrdExceptionTrackingResultLog,
    earlier.map(({ by, daysAgo, ExceptionResultID, Note, reason }, index) => ({
      LogID: index + 1,
      ExceptionResultID,
      ExceptionStatusID: reasons[reason]![0],
      LogDate: days.at(-daysAgo, 7),
      ChangeByOwnerID: by.OwnerID,
      HHUserID: MAYA,
      ToHHUserID: SAMI,
      Note,
    })),
  ),
  rows(
    bfrdExceptionTrackingResultReasonLog,
    earlier.map(({ reason }, index) => ({ LogID: index + 1, ...reasonRow(reason) })),
  ),
]);
