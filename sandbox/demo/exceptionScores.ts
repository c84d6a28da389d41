/** How the company scores its salesmen this month, by what it looks at all the time. Nobody has to see to it: that is what tasks are for. */
import {
  bfrdException,
  bfrdExceptionTrackingResult,
  Importance,
  TaskStatus,
} from '../../src/data/tables/exceptions.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';
import { appTypes } from './users.ts';

const NO_FIGURES = 6;
const MONTHLY = 4;

/** Each with how much it weighs, and the score of each salesman by his user: Sami, Omar, Tariq and Youssef. */
const SCORED = [
  {
    ExceptionID: 11,
    names: ['Few returns', 'مرتجعات قليلة', 'Peu de retours'],
    weight: 30,
    scores: { 1: 0.94, 6: 0.71, 8: 0.82, 11: 0.38 },
  },
  {
    ExceptionID: 12,
    names: ['Route followed', 'الالتزام بخط السير', 'Tournée respectée'],
    weight: 30,
    scores: { 1: 0.88, 6: 0.93, 8: 0.74, 11: 0.66 },
  },
  {
    ExceptionID: 13,
    names: ['Invoices paid in time', 'فواتير مدفوعة في موعدها', 'Factures payées à temps'],
    weight: 25,
    scores: { 1: 0.62, 6: 0.48, 8: 0.57, 11: 0.29 },
  },
  {
    ExceptionID: 14,
    names: ['New customers', 'عملاء جدد', 'Nouveaux clients'],
    weight: 15,
    scores: { 1: 0.5, 6: 1, 8: 0.75 },
  },
] as const;

export default demo(({ days, role }) => {
  const scored = appTypes[role] === 'KySupervisor' ? SCORED : [];
  return [
    rows(
      bfrdException,
      scored.map(({ ExceptionID, names }) => ({
        ExceptionID,
        ...inLan('ExceptionDesc', names),
        ...inLan('ExceptionAdminDesc', names),
        ...inLan('ExceptionShortDesc', names),
        ExceptionTemplateID: NO_FIGURES,
        ExceptionImportanceID: Importance.low,
        ExceptionResolutionPeriod: 0,
      })),
    ),
    rows(
      bfrdExceptionTrackingResult,
      scored.flatMap(({ ExceptionID, scores, weight }) =>
        Object.entries(scores).map(([user, score]) => ({
          ExceptionResultID: 100 * ExceptionID + Number(user),
          ExceptionID,
          UserID: Number(user),
          ExceptionTrackingPeriodID: MONTHLY,
          ExecutionDate: days.at(0),
          ExceptionScore: score,
          ExceptionScoreWeight: weight,
          ExceptionStatusID: TaskStatus.closed,
        })),
      ),
    ),
  ];
});
