/**
 * What a stock request has to meet before its summary, by the company's `SRValidateZeroQty`; and what the salesman has to ask for first: one more
 * request, or another day.
 */
import { html, type TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import { addDays, toDateTolkaString, toDMYString, toToday, toTolkaString } from '../../base/dates.ts';
import { namesFrom } from '../../base/names.ts';
import { messages } from '../../base/translations.ts';
import type { NewMessageBoxController } from '../../core/messages/core-newmessagebox.ts';
import { question, templates } from '../../core/messages/question.ts';
import { isWeekEnd } from '../../core/product/daysOff.ts';
import { packingOf } from '../../core/utils/units.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { dateTime } from '../../data/tables/table.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';
import type { Check } from '../../ui/asking/agree.ts';
import * as limits from './limits.ts';
import type { StockDraft } from './StockDocumentController.ts';
import type { StockLine } from './stockKinds.ts';

/** The values of `SRValidateZeroQty`. */
const Minimum = {
  /** Told with each quantity. */
  entered: 0,
  /** Told with each quantity, and of the whole request. */
  whole: 1,
  /** Those that are not met are listed. With 3 as well. */
  listed: 2,
};
/**
 * Without the setting the mode is 0. The checks below compare with `<` or for equality, so a value
 * of 3 takes the same branches as 2.
 */
const modeOf = ({ tolka }: App): number => tolka.getSetting('SRValidateZeroQty', Minimum.entered);

/**
 * In modes 0 and 1 a quantity is held against its minimum as it is entered. From 2 on this passes
 * everything, and `areMinimumsMet` lists the shortfalls together instead, so the same item is not
 * told twice.
 */
export const isAboveMinimum: Check<limits.LoadedQuantity> = (entry) =>
  modeOf(entry.app) < Minimum.listed ? limits.isAboveMinimum(entry) : undefined;

// The whole request -----------------------------------------------------------------------------------------------------

export const isNotPast: Check<StockDraft> = ({ app, header }) =>
  header.RequestDate && header.RequestDate.slice(0, 8) < toDateTolkaString(app.core.getDate())
    ? { message: 'SRDateLessToday' }
    : undefined;

/** For an item, or for the request: either is good for all of it. */
const isAllowed = ({ held }: Approvals, operation: string): boolean =>
  held.some(([, { ACTransRecord }]) => ACTransRecord.ACTransCode === operation);

/** Has a supervisor allow once for the whole request what goes beyond a limit of any item. */
const allowedOnce =
  (
    operation: string,
    goesBeyond: Check<limits.LoadedQuantity>,
    isWeighed: (mode: number, line: StockLine) => boolean,
  ): Check<StockDraft> =>
  ({ app, approvals, goods, vou }) => {
    const mode = modeOf(app);
    // One approval of this operation that is already held ends the check, even if it was given for
    // a single item; the lines are not looked at again.
    if (mode === Minimum.entered || isAllowed(approvals, operation)) return undefined;
    for (const line of goods.lines) {
      // A line that the mode leaves out gives `false` here and is skipped like one without an
      // objection. The others are checked with the quantity they have now, by the same limit
      // functions that serve single entries.
      const objection = isWeighed(mode, line) && goesBeyond({ app, line, value: line.ItemQty, vou });
      if (!objection) continue;
      const details = { ...objection.details, ACCustomField4: line.ItemID };
      // Only the first line beyond its limit is reported. `covers` makes the one approval count
      // for the whole request, so later lines over the limit are not asked about. The fields after
      // the spread replace those of the same name in the objection.
      return { ...objection, details, covers: 'all', isAboutDocument: true };
    }
    return undefined;
  };

/**
 * Weighed in mode 1 only, and not for items with a minimum of 0. From mode 2 on, `areMinimumsMet`
 * looks after minimums.
 */
export const holdsMinimum = allowedOnce(
  'EXDMINQTY',
  limits.isMinimumHeld,
  (mode, { MinQty }) => mode === Minimum.whole && MinQty !== 0,
);
/**
 * Unlike the minimum, the maximum is weighed for each line in every mode but 0.
 */
export const holdsMaximum = allowedOnce('EXDMAXQTY', limits.isBelowMaximum, () => true);

/** Too little of it would be there; or it is asked for in another number than it is packed in. */
function isMissed({ IsCWItem, ItemQty, MinOrderQty, MinQty, VanQty }: StockLine): boolean {
  if (IsCWItem) return false;
  // What is on the van counts together with what is asked for. With a minimum of 10 and 4 on the
  // van, asking for 5 gives 9 and is missed; asking for 6 is enough. An item that is not asked for
  // at all can be missed too.
  if (VanQty + ItemQty < MinQty) return true;
  // With lots of 12, asking for 6 is missed, and so is 18, which leaves 6 over; 24 is good. Asking
  // for nothing breaks no lot. The test for `MinOrderQty > 0` has to stay: a remainder by 0 is
  // NaN, which differs from 0, and every item without a lot size would be missed.
  return ItemQty !== 0 && MinOrderQty > 0 && (ItemQty < MinOrderQty || ItemQty % MinOrderQty !== 0);
}

/** The item in its units, and what is there, asked for and wanted of it. */
const seenBySupervisor = (line: StockLine) => ({
  ItemID: line.ItemID,
  ItemNumber: line.ItemNumber,
  ...namesFrom(line, 'ItemName'),
  ...packingOf(line),
  VanQty: line.VanQty,
  ItemQty: line.ItemQty,
  MinQty: line.MinQty,
  MinOrderQty: line.MinOrderQty,
});

/** He sees which ones. A supervisor is asked each time, since she looks at the list as it is then. */
export const areMinimumsMet: Check<StockDraft> = ({ app, approvals, goods }) => {
  if (modeOf(app) < Minimum.listed) return undefined;
  const missed = goods.lines.filter(isMissed);
  if (missed.length === 0) return undefined;
  // The objection brings its own `ask`, which runs in two steps: the salesman sees the list, then
  // a supervisor decides. It answers true only if both agree. The list is the one found when the
  // check ran, so a changed quantity shows only after the check is run again.
  return {
    message: 'itemNotMetValidation',
    ask: async () => {
      const { core, data, tolka } = app;
      const LabelData: Missed = { missed };
      const answer = await core.showNewMessageBox({ tplMessage: 'itemNotMetValidationMessage', LabelData });
      // Anything but the ok button, closing the dialog included, sends him back to his quantities
      // without troubling a supervisor.
      if (answer?.key !== 'ok') return false;
      const user = await data.transaction((tx) => tolka.getHHUser(tx));
      // The supervisor gets every missed item with its units and limits as JSON, also those beyond
      // the rows that the salesman's dialog has room for.
      const approval = await approvals.ask('EXCMINQTYORDQTY', {
        messageCode: 'itemNotMetValidation',
        messageParams: [missed.length],
        ACCustomField8: toTolkaString(core.getDate()),
        ACCustomField9: JSON.stringify({
          HHUserID: user?.HHUserID,
          HHUserName: user?.HHUserName,
          ...namesFrom(user, 'HHUserDesc'),
          itemNotMetValidationData: missed.map(seenBySupervisor),
        }),
      });
      return approval !== undefined;
    },
  };
};

/**
 * Handed to the `itemNotMetValidationMessage` template as its `LabelData`.
 */
interface Missed {
  missed: readonly StockLine[];
}

/** More than these nobody reads in a dialog. */
const SHOWN = 30;

function missedRow({ core, utils }: NewMessageBoxController, line: StockLine): TemplateResult {
  // Expects a line that `isMissed` has picked. If the van would hold its minimum, the lot size
  // must be what failed. A line that fails both tests shows the van's minimum only, in the same
  // order of precedence as in `isMissed`.
  const isPacked = line.VanQty + line.ItemQty >= line.MinQty;
  const [message, quantity] = isPacked ? ['inWholeOrders', line.MinOrderQty] : ['vanNeeds', line.MinQty];
  return html`<li class="row">
    <span class="name">${core.lan(line, 'ItemName')}</span>
    <span class="end">${utils.unitCounts(line, line.ItemQty)}</span>
    <span class="meta">${core.getText(message, [utils.unitText(line, quantity)])}</span>
  </li>`;
}

// One request more ------------------------------------------------------------------------------------------------------

/** What the company has not handed out yet. */
interface PendingRequest {
  /**
   * `readPending` sets these two by the list in which a row came: one is 1 and the other 0.
   */
  IsStockRequest: 0 | 1;
  IsAutoLoad: 0 | 1;
  VouDate: string;
}

/**
 * Stands for a missing setting as well. A limit of 0 is a real one: even with nothing pending, 0
 * is not less than 0 and the dialog opens.
 */
const NO_LIMIT = -1;

/**
 * Some companies let a salesman wait for so many loads only. Answers whether he may ask for one more: they are asked online, and a supervisor may
 * allow it.
 */
export async function mayRequest(app: App, approvals: Approvals): Promise<boolean> {
  const { core, data, tolka } = app;
  const most = tolka.getSetting('MaxNumOfPendingStockRequestsAndAutoLoadOrders', NO_LIMIT);
  if (most === NO_LIMIT) return true;
  // Only the refresh button starts another round, which asks the company again; each other way
  // through returns.
  for (;;) {
    const pending = await readPending(app);
    // Without an answer from the company he may not ask for more, since the count is unknown.
    if (!pending) return false;
    // The new request needs room of its own: with a limit of 3, two pending let him go on, while
    // three open the dialog.
    if (pending.length < most) return true;
    const SRCount = pending.filter(({ IsStockRequest }) => IsStockRequest).length;
    const figures = {
      MaxNumOfPendingStockRequestsAndAutoLoadOrders: most,
      SRCount,
      AutoloadCount: pending.length - SRCount,
      TotalCount: pending.length,
    };
    // `canExceed` decides whether the dialog offers ok at all, and so whether a supervisor can be
    // reached from here. It is granted unless the setting says otherwise.
    const LabelData: Waiting = {
      pending,
      most,
      canExceed: tolka.getSetting('AllowExcMaxNumOfPendingStockReqAndAutoLoadOrders', 1) === 1,
    };
    const answer = await core.showNewMessageBox({ tplMessage: 'pendingRequestsMessage', LabelData });
    if (answer?.key === 'refresh') continue;
    if (answer?.key !== 'ok') return false;
    const user = await data.transaction((tx) => tolka.getHHUser(tx));
    // The figures sent along are those of the round in which he tapped ok, so the supervisor
    // decides on the same numbers that he saw.
    const approval = await approvals.ask('VIMAXPNDSTKAUTO', {
      covers: 'all',
      messageCode: 'ExceedMaximum',
      messageParams: [pending.length, most],
      ACCustomField9: JSON.stringify({
        HHUserID: user?.HHUserID,
        HHUserName: user?.HHUserName,
        ...namesFrom(user, 'HHUserDesc'),
        ...figures,
      }),
    });
    return approval !== undefined;
  }
}

/** The latest first; nothing when the company could not be asked, which the user knows. */
async function readPending({ core, sync }: App): Promise<PendingRequest[] | undefined> {
  const answer: Outcome<{ data: unknown; data1: unknown }> = await sync.request(
    'GetNumberOfPendingStockRequestsAndAutoLoad',
    {},
    { standard: ['dbVersion', 'CompanyID', 'OwnerID'] },
  );
  if (!answer.ok) {
    const { message, params, reason } = answer;
    // A refusal is told as a server that is not available, and a diverted request gets no message
    // here. Other failures bring their own text.
    if (reason === 'refused') await core.showMessage('ServerNotAvailable');
    else if (reason !== 'diverted') await core.showMessage(message, params);
    return undefined;
  }
  // The reply holds two lists, `data` for stock requests and `data1` for prepared loads. Each row
  // is given the flags of its list, so that they can be told apart once merged.
  const read = (rows: unknown, kind: Omit<PendingRequest, 'VouDate'>) =>
    asRows({ columns: { VouDate: dateTime } }, rows, []).map((row) => ({ ...kind, ...row }));
  return [
    ...read(answer.reply.data, { IsStockRequest: 1, IsAutoLoad: 0 }),
    ...read(answer.reply.data1, { IsStockRequest: 0, IsAutoLoad: 1 }),
  ].sort((one, other) => other.VouDate.localeCompare(one.VouDate));
}

interface Waiting {
  pending: readonly PendingRequest[];
  most: number;
  canExceed: boolean;
}

// The day ---------------------------------------------------------------------------------------------------------------

/** So many days from now as the company says by `DefaultStockRequestDate`, tomorrow otherwise; and not on a day off. */
export function firstDate(app: App): string {
  // A negative setting counts as 0, so the proposed day is never before today, which `isNotPast`
  // would object to.
  const days = Math.max(0, app.tolka.getSetting('DefaultStockRequestDate', 1));
  let day = addDays(app.core.getDate(), days);
  // Days off are only skipped forwards. With a setting of 1 on a Thursday, and Friday and Saturday
  // off, the answer is Sunday.
  while (isWeekEnd(app, day)) day = addDays(day, 1);
  return toTolkaString(toToday(day));
}

// Another day -----------------------------------------------------------------------------------------------------------

/** The values of the customer setting `AllowChangeStockRequestDefaultDate`. */
const ChangeDate = { free: 1, approved: 2, never: 3 };

/**
 * The setting belongs to the customer being visited, or to number 0 when no visit is set. Without
 * a value the date may be changed freely.
 */
const changeOfDate = ({ core, tolka }: App): number =>
  tolka.getCustomerSetting(
    'AllowChangeStockRequestDefaultDate',
    core.getIntSetting('VisitCustomerID', 0),
    ChangeDate.free,
  );

/**
 * True for `approved` as well: the date can then be edited, and `mayChangeDate` asks for the
 * approval.
 */
export const canChangeDate = (app: App): boolean => changeOfDate(app) !== ChangeDate.never;

/**
 * Both are compared as text, so the two days must be written in the same format to count as
 * unchanged.
 */
export interface ChangedDate {
  app: App;
  from: string | null;
  to: string | null;
}

/** The day that the company has proposed becomes another one. */
export const mayChangeDate: Check<ChangedDate> = ({ app, from, to }) =>
  changeOfDate(app) === ChangeDate.approved && from !== to
    ? {
        message: 'AllowChangeStockRequestDefaultDate',
        params: [toDMYString(to)],
        approval: 'ALLWCHANGEDATE',
        details: {
          ACCustomField4: app.core.getIntSetting('HHUserID', 0),
          ACCustomField9: JSON.stringify({ DefaultStockRequestDate: from, NewStockRequestDate: to }),
        },
      }
    : undefined;

// What is said ----------------------------------------------------------------------------------------------------------

templates({
  // The name must equal the `tplMessage` that `areMinimumsMet` opens.
  itemNotMetValidationMessage: (box: NewMessageBoxController<Missed>) => {
    const { missed } = box.LabelData;
    const rows = missed.slice(0, SHOWN).map((line) => missedRow(box, line));
    // Of 34 missed items 30 are shown, followed by a row for 4 more. The heading still counts all
    // 34.
    const more =
      missed.length > SHOWN ? html`<li class="quiet">${box.text('andMore', missed.length - SHOWN)}</li>` : '';
    return question(box, ['cancel', 'ok'], [missed.length], html`<ul class="fields">${rows}${more}</ul>`);
  },
  pendingRequestsMessage: (box: NewMessageBoxController<Waiting>) => {
    const { canExceed, most, pending } = box.LabelData;
    const rows = pending.map(
      ({ IsAutoLoad, VouDate }) => html`<li class="row">
        <span class="name">${box.text(IsAutoLoad ? 'preparedLoad' : 'pendingRequest')}</span>
        <span class="end">${toDMYString(VouDate)}</span>
      </li>`,
    );
    // `mayRequest` looks for this key to read the pending loads anew.
    const again = html`<button type="button" class="btn" key="refresh">${box.text('lookAgain')}</button>`;
    const entries = html`<ul class="fields">${rows}</ul>${again}`;
    // Without `canExceed` only leaving and looking again remain. The parameters fill {0} with the
    // number pending and {1} with the limit.
    return question(box, canExceed ? ['cancel', 'ok'] : ['cancel'], [pending.length, most], entries);
  },
});

// Each entry has its texts in the order English, Arabic, French. In `{0|…|…}` the number picks one
// of the forms and # stands for it; Arabic needs more forms than the others. The keys are used as
// plain strings above, and a suffix such as `.ok` or `.cancel` names a part of that dialog, so a
// renamed key must be changed in both places.
messages({
  SRDateLessToday: [
    'That day has passed. Choose another one.',
    'مضى هذا اليوم. اختر يومًا آخر.',
    'Ce jour est passé. Choisissez-en un autre.',
  ],
  InsertSRItems: ['Nothing is asked for yet', 'لم تطلب أي كمية بعد', "Rien n'est encore demandé"],
  EmptySR: ['Nothing is asked for', 'لا توجد كمية مطلوبة', "Rien n'est demandé"],
  itemNotMetValidation: [
    '{0|1 item misses|# items miss} the minimum',
    '{0|صنف واحد|صنفان|# أصناف|# صنفًا|# صنف} دون الحد الأدنى',
    '{0|# article est|# articles sont} sous le minimum',
  ],
  itemNotMetValidationMessage: [
    '{0|1 item misses|# items miss} the minimum',
    '{0|صنف واحد|صنفان|# أصناف|# صنفًا|# صنف} دون الحد الأدنى',
    '{0|# article est|# articles sont} sous le minimum',
  ],
  'itemNotMetValidationMessage.cancel': ['Change it', 'تعديل', 'Modifier'],
  'itemNotMetValidationMessage.ok': ['Ask a supervisor', 'اطلب موافقة', 'Demander'],
  vanNeeds: ['The van should hold {0}', 'يجب أن تحمل الشاحنة {0}', 'Le véhicule doit en avoir {0}'],
  inWholeOrders: ['Comes in lots of {0}', 'يُطلب بمضاعفات {0}', 'Se commande par {0}'],
  andMore: ['and {0} more', 'و{0} أخرى', 'et {0} autres'],
  pendingRequestsMessage: [
    'You are waiting for {0|1 load|# loads} already',
    'ما زلت تنتظر {0|تحميلًا واحدًا|تحميلين|# تحميلات|# تحميلًا|# تحميل}',
    'Vous attendez déjà {0|# chargement|# chargements}',
  ],
  'pendingRequestsMessage.more': [
    'You may wait for {1} at a time.',
    'يُسمح بانتظار {1} في الوقت نفسه.',
    'Vous pouvez en attendre {1} à la fois.',
  ],
  'pendingRequestsMessage.cancel': ['Leave', 'خروج', 'Quitter'],
  lookAgain: ['Look again', 'تحديث', 'Actualiser'],
  'pendingRequestsMessage.ok': ['Ask a supervisor', 'اطلب موافقة', 'Demander'],
  pendingRequest: ['Stock request', 'طلب بضاعة', 'Demande de stock'],
  preparedLoad: ['Prepared load', 'تحميل مجهّز', 'Chargement préparé'],
  ExceedMaximum: [
    'One more load, although {0} are on the way and {1} may be',
    'تحميل إضافي مع وجود {0} قيد الانتظار والحد {1}',
    'Un chargement de plus : {0} en attente, {1} permis',
  ],
  AllowChangeStockRequestDefaultDate: [
    'Goods on {0} need an approval',
    'طلب البضاعة ليوم {0} يحتاج إلى موافقة',
    'Livrer le {0} demande une autorisation',
  ],
});
