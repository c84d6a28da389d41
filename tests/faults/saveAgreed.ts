/** Saves a voucher for somebody who says yes to whatever he is asked, and waits for what has to be fetched first. */
import type { App } from '../../src/app.ts';
import { saveVoucher } from '../../src/sales/model/save/saveVoucher.ts';
import type { Stamp } from '../../src/sales/model/save/stamp.ts';
import type { Voucher } from '../../src/sales/model/Voucher.ts';
import { Approvals } from '../../src/ui/access-card/Approvals.ts';
import type { Objection } from '../../src/ui/asking/agree.ts';

export const saveAgreed = (
  app: App,
  voucher: Voucher,
  approvals = new Approvals(app),
): Promise<Stamp | undefined> => saveVoucher(app, voucher, { approvals, settle });

const settle = async ({ fetch }: Objection): Promise<boolean> => !fetch || fetch();
