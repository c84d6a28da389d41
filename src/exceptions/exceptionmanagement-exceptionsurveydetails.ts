/**
 * The shelves of a shop as somebody has found them who went there because of an exception: how they should be, and how they were before and after
 * his work. The company has the pictures; they are on this device while they are looked at.
 */
import { html, type TemplateResult } from 'lit';
import { bytesOfBase64 } from '../base/encodings.ts';
import { namesOf } from '../base/names.ts';
import { messages, texts } from '../base/translations.ts';
import { PictureKind, showAlbum } from '../core/images/album.ts';
import { ScreenController } from '../core/screens/ScreenController.ts';
import { screen } from '../core/screens/screen.ts';
import { attempt, tellWhy } from '../data/outcomes.ts';
import { asRows } from '../data/sync/asRows.ts';
import { inLanguages, int, type Row, type Table, text } from '../data/tables/table.ts';
import { list, type RecordTap } from '../kit/list.ts';
import { blank } from '../kit/parts.ts';
import { marked, searchBy } from '../kit/search.ts';

/**
 * The {0} in the two chip labels is filled with the number of pictures, so a shelf without any
 * shows 0.
 */
const words = texts({
  title: ['Shelves', 'الرفوف', 'Rayons'],
  plan: ['Plan {0}', 'المخطط {0}', 'Plan {0}'],
  beforeAfter: ['Before and after {0}', 'قبل وبعد {0}', 'Avant et après {0}'],
  none: ['No shelves in this report', 'لا توجد رفوف في هذا التقرير', 'Aucun rayon dans ce rapport'],
});

messages({
  NoPlanograms: [
    'There is no plan for this shelf',
    'لا يوجد مخطط لهذا الرف',
    "Il n'y a pas de plan pour ce rayon",
  ],
  NoBAImages: [
    'Nobody has taken pictures of this shelf',
    'لم يلتقط أحد صورًا لهذا الرف',
    "Personne n'a photographié ce rayon",
  ],
});

/**
 * The customer may be null; the album is then opened without one.
 */
const location = { LocationID: int, ...inLanguages('LocationDesc'), CustomerID: int.null };
const takenAt = {
  LocationID: int,
  PictureID: text,
  PictureTakeTime: text,
  PictureNotes: text.null,
  PictureRankID: int.null,
  /** The file, in Base64. */
  PictureContent: text,
};
type Location = Row<Table<typeof location>>;
type LocationPicture = Row<Table<typeof takenAt>>;

/** The pictures by the keys that show them. */
const PICTURES = { Planogram: 'NoPlanograms', BeforeAfter: 'NoBAImages' } as const;
/**
 * One key does three jobs: it names the chip that is tapped, the list of pictures behind it and
 * the message for when that list is empty.
 */
type PicturesKey = keyof typeof PICTURES;

const locationSearch = searchBy<Location>((one) => namesOf(one, 'LocationDesc'));

/**
 * Asks the company once, when the panel opens, and keeps shelves and pictures in memory. The view
 * reads them through locations and picturesOf; a tap on a chip puts the pictures into files for as
 * long as the album needs them.
 */
export class ExceptionSurveyDetailsController extends ScreenController<{ MSReportID: number }> {
  search = '';
  #locations: readonly Location[] = [];
  #pictures: Record<PicturesKey, readonly LocationPicture[]> = { Planogram: [], BeforeAfter: [] };

