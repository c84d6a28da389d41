/** What the company has noticed lately, and whom it has asked to see to it. The supervisor sees it all, the others what is theirs. */
import {
  bfrdException,
  bfrdExceptionToOwner,
  bfrdExceptionTrackingResult,
  bfrdTaskStatus,
  bfrdUserTask,
  Importance,
  TaskStatus,
} from '../../src/data/tables/exceptions.ts';
import { inLan, type Names, rows } from '../data.ts';
import { items } from './catalogue.ts';
import { customerOf, customerOnRoute } from './customers.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';
import { nameOf, staff } from './owners.ts';
import { isOff } from './settings.ts';
import { ownShops } from './shops.ts';
import { surveyGroups } from './surveys.ts';
import { users } from './users.ts';

/**
 * Expands a compact list of cases into pairs of rows: what was noticed, and the task given to
 * somebody because of it. A case points to its rule for the wording, importance and days of
 * patience, and exceptionRows adds the customer, the figures, the outcome and the due day. Result
 * and task share the figures and are tied by RefExceptionResultID. The default export builds all
 * pairs first and only then keeps those the role may see, so a case has the same numbers on each
 * device.
 */
interface Rule {
  ExceptionID: number;
  template: number;
  importance: number;
  /** In days. */
  patience: number;
  name: Names;
  task: Names;
}

const rules = {
  returnsOfCustomer: {
    ExceptionID: 1,
    template: 4,
    importance: Importance.high,
    patience: 3,
    name: ['Many returns from a customer', 'مرتجعات كثيرة من عميل', "Beaucoup de retours d'un client"],
    task: ['Ask why so much comes back', 'اسأل عن سبب كثرة المرتجعات', 'Demander pourquoi tant est rendu'],
  },
  returnsOfItem: {
    ExceptionID: 2,
    template: 1,
    importance: Importance.medium,
    patience: 4,
    name: ['Many returns of an item', 'مرتجعات كثيرة من صنف', "Beaucoup de retours d'un article"],
    task: ['Look at its dates and its place', 'افحص تواريخ الصنف ومكانه', 'Vérifier ses dates et sa place'],
  },
  target: {
    ExceptionID: 3,
    template: 3,
    importance: Importance.medium,
    patience: 5,
    name: ['Behind the sales target', 'متأخر عن هدف المبيعات', "En retard sur l'objectif de vente"],
    task: ['Talk with him about his month', 'ناقش معه شهره', 'Parler avec lui de son mois'],
  },
  notVisited: {
    ExceptionID: 4,
    template: 6,
    importance: Importance.low,
    patience: 7,
    name: ['Not visited for two weeks', 'لم يُزر منذ أسبوعين', 'Pas visité depuis deux semaines'],
    task: ['Go and see them', 'قم بزيارته', 'Passer les voir'],
  },
  emptyShelves: {
    ExceptionID: 5,
    template: 6,
    importance: Importance.low,
    patience: 2,
    name: ['Empty shelves at the last check', 'رفوف فارغة في آخر فحص', 'Rayons vides au dernier contrôle'],
    task: ['Fill the shelves', 'املأ الرفوف', 'Remplir les rayons'],
  },
} satisfies Record<string, Rule>;

/**
 * User numbers, which serve both as keys of the tables below and as values in the cases.
 */
const [SAMI, MAYA, HUDA, OMAR] = [1, 2, 3, 6];
/** They have no device here: none of the `users` has these numbers. */
const [YOUSSEF, TARIQ] = [11, 8];
/**
 * Becomes the rows that lead from a user to his owner. It includes users without a device, since a
 * case about the sales target may concern them.
 */
const ownerOfUser = {
  [SAMI]: staff.sami,
  [OMAR]: staff.omar,
  [YOUSSEF]: staff.youssef,
  [TARIQ]: staff.tariq,
};

/** The merchandiser and the salesman who look after the shops of each of them. */
const inCharge: Readonly<Record<number, readonly [merchandiser: number, salesman: number]>> = {
  [SAMI]: [MAYA, SAMI],
  [MAYA]: [MAYA, SAMI],
  [OMAR]: [MAYA, OMAR],
};

/**
 * One thing that was noticed. It concerns either a customer, by `place`, or a salesman, by `user`;
 * the cases below never give both, and the rows take the one left out as null.
 */
interface Case {
  rule: keyof typeof rules;
  /** The user who has to see to it. */
  by: number;
  /**
   * Counts back from today to the day it was noticed, which is also when the task was given. 0 is
   * today.
   */
  daysAgo: number;
  /** A customer by his place on today's route, or a salesman by his user. */
  place?: number;
  user?: number;
  /** What has become of it, unless it is open. */
  status?: number;
  note?: string;
  /** The survey report that its task was answered with. */
  report?: number;
}

/**
 * The position gives the numbers: the first case is result 5001 with task 8001, the fifth 5005
 * with 8005. The log of earlier actions names results 5001, 5004 and 5005 outright, so a case put
 * in before those would move that history to another story. New ones go at the end.
 */
