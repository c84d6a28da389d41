/*
 * Joins the controller, the view and a titlebar for visits into one screen, and tells the type
 * checker which controller its name stands for.
 */
import { screen } from '../../core/screens/screen.ts';
import texts from './texts.ts';
import { YesNoController } from './YesNoController.ts';
import { yesNoView } from './YesNoView.ts';

declare global {
  interface Screens {
    'survey-qusyesno': YesNoController;
  }
}

export default screen({
  type: 'qusyesno',
  controller: YesNoController,
  view: yesNoView,
  enableRuntime: true,
  titlebar: { title: texts.shop, isForVisit: true },
});
