/*
 * Declares the yearly target screen, joining its controller, view and texts under one type.
 */
import { screen } from '../../core/screens/screen.ts';
import texts from './texts.ts';
import { YearlyTargetPlanController } from './YearlyTargetPlanController.ts';
import { yearlyTargetPlanView } from './YearlyTargetPlanView.ts';

declare global {
  interface Screens {
    'sales-yearlytargetplan': YearlyTargetPlanController;
  }
}

/**
 * The help keys must match the view: pace is its help attribute, RefreshTargetPlan the name passed
 * to age.
 */
export default screen({
  type: 'yearlytargetplan',
  controller: YearlyTargetPlanController,
  view: yearlyTargetPlanView,
  titlebar: { title: texts.title },
  help: { pace: texts.helpPace, RefreshTargetPlan: texts.helpRefresh },
});
