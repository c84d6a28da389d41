/*
 * Registers the notes screen with its controller, view and titlebar, whose search text reaches the
 * list, and adds its name to the global `Screens` type.
 */
import { screen } from '../../core/screens/screen.ts';
import { CustomerNoteController } from './CustomerNoteController.ts';
import { customerNoteView } from './CustomerNoteView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'tolka-customernote': CustomerNoteController;
  }
}

export default screen({
  type: 'customernote',
  controller: CustomerNoteController,
  view: customerNoteView,
  enableRuntime: true,
  titlebar: { title: texts.title, option3: 'titlebarSearch' },
});
