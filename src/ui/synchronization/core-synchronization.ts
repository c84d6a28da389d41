import { screen } from '../../core/screens/screen.ts';
import { SynchronizationController } from './SynchronizationController.ts';
import { synchronizationView } from './SynchronizationView.ts';

declare global {
  interface Screens {
    'core-synchronization': SynchronizationController;
  }
}

export default screen({
  type: 'synchronization',
  controller: SynchronizationController,
  view: synchronizationView,
  showsProgress: true,
});
