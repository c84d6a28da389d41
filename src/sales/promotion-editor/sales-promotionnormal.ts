/*
 * Registers the editor for fixed shares of goods under its own type; controller and view are the
 * shared ones.
 */
import { screen } from '../../core/screens/screen.ts';
import { OutputEditorController } from './OutputEditorController.ts';
import { outputEditorView } from './outputEditorView.ts';

declare global {
  interface Screens {
    'sales-promotionnormal': OutputEditorController;
  }
}

export default screen({
  type: 'promotionnormal',
  controller: OutputEditorController,
  view: outputEditorView,
});
