/** The screens from which an order is chosen, alike but for their kind. */
import { type ScreenDefinition, screen } from '../../core/screens/screen.ts';
import { OrderChoiceController } from './OrderChoiceController.ts';
import { type OrderKindName, orderKinds } from './orderKinds.ts';
import { salesmenView } from './salesmenView.ts';

export const orderChoice = (kindName: OrderKindName): ScreenDefinition =>
  screen({
    type: kindName,
    controller: class extends OrderChoiceController {
      readonly kindName = kindName;
    },
    view: salesmenView,
    titlebar: { title: orderKinds[kindName].title, option2: 'titlebarSearch' },
  });