const cases: readonly Case[] = [
  { rule: 'returnsOfCustomer', place: 3, by: SAMI, daysAgo: 1 },
  { rule: 'returnsOfCustomer', place: 6, by: HUDA, daysAgo: 5 },
  { rule: 'returnsOfCustomer', place: 9, by: MAYA, daysAgo: 2 },
  { rule: 'returnsOfItem', place: 4, by: MAYA, daysAgo: 1 },
  { rule: 'returnsOfItem', place: 8, by: SAMI, daysAgo: 3 },
  { rule: 'target', user: YOUSSEF, by: HUDA, daysAgo: 2 },
  { rule: 'target', user: OMAR, by: HUDA, daysAgo: 0 },
  { rule: 'target', user: TARIQ, by: HUDA, daysAgo: 1 },
  { rule: 'notVisited', place: 12, by: SAMI, daysAgo: 4 },
  { rule: 'notVisited', place: 13, by: OMAR, daysAgo: 2 },
  { rule: 'emptyShelves', place: 2, by: MAYA, daysAgo: 1 },
  { rule: 'emptyShelves', place: 5, by: MAYA, daysAgo: 4 },
  // One customer with an old story.
  { rule: 'returnsOfItem', place: 6, by: OMAR, daysAgo: 9 },
  {
    rule: 'emptyShelves',
    place: 6,
    by: OMAR,
    daysAgo: 13,
    status: TaskStatus.completed,
    report: 9_001,
  },
  { rule: 'notVisited', place: 6, by: OMAR, daysAgo: 20, status: TaskStatus.closed },
  // The newest is closed, an older one is not.
  { rule: 'returnsOfCustomer', place: 12, by: OMAR, daysAgo: 1, status: TaskStatus.closed },
  {
    rule: 'emptyShelves',
    place: 10,
    by: OMAR,
    daysAgo: 6,
    status: TaskStatus.ignored,
    note: 'The shop is being rebuilt.',
  },
  {
    rule: 'notVisited',
    place: 11,
    by: OMAR,
    daysAgo: 3,
    status: TaskStatus.sentBack,
    note: 'Closed until Sunday.',
  },
  { rule: 'target', user: TARIQ, by: HUDA, daysAgo: 32, status: TaskStatus.completed },
];

const SURVEY = 1;
const MONTHLY = 4;

/** The figures behind it, as screens read them. */
function figuresOf({ rule, place = 0, user = 0 }: Case, CustomerID: number | null): object {
  // Amounts grow with the place, so that customers differ: place 3 has sales of 2320.5 and returns
  // of 562.5.
  const [MTDSales, MTDReturn] = [2_140.5 + 60 * place, 486 + 25.5 * place];
  // The remainder spreads the salesmen between 0.6 and 0.72: user 8 gets 0.6, user 6 gets 0.68 and
  // user 11 gets 0.72.
  if (rule === 'target') return { SalesTargetAchievementPerc: 0.6 + (user % 4) / 25 };
  if (rule === 'returnsOfItem') {
    // Only the first item follows the place of the customer; the other two have the same amounts
    // in each case. The last has returns without sales, so a share of returns can't be had by
    // dividing there.
    const sold = [
      { item: items[40]!, MTDSales, MTDReturn },
      { item: items[41]!, MTDSales: 318, MTDReturn: 96 },
      { item: items[12]!, MTDSales: 0, MTDReturn: 24.75 },
    ];
    return {
      List: sold.map(({ item: { ItemID, names }, ...figures }) => ({
        ItemID,
        ...inLan('ItemName', names),
        ...figures,
      })),
    };
  }
  // Rules about visits and shelves have no figures and end here with an empty object, which is
  // stored as {}. The check for a customer also rules out null for the lines below.
  if (rule !== 'returnsOfCustomer' || !CustomerID) return {};
  // Customer numbers start at 101 in the order of `ownShops`, so 101 is the shop at index 0. The
  // names are picked one by one to keep the other columns of the customer out of the JSON.
  const { CustomerDescLan1, CustomerDescLan2, CustomerDescLan3 } = customerOf(
    ownShops[CustomerID - 101]!,
    CustomerID,
  );
  const names = { CustomerDescLan1, CustomerDescLan2, CustomerDescLan3 };
  return { MTDSales, MTDReturn, List: [{ CustomerID, ...names, MTDSales, MTDReturn }] };
}

/** What has become of its task, the day after it was given. */
function outcomeOf({ daysAgo, note, report, status = TaskStatus.open }: Case, days: Days) {
  // A case of 13 days ago is settled 12 days ago at 11, one of yesterday today. The moment is
  // worked out for open cases too, but not used there.
  const settled = days.at(1 - daysAgo, 11);
  // Completed and closed both fill the completion date, ignored the cancellation date. Open and
  // sent back leave both null.
  const isDone = status === TaskStatus.completed || status === TaskStatus.closed;
  return {
    TaskStatusID: status,
    TaskCompletedDate: isDone ? settled : null,
    TaskCancelledDate: status === TaskStatus.ignored ? settled : null,
    TaskNote: note ?? null,
    MSReportID: report ?? null,
  };
}

