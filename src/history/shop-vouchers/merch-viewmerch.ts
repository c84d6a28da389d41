/** What was found in shops and asked for there, as long as it is of today or the company does not have it yet. A new kind is a file in a folder `kinds/`. */
import { toDateTolkaString } from '../../base/dates.ts';
import { texts } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { savedKinds } from '../../documents/saved/savedKinds.ts';
import { CustomerDocumentsController } from '../CustomerDocumentsController.ts';
import { customerDocumentsView } from '../customerDocumentsView.ts';

const { title } = texts({ title: ['Saved checks', 'الفحوص المحفوظة', 'Relevés enregistrés'] });

interface ViewMerchConfig {
  /** His alone are listed, whoever is visited. */
  CustomerID?: number;
}

class ViewMerchController extends CustomerDocumentsController<ViewMerchConfig> {
  readonly kinds = savedKinds('merch');
  protected override readonly workingDayKeys = ['View', 'Edit', 'Delete'] as const;

  override get CustomerID(): number {
    return this.config.CustomerID ?? super.CustomerID;
  }

  override get knownBy() {
    return this.isInVisit && !this.config.CustomerID ? 'kind' : 'party';
  }

  /** Asked for again while it is open, perhaps for somebody else. */
  async refreshPanel(config: ViewMerchConfig): Promise<void> {
    this.config = config;
    await this.refreshVoucher();
  }

  /** There are few of them, and what waits is to be seen, however old it is. */
  override get hasDays(): boolean {
    return false;
  }

  protected override get since(): string {
    return toDateTolkaString(this.core.getDate());
  }
}

declare global {
  interface Screens {
    'merch-viewmerch': ViewMerchController;
  }
}

export default screen({
  type: 'viewmerch',
  controller: ViewMerchController,
  view: customerDocumentsView,
  titlebar: { title, isForVisit: true, option2: 'titlebarSearch' },
});
