/** The pictures of goods in a customer's shop, and what becomes of pictures when a voucher is left. */
import type { App } from '../../../app.ts';
import { PictureKind } from '../../../core/images/album.ts';
import { TO_DELETE } from '../../../core/images/Images.ts';
import { sql } from '../../../data/sql.ts';
import type { DistributionDetail } from '../../../data/tables/distributions.ts';
import type { Line } from '../../model/lines.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { InvoiceController } from '../InvoiceController.ts';

/** What is in the picture is there. Each item has one: a new one takes the place of the last. */
export async function takePicture({ core, device, voucher }: InvoiceController, line: Line): Promise<void> {
  const taken = await device.getCameraPicture({ imageType: PictureKind.document });
  if (!taken) return;
  if (!taken.ok) return core.showMessage(taken.message);
  const pictures = [...picturesOf(voucher, line.ItemID), taken.pictureId];
  voucher.enter(line, 'Distribution', { IsExist: 1, pictures });
}

/** Of one item, or of all. */
const picturesOf = ({ kept }: Voucher, itemId?: number): string[] =>
  kept.lines.flatMap(([ItemID, { Distribution }]) =>
    itemId === undefined || ItemID === itemId ? (Distribution?.pictures ?? []) : [],
  );

const SHOWN = sql<Pick<DistributionDetail, 'PictureID'>, [pictureId: string]>`
  SELECT PictureID FROM bfruDistributionDetail WHERE PictureID = ?1
  UNION ALL SELECT PictureID FROM bfruVoucherPicturesData WHERE PictureID = ?1 LIMIT 1`;

/** The user has left the voucher, saved or not: pictures that no saved one shows are not needed. */
export async function dropVoucherPictures({ core, data }: App, voucher: Voucher): Promise<void> {
  const attached = voucher.header.pictures.map(({ PictureID }) => PictureID);
  for (const id of [...picturesOf(voucher), ...attached]) {
    if (!(await data.transaction((tx) => tx.getRecord(SHOWN, id)))) core.images.setImageStatus(id, TO_DELETE);
  }
}
