/*
 * Registers the editor for points, with the controller and view that all three editors share;
 * `Screens` types its code.
 */
import { screen } from '../../core/screens/screen.ts';
import { OutputEditorController } from './OutputEditorController.ts';
import { outputEditorView } from './outputEditorView.ts';

declare global {
  interface Screens {
    'sales-promotionloyaltypoint': OutputEditorController;
  }
}

export default screen({
  type: 'promotionloyaltypoint',
  controller: OutputEditorController,
  view: outputEditorView,
});
