/**
 * One saved document, as its paper says it. Nothing of it is changed here, but it can be printed, sent at once, and its pictures looked at.
 *
 *   class ViewReceiptController extends SavedViewerController<ViewReceiptConfig> {
 *     readonly kind = receipts;
 *     named = ({ ReceiptNumber, ReceiptType }: ViewReceiptConfig) => ({ VouTypeID: ReceiptType, VouNumber: ReceiptNumber });
 *   }
 */
import { type Gallery, PictureKind, showAlbum } from '../../core/images/album.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { sql } from '../../data/sql.ts';
import type { VoucherPictureData } from '../../data/tables/visits.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import type { PrintData, PrintRow } from '../../printing/printData.ts';
import { albumOf, type VoucherPicture } from '../pictures.ts';
import { OpenedDocument } from './OpenedDocument.ts';
import type { PaperLook } from './paperLook.ts';
import { type Gate, printThroughGate } from './printGate.ts';
import { CANCELLED, readSavedDocument, type SavedDocument, type SavedKind, UPLOADED } from './savedKind.ts';

/** What the viewer shows, wherever it comes from. */
export interface Read {
  document: SavedDocument;
  paper: PrintData;
  /** The device does not have it: the company has told it, and nobody prints it here. */
  isTold?: boolean;
}

const PICTURES = sql<VoucherPictureData, [type: number, number: string]>`
  SELECT * FROM bfruVoucherPicturesData WHERE VoucherTypeID = ? AND VoucherNumber = ? ORDER BY Id`;

export abstract class SavedViewerController<Config extends object> extends ScreenController<Config> {
  abstract readonly kind: SavedKind;
  /** Which document it is opened with. */
  abstract named(config: Config): DocumentName;
  /** The rules by which it is printed. */
  readonly gate: Gate = 'row';
  opened!: OpenedDocument;
  pictures: readonly VoucherPicture[] = [];
  isTold = false;

  async initPanel(): Promise<unknown> {
    return (await this.#load()) ? undefined : this.refuse('NoVouchers');
  }

  /** Read anew after a change of it. */
  refreshPanel(): Promise<unknown> {
    return this.#load();
  }

  async onPanelChange(event: string): Promise<void> {
    if (event === 'voucherSaved') await this.#load();
  }

  /** The saved document. What is opened with another source reads that. */
  protected async read(): Promise<Read | undefined> {
    const document = await this.readDocument();
    if (!document) return undefined;
    const { IsDeliveryNote, VoucherCode, VoucherNumber, VoucherType } = document;
    const record = { VoucherCode, VoucherNumber, VoucherType, IsDeliveryNote };
    const paper = await this.app.printing.read(record);
    return paper && { document, paper };
  }

  readonly readDocument = (): Promise<SavedDocument | undefined> =>
    this.data.transaction((tx) => readSavedDocument(tx, this.kind, this.named(this.config)));

  async #load(): Promise<boolean> {
    const { VouNumber, VouTypeID } = this.named(this.config);
    const read = await this.read();
    const look = read && this.lookOf(read.document);
    if (!look || !read.paper[look.parts[0].list]?.length) return false;
    this.opened = new OpenedDocument(this, read.document, look, read.paper);
    this.isTold = read.isTold === true;
    const rows = await this.data.transaction((tx) => tx.getData(PICTURES, VouTypeID, VouNumber));
    this.pictures = rows.map(({ FileName, IsAttachment, ...picture }) => ({
      ...picture,
      IsSelected: 0,
      _IsAttachment: IsAttachment ? 1 : 0,
      ...(FileName && { fileName: FileName }),
    }));
    this.changeLanguage();
    return true;
  }

  protected lookOf(document: SavedDocument): PaperLook | undefined {
    const { look } = this.kind;
    return typeof look === 'function' ? look(document) : look;
  }

  changeLanguage(): void {
    const { document } = this.opened;
    const title = this.lan(document, 'VouTypeName');
    this.titlebar = { ...this.definition.titlebar, title, subtitle: document.VoucherNumber };
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  geTitlebarSearchData(text: string): void {
    this.opened.search(text);
  }

  onPaperLabelTap = async ({ key, element }: KeyTap): Promise<void> => {
    const { opened } = this;
    const [name, value = ''] = key.split('_');
    if (key === 'OrderBy') {
      await opened.order?.ask(element);
      opened.show();
    } else if (name === 'part') opened.turnTo(opened.look.parts[Number(value)]!);
    else if (name === 'choice') opened.choose(value);
  };

  onPaperLineTap = ({ record }: RecordTap<PrintRow>): void => this.opened.toggle(record);

  // Keys ------------------------------------------------------------------------------------------------------------

  get isSent(): boolean {
    return this.opened.document._IsUploaded === UPLOADED;
  }

  async onViewerLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'Print') await this.print();
    else if (key === 'AttachImage') await this.showPictures();
  }

  protected async print(): Promise<void> {
    const { app, core, gate, opened, readDocument } = this;
    const { document } = opened;
    if (this.isTold || document.StatusID === CANCELLED) return core.showMessage('printNotAllowed');
    await printThroughGate(app, document, { gate, read: readDocument });
  }

  /** They are only looked at. */
  protected async showPictures(): Promise<Gallery | undefined> {
    const CustomerID = this.opened.document.PartyID ?? undefined;
    const pictures = albumOf(this.pictures);
    return showAlbum(this.app, { kind: PictureKind.document, pictures, CustomerID, canEdit: 1 });
  }
}
