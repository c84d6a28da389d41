/*
 * Registers the editor for goods of choice under its own type; controller and view are the shared
 * ones.
 */
import { screen } from '../../core/screens/screen.ts';
import { OutputEditorController } from './OutputEditorController.ts';
import { outputEditorView } from './outputEditorView.ts';

declare global {
  interface Screens {
    'sales-promotionoptional': OutputEditorController;
  }
}

export default screen({
  type: 'promotionoptional',
  controller: OutputEditorController,
  view: outputEditorView,
});
