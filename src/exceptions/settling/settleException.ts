/** What somebody does about an exception: the state that he gives it, why, and what he wants to say and show besides. */
import type { App, AppType } from '../../app.ts';
import { type Picture, PictureAction } from '../../core/images/album.ts';
import { isShown } from '../../core/images/shownPictures.ts';
import { changeUserTasks } from '../../core/product/userTasks.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import {
  bfruExceptionTrackingResultPictures,
  bfruExceptionTrackingResultReason,
} from '../../data/tables/exceptionActions.ts';
import { type ChangedUserTask, TaskStatus } from '../../data/tables/exceptions.ts';
import { bfruPicturesData } from '../../data/tables/visits.ts';
import { readOwnAction } from './exceptionHistory.ts';

const { closed, completed, ignored, sentBack } = TaskStatus;

/** The states that can be given, by the keys that give them. */
export const ACTIONS = { Resolve: completed, Ignore: ignored, SendToInitiator: sentBack, Close: closed };
export type ActionKey = keyof typeof ACTIONS;

/** Whoever sends it back has done nothing that could be seen. */
export const takesPictures = (status: number | null): boolean => status !== null && status !== sentBack;

export interface ExceptionAction {
  ExceptionResultID: number;
  actionID: number;
  ReasonUseACID: number;
  note: string | null;
  images: readonly Picture[];
}

/** As far as he has said it. */
export type ActionValues = Omit<ExceptionAction, 'actionID' | 'ReasonUseACID'> & {
  actionID: number | null;
  ReasonUseACID: number | null;
};

interface Settled {
  UserTaskID: number;
  CustomerID: number | null;
  HHUserID: number | null;
  ToHHUserID: number | null;
}
const EXCEPTION = sql<Settled, [exceptionId: number, user: number]>`
  SELECT UserTaskID, coalesce(CustomerID, TargetCustomerID) AS CustomerID, r.HHUserID, r.ToHHUserID
  FROM bfrdExceptionTrackingResult r JOIN bfrdUserTask t ON RefExceptionResultID = ExceptionResultID
  WHERE ExceptionResultID = ? ORDER BY t.HHUserID = ? DESC, UserTaskID DESC LIMIT 1`;

/** Saves it for the lists here and for the company. Nothing where the company has withdrawn the exception meanwhile. */
export const settleException = (app: App, action: ExceptionAction): Promise<true | undefined> =>
  app.tolka.saveDocument(async (tx, save) => {
    const { actionID, ExceptionResultID, images, note, ReasonUseACID } = action;
    const { HHUserID } = save.madeBy;
    const exception = await tx.getRecord(EXCEPTION, ExceptionResultID, HHUserID);
    if (!exception) return save.refuse('ExceptionIsGone');
    await changeUserTasks(tx, save, [exception.UserTaskID], {
      TaskStatusID: actionID,
      TaskNote: note,
      ...dateOf(actionID, save.date),
      ...actingUsers(app.core.hhType, HHUserID, exception),
    });
    await save.replace(bfruExceptionTrackingResultReason, [{ ExceptionResultID, ReasonUseACID }]);
    const pictures = takesPictures(actionID) ? images : [];
    await save.replace(
      bfruPicturesData,
      pictures.map(({ PictureID, PictureNotes, PictureRankID, PictureTakeTime }) => ({
        HHUserID,
        PictureID,
        PictureActionID: PictureAction.exception,
        PictureTakeTime,
        PictureNotes,
        PictureRankID,
        LocationID: null,
        CustomerID: exception.CustomerID,
      })),
    );
    await save.replace(
      bfruExceptionTrackingResultPictures,
      pictures.map(({ PictureID }) => ({ ExceptionResultID, ExceptionStatusID: actionID, PictureID })),
    );
    return true;
  });

function dateOf(status: number, now: string): Partial<ChangedUserTask> {
  if (status === ignored) return { TaskCancelledDate: now };
  return status === sentBack ? {} : { TaskCompletedDate: now };
}

/** An exception knows a merchandiser and a salesman. Whoever acts takes the place of his side; the other one stays. */
const actingUsers = (hhType: AppType, user: number, { HHUserID, ToHHUserID }: Settled) =>
  hhType === 'KyMerchandising'
    ? { TaskHHUserID: user, TaskToHHUserID: ToHHUserID }
    : { TaskHHUserID: HHUserID, TaskToHHUserID: user };

/** Whether this very action was saved here, such as right before the app was killed. */
export async function isSettled(tx: Transaction, action: ActionValues): Promise<boolean> {
  const { actionID, ExceptionResultID, images, note, ReasonUseACID } = action;
  const saved = await readOwnAction(tx, ExceptionResultID);
  if (saved?.StatusID !== actionID || saved.ReasonUseACID !== ReasonUseACID || saved.Note !== note)
    return false;
  // Who has sent it back after all shows none.
  const shown = takesPictures(actionID) ? images : [];
  for (const { PictureID } of shown) if (!(await isShown(tx, PictureID))) return false;
  return true;
}
