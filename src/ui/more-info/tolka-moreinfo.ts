/**
 * Small inputs at the side of a document: a note, a reference, its options; or the card of a customer's credit. What is
 * asked is what the opener gives a value for. Screens open it with `tolka.showMoreInfo`.
 */
import { screen } from '../../core/screens/screen.ts';
import { MoreInfoController } from './MoreInfoController.ts';
import { moreInfoView } from './MoreInfoView.ts';

declare global {
  interface Screens {
    'tolka-moreinfo': MoreInfoController;
  }
}

export default screen({ type: 'moreinfo', controller: MoreInfoController, view: moreInfoView });
