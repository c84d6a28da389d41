/*
 * Draws the photo albums from what the controller holds: the list with its captions, or the open
 * album with its place and pictures. Nothing is changed here: buttons carry only a key, and the
 * label around them hands the tap to a handler of the controller. The page of a sent album shows
 * its state and has no footer.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toDateTolkaString, toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { sentState } from '../../documents/saved/sentState.ts';
import { icon } from '../../kit/icon.ts';
import { type LabelEvents, label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import type { SavedAlbum } from './albums.ts';
import { nameOfPlace, type SideImageController } from './SideImageController.ts';
import texts from './texts.ts';

/**
 * Any page but 'album', and no page at all, shows the list.
 */
export const sideImageView = (screen: SideImageController): TemplateResult =>
  screen.page?.name === 'album' ? albumPage(screen) : albumsPage(screen);

const foot = (tap: LabelEvents['tap'], keys: unknown): TemplateResult =>
  html`<footer class="foot" ${label({ tap })}><div class="acts">${keys}</div></footer>`;

/**
 * Both pages use the same key name, so the handler of the footer around it decides whether albums
 * or pictures go. The button shows only an icon, hence the aria-label.
 */
const deleteKey = (screen: SideImageController, text: Text): TemplateResult =>
  html`<button class="btn" key="delete" aria-label=${screen.text(text)}>${icon('delete')}</button>`;

// The albums ----------------------------------------------------------------------------------------------------------

const albumsPage = (screen: SideImageController): TemplateResult => html`
  <div class="body">${
    screen.albums.length > 0
      ? screen.covers.tiles((album) => caption(screen, album))
      : blank('camera', screen.text(texts.none), screen.text(texts.noneHint))
  }</div>
  ${foot(
    screen.onAlbumsFootTap,
    html`${screen.covers.selectedItemsCount > 0 ? deleteKey(screen, texts.deleteAlbums) : nothing}
      <button class="btn main" key="Camera">${icon('camera')}${screen.text(texts.take)}</button>`,
  )}`;

/**
 * StatusID is the same for all albums, so only _IsUploaded makes a difference here.
 */
const state = (screen: SideImageController, { _IsUploaded }: SavedAlbum): TemplateResult =>
  sentState(screen, { StatusID: 'A', _IsUploaded });

/** What people know an album by: where it was, and when. */
function caption(screen: SideImageController, album: SavedAlbum): TemplateResult {
  const { date, pictures, place } = album;
  // Compares text, not times: this holds as long as the date begins with the day as
  // toDateTolkaString writes it.
  const isOfToday = date.startsWith(toDateTolkaString(screen.now()));
  return html`<div class="caption">
    <b>${nameOfPlace(screen, place)}</b>
    <span>${isOfToday ? screen.utils.toLocalizationString(date, true) : toDMYString(date)} · ${screen.text(texts.pictures, pictures.length)}</span>
    ${state(screen, album)}
  </div>`;
}

// One of them ---------------------------------------------------------------------------------------------------------

function albumPage(screen: SideImageController): TemplateResult {
  const { album, grid, isChanged, isSent } = screen;
  // Marked pictures bring the delete key, and the camera key then shows its icon alone but keeps
  // its words in aria-label.
  const isMarked = grid.selectedItemsCount > 0;
  return html`
    <div class="body">
      <div ${label({ tap: screen.onAlbumTap })}>${placeRow(screen)}</div>
      ${album.pictures.length > 0 ? grid.tiles() : nothing}
    </div>
    ${
      isSent
        ? nothing
        : foot(
            screen.onAlbumFootTap,
            html`${isMarked ? deleteKey(screen, texts.deletePictures) : nothing}
              <button class="btn" key="Camera" aria-label=${screen.text(texts.another)}>${icon('camera')}${isMarked ? nothing : screen.text(texts.another)}</button>
              <button class="btn main" key="Confirm">${screen.text(isChanged ? texts.save : 'done')}</button>`,
          )
    }`;
}

/** Where it was taken. The company has what it was told. */
function placeRow(screen: SideImageController): TemplateResult {
  const { album, isSent, saved } = screen;
  const { place } = album;
  // A place made by placeOfCustomer has a null address, so its row gets no second line until the
  // album is sent. Then the state stands there, and saved must be set whenever isSent is true.
  const more = place ? place.SideImageLocationAddress : screen.text(texts.whereHint);
  return html`<button class="row" key="ChooseLocation" ?disabled=${isSent}>
    ${icon(place?.CustomerID ? 'store' : 'pin', 'lead')}
    <span class="name">${place ? nameOfPlace(screen, place) : screen.text(texts.where)}</span>
    ${isSent ? nothing : icon('next', 'end')}
    ${more || isSent ? html`<span class="meta">${more}${isSent ? state(screen, saved!) : nothing}</span>` : nothing}
  </button>`;
}
