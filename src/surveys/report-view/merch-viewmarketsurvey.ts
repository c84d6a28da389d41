/** The answers of one questionnaire, as they were saved. */
import { texts } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import surveyReports from '../kinds/surveyReports.ts';

const { title } = texts({ title: ['Survey', 'استبيان', 'Enquête'] });

interface ViewMarketSurveyConfig {
  MSReportType: number;
  MSReportNumber: string;
  /** 1 where the questionnaire itself shows it: that is where it would be changed. */
  isMSScreen?: 0 | 1;
}

/**
 * Shows one saved report, picked by the type and number in its config; reading and drawing are
 * left to the base class and the shared view.
 */
class ViewMarketSurveyController extends SavedViewerController<ViewMarketSurveyConfig> {
  readonly kinds = [surveyReports];

  /**
   * The config speaks of a report, the base class of a voucher: the same pair under other names.
   */
  named({ MSReportNumber, MSReportType }: ViewMarketSurveyConfig) {
    return { VouTypeID: MSReportType, VouNumber: MSReportNumber };
  }

  /**
   * Both must agree: the base class has to allow it, and a 1 in the config still forbids it. A
   * missing `isMSScreen` or a 0 leaves the base class's answer as it is.
   */
  override get canEdit(): boolean {
    return super.canEdit && this.config.isMSScreen !== 1;
  }
}

declare global {
  interface Screens {
    'merch-viewmarketsurvey': ViewMarketSurveyController;
  }
}

export default screen({
  type: 'viewmarketsurvey',
  controller: ViewMarketSurveyController,
  view: savedViewerView,
  titlebar: { title, option2: 'titlebarSearch' },
});
