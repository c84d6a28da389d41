/**
 * The pictures of one matter, side by side: taken, looked at, ranked, annotated and deleted.
 *
 *   readonly grid = new PictureGrid<RefillPicture>(this, {
 *     pictures: () => this.group.pictures,
 *     change: (pictures) => this.setPictures(pictures),
 *     make: (PictureID) => ({ ...this.grid.newPicture(PictureID), PictureActionID: 1 }),
 *     imageType: () => PictureKind.location,
 *     ranks: () => this.ranks, // with them each picture has a rank and a note
 *     most: () => this.tolka.getSetting('MaximumNumberOfMerchandisingPictures', 1),
 *   });
 *
 *   html`<div class="body">${this.grid.tiles()}</div> <div class="foot"><div class="acts">${this.grid.keys()} …</div></div>`
 *
 * Where a picture stands for more, such as an album by its first one, `open` says what a tap does, and `tiles` takes what is said below it.
 *
 * A deleted picture is gone from the list, and its file with it, unless `isSaved` says that a document shows it: then it waits for the save that
 * leaves it out. Whoever gives up what he has not saved calls `giveUp`, or the company would get pictures that belong to nothing.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { ref } from 'lit/directives/ref.js';
import { toTolkaString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { TO_DELETE } from '../../core/images/Images.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { TakenPicture } from '../../data/device/cameraPictures.ts';
import type { PictureRank } from '../../data/tables/locations.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import { bringIntoView } from '../../kit/scroll.ts';
import texts from './texts.ts';

export interface GridPicture {
  /** Its file is `images/<PictureID>`. */
  PictureID: string;
  PictureNotes?: string | null;
  PictureRankID?: number | null;
  /** Its stars; 0 without any. */
  PictureRate?: number;
  /** The user's name of a file that is no picture. */
  fileName?: string;
}

const MOST_STARS = 5;

interface PictureGridConfig<One extends GridPicture> {
  pictures: () => readonly One[];
  /** Takes the pictures as they are now. */
  change: (pictures: readonly One[]) => unknown;
  /** Without these two none are taken. */
  make?: (PictureID: string, fileName?: string) => One;
  /** The kind under which the company gets them. */
  imageType?: () => number;
  ranks?: () => readonly PictureRank[];
  /** They are large, and one tap gives them stars. Their rank stays what it is at first. */
  isRated?: true;
  /** So many may be taken, and what is said to one more. */
  most?: () => number | undefined;
  tooMany?: () => string;
  /** Whether there are so many; else those of the grid count. */
  count?: () => number;
  canChange?: () => boolean;
  /** Whether one of them has to stay. */
  isLocked?: (one: One) => boolean;
  /** Whether a saved document shows it. */
  isSaved?: (one: One) => boolean;
  /** Files of any kind are chosen in place of taking pictures. */
  choosesFiles?: () => boolean;
  /** The key that takes one; "capture" unless said otherwise. */
  takeKey?: string;
  /** What it says before there are any. */
  takeText?: Text;
  /** What a tap does in place of showing the picture alone. */
  open?: (one: One) => unknown;
  /** What is asked before some are deleted, where that is more than these pictures. */
  question?: (dropped: readonly One[]) => readonly [message: string, ...params: unknown[]];
}

export class PictureGrid<One extends GridPicture> {
  readonly #screen: ScreenController;
  readonly #config: PictureGridConfig<One>;
  #selected = new Set<string>();
  /** The picture that was taken, annotated or looked at last, and what brings it into view: once, wherever the user scrolls then. */
  #last: { PictureID: string; show: (element?: Element) => void } | undefined;

  constructor(screen: ScreenController, config: PictureGridConfig<One>) {
    this.#screen = screen;
    this.#config = config;
  }

