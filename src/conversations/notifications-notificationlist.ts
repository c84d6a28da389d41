/*
 * Ties a controller, its view and its texts into the one screen definition that it exports, and
 * enters the controller's type in the global Screens interface under the screen's code.
 */
import { screen } from '../core/screens/screen.ts';
import { NotificationListController } from './NotificationListController.ts';
import { notificationListView } from './notificationListView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'notifications-notificationlist': NotificationListController;
  }
}

export default screen({
  type: 'notificationlist',
  controller: NotificationListController,
  view: notificationListView,
  help: { Add: texts.helpAdd, conversation: texts.helpConversation },
  titlebar: { title: texts.title, option2: 'refresh', option3: 'titlebarSearch' },
});
