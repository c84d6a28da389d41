/** Narrows a list of items by the tree of their categories. Opened with `showItemCategory`. */
import { screen } from '../../core/screens/screen.ts';
import { ItemCategoryController } from './ItemCategoryController.ts';
import { itemCategoryView } from './ItemCategoryView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'core-itemcategory': ItemCategoryController;
  }
}

export default screen({
  type: 'itemcategory',
  controller: ItemCategoryController,
  view: itemCategoryView,
  titlebar: { title: texts.title },
});
