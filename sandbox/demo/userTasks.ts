/** What the supervisor has to do besides seeing to exceptions, and what she has done. */
import { bfrdUserTask, TaskStatus } from '../../src/data/tables/exceptions.ts';
import { inLan, rows } from '../data.ts';
import { customerOnRoute } from './customers.ts';
import { demo } from './demo.ts';
import { surveyGroups } from './surveys.ts';
import { users } from './users.ts';

/** The kinds of tasks: one is done by answering questions, the other outside of the app. */
const [SURVEY, OUTSIDE] = [1, 2];

export default demo(({ days, role }) => {
  if (role !== 'supervisor') return [];
  const shared = { HHUserID: users.find((user) => user.role === role)!.HHUserID, PriorityID: 2 };
  return [
    rows(bfrdUserTask, [
      {
        ...shared,
        UserTaskID: 8_101,
        TaskTypeID: OUTSIDE,
        ...inLan('TaskDesc', [
          'Bring the new price list',
          'أحضر قائمة الأسعار الجديدة',
          'Apporter les nouveaux prix',
        ]),
        TaskStatusID: TaskStatus.open,
        TaskCreationDate: days.at(-3, 9),
        TaskScheduleDate: days.at(0, 9),
        TaskToDate: days.at(2, 18),
        TargetCustomerID: customerOnRoute(days, 2),
      },
      {
        ...shared,
        UserTaskID: 8_102,
        TaskTypeID: SURVEY,
        MSGroupID: surveyGroups.whatHappened,
        ...inLan('TaskDesc', [
          'Ask what the shop needs',
          'اسأل عمّا يحتاجه المتجر',
          "Demander ce qu'il faut au magasin",
        ]),
        TaskStatusID: TaskStatus.completed,
        TaskCreationDate: days.at(-6, 9),
        TaskToDate: days.at(-2, 18),
        TaskCompletedDate: days.at(-4, 11),
        TargetCustomerID: customerOnRoute(days, 7),
      },
    ]),
  ];
});
