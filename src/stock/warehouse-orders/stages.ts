/** The two steps of an order in a warehouse, side by side: its keeper accepts it, then somebody picks the goods. */
import type { Text } from '../../base/translations.ts';
import texts from './texts.ts';

export interface Stage {
  /** The state in which orders wait for it. */
  status: 'S' | 'P';
  title: Text;
  /** On the list, when nothing waits. */
  nothing: Text;
  hint: Text;
  /** The `OwnerTypeID` of those who do it. */
  ownerTypes: readonly number[];
  /** The operations that tell the goods, and take the answer: for a load and for an unload. */
  details: string;
  confirm: { readonly 32: string; readonly 38: string };
  /** Goods are counted from nothing up to what was ordered, and pieces by their numbers. Nobody else can do it meanwhile. */
  isPicking: boolean;
  entered: Text;
  act: Text;
  question: string;
  /** What is told once it is done. */
  told: string;
}

const SUPERVISOR = 6;
const KEEPER = 7;

export const stages = {
  managevanloadoperations: {
    status: 'S',
    title: texts.ordered,
    nothing: texts.nothingOrdered,
    hint: texts.nothingOrderedHint,
    ownerTypes: [KEEPER],
    details: 'GetLoadDetailData',
    confirm: { 32: 'ConfirmLoadOrder', 38: 'ConfirmUnLoadOrder' },
    isPicking: false,
    entered: texts.quantity,
    act: texts.accept,
    question: 'ConfirmLoadOrder',
    told: 'LoadOerderConfirmComplete',
  },
  processvanloadoperations: {
    status: 'P',
    title: texts.toPick,
    nothing: texts.nothingToPick,
    hint: texts.nothingToPickHint,
    ownerTypes: [SUPERVISOR, KEEPER],
    details: 'GetLoadOrderItemWithSerials',
    confirm: { 32: 'ConfirmSPLoadOrder', 38: 'ConfirmSPUnLoadOrder' },
    isPicking: true,
    entered: texts.picked,
    act: texts.done,
    question: 'ConfirmPickedOrder',
    told: 'OrderIsPicked',
  },
} as const satisfies Record<string, Stage>;
export type StageName = keyof typeof stages;
