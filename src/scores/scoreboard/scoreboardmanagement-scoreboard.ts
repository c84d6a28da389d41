/*
 * Registers the supervisor's board of salesmen, which differs from that of merchandisers in its
 * `type`, and so its entry in `scoreBoards`, and its title.
 */
import { screen } from '../../core/screens/screen.ts';
import { ScoreBoardController } from './ScoreBoardController.ts';
import { scoreBoardView } from './scoreBoardView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'scoreboardmanagement-scoreboard': ScoreBoardController;
  }
}

export default screen({
  type: 'scoreboard',
  controller: ScoreBoardController,
  view: scoreBoardView,
  titlebar: { title: texts.salesmenTitle, option2: 'titlebarSearch' },
});
