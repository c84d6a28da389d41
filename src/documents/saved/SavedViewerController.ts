/**
 * One saved document, as its paper says it. Nothing of it is changed here, but it can be printed, its pictures looked at, and what the company
 * does not have yet is opened where it was made. Most viewers are no more than a `savedViewer`; those with keys of their own extend this.
 */
import type { Gallery } from '../../core/images/album.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { ScreenConfig } from '../../core/screens/screen.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { HeldDocument } from '../../printing/heldDocuments.ts';
import type { PrintData } from '../../printing/printData.ts';
import { readShownPictures, showPictures, type VoucherPicture } from '../pictures.ts';
import { correct } from './corrections.ts';
import { type OpenedDocument, openDocument } from './OpenedDocument.ts';
import { type Gate, printThroughGate } from './printGate.ts';
import {
  CANCELLED,
  kindOf,
  readSavedDocument,
  type SavedDocument,
  type SavedKind,
  titleOfSaved,
  UPLOADED,
} from './savedKind.ts';

/** What the viewer shows, wherever it comes from. */
export interface Read {
  document: SavedDocument;
  /** That of the device, if nothing else is said. */
  paper?: PrintData;
  /** The device does not have it: the company has told it, and nobody prints it here. */
  isTold?: boolean;
  /** Nor this one, but the company has said all that its paper needs. */
  held?: HeldDocument | undefined;
  /** Its paper is a delivery note. */
  isNote?: boolean;
}

export abstract class SavedViewerController<Config extends object> extends ScreenController<Config> {
  /** What can be opened in it. */
  abstract readonly kinds: readonly SavedKind[];
  /** Which document it is opened with. */
  abstract named(config: Config): DocumentName;
  /** The rules by which it is printed. */
  readonly gate: Gate = 'row';
  /** It can be sent at once: the log of the company's engineers knows that upload by this name. */
  readonly sentAs?: string;
  opened!: OpenedDocument;
  #read!: Read;
  pictures: readonly VoucherPicture[] = [];

  get isTold(): boolean {
    return this.#read.isTold === true;
  }

  async initPanel(): Promise<unknown> {
    return (await this.#load()) ? undefined : this.refuse('NoVouchers');
  }

  /** Read anew after a change of it, or another one in its place: whoever opens that need not have closed this. */
  async refreshPanel(config: Config & ScreenConfig): Promise<void> {
    const before = this.config;
    if (config !== before && this.named(config).VouNumber) {
      for (let left = this.containerList.length; left > 0; left--) await this.closePage();
      this.config = config;
    }
    if (await this.#load()) return;
    this.config = before;
    await this.core.showMessage('NoVouchers');
  }

  async onPanelChange(): Promise<void> {
    await this.#load();
  }

  /** The saved document. What is opened with another source reads that. */
  protected async read(): Promise<Read | undefined> {
    const document = await this.readDocument();
    return document && { document };
  }

  readonly readDocument = async (): Promise<SavedDocument | undefined> => {
    const document = await this.data.transaction((tx) => this.#find(tx));
    if (document) correct(this.app, [document]);
    return document;
  };

  async #find(tx: Transaction): Promise<SavedDocument | undefined> {
    for (const kind of this.kinds) {
      const document = await readSavedDocument(tx, kind, this.named(this.config));
      if (document) return document;
    }
    return undefined;
  }

  async #load(): Promise<boolean> {
    const read = await this.read();
    // What the company tells may have another code.
    const kind = read && (kindOf(this.kinds, read.document) ?? this.kinds[0]);
    const opened = kind && (await openDocument(this, kind, read.document, read.paper));
    if (!opened) return false;
    // What is searched for still stands in the title bar.
    opened.typed = this.opened?.typed ?? '';
    this.opened = opened;
    this.#read = read;
    const { VoucherNumber, VoucherType } = read.document;
    this.pictures = await this.data.transaction((tx) =>
      readShownPictures(this.app, tx, VoucherType, VoucherNumber),
    );
    this.changeLanguage();
    return true;
  }

  changeLanguage(): void {
    const { document } = this.opened;
    const title = titleOfSaved(this, document);
    this.titlebar = { ...this.definition.titlebar, title, subtitle: document.VoucherNumber };
    this.opened.show();
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  geTitlebarSearchData(text: string): void {
    this.opened.search(text);
  }

  readBarcode(code: string): Promise<void> {
    return this.opened.scan(code);
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  get isSent(): boolean {
    return this.opened.document._IsUploaded === UPLOADED;
  }

  /** It still stands, and is one of this device. */
  get isOpen(): boolean {
    return !this.isTold && !this.#read.held && this.opened.document.StatusID !== CANCELLED;
  }

  get canEdit(): boolean {
    return this.isOpen && this.opened.kind.edit !== undefined;
  }

  get canSend(): boolean {
    return this.isOpen && this.sentAs !== undefined && !this.isSent;
  }

  async onViewerLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'Print') await this.print();
    else if (key === 'Send') await this.#send();
    else if (key === 'Edit') await this.#edit();
    else if (key === 'AttachImage') await this.showPictures();
  }

  /** With everything else that waits, also what the company has refused before. */
  async #send(): Promise<void> {
    const { core, sync } = this;
    if (this.isSent) return core.showMessage('VoucherIsUploaded');
    const sent = await sync.retryRefused();
    await this.refreshPanel(this.config);
    if (sent.ok) core.tell('finishUpload');
    else await sync.explain(sent, { name: this.sentAs! });
  }

  async #edit(): Promise<void> {
    const { core, tolka } = this;
    const { document, kind } = this.opened;
    if (this.isSent) return core.showMessage('VoucherIsUploaded');
    if (!(await tolka.getVouPri(document.VoucherCode, tolka.VouPrivilegEdit)))
      return core.showMessage('NoPrivilegeToAccess');
    await kind.edit?.(this, document);
  }

  protected async print(): Promise<void> {
    const { app, core, gate, isTold, opened, readDocument } = this;
    const { document } = opened;
    if (isTold || document.StatusID === CANCELLED) return core.showMessage('printNotAllowed');
    const { held, isNote = false } = this.#read;
    const { isPrintedAtOnce: isAtOnce } = opened.kind;
    await printThroughGate(app, document, { gate, read: readDocument, held, isAtOnce, isNote });
  }

  protected async showPictures(): Promise<Gallery | undefined> {
    return showPictures(this.app, this.pictures, this.opened.document.CustomerID);
  }
}
