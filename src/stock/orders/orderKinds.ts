/**
 * What supervisors order for the vans of their salesmen, a row for each to be read next to each other: loads that salesmen have asked for,
 * unloads, and what a warehouse has sent back of both. All of them are chosen from one list (`OrderChoiceController.ts`) and decided on one
 * screen (`TeamOrderController.ts`).
 */
import type { Text } from '../../base/translations.ts';
import { PreparedKind } from '../../data/tables/preparedLoads.ts';
import { operation } from '../../documents/serials.ts';
import type { IconName } from '../../kit/icon.ts';
import texts from './texts.ts';

export interface OrderKind {
  /** Goods come into the van, or leave it. */
  way: 'in' | 'out';
  type: (typeof PreparedKind)[keyof typeof PreparedKind];
  /** The warehouse has sent it back: it begins with what was ordered, and keeps its number. */
  isBack: boolean;

  /** The operations of the company that list the salesmen, tell the goods of one, and take the order. */
  list: string;
  details: string;
  confirm: string;
  /** What the company answers when it has taken the order. */
  success: string;
  /** Why there are no goods to order. */
  none: string;
  /** Nothing comes of it, after a question. */
  reject?: { operation: string; question: string };

  title: Text;
  /** On the list, when nobody waits. */
  nothing: readonly [icon: IconName, text: Text, hint: Text];
  entered: Text;
  question: string;
  /** How an approval names it. */
  operation: ReturnType<typeof operation>;
  /** The unit that plus and minus count in, and that the keypad begins with. */
  unit: 'DefaultLoadUnitID' | 'DefaultUnloadUnitID';
  /** She says for which day it is. */
  hasDate?: true;
}

const load = {
  way: 'in',
  type: PreparedKind.load,
  entered: texts.orderLoad,
  none: 'OrderIsDealtWith',
  question: 'ConfirmTeamLoad',
  operation: operation('Load of a salesman', 'تحميل مندوب'),
  unit: 'DefaultLoadUnitID',
} as const;

const unload = {
  way: 'out',
  type: PreparedKind.unload,
  entered: texts.orderUnload,
  question: 'ConfrimUnload',
  operation: operation('Unload of a salesman', 'تفريغ مندوب'),
  unit: 'DefaultUnloadUnitID',
} as const;

export const orderKinds = {
  autoload: {
    ...load,
    isBack: false,
    list: 'GetSupervisorLoadOwner',
    details: 'GetSupervisorLoadDetails',
    confirm: 'ConfirmSupervisorLoad',
    success: 'LoadOrderConfirmed',
    reject: { operation: 'RejectSupervisorLoad', question: 'ConfirmRejectSR' },
    title: texts.loads,
    nothing: ['truck', texts.noLoads, texts.noLoadsHint],
    hasDate: true,
  },
  autounload: {
    ...unload,
    isBack: false,
    list: 'GetSupervisorUnloadOwner',
    details: 'GetSupervisorUnloadDetails',
    confirm: 'ConfirmSupervisorUnload',
    success: 'UnloadConfirmed',
    none: 'NothingToUnload',
    title: texts.unloads,
    nothing: ['truck', texts.noSalesmen, texts.noSalesmenHint],
  },
  sentbackautoload: {
    ...load,
    isBack: true,
    list: 'GetSupervisorLoadBack',
    details: 'GetSupervisorLoadBackDetail',
    confirm: 'ConfirmSupervisorLoadBack',
    success: 'SendbackConfirmed',
    reject: { operation: 'RejectSupervisorLoadBack', question: 'ConfirmDeleteSentBack' },
    title: texts.loadsBack,
    nothing: ['warehouse', texts.nothingBack, texts.nothingBackHint],
  },
  sentbackautounload: {
    ...unload,
    isBack: true,
    list: 'GetSupervisorUnloadBack',
    details: 'GetSupervisorUnloadBackDetail',
    confirm: 'ConfirmSupervisorUnloadBack',
    success: 'SendbackConfirmed',
    none: 'OrderIsDealtWith',
    reject: { operation: 'RejectSupervisorUnloadBack', question: 'CancelUnload' },
    title: texts.unloadsBack,
    nothing: ['warehouse', texts.nothingBack, texts.nothingBackHint],
  },
} as const satisfies Record<string, OrderKind>;
export type OrderKindName = keyof typeof orderKinds;
