/** What the supervisor has to do besides seeing to exceptions. */
import { bfrdUserTask, TaskStatus } from '../../src/data/tables/exceptions.ts';
import { inLan, rows } from '../data.ts';
import { customerOnRoute } from './customers.ts';
import { demo } from './demo.ts';
import { users } from './users.ts';

/** It is done outside of the app, and not by answering questions. */
const OUTSIDE = 2;

export default demo(({ days, role }) => {
  if (role !== 'supervisor') return [];
  return [
    rows(bfrdUserTask, [
      {
        UserTaskID: 8_101,
        HHUserID: users.find((user) => user.role === role)!.HHUserID,
        TaskTypeID: OUTSIDE,
        PriorityID: 2,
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
    ]),
  ];
});
