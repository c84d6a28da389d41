/*
 * Joins the controller and the view of the daily sales into one screen, and enters its name in the
 * global `Screens` with the type of its controller.
 */
import { screen } from '../../core/screens/screen.ts';
import { DailySalesReportController } from './DailySalesReportController.ts';
import { dailySalesReportView } from './DailySalesReportView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-dailysalesreport': DailySalesReportController;
  }
}

export default screen({
  type: 'dailysalesreport',
  controller: DailySalesReportController,
  view: dailySalesReportView,
  titlebar: { title: texts.SalesAchievementDetails, option2: 'titlebarSearch' },
  help: { radioButton: texts.helpDay },
});
