import { screen } from '../screens/screen.ts';
import { LoginController } from './LoginController.ts';
import { loginView } from './LoginView.ts';

declare global {
  interface Screens {
    'core-login': LoginController;
  }
}

export default screen({
  type: 'login',
  controller: LoginController,
  view: loginView,
  titlebar: { hideTitlebar: true },
});
