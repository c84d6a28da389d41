/** The options of a document: numbers and dates of the customer, address, pictures. Opened with `tolka.showOptions`. */
import { screen } from '../../core/screens/screen.ts';
import { OptionsController } from './OptionsController.ts';
import { optionsView } from './OptionsView.ts';

declare global {
  interface Screens {
    'tolka-options': OptionsController;
  }
}

export default screen({ type: 'options', controller: OptionsController, view: optionsView });
