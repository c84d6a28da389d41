/** One batch of an item with its numbers, dates and status: to look at, or to fill in for a new batch. */
import { screen } from '../../core/screens/screen.ts';
import { ItemBatchInfoController } from './ItemBatchInfoController.ts';
import { itemBatchInfoView } from './ItemBatchInfoView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'tolka-itembatchinfo': ItemBatchInfoController;
  }
}

export default screen({
  type: 'itembatchinfo',
  controller: ItemBatchInfoController,
  view: itemBatchInfoView,
  titlebar: { title: texts.title },
});
