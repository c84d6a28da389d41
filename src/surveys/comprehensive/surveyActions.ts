/** The rarer keys of a survey, which are about all of it: a note, pictures of the shop, and the way back to the beginning. */
import { type Picture, PictureKind, showAlbum } from '../../core/images/album.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { albumOf, dropUnusedPictures, picturesIn } from '../../documents/pictures.ts';
import type { ComprehensiveMarketSurveyController as Screen } from './ComprehensiveMarketSurveyController.ts';
import texts from './texts.ts';

/**
 * The tap handlers are function declarations, which are hoisted, so this array can name them
 * before their lines. As const arrows they would throw when the module loads.
 */
export const surveyActions: readonly ScreenAction<Screen>[] = [
  { key: 'Note', icon: 'edit', text: texts.note, tap: askNote },
  { key: 'TakePicture', icon: 'camera', text: texts.pictures, tap: askPictures },
  {
    key: 'Reset',
    icon: 'undo',
    text: texts.reset,
    isOffered: ({ survey }) => !survey.isEmpty,
    tap: reset,
  },
];

async function askNote(screen: Screen): Promise<void> {
  const answer = await screen.tolka.showMoreInfo({ labelTitle: texts.note, Notes: screen.note });
  // Without an answer the old note stays; an answer without Notes empties it.
  if (!answer) return;
  screen.note = answer.Notes ?? '';
  screen.unsaved.keep();
}

async function askPictures(screen: Screen): Promise<void> {
  await showAlbum(screen.app, {
    kind: PictureKind.document,
    pictures: albumOf(screen.pictures),
    CustomerID: screen.CustomerID,
    // Each change of the album replaces the screen's pictures and is kept at once, not only when
    // the album closes.
    onChange: (album) => {
      screen.pictures = picturesIn(album);
      screen.unsaved.keep();
    },
  });
}

/** All of it, or the location that she is at. */
async function reset(screen: Screen): Promise<void> {
  // Taken before the question is asked, so that what she confirms and what is reset are the same
  // place.
  const { core, isAtLocation, place, survey } = screen;
  const question = isAtLocation ? 'ConfirmShelfReset' : 'ConfirmSurveyReset';
  if ((await core.showConfirmMessage(question)) !== true) return;
  // With undefined the survey resets all places. It returns the pictures of the answers it
  // dropped, which are needed further down.
  const dropped = survey.reset(isAtLocation ? place.LocationID : undefined);
  // Must be taken before the screen's list is emptied below, or the pictures of the shop would not
  // be dropped. At a location they stay, as does the note.
  const ofShop = isAtLocation ? [] : screen.pictures;
  if (!isAtLocation) {
    screen.pictures = [];
    screen.note = '';
  }
  screen.unsaved.keep();
  await screen.items.startAgain();
  // Pictures go last, when neither the survey nor the screen refers to them any more.
  await dropPictures(screen, [...dropped, ...ofShop]);
  core.tell('DataReset');
}

/** Those that no saved document shows. */
export const dropPictures = ({ app }: Screen, pictures: readonly Picture[]): Promise<void> =>
  dropUnusedPictures(
    app,
    pictures.map(({ PictureID }) => PictureID),
  );
