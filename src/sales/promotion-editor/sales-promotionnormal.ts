import { editorScreen } from './editorScreen.ts';
import type { OutputEditorController } from './OutputEditorController.ts';

declare global {
  interface Screens {
    'sales-promotionnormal': OutputEditorController;
  }
}

export default editorScreen('promotionnormal');
