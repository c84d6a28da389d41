/** What stands in a shop, under the name that menus of merchandisers may have for it. It is the check of `sales-invoice.{featureCode:'D'}`. */
import type { Right } from '../../../core/product/privileges.ts';
import { screen } from '../../../core/screens/screen.ts';
import { kindOf, type VoucherKind } from '../../model/voucherKinds.ts';
import { InvoiceController } from '../InvoiceController.ts';
import invoice from '../sales-invoice.ts';
import type { InvoiceConfig } from '../VoucherScreen.ts';

interface DistributionConfig extends InvoiceConfig {
  /** A saved check that is to be corrected. */
  DistType?: number;
  DistNumber?: string;
}

class DistributionController extends InvoiceController {
  declare config: DistributionConfig & InvoiceController['config'];

  override get kind(): VoucherKind {
    return kindOf('D');
  }
  override right(): Right {
    return this.config.DistNumber ? { changes: ['DISTRIBUTION'] } : super.right();
  }
  override initPanel({ DistNumber, ...config }: DistributionConfig): Promise<unknown> {
    if (DistNumber) this.config.DistributionNumber = DistNumber;
    return super.initPanel(config);
  }
  override refreshPanel({ DistNumber, ...config }: DistributionConfig): Promise<void> {
    return super.refreshPanel(DistNumber ? { ...config, DistributionNumber: DistNumber } : config);
  }
}

declare global {
  interface Screens {
    'merch-distribution': DistributionController;
  }
}

export default screen({ ...invoice, type: 'distribution', controller: DistributionController });
