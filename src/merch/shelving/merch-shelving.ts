/*
 * Joins the shelving controller to a screen that draws its tiles, and gives the name
 * `merch-shelving` its type among the global `Screens`.
 */
import { screen } from '../../core/screens/screen.ts';
import { ShelvingController } from './ShelvingController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-shelving': ShelvingController;
  }
}

export default screen({
  type: 'shelving',
  controller: ShelvingController,
  view: ({ tiles }) => tiles.view(),
  titlebar: { title: texts.shelving, isForVisit: true },
  enableRuntime: true,
});
