import { editorScreen } from './editorScreen.ts';
import type { OutputEditorController } from './OutputEditorController.ts';

declare global {
  interface Screens {
    'sales-promotionoptional': OutputEditorController;
  }
}

export default editorScreen('promotionoptional');
