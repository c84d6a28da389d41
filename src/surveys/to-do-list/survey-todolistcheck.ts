/*
 * Registers the to-do list as a screen with its controller, view and title, and ties the screen's
 * name to the controller's type.
 */
import { screen } from '../../core/screens/screen.ts';
import { ToDoListCheckController } from './ToDoListCheckController.ts';
import { toDoListCheckView } from './ToDoListCheckView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'survey-todolistcheck': ToDoListCheckController;
  }
}

export default screen({
  type: 'todolistcheck',
  controller: ToDoListCheckController,
  view: toDoListCheckView,
  enableRuntime: true,
  titlebar: { title: texts.title },
});
