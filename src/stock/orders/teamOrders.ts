/** The screens from which an order is chosen, alike but for their kind. */
import { type ScreenDefinition, screen } from '../../core/screens/screen.ts';
import { type OrderKindName, orderKinds } from './orderKinds.ts';
import { salesmenView } from './salesmenView.ts';
import { TeamOrdersController } from './TeamOrdersController.ts';

export const teamOrders = (kindName: OrderKindName): ScreenDefinition =>
  screen({
    type: kindName,
    controller: class extends TeamOrdersController {
      readonly kindName = kindName;
    },
    view: salesmenView,
    titlebar: { title: orderKinds[kindName].title, option2: 'titlebarSearch' },
  });
