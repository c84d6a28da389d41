import { screen } from '../../core/screens/screen.ts';
import { LoyaltyRegistrationController } from './LoyaltyRegistrationController.ts';
import { loyaltyRegistrationView } from './LoyaltyRegistrationView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-loyaltyregistration': LoyaltyRegistrationController;
  }
}

export default screen({
  type: 'loyaltyregistration',
  controller: LoyaltyRegistrationController,
  view: loyaltyRegistrationView,
  titlebar: { title: texts.registration, isForVisit: true },
});
