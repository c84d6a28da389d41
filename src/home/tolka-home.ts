/*
 * Declares the home screen with its controller and view, gives its help texts the names sent,
 * steps, next and options, and hides the back button.
 */
import { screen } from '../core/screens/screen.ts';
import { HomeController } from './HomeController.ts';
import { homeView } from './HomeView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'tolka-home': HomeController;
  }
}

export default screen({
  type: 'home',
  controller: HomeController,
  view: homeView,
  help: { sent: texts.helpSent, steps: texts.helpSteps, next: texts.helpNext, options: texts.helpMenu },
  titlebar: { title: 'company', hideBack: true },
});