/** Days off give more time. */
function dueDay(days: Days, { daysAgo, rule }: Case): number {
  // Counted from today, so a negative number means overdue: a patience of 3 for a case of 5 days
  // ago gives -2 if no day off lies between.
  let due = rules[rule].patience - daysAgo;
  // The end moves while the loop runs, so days that were added are checked as well. From -4 to 3
  // with two days off, the end becomes 5, and days 4 and 5 may add more. The day of the task
  // itself counts too.
  for (let day = -daysAgo; day <= due; day++) if (isOff(days, day)) due++;
  return due;
}

/** All of them, each with its task. */
export const exceptionRows = (days: Days) =>
  cases.map((one, index) => {
    // `user` becomes null when left out, because it goes straight into columns. `place` stays
    // undefined and is turned into a customer below.
    const { by, daysAgo, place, rule, user = null } = one;
    const { ExceptionID, importance, task } = rules[rule];
    const due = dueDay(days, one);
    const CustomerID = place ? customerOnRoute(days, place) : null;
    const ExceptionResultID = 5_001 + index;
    // Made into text once, so that the result and its task carry exactly the same figures.
    const figures = JSON.stringify(figuresOf(one, CustomerID));
    // Huda is not in `inCharge`, so her cases fall back to the empty list and both columns are
    // null.
    const [merchandiser = null, salesman = null] = inCharge[by] ?? [];
    return {
      by,
      result: {
        ExceptionResultID,
        ExceptionID,
        CustomerID,
        UserID: user,
        ExceptionTrackingPeriodID: user ? MONTHLY : 1,
        ExecutionDate: days.at(-daysAgo, 5),
        ExceptionStatusID: one.status ?? TaskStatus.open,
        HHUserID: merchandiser,
        ToHHUserID: salesman,
        ExceptionParameterExtraInfoJson: figures,
      },
      task: {
        UserTaskID: 8_001 + index,
        HHUserID: by,
        TaskTypeID: SURVEY,
        MSGroupID: rule === 'target' ? surveyGroups.hisMonth : surveyGroups.whatHappened,
        PriorityID: importance,
        ...inLan('TaskDesc', task as Names),
        ...outcomeOf(one, days),
        TaskCreationDate: days.at(-daysAgo, 5),
        TaskToDate: days.at(due, 5),
        TaskExpiryDate: days.at(due + 14, 5),
        TargetCustomerID: CustomerID,
        TargetUserID: user,
        RefExceptionResultID: ExceptionResultID,
        TaskMoreInfoJson: figures,
      },
    };
  });

/**
 * Statuses, rules and owners are the same for each role; only results and tasks are narrowed down.
 */
export default demo(({ days, role }) => {
  // If no user has this role, the number is undefined and matches no case, so a device other than
  // the supervisor's gets no results or tasks.
  const own = users.find((user) => user.role === role)?.HHUserID;
  const shown = exceptionRows(days).filter(({ by }) => role === 'supervisor' || by === own);
  return [
    rows(bfrdTaskStatus, [
      { TaskStatusID: TaskStatus.open, ...inLan('TaskStatus', ['New', 'جديدة', 'À traiter']) },
      { TaskStatusID: TaskStatus.completed, ...inLan('TaskStatus', ['Resolved', 'تم الحل', 'Résolue']) },
      { TaskStatusID: TaskStatus.ignored, ...inLan('TaskStatus', ['Ignored', 'تم التجاهل', 'Ignorée']) },
      { TaskStatusID: TaskStatus.sentBack, ...inLan('TaskStatus', ['Sent back', 'تمت الإعادة', 'Renvoyée']) },
      { TaskStatusID: TaskStatus.closed, ...inLan('TaskStatus', ['Closed', 'تم الإغلاق', 'Clôturée']) },
    ]),
    rows(
      bfrdException,
      Object.values(rules).map(({ ExceptionID, importance, name, patience, template }) => ({
        ExceptionID,
        ...inLan('ExceptionDesc', name as Names),
        ...inLan('ExceptionAdminDesc', name as Names),
        ...inLan('ExceptionShortDesc', name as Names),
        ExceptionTemplateID: template,
        ExceptionImportanceID: importance,
        ExceptionResolutionPeriod: patience,
      })),
    ),
    rows(
      bfrdExceptionTrackingResult,
      shown.map(({ result }) => result),
    ),
    rows(
      bfrdUserTask,
      shown.map(({ task }) => task),
    ),
    rows(
      bfrdExceptionToOwner,
      Object.entries(ownerOfUser).map(([user, owner]) => ({
        ToUserID: Number(user),
        ToOwnerID: owner.OwnerID,
        ...inLan('ToOwnerDesc', nameOf(owner)),
      })),
    ),
  ];
});
