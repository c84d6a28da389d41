import { screen } from '../core/screens/screen.ts';
import { HomeController } from './HomeController.ts';
import { homeView } from './HomeView.ts';

declare global {
  interface Screens {
    'tolka-home': HomeController;
  }
}

export default screen({
  type: 'home',
  controller: HomeController,
  view: homeView,
  titlebar: { title: 'company', hideBack: true },
});
