/*
 * Declares the screen of type 'promoteractivity' by joining its controller to its view, and enters
 * the controller in the global `Screens` interface under the name 'merch-promoteractivity'.
 */
import { screen } from '../../core/screens/screen.ts';
import { PromoterActivityController } from './PromoterActivityController.ts';
import { promoterActivityView } from './PromoterActivityView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-promoteractivity': PromoterActivityController;
  }
}

export default screen({
  type: 'promoteractivity',
  controller: PromoterActivityController,
  view: promoterActivityView,
  enableRuntime: true,
  titlebar: { title: texts.title, isForVisit: true, option2: 'titlebarSearch' },
});