  /**
   * A failed request is told to the user and the screen is refused, so the view has no half-filled
   * state to deal with.
   */
  async initPanel({ MSReportID }: { MSReportID: number }) {
    const asked = await this.sync.request<Record<'data' | 'data1' | 'data2', unknown>>(
      'GetExceptionSurveyLocations',
      { msReportID: MSReportID },
      { standard: ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] },
    );
    if (!asked.ok) {
      void tellWhy(this.core, asked);
      return this.refuse();
    }
    // The reply has three lists: the shelves, the pictures of the plan, and those from before and
    // after the work. The last two have the same columns and are tied to a shelf by LocationID.
    const { data, data1, data2 } = asked.reply;
    const pictures = (rows: unknown) => asRows({ columns: takenAt }, rows, ['LocationID', 'PictureID']);
    this.#locations = asRows({ columns: location }, data, ['LocationID']);
    this.#pictures = { Planogram: pictures(data1), BeforeAfter: pictures(data2) };
    return undefined;
  }

  /**
   * Filters anew at each reading and leaves the full list untouched, so a changed search does not
   * need another request.
   */
  get locations(): readonly Location[] {
    return locationSearch(this.search)(this.#locations);
  }
  /**
   * Serves both the number on a chip and the tap on it, so the number is that of the pictures
   * which open.
   */
  picturesOf({ LocationID }: Location, key: PicturesKey): readonly LocationPicture[] {
    return this.#pictures[key].filter((one) => one.LocationID === LocationID);
  }

  geTitlebarSearchData(text: string): void {
    this.search = text;
  }

  async onLocationsListItemTap({ key, record }: RecordTap<Location>): Promise<void> {
    // A tap on the row outside the two chips has another key and does nothing.
    if (!(key in PICTURES)) return;
    const pictures = this.picturesOf(record, key as PicturesKey);
    // Leaves before any file is written: an empty album would tell less than the message for this
    // kind of picture.
    if (pictures.length === 0) return this.core.showMessage(PICTURES[key as PicturesKey]);
    const { files } = this.app.platform.storage;
    // Those that were taken on this device it has already, and the company may not.
    const foreign = pictures.filter(({ PictureID }) => !this.core.images.getImageStatus(PictureID));
    // The content came as Base64 in the reply. It is written under the id of the picture, before
    // the album opens, because the album gets only ids and no content.
    for (const { PictureContent, PictureID } of foreign)
      await attempt(() => files.write(`images/${PictureID}`, bytesOfBase64(PictureContent)));
    // The pictures follow the entry of their group in one flat array. That entry comes first, with
    // both of its own lists empty.
    await showAlbum(this.app, {
      kind: PictureKind.exceptionSurvey,
      CustomerID: record.CustomerID ?? undefined,
      canEdit: 1,
      pictures: [
        { PictureGroupIndex: 0, BeforePicList: [], AfterPicList: [] },
        ...pictures.map(({ PictureID, PictureNotes, PictureRankID, PictureTakeTime }) => ({
          PictureID,
          PictureNotes,
          PictureRankID,
          PictureTakeTime,
          IsSelected: 0 as const,
          _IsAttachment: 0 as const,
        })),
      ],
    });
    // Runs only after showAlbum has resolved. Only the files written above are deleted: a picture
    // that this device already knew may still have to be uploaded, and its file must stay.
    for (const { PictureID } of foreign) await attempt(() => files.delete(`images/${PictureID}`));
  }
}

/**
 * An empty list has two meanings: the search found nothing, or the report has no shelves.
 */
function surveyDetailsView(screen: ExceptionSurveyDetailsController): TemplateResult {
  const { locations, search } = screen;
  // Draws one chip. Its key is what onLocationsListItemTap gets back and looks up in PICTURES.
  const key = (of: Location, name: PicturesKey, text: keyof typeof words) =>
    html`<button class="chip" key=${name}>${screen.text(words[text], screen.picturesOf(of, name).length)}</button>`;
  return html`<div class="body">
    ${list({
      rows: locations,
      key: ({ LocationID }) => LocationID,
      row: (one) => html`<div class="row">
        <span class="name">${marked(screen.lan(one, 'LocationDesc'), search)}</span>
        <div class="chips">${key(one, 'Planogram', 'plan')}${key(one, 'BeforeAfter', 'beforeAfter')}</div>
      </div>`,
      tap: screen.onLocationsListItemTap,
      blank: search ? blank('search', screen.text('nothingFound')) : blank('list', screen.text(words.none)),
    })}
  </div>`;
}

declare global {
  interface Screens {
    'exceptionmanagement-exceptionsurveydetails': ExceptionSurveyDetailsController;
  }
}

export default screen({
  type: 'exceptionsurveydetails',
  controller: ExceptionSurveyDetailsController,
  view: surveyDetailsView,
  titlebar: { title: words.title, option2: 'titlebarSearch' },
});
