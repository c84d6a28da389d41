/**
 * What the company has noticed and a salesman or a merchandiser has to see to: the customers or colleagues whom it concerns, the exceptions of one
 * of them, and what he does about an exception. In a visit he begins with those of its customer.
 */
import { type Picture, PictureKind } from '../../core/images/album.ts';
import { readExceptions, type TrackedException } from '../../core/product/exceptions.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { sql } from '../../data/sql.ts';
import type { ExceptionReason } from '../../data/tables/exceptionActions.ts';
import { TaskStatus } from '../../data/tables/exceptions.ts';
import type { PictureRank } from '../../data/tables/locations.ts';
import { FormPage } from '../../documents/FormPage.ts';
import { dropPicturesIn } from '../../documents/pictures.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { Form } from '../../ui/form/Form.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { PICTURE_RANKS } from '../../ui/pictures/pictureRanks.ts';
import { askExceptions, refreshExceptions } from '../../ui/synchronization/exceptionRefresh.ts';
import { readStates, type States, stateName } from '../exceptionState.ts';
import common from '../texts.ts';
import { colleagueOf, customerKey, type ExceptionGroup, groupsOf, passes } from './exceptionGroups.ts';
import { type EarlierAction, type People, readHistory, readPeople } from './exceptionHistory.ts';
import {
  ACTIONS,
  type ActionKey,
  type ActionValues,
  isSettled,
  settleException,
  takesPictures,
} from './settleException.ts';
import texts from './texts.ts';

const REASONS = sql<ExceptionReason>`SELECT * FROM bfrdExceptionReason ORDER BY Id`;

/** By whom the first list is divided. */
const View = { customers: 1, colleagues: 2 } as const;

export class MerchandisingExceptionController extends ScreenController {
  exceptions: readonly TrackedException[] = [];
  /** One of `FILTERS`, for all lists. */
  filterID: number = TaskStatus.open;
  viewTypeID: number = View.customers;
  /** What was done about the open exception before. */
  history: readonly EarlierAction[] = [];
  /** All that is known about it is shown. */
  isExpand = false;
  people: People = new Map();
  states: States = new Map();
  isRefreshing = false;
  /** The company could not be asked for them last. */
  isOld = !this.device.isOnline;

  readonly editor = new FormPage<ActionValues>(this);
  readonly pictures = new PictureGrid<Picture>(this, {
    pictures: () => this.editor.form?.values.images ?? [],
    change: (images) => {
      if (this.editor.form) this.editor.form.values.images = images;
      this.editor.keep();
    },
    make: (PictureID): Picture => ({
      ...this.pictures.newPicture(PictureID),
      IsSelected: 0,
      _IsAttachment: 0,
    }),
    imageType: () => PictureKind.location,
    ranks: () => this.#ranks,
    takeKey: 'takePicture',
  });

  #ranks: readonly PictureRank[] = [];
  #reasons: readonly ExceptionReason[] = [];
  /** The key of the open group. */
  #group = '';
  #opened: TrackedException | undefined;

  async initPanel(): Promise<void> {
    await this.#read();
    const kept = this.editor.takeUp();
    const customerId = this.core.getIntSetting('VisitCustomerID', 0);
    if (customerId !== 0) this.#openGroup(customerKey(customerId));
    else this.openPage({ name: 'groups' });
    if (kept) await this.#takeUp(kept.typed);
    else if (!this.isOld) this.run(() => this.#refresh(async () => (await refreshExceptions(this.app)).ok));
  }

  /** A killed app was in the middle of it, unless it was killed right after the save. */
  async #takeUp(typed: ActionValues): Promise<void> {
    const exception = this.exceptions.find((one) => one.ExceptionResultID === typed.ExceptionResultID);
    const isDone = exception?.StatusID === typed.actionID;
    if (!exception || (isDone && (await this.data.transaction((tx) => isSettled(tx, typed))))) {
      this.editor.keep();
      return dropPicturesIn(this.app, typed);
    }
    if (this.page?.name === 'groups') this.#openGroup(this.#keyOf(exception));
    await this.#openException(exception, typed);
  }

