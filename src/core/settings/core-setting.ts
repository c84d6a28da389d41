/*
 * Declares the settings screen, opened by the code `core-setting` and known to other screens by
 * the type `setting`.
 */
import { screen } from '../screens/screen.ts';
import { SettingController } from './SettingController.ts';
import { settingView } from './SettingView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'core-setting': SettingController;
  }
}

/**
 * In `help`, `language` is an attribute in the view's foot, `testPrint` the key of its button.
 */
export default screen({
  type: 'setting',
  controller: SettingController,
  view: settingView,
  help: { language: texts.helpLanguage, testPrint: texts.helpTest },
  titlebar: { title: texts.title },
});
