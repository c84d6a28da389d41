/**
 * From a task to its questions. Those about a customer are answered in his shop: whoever is elsewhere is led there, as long as nothing that he
 * has begun would be lost.
 */
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { readTasks, type TrackedTask } from '../../core/product/exceptions.ts';
import { TaskStatus, type UserTask } from '../../data/tables/exceptions.ts';
import type { TaskController } from './TaskController.ts';

/** The value of `TaskTypeID` for tasks that are done by answering questions. Of the others nobody knows here how they are done. */
const SURVEY = 1;

export const isAnswered = ({ TaskTypeID }: UserTask): boolean => TaskTypeID === SURVEY;

export async function completeTask(screen: TaskController, { UserTaskID }: TrackedTask): Promise<void> {
  const { core } = screen;
  const tasks = await screen.data.transaction((tx) => readTasks(screen.app, tx));
  const task = tasks.find((one) => one.UserTaskID === UserTaskID);
  if (task?.StatusID !== TaskStatus.open) {
    await core.showMessage('TaskAlready', [task ? screen.lan(task, 'Status') : '']);
    return screen.refreshTask();
  }
  if (task.TargetCustomerID && !(await isWithCustomer(screen, task, task.TargetCustomerID))) return;
  await core.addPanel('merch-marketsurvey.{featureCode:"EXS"}', {
    CustomerID: task.TargetCustomerID ?? 0,
    featureCode: 'EXS',
    ExcMSGroupID: task.MSGroupID ?? 0,
    ExcUserTaskID: UserTaskID,
  });
}

/** Goes to the customer of a task, if need be. True when his questions can be answered now. */
async function isWithCustomer(
  screen: TaskController,
  task: TrackedTask,
  customerId: number,
): Promise<boolean> {
  const { core, customer, menu } = screen;
  const name = screen.lan(task, 'TargetDesc');
  const visited = core.getIntSetting('VisitCustomerID', 0);
  if (visited === customerId) return true;
  if (menu.menuLevel === JourneyLevel.Company) {
    await core.showMessage('ShouldStartJourney', [name]);
    return false;
  }
  if (visited !== 0 && !(await hasLeft(screen, name))) return false;
  if (!(await customer.visitFrom(screen, customerId))) return false;
  // What was begun there, or has to be answered before anything else, lies above: the task waits below it.
  if (core.activePanel !== screen) return false;
  core.removePanel(screen);
  return true;
}

/** Ends the open visit, if the user wants. */
async function hasLeft({ core, menu }: TaskController, next: string): Promise<boolean> {
  // Something else is still being worked on there.
  if (core.panels.length > 2) {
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
