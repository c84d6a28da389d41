/*
 * Joins the login's controller, view and texts into one screen, which shows no title bar.
 */
import { screen } from '../screens/screen.ts';
import { LoginController } from './LoginController.ts';
import { loginView } from './LoginView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'core-login': LoginController;
  }
}

/**
 * The names under `help` are `key` values of buttons in the view.
 */
export default screen({
  type: 'login',
  controller: LoginController,
  view: loginView,
  help: { userName: texts.helpUser, Refresh: texts.helpRefresh },
  titlebar: { hideTitlebar: true },
});
