import { screen } from '../screens/screen.ts';
import { LoginController } from './LoginController.ts';
import { loginView } from './LoginView.ts';

export default screen({
  type: 'login',
  controller: LoginController,
  view: loginView,
  titlebar: { hideTitlebar: true },
});
