/*
 * Registers the supervisor's board of merchandisers: its `type` picks the entry of `scoreBoards`
 * that reads and reckons, while controller and view are shared.
 */
import { screen } from '../../core/screens/screen.ts';
import { ScoreBoardController } from './ScoreBoardController.ts';
import { scoreBoardView } from './scoreBoardView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'scoreboardmanagement-fieldcheckscoreboard': ScoreBoardController;
  }
}

export default screen({
  type: 'fieldcheckscoreboard',
  controller: ScoreBoardController,
  view: scoreBoardView,
  titlebar: { title: texts.merchandisersTitle, option2: 'titlebarSearch' },
});