  get pictures(): readonly One[] {
    return this.#config.pictures();
  }
  get selected(): readonly One[] {
    return this.pictures.filter(({ PictureID }) => this.#selected.has(PictureID));
  }
  get selectedItemsCount(): number {
    return this.selected.length;
  }
  get #takeKey(): string {
    return this.#config.takeKey ?? 'capture';
  }
  get #choosesFiles(): boolean {
    return this.#config.choosesFiles?.() ?? false;
  }
  get #canChange(): boolean {
    return this.#config.canChange?.() ?? true;
  }
  #canDelete(one: One): boolean {
    return this.#canChange && !this.#config.isLocked?.(one);
  }
  get #deletable(): readonly One[] {
    return this.pictures.filter((one) => this.#canDelete(one));
  }

  /** What each picture with a rank and a note begins with. */
  newPicture(PictureID: string) {
    const { core, tolka } = this.#screen;
    const ranks = this.#config.ranks?.() ?? [];
    const usual = tolka.getSetting('DefaultRankingScheme', 0);
    const rank = ranks.find(({ PictureRankID }) => PictureRankID === usual) ?? ranks[0];
    return {
      PictureID,
      PictureTakeTime: toTolkaString(core.getDate()),
      PictureNotes: null as string | null,
      PictureRankID: rank?.PictureRankID ?? 0,
    };
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  onPicturesTap = async ({ element, key }: KeyTap): Promise<void> => {
    const [place, what, stars] = key.split('_');
    const tapped = this.pictures[Number(place)];
    if (!key || !tapped) return;
    if (what === 'rank') await this.#askRank(tapped, element);
    else if (what === 'note') await this.#askNote(tapped);
    else if (what === 'Rate') await this.#rate(tapped, Number(stars));
    else if (what || this.selectedItemsCount > 0) this.#toggle(tapped);
    else if (this.#config.open) await this.#config.open(tapped);
    else await this.#open(tapped);
  };

  onPicturesTapHold = ({ key }: KeyTap): void => {
    const held = this.pictures[Number.parseInt(key, 10)];
    if (held && this.selectedItemsCount === 0) this.#toggle(held);
  };

  /** False when the key is none of its own. */
  async tap({ key }: Pick<KeyTap, 'key'>): Promise<boolean> {
    if (key === this.#takeKey) await this.take();
    else if (key === 'delete') await this.#deleteSelected();
    else if (key === 'All') this.#selectAll();
    else return false;
    return true;
  }

  #toggle(one: One): void {
    if (!this.#selected.delete(one.PictureID) && this.#canDelete(one)) this.#selected.add(one.PictureID);
  }

  /** All of them, or none any more. The key stands below them: nothing moves under a finger that goes on selecting. */
  #selectAll(): void {
    this.#selected = new Set(this.#isAllSelected ? [] : this.#deletable.map(({ PictureID }) => PictureID));
  }
  get #isAllSelected(): boolean {
    return this.selectedItemsCount === this.#deletable.length;
  }

  #bring({ PictureID }: One): void {
    this.#last = { PictureID, show: (element) => bringIntoView(element) };
  }

  async take(): Promise<void> {
    const { core, device } = this.#screen;
    const { change, count, imageType, make, most, tooMany } = this.#config;
    if (!make || !imageType) return;
    const limit = most?.();
    if (limit !== undefined && (count?.() ?? this.pictures.length) >= limit)
      return core.showMessage(tooMany?.() ?? 'exceededMaximumAllowed', [limit]);
    const add = async (taken: TakenPicture): Promise<void> => {
      if (!taken.ok) return core.showMessage(taken.message);
      const one = make(taken.pictureId, taken.fileName);
      this.#bring(one);
      await change([...this.pictures, one]);
      // It could not be saved.
      if (!this.pictures.some(({ PictureID }) => PictureID === one.PictureID)) this.#drop([one]);
    };
    const taken = await device.getCameraPicture({
      imageType: imageType(),
      _IsAttachment: this.#choosesFiles ? 1 : 0,
      // Where they are counted, each is taken by itself.
      each: limit === undefined ? add : undefined,
    });
    if (taken) await add(taken);
  }

  /** The files of pictures that no document shows. */
  #drop(pictures: readonly One[]): void {
    for (const { PictureID } of pictures) this.#screen.core.images.setImageStatus(PictureID, TO_DELETE);
  }
  /** What was taken here is not saved after all. */
  giveUp(): void {
    this.#drop(this.pictures.filter((one) => !this.#config.isSaved?.(one)));
  }

  async #deleteSelected(): Promise<void> {
    const { core } = this.#screen;
    const { selected } = this;
    if (selected.length === 0) return core.showMessage('SelectPicturesFirst');
    const [message, ...params] = this.#config.question?.(selected) ?? [
      this.#choosesFiles ? 'DeleteSelectedFiles' : 'DeleteSelctedPictures',
      selected.length,
    ];
    if (await core.showConfirmMessage(message, params)) await this.#delete(selected);
  }

  async #delete(dropped: readonly One[]): Promise<void> {
    const { change, isSaved } = this.#config;
    this.#drop(dropped.filter((one) => !isSaved?.(one)));
    this.#selected.clear();
    await change(this.pictures.filter((one) => !dropped.includes(one)));
  }

  async #askRank(one: One, anchor: Element | undefined): Promise<void> {
    const { core } = this.#screen;
    const chosen = await core.showMenuList({
      anchor,
      rows: [...(this.#config.ranks?.() ?? [])],
      title: this.#screen.text(texts.rank),
      value: one.PictureRankID ?? undefined,
      valueField: 'PictureRankID',
      displayField: 'PictureRankName',
    });
    if (chosen) await this.#put(one, { PictureRankID: chosen.PictureRankID });
  }

  async #askNote(one: One): Promise<void> {
    const { tolka } = this.#screen;
    const answer = await tolka.showMoreInfo({ labelTitle: texts.note, Notes: one.PictureNotes ?? '' });
    if (!answer) return;
    this.#bring(one);
    await this.#put(one, { PictureNotes: answer.Notes || null });
  }

  /** The stars that it has are taken back by the same tap. */
  #rate(one: One, stars: number): unknown {
    return this.#put(one, { PictureRate: one.PictureRate === stars ? 0 : stars });
  }

  #put(one: One, changed: Partial<GridPicture>): unknown {
    return this.#config.change(
      this.pictures.map((other) => (other === one ? { ...one, ...changed } : other)),
    );
  }

  async #open(one: One): Promise<void> {
    if (one.fileName) return this.#openFile(one);
    const pictures = this.pictures.filter(({ fileName }) => !fileName);
    await this.#screen.core.addPanelModal('core-fullimage', {
      PictureList: pictures,
      LocationRecord: pictures.indexOf(one),
      fieldName: 'PictureID',
      mediaType: -1,
      HideDelete: !this.#canChange,
      configCallback: (what, _, shown) => {
        const seen = this.pictures.find((one) => one.PictureID === (shown as One | undefined)?.PictureID);
        if (seen) this.#bring(seen);
        return what === 'delete' && seen ? this.#delete([seen]) : undefined;
      },
    });
  }

  async #openFile({ PictureID, fileName: name = '' }: One): Promise<void> {
    const { core, device } = this.#screen;
    const opened = await device.openFile({ fileName: `images/${PictureID}`, name });
    if (!opened.ok) await core.showMessage('FileNotOpened', [name]);
  }

  // View ------------------------------------------------------------------------------------------------------------

  tiles(caption?: (one: One) => TemplateResult): TemplateResult {
    const { pictures } = this;
    const last = this.#last;
    const screen = this.#screen;
    if (pictures.length === 0)
      return this.#choosesFiles
        ? blank('attach', screen.text(texts.noFiles))
        : blank('camera', screen.text(texts.none));
    return html`<ul class="photos ${this.#config.isRated ? 'large' : ''}" ${label({ tap: this.onPicturesTap, taphold: this.onPicturesTapHold })}>
      ${pictures.map(
        (one, index) => html`<li ${ref(last?.PictureID === one.PictureID ? last.show : undefined)}>
          ${
            one.fileName
              ? html`<button key=${index} class="file">${icon('attach')}<bdi>${one.fileName}</bdi></button>`
              : html`<button key=${index} aria-label=${screen.text(texts.picture, index + 1)}>
                  <img class="photo" alt="" ${picture(`images/${one.PictureID}`)} />
                </button>`
          }
          ${
            this.#canDelete(one)
              ? html`<button class="spot" key=${`${index}_mark`} aria-pressed=${this.#selected.has(one.PictureID)}
                  aria-label=${screen.text(texts.select, index + 1)}>${icon('check')}</button>`
              : nothing
          }
          ${caption?.(one) ?? (this.#config.ranks ? this.#about(one, index) : nothing)}
        </li>`,
      )}
    </ul>
    ${
      this.selectedItemsCount > 0 && pictures.length > 1
        ? html`<div class="pack chips" ${label({ tap: (tap: KeyTap) => this.tap(tap) })}>
            <button class="chip" key="All" aria-pressed=${this.#isAllSelected}>${screen.text(texts.all)}</button>
          </div>`
        : nothing
    }`;
  }

  /** Its rank and its note, which the same keys change. */
  #about(one: One, index: number): TemplateResult {
    const screen = this.#screen;
    const rank = this.#config.ranks!().find(({ PictureRankID }) => PictureRankID === one.PictureRankID);
    const key = (what: string, name: string, text: unknown) =>
      html`<button class="chip" key=${`${index}_${what}`} ?disabled=${!this.#canChange}
        aria-label=${`${screen.text(texts.picture, index + 1)}: ${name}`}>${text}</button>`;
    const rankName = rank ? screen.lan(rank, 'PictureRankName') : screen.text(texts.rank);
    // Where they are only looked at, nobody needs a key to what is not there.
    const hasRank = rank || (this.#canChange && this.#config.ranks!().length > 0);
    const grade = hasRank && !one.fileName ? key('rank', rankName, rankName) : nothing;
    return html`<div class="chips">
      ${this.#config.isRated ? this.#stars(one, index) : grade}
      ${
        one.PictureNotes || this.#canChange
          ? key('note', one.PictureNotes ?? screen.text(texts.note), one.PictureNotes || icon('edit'))
          : nothing
      }
    </div>`;
  }

  #stars({ PictureRate = 0 }: One, index: number): TemplateResult {
    const screen = this.#screen;
    const star = (_: unknown, before: number): TemplateResult => {
      const stars = before + 1;
      return html`<button key=${`${index}_Rate_${stars}`} class=${stars <= PictureRate ? 'on' : ''} ?disabled=${!this.#canChange}
        aria-pressed=${stars === PictureRate} aria-label=${screen.text(texts.stars, stars)}>${icon('star')}</button>`;
    };
    return html`<div class="stars" role="group" aria-label=${`${screen.text(texts.picture, index + 1)}: ${screen.text(texts.rank)}`}>
      ${Array.from({ length: MOST_STARS }, star)}
    </div>`;
  }

  /** For the foot: deleting what is selected, and taking one more. */
  keys(): TemplateResult | typeof nothing {
    if (!this.#canChange) return nothing;
    const isEmpty = this.pictures.length === 0;
    const screen = this.#screen;
    const isFile = this.#choosesFiles;
    const take = screen.text(this.#config.takeText ?? (isFile ? texts.choose : texts.take));
    const takeAnother = screen.text(isFile ? texts.chooseAnother : texts.takeAnother);
    return html`
      ${
        isEmpty
          ? nothing
          : html`<button class="btn" key="delete" aria-label=${screen.text(texts.delete)}>${icon('delete')}</button>`
      }
      <button class="btn ${isEmpty ? 'main' : ''}" key=${this.#takeKey}
        aria-label=${isEmpty ? take : takeAnother}>${icon(isFile ? 'attach' : 'camera')}${isEmpty ? take : nothing}</button>`;
  }
}
