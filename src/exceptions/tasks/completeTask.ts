/**
 * From a task to its questions. Those about a customer are answered in his shop: whoever is elsewhere is led there, as long as nothing that he
 * has begun would be lost.
 */
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { readTasks, type TrackedTask } from '../../core/product/exceptions.ts';
import { TaskStatus, type UserTask } from '../../data/tables/exceptions.ts';
import type { TaskController } from './TaskController.ts';
import texts from './texts.ts';

/** The value of `TaskTypeID` for tasks that are done by answering questions. Of the others nobody knows here how they are done. */
const SURVEY = 1;

export const isAnswered = ({ TaskTypeID }: UserTask): boolean => TaskTypeID === SURVEY;

export async function completeTask(screen: TaskController, { UserTaskID }: TrackedTask): Promise<void> {
  const { app, core, data } = screen;
  const task = (await data.transaction((tx) => readTasks(app, tx))).find(
    (one) => one.UserTaskID === UserTaskID,
  );
  if (task?.StatusID !== TaskStatus.open) {
    await core.showMessage('TaskAlready', [task ? screen.lan(task, 'Status') : screen.text(texts.withdrawn)]);
    return screen.refreshTask();
  }
  const CustomerID = task.TargetCustomerID ?? 0;
  const isThere = CustomerID === 0 || CustomerID === core.getIntSetting('VisitCustomerID', 0);
  if (!isThere && !(await hasGone(screen, CustomerID, screen.lan(task, 'TargetDesc')))) return;
  const survey = await core.addPanel('merch-marketsurvey.{featureCode:"EXS"}', {
    CustomerID,
    featureCode: 'EXS',
    ExcMSGroupID: task.MSGroupID ?? 0,
    ExcUserTaskID: UserTaskID,
  });
  // The list belonged to another place. It opens anew when the questions are answered.
  if (survey && !isThere) core.removePanel(screen);
}

/** Goes to the customer whom a task is about. True when his questions can be answered. */
async function hasGone(screen: TaskController, customerId: number, name: string): Promise<boolean> {
  const { core, customer, menu } = screen;
  // Nobody leaves a customer for one to whom he cannot go.
  if (!(await customer.canVisit(customerId))) return false;
  if (menu.menuLevel === JourneyLevel.Company) {
    await core.showMessage('ShouldStartJourney', [name]);
    return false;
  }
  if (menu.menuLevel === JourneyLevel.Customer && !(await hasLeft(screen, name))) return false;
  // What was begun there, or comes before all other work, lies above then: the task waits below it.
  return (await customer.visitFrom(screen, customerId)) === true && core.activePanel === screen;
}

/** Ends the open visit, if the user wants. */
async function hasLeft({ core, menu }: TaskController, next: string): Promise<boolean> {
  // Something else is still being worked on there. An exception that has led here is only read.
  const exceptions = core.getViewController('exceptionmanagement-exception');
  if (core.panels.length > (exceptions ? 3 : 2)) {
    await core.showMessage('closeOpenPanel');
    return false;
  }
  const visited = core.lan(menu.VisitedCustomer ?? {}, 'CustomerDesc');
  if (!(await core.showConfirmMessage('completeDiffCustomerTask', [visited, next]))) return false;
  if (!(await menu.confirmExitCustomer(false, true))) return false;
  // It may open by itself on the road.
  const routeList = core.getViewController('tolka-customerlist');
  if (routeList) core.removePanel(routeList);
  return true;
}
