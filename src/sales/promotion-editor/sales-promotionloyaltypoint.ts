import { editorScreen } from './editorScreen.ts';
import type { OutputEditorController } from './OutputEditorController.ts';

declare global {
  interface Screens {
    'sales-promotionloyaltypoint': OutputEditorController;
  }
}

export default editorScreen('promotionloyaltypoint');
