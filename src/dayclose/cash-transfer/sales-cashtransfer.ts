/*
 * Joins controller, view and title bar into one screen definition, and adds 'sales-cashtransfer'
 * to the global Screens map with its controller's type.
 */
import { screen } from '../../core/screens/screen.ts';
import { CashTransferController } from './CashTransferController.ts';
import { cashTransferView } from './cashTransferView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-cashtransfer': CashTransferController;
  }
}

export default screen({
  type: 'cashtransfer',
  controller: CashTransferController,
  view: cashTransferView,
  titlebar: { title: texts.transfer, option2: 'titlebarSearch' },
});
