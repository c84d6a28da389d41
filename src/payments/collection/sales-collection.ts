/*
 * Defines the collection screen by joining its controller, view, title bar and help texts in one
 * `screen` call, and types the name 'sales-collection' with that controller.
 */
import { screen } from '../../core/screens/screen.ts';
import { CollectionController } from './CollectionController.ts';
import { collectionView } from './CollectionView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-collection': CollectionController;
  }
}

export default screen({
  type: 'collection',
  controller: CollectionController,
  view: collectionView,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
  help: { SelectInvoice: texts.helpSelect, Next: texts.helpNext },
  enableRuntime: true,
});
