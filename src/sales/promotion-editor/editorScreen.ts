/** The dialogs of all outputs look alike; `editors.ts` says in what they differ. */
import { screen } from '../../core/screens/screen.ts';
import { OutputEditorController } from './OutputEditorController.ts';
import { outputEditorView } from './outputEditorView.ts';

export const editorScreen = (type: string) =>
  screen({ type, controller: OutputEditorController, view: outputEditorView });
