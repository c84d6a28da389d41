/** Asks a supervisor for an approval. Opened by `Approvals`. */
import { screen } from '../../core/screens/screen.ts';
import { AccessCardController } from './AccessCardController.ts';
import { accessCardView } from './AccessCardView.ts';

declare global {
  interface Screens {
    'tolka-accesscard': AccessCardController;
  }
}

export default screen({ type: 'accesscard', controller: AccessCardController, view: accessCardView });
