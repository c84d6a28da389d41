/**
 * The picture registry: every picture that the app has taken, with its way to the company. A picture's file is
 * `images/<id>`, its thumbnail the same name followed by "_".
 */
import type { App } from '../../app.ts';
import { dayNumber } from '../../base/dates.ts';
import { isShown } from './shownPictures.ts';

export const TO_UPLOAD = 1;
export const UPLOADED = 2;
export const TO_DELETE = 3;
export type ImageState = typeof TO_UPLOAD | typeof UPLOADED | typeof TO_DELETE;

interface Entry {
  s: ImageState;
  /** The day as yyyyMMdd. */
  d: number;
  /** The picture type, sent with the upload. */
  t: number;
  /** Why the company has not taken it, as a message key; empty where nobody knows. It is sent again with the next synchronisation. */
  r?: string;
}

/** A picture that the company has not taken. */
export interface RefusedPicture {
  id: string;
  reason: string;
}

export class Images {
  #app: App;
  #images: Record<string, Entry>;

  constructor(app: App) {
    this.#app = app;
    this.#images = app.data.settings.getObjectSetting('Images', {});
  }

  addImage(pictureId: string, pictureType: number): void {
    this.#images[pictureId] = { s: TO_UPLOAD, d: this.#today(), t: pictureType };
    this.#save();
  }

  getImageStatus(pictureId: string): ImageState | undefined {
    return this.#images[pictureId]?.s;
  }

  /** The day stays that of the picture: an uploaded one is kept until the next day. */
  setImageStatus(pictureId: string, state: ImageState): void {
    const image = this.#images[pictureId];
    if (!image) return;
    image.s = state;
    this.#save();
  }

  getImages(state: ImageState): string[] {
    return Object.keys(this.#images).filter((id) => this.#images[id]?.s === state);
  }

  /** The pictures that the company does not have yet. */
  get waiting(): string[] {
    return this.getImages(TO_UPLOAD);
  }

  /** Those that go out now. What unsaved work shows waits for its save: nobody gets what is given up. */
  async readyToSend(): Promise<readonly string[]> {
    const { core, data } = this.#app;
    // What was not taken before must not keep the others waiting.
    const waiting = this.waiting.toSorted((a, b) => Number(this.#isRefused(a)) - Number(this.#isRefused(b)));
    const unsaved = new Set(core.screens.runtime.remembered(waiting));
    if (unsaved.size === 0) return waiting;
    await data.transaction(async (tx) => {
      for (const id of unsaved) if (await isShown(tx, id)) unsaved.delete(id);
    });
    return waiting.filter((id) => !unsaved.has(id));
  }

  #isRefused(pictureId: string): boolean {
    return this.#images[pictureId]?.r !== undefined;
  }
  get refused(): RefusedPicture[] {
    return this.waiting
      .filter((id) => this.#isRefused(id))
      .map((id) => ({ id, reason: this.#images[id]!.r! }));
  }
  /** The company has not taken it. True where it is the first time. */
  noteRefused(pictureId: string, reason: string): boolean {
    const image = this.#images[pictureId];
    if (!image) return false;
    const isFirst = image.r === undefined;
    image.r = reason;
    this.#save();
    return isFirst;
  }

  /** The company has it. One that was dropped meanwhile stays dropped. */
  noteUploaded(pictureId: string): void {
    delete this.#images[pictureId]?.r;
    if (this.getImageStatus(pictureId) === TO_UPLOAD) this.setImageStatus(pictureId, UPLOADED);
  }

  /** Forgets a picture whose file is gone: nobody waits for it any more. */
  forget(pictureId: string): void {
    this.setImageStatus(pictureId, TO_DELETE);
  }

  getImageType(pictureId: string): number | undefined {
    return this.#images[pictureId]?.t;
  }

  /** Deletes the files that are no longer needed: dropped, uploaded before today, or unknown to the registry. */
  async deleteImages(): Promise<{ ok: true } | { ok: false; message: string }> {
    const { files } = this.#app.platform.storage;
    const today = this.#today();
    const isDone = ({ s, d }: Entry): boolean => s === TO_DELETE || (s === UPLOADED && d < today);
    const isStray = (name: string): boolean =>
      !(name in this.#images) && !(name.replace(/_$/, '') in this.#images);
    try {
      const strays = (await files.list('images')).filter(isStray);
      for (const id of Object.keys(this.#images).filter((id) => isDone(this.#images[id]!))) {
        await files.delete(`images/${id}`);
        await files.delete(`images/${id}_`);
        delete this.#images[id];
        this.#save();
      }
      // A picture that was being taken in the meantime is one no more.
      for (const name of strays) if (isStray(name)) await files.delete(`images/${name}`);
      return { ok: true };
    } catch (error) {
      return { ok: false, message: error instanceof Error ? error.message : String(error) };
    }
  }

  #today(): number {
    return dayNumber(this.#app.core.getDate());
  }

  #save(): void {
    this.#app.core.settings.setLater('Images', () => JSON.stringify(this.#images));
  }
}
