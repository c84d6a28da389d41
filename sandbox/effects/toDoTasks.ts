/** The supervisor's tasks, as she has changed them last. */
import { bfrdSupervisorSurveyToDoList, type ToDoTask } from '../../src/data/tables/toDoTasks.ts';
import { tableOf, withColumns } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const tasks = tableOf<ToDoTask>(data, bfrdSupervisorSurveyToDoList.name);
  for (const sent of uploaded('bfruSupervisorSurveyToDoList')) {
    const task = withColumns<ToDoTask>(bfrdSupervisorSurveyToDoList, sent);
    const known = tasks.find(({ ToDoTaskID }) => ToDoTaskID === task.ToDoTaskID);
    if (known) Object.assign(known, task);
    else tasks.push(task);
  }
});
