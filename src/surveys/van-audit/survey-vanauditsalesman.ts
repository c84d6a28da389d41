/*
 * Registers the van audit as a screen with its controller and view, and ties its name to the
 * controller's type.
 */
import { screen } from '../../core/screens/screen.ts';
import { VanAuditSalesmanController } from './VanAuditSalesmanController.ts';
import { vanAuditView } from './vanAuditView.ts';

declare global {
  interface Screens {
    'survey-vanauditsalesman': VanAuditSalesmanController;
  }
}

export default screen({
  type: 'vanauditsalesman',
  controller: VanAuditSalesmanController,
  view: vanAuditView,
  enableRuntime: true,
});