  /** After a synchronisation, of whatever kind. */
  onPanelChange(): Promise<void> {
    return this.#read();
  }

  async #read(): Promise<void> {
    await this.data.transaction(async (tx) => {
      this.exceptions = await readExceptions(this.app, tx);
      this.people = await readPeople(tx);
      this.states = await readStates(tx);
      this.#reasons = await tx.getKept(REASONS);
      this.#ranks = await tx.getKept(PICTURE_RANKS);
      // A colleague may have acted on the open one meanwhile.
      if (this.#opened) this.history = await readHistory(tx, this.#opened.ExceptionResultID);
    });
  }

  async #refresh(work: () => Promise<boolean>): Promise<void> {
    if (this.isRefreshing) return;
    this.isRefreshing = true;
    try {
      this.isOld = !(await work());
    } finally {
      this.isRefreshing = false;
    }
  }

  // The lists -------------------------------------------------------------------------------------------------------------

  get isByCustomer(): boolean {
    return this.viewTypeID === View.customers;
  }

  #keyOf = (exception: TrackedException): string =>
    this.isByCustomer ? exception.Target : `U${colleagueOf(this.core.hhType, exception)}`;

  /** Those in which something passes the filter. */
  get groups(): readonly ExceptionGroup[] {
    return groupsOf(
      this.exceptions.filter((one) => passes(this.filterID, one)),
      this.#keyOf,
    );
  }

  /** All of the open group, the newest first. */
  get groupExceptions(): readonly TrackedException[] {
    return this.exceptions.filter((one) => this.#keyOf(one) === this.#group);
  }

  nameOf(group: string, [first]: readonly TrackedException[]): string {
    if (!first) return '';
    if (this.isByCustomer) return this.lan(first, 'TargetDesc');
    const colleague = this.people.get(Number(group.slice(1)));
    return colleague ? this.lan(colleague, 'HHUserDesc') : this.text(texts.nobodyElse);
  }

  async onExceptionHeaderLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const [what, value] = key.split('_');
    if (what === 'viewType') this.viewTypeID = Number(value);
    if (what === 'status') this.filterID = Number(value);
    if (what === 'RefreshException') await this.#refresh(() => askExceptions(this.app));
  }

  onExceptionListItemTap({ record }: RecordTap<ExceptionGroup>): void {
    this.#openGroup(record.key);
  }

  #openGroup(key: string): void {
    this.#group = key;
    const ofColleague = this.core.hhType === 'KyMerchandising' ? texts.ofSalesman : texts.ofMerchandiser;
    const subtitle = this.nameOf(key, this.groupExceptions);
    this.openPage({
      name: 'group',
      titlebar: {
        title: this.isByCustomer ? texts.ofCustomer : ofColleague,
        ...(subtitle && { subtitle }),
      },
    });
  }

  onExceptionGroupListItemTap({ record }: RecordTap<TrackedException>): Promise<void> {
    return this.#openException(record);
  }

  // An exception ------------------------------------------------------------------------------------------------------------

  /** The open one as it is now. One that the company has withdrawn stays in sight as it was. */
  get selectedException(): TrackedException | undefined {
    const id = this.#opened?.ExceptionResultID;
    return this.exceptions.find(({ ExceptionResultID }) => ExceptionResultID === id) ?? this.#opened;
  }

  async #openException(exception: TrackedException, typed?: ActionValues): Promise<void> {
    const { ExceptionResultID } = exception;
    this.history = await this.data.transaction((tx) => readHistory(tx, ExceptionResultID));
    this.#opened = exception;
    this.isExpand = false;
    const before = { ExceptionResultID, actionID: null, ReasonUseACID: null, note: null, images: [] };
    const subtitle = this.lan(exception, 'TargetDesc');
    this.editor.open(
      { name: 'details', titlebar: { title: common.exception, subtitle } },
      this.#formFor(before, typed ?? before),
    );
  }

  /** Each action has reasons of its own, and the company may change them while the form is open. */
  #formFor(before: ActionValues, typed: ActionValues): Form<ActionValues> {
    const reasons = (): ExceptionReason[] => this.#reasonsFor(typed.actionID);
    return new Form<ActionValues>(
      this,
      [
        {
          name: 'ReasonUseACID',
          key: 'takeAction',
          type: 'list',
          label: texts.reason,
          isNeeded: true,
          get rows() {
            return reasons();
          },
          valueField: 'ReasonUseACID',
          displayField: 'ReasonUseACDesc',
        },
        { name: 'note', key: 'addNote', type: 'note', label: texts.note, isNullable: true },
      ],
      before,
      typed,
    );
  }

  #reasonsFor(status: number | null): ExceptionReason[] {
    const ExceptionID = this.selectedException?.ExceptionID;
    return this.#reasons.filter((one) => one.ExceptionID === ExceptionID && one.StatusID === status);
  }

  /** Those for which the company has reasons. */
  get actions(): readonly ActionKey[] {
    const keys = Object.keys(ACTIONS) as ActionKey[];
    return keys.filter((key) => this.#reasonsFor(ACTIONS[key]).length > 0);
  }

  get actionKey(): ActionKey | undefined {
    return this.actions.find((key) => ACTIONS[key] === this.editor.form?.values.actionID);
  }

  onExceptionDetailsLabelTap({ key }: Pick<KeyTap, 'key'>): void {
    if (key === 'isExpand') this.isExpand = !this.isExpand;
  }

  async onConfirmLabelTap(tap: KeyTap): Promise<void> {
    const { form } = this.editor;
    if (!form) return; // A second tap comes when the page is closing.
    const { key } = tap;
    if (key in ACTIONS) await this.#choose(key as ActionKey, tap);
    else if (key === 'cancel') await this.closePage();
    else if (key === 'confirm') await this.#confirm(form.values);
    else if (!takesPictures(form.values.actionID) || !(await this.pictures.tap(tap)))
      await this.editor.onTap(tap);
  }

  /** He is asked for the reason at once: without one nothing is saved. */
  async #choose(action: ActionKey, tap: KeyTap): Promise<void> {
    const { before, values } = this.editor.form!;
    const actionID = ACTIONS[action];
    // An action alone is chosen again at once: nobody is asked before he leaves it.
    if (values.actionID !== actionID)
      this.editor.form = this.#formFor({ ...before, actionID }, { ...values, actionID, ReasonUseACID: null });
    this.editor.keep();
    await this.editor.onTap({ ...tap, key: 'takeAction' });
  }

  async #confirm(values: ActionValues): Promise<void> {
    const { core } = this;
    const { actionID, ReasonUseACID } = values;
    if (actionID === null) return core.showMessage('selectAction');
    const reason = this.#reasonsFor(actionID).find((one) => one.ReasonUseACID === ReasonUseACID);
    if (!reason) return this.refuseField('takeAction', 'selectActionReason');
    const state = stateName(this, actionID);
    const asked = await core.showConfirmMessage('ConfirmMerchException', [
      state,
      this.lan(reason, 'ReasonUseACDesc'),
    ]);
    if (!asked) return;
    if (!(await settleException(this.app, { ...values, actionID, ReasonUseACID: reason.ReasonUseACID })))
      return;
    // Who has sent it back after all shows none.
    await dropPicturesIn(this.app, values);
    await this.#read();
    await this.editor.close();
    // Where nothing is left the next customer is.
    if (!this.groupExceptions.some((one) => passes(this.filterID, one))) await this.closePage();
    core.tell('ExceptionSettled', [state]);
  }
}
