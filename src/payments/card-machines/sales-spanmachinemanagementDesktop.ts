/** The card machines of a counter. */
import { screen } from '../../core/screens/screen.ts';
import { SpanMachineManagementController } from './SpanMachineManagementController.ts';
import { spanMachineManagementView } from './SpanMachineManagementView.ts';
import texts from './texts.ts';

declare global {
  // Ties the screen's name to its controller type, so that code which looks a screen up by name
  // can be checked against this class.
  interface Screens {
    'sales-spanmachinemanagementDesktop': SpanMachineManagementController;
  }
}

export default screen({
  type: 'spanmachinemanagementDesktop',
  controller: SpanMachineManagementController,
  view: spanMachineManagementView,
  titlebar: { title: texts.title },
});
