/** The last steps to a visit, the same on every screen on which a customer can be chosen. */
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';
import type { VisitedCustomer } from '../customer/CustomerController.ts';
import { mustEndDay } from '../journey/endOfDayRule.ts';

/** The device has the right date, and no earlier day was left open. Where not, the user knows. */
export async function mayWork({ app, tolka }: ScreenController): Promise<boolean> {
  return (await tolka.checkChangeDate()) && !(await mustEndDay(app));
}

/** Opens the visit. The screen on which the customer was chosen makes room for it, and so does the route list. */
export async function startVisit(
  screen: ScreenController,
  customer: VisitedCustomer,
  approvals?: Approvals,
): Promise<void> {
  const { core, menu, tolka } = screen;
  if (menu.menuLevel !== JourneyLevel.Travelling) return;
  const [, ...open] = core.panels;
  const ways = open.filter((one) => one === screen || one.type === 'customerlist');
  // Something is still being worked on.
  if (ways.length < open.length) return core.showMessage('closeOpenPanel');
  // A supervisor who has gone on to another screen in the meantime stays there.
  if (tolka.isOwnerType(tolka.SV_SERVAY) && core.activePanel !== screen) return;
  if (!(await screen.customer.visitCustomer(customer, approvals))) return;
  for (const way of ways) core.removePanel(way);
}
