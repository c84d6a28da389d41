import { screen } from '../../core/screens/screen.ts';
import { LoyaltyProgramPointController } from './LoyaltyProgramPointController.ts';
import { loyaltyProgramPointView } from './LoyaltyProgramPointView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-loyaltyprogrampoint': LoyaltyProgramPointController;
  }
}

export default screen({
  type: 'loyaltyprogrampoint',
  controller: LoyaltyProgramPointController,
  view: loyaltyProgramPointView,
  titlebar: { title: texts.points },
});
