/*
 * Registers `taskmanagement-task` as a screen, with its controller, view and titlebar, and makes
 * its name known to the global `Screens` type.
 */
import { screen } from '../../core/screens/screen.ts';
import { TaskController } from './TaskController.ts';
import { taskView } from './TaskView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'taskmanagement-task': TaskController;
  }
}

export default screen({
  type: 'task',
  controller: TaskController,
  view: taskView,
  titlebar: { title: texts.title, option2: 'titlebarSearch', option3: 'smartFilter' },
});
