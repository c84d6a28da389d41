import { texts } from '../../base/translations.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';

const { drawer } = texts({ drawer: ['Open the drawer', 'فتح الدرج', 'Ouvrir le tiroir'] });

/** At a till the money lies in a drawer. */
export const openDrawer: ScreenAction = {
  key: 'OpenDrawer',
  icon: 'cash',
  text: drawer,
  isOffered: ({ app }) => app.platform.device.paymentDevices?.openCashDrawer !== undefined,
  tap: ({ device }) => device.openCashDrawer(),
};
