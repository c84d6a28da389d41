/*
 * Joins the controller and the view into the screen `sales-closeworkingday`, and declares that
 * name globally with the type of its controller.
 */
import { screen } from '../../core/screens/screen.ts';
import { CloseWorkingDayController } from './CloseWorkingDayController.ts';
import { closeWorkingDayView } from './closeWorkingDayView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-closeworkingday': CloseWorkingDayController;
  }
}

/**
 * This titlebar has no subtitle; `#show` supplies one with each page.
 */
export default screen({
  type: 'closeworkingday',
  controller: CloseWorkingDayController,
  view: closeWorkingDayView,
  enableRuntime: true,
  titlebar: { title: texts.closeWorkingDay, hideBackCls: true },
});
