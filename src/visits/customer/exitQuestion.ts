/** The question that a company may ask on leaving a customer, with two answers and the pictures that prove them. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { PictureData } from '../../data/tables/visits.ts';

interface Picture {
  PictureID?: string;
  PictureTakeTime?: string;
  PictureNotes?: string | null;
  PictureRankID?: number | null;
}

/** What the message box hands back. */
interface ExitAnswer {
  ExitCustomer: 1;
  ChooseOptions: 1;
  CustomerID: number;
  ok: true;
  cancel: true;
  button1Active?: 0 | 1;
  button2Active?: 0 | 1;
  /** The first entry of the gallery's list is no picture. */
  itemPicturesData?: Picture[];
}

/** Values of the setting; a company that has not sent it asks nothing. */
const ASKED = [1, 2, 3];
const PICTURES_FOR_BOTH = 3;
const EXIT_PICTURE = 7;

/** The pictures to save with the exit, none as a rule; nothing when the user stays. */
export async function askExitQuestion(app: App, CustomerID: number): Promise<PictureData[] | undefined> {
  const { core, tolka } = app;
  const mode = tolka.getSetting('DisplayQuestionAtCustomerExit', 0);
  if (!ASKED.includes(mode)) return [];

  const LabelData: ExitAnswer = { ExitCustomer: 1, ChooseOptions: 1, CustomerID, ok: true, cancel: true };
  const answer = await core.messages.showNewMessageBox({ tplMessage: 'ExitCustomerMessage', LabelData });
  if (answer?.key !== 'ok') return undefined;

  const { button1Active, button2Active, itemPicturesData = [] } = answer.data;
  if (!button1Active && !(mode === PICTURES_FOR_BOTH && button2Active)) return [];
  return itemPicturesData.slice(1).flatMap(({ PictureID, ...picture }) =>
    PictureID
      ? {
          HHUserID: core.getIntSetting('HHUserID', 0),
          PictureID,
          PictureActionID: EXIT_PICTURE,
          PictureTakeTime: picture.PictureTakeTime ?? toTolkaString(core.getDate()),
          PictureNotes: picture.PictureNotes ?? null,
          PictureRankID: picture.PictureRankID ?? null,
          LocationID: 0,
          CustomerID,
        }
      : [],
  );
}
