/** The question that a company may ask on leaving a customer, with two answers and the pictures that prove them. */
import './messageBoxes.ts';
import type { App } from '../../app.ts';
import { TO_DELETE } from '../../core/images/Images.ts';
import type { PictureData } from '../../data/tables/visits.ts';

/** Values of the setting: which answers need a picture. A company that has not sent it asks nothing. */
const PICTURE_FOR_FIRST = 1;
const NO_PICTURE = 2;
const PICTURE_FOR_BOTH = 3;
const ASKED = [PICTURE_FOR_FIRST, NO_PICTURE, PICTURE_FOR_BOTH];

const EXIT_PICTURE = 7;

/** The pictures to save with the exit, none as a rule; nothing when the user stays. */
export async function askExitQuestion(app: App, CustomerID: number): Promise<PictureData[] | undefined> {
  const { core, tolka } = app;
  const mode = tolka.getSetting('DisplayQuestionAtCustomerExit', 0);
  if (!ASKED.includes(mode)) return [];

  const answer = await core.showNewMessageBox({
    tplMessage: 'ExitCustomerMessage',
    LabelData: { ChooseOptions: 1, CustomerID },
    cancelAutoRemove: true,
    refusal: ({ button1Active, TakeImage }) => {
      const needsPicture = mode === PICTURE_FOR_BOTH || (mode === PICTURE_FOR_FIRST && button1Active);
      return needsPicture && !TakeImage ? 'ExitCustomerWithCamera' : undefined;
    },
  });
  const [, ...pictures] = answer?.data.itemPicturesData ?? [];
  const isLeaving = answer?.key === 'ok';
  if (isLeaving && (answer.data.button1Active || mode === PICTURE_FOR_BOTH)) {
    return pictures.map(({ PictureID, PictureTakeTime, PictureNotes, PictureRankID }) => ({
      HHUserID: core.getIntSetting('HHUserID', 0),
      PictureID,
      PictureActionID: EXIT_PICTURE,
      PictureTakeTime,
      PictureNotes,
      PictureRankID,
      LocationID: 0,
      CustomerID,
    }));
  }
  for (const { PictureID } of pictures) core.images.setImageStatus(PictureID, TO_DELETE);
  return isLeaving ? [] : undefined;
}
