/** An order or a quotation that somebody looks at: he can change what is attached to it. */
import type { TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { leavePictures, PictureKind, showAlbum } from '../../core/images/album.ts';
import { albumOf, pictureRows, picturesIn } from '../../documents/pictures.ts';
import { type Read, SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import type { PrintRow } from '../../printing/printData.ts';
import { toldVoucher } from '../toldVoucher.ts';

const names = texts({ attach: ['Attach', 'إرفاق', 'Joindre'] });

export interface ViewOrderConfig {
  OrderType: number;
  OrderNumber: string;
  /** What the company has told of an order that this device does not have: its header and its lines. */
  LastOrderData?: PrintRow;
  LastOrderStore?: readonly PrintRow[];
}

/**
 * A subclass gives the kinds that may be opened; reading, naming and attaching are the same for
 * them all.
 */
export abstract class OrderViewer extends SavedViewerController<ViewOrderConfig> {
  override readonly sentAs = 'orders';

  /**
   * The pair also keys the picture rows, so showPictures deletes and inserts under the very name
   * that the document is opened by.
   */
  named({ OrderNumber, OrderType }: ViewOrderConfig) {
    return { VouTypeID: OrderType, VouNumber: OrderNumber };
  }

  /**
   * A header in the config decides where the order comes from: without one the base class reads
   * it, with one the config is the sole source.
   */
  protected override async read(): Promise<Read | undefined> {
    const { LastOrderData: header, LastOrderStore: lines = [] } = this.config;
    if (!header) return super.read();
    // A header without lines gives no document at all, and the base class is not asked instead.
    if (lines.length === 0) return undefined;
    const lists = ['OrderTakingHeader', 'OrderTakingDetail'] as const;
    return toldVoucher({ start: 'Order', word: 'OrderTaking', lists, header, lines });
  }

  /**
   * Asked twice: showPictures stops on it and orderView leaves out the button, so a gift order
   * gets neither.
   */
  get hasPictures(): boolean {
    return this.opened.document.VoucherCode !== 'GIFTORDER';
  }

  /** What the album answers takes the place of what was attached. */
  protected override async showPictures() {
    if (!this.hasPictures) return undefined;
    // Only an open document has its rows rewritten here; otherwise the album is left to the base
    // class.
    if (!this.isOpen) return super.showPictures();
    const { app, core, data } = this;
    const { PartyID: CustomerID } = this.opened.document;
    const before = albumOf(this.pictures);
    const album = { kind: PictureKind.document, pictures: before, _IsAttachment: 1 } as const;
    const now = await showAlbum(app, { ...album, CustomerID: CustomerID! });
    // Without an answer from the album the stored rows and the pictures field stay as they were.
    if (!now) return undefined;
    const name = this.named(this.config);
    const by = { HHUserID: core.getIntSetting('HHUserID', 0), CustomerID: CustomerID! };
    const pictures = picturesIn(now);
    try {
      // The album starts from what was attached and answers with the whole set. With a.pdf stored
      // and b.pdf added, both come back, so inserting without the delete would bring a.pdf a
      // second time. One transaction keeps the old rows if the insert fails.
      await data.transaction(async (tx) => {
        await tx.deleteData({
          bfruVoucherPicturesData: { VoucherTypeID: name.VouTypeID, VoucherNumber: name.VouNumber },
        });
        await tx.insertData({ bfruVoucherPicturesData: pictureRows(name, by, pictures) });
      });
    } catch (error) {
      // The rows were not replaced, so leavePictures is told both states, and the error still
      // reaches the caller.
      leavePictures(app, before, now);
      throw error;
    }
    // Set after the transaction, so that a failed write does not leave the screen showing files
    // that have no rows.
    this.pictures = pictures;
    return now;
  }
}

export function orderView(viewer: OrderViewer): TemplateResult {
  const { hasPictures, isOpen, pictures } = viewer;
  // Offered while nothing is attached yet; with one picture or more this view adds no act of its
  // own.
  const attaches = isOpen && hasPictures && pictures.length === 0;
  return savedViewerView(
    viewer,
    attaches ? { acts: [['AttachImage', 'attach', viewer.text(names.attach)]] } : {},
  );
}
