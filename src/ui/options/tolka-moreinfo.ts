/** Small inputs at the side of a document, such as a note, or the card of a customer: `tolka.showMoreInfo`. */
import { screen } from '../../core/screens/screen.ts';
import { OptionsController } from './OptionsController.ts';
import { optionsView } from './OptionsView.ts';

declare global {
  interface Screens {
    'tolka-moreinfo': OptionsController;
  }
}

export default screen({ type: 'moreinfo', controller: OptionsController, view: optionsView });
