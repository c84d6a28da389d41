/**
 * Shows a picture of the device by the name of its file, which has no address of its own:
 *
 *   html`<img class="photo" alt="" ${picture(`images/${PictureID}`)} />`
 *   html`<img class="photo" alt="" ${picture(screen.utils.getImageURL(customer, 'CustomerThumbnail', PictureOf.customer, customer.CustomerID))} />`
 *
 * What follows a question mark is no part of the name: it tells when the file was last replaced. A picture that has no file
 * yet is given itself. An element without a picture gets the class "none".
 */
import { noChange } from 'lit';
import { AsyncDirective, directive } from 'lit/async-directive.js';
import type { ElementPart } from 'lit/directive.js';

/** What a picture asks of the screen that it belongs to. */
export interface PictureHost {
  readFile(fileName: string): Promise<Uint8Array<ArrayBuffer> | undefined>;
}

class PictureDirective extends AsyncDirective {
  #element!: HTMLImageElement;
  #host!: PictureHost;
  #source: string | Blob | undefined;
  /** The address that the browser gives to the file for as long as it is shown. */
  #address: string | undefined;

  render(_source: string | Blob): unknown {
    return noChange;
  }

  override update({ element, options }: ElementPart, [source]: [string | Blob]): unknown {
    this.#element = element as HTMLImageElement;
    this.#host = options?.host as PictureHost;
    if (source !== this.#source) {
      this.#source = source;
      void this.#show();
    }
    return noChange;
  }

  /** A row that now stands for another record must not show the picture of the one before. */
  async #show(): Promise<void> {
    this.#release();
    const source = this.#source!;
    const content = source instanceof Blob ? source : await this.#read(source);
    if (source !== this.#source || !this.isConnected || this.#address) return;
    this.#element.classList.toggle('none', !content);
    if (!content) return;
    this.#address = URL.createObjectURL(content);
    this.#element.src = this.#address;
  }

  async #read(name: string): Promise<Blob | undefined> {
    const content = name && (await this.#host.readFile(name.split('?', 1)[0]!));
    return content ? new Blob([content]) : undefined;
  }

  #release(): void {
    if (this.#address) URL.revokeObjectURL(this.#address);
    this.#address = undefined;
    this.#element.removeAttribute('src');
  }

  override disconnected(): void {
    this.#release();
  }

  override reconnected(): void {
    void this.#show();
  }
}

export const picture = directive(PictureDirective);
