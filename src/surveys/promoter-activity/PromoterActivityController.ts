/** A promoter in a shop: she chooses an activity, and notes one visitor after the other. */
import { sumOf } from '../../base/arrays.ts';
import { oneAtATime } from '../../base/async.ts';
import { toTolkaString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import { PictureKind } from '../../core/images/album.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { PromotedItem } from '../../data/tables/promoterActivity.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { NumberCode } from './NumberCode.ts';
import {
  type ChoiceColumn,
  isSaved,
  type Offer,
  readOffer,
  surveysOfNumber,
  type TodaysCount,
  todaysVisitors,
} from './queries.ts';
import { saveVisitor } from './saveVisitor.ts';
import texts from './texts.ts';
import {
  type ListName,
  type Missing,
  newVisitor,
  type OfferedActivity,
  type Visitor,
  type VisitorPicture,
  VisitorSurvey,
} from './VisitorSurvey.ts';

/** The keys that open the lists of products. */
export const LIST_KEYS = { other: 'addCompatitorItem', own: 'addOurItem', gift: 'addGiftItem' } as const;

const activitySearch = searchBy<OfferedActivity>((activity) =>
  namesOf(activity, 'PromoterActivityShortName'),
);

export class PromoterActivityController extends ScreenController<{ PromoterActivityID?: number }> {
  offer!: Offer;
  #today: readonly TodaysCount[] = [];
  #searched = '';
  /** Who stands before her; nobody while she chooses an activity. */
  visitor: VisitorSurvey | undefined;
  readonly code = new NumberCode(this);
  readonly #once = oneAtATime();
  /** The question that has kept him from being saved, until something is entered. */
  missing: Missing | undefined;

  readonly pictures = new PictureGrid<VisitorPicture>(this, {
    pictures: () => this.visitor?.entered.pictures ?? [],
    change: (pictures) => this.enter({ pictures }),
    make: (PictureID) => ({ PictureID, PictureTakeTime: toTolkaString(this.now()) }),
    imageType: () => PictureKind.document,
  });

  readonly unsaved = new UnsavedWork<{ PromoterActivityID?: number; visitor?: Visitor }>(this, {
    entered: () =>
      this.visitor
        ? { PromoterActivityID: this.visitor.activity.PromoterActivityID, visitor: this.visitor.entered }
        : {},
    isMissed: () => this.visitor?.isBegun === true,
  });

  async initPanel({ PromoterActivityID }: { PromoterActivityID?: number }): Promise<void> {
    const kept = this.unsaved.takeUp();
    const id = kept?.PromoterActivityID ?? PromoterActivityID;
    const isDone = await this.data.transaction(async (tx) => {
      this.offer = await readOffer(tx);
      return kept?.visitor ? isSaved(tx, kept.visitor.PromoterActivitySurveyGuid) : false;
    });
    await this.#count();
    const { activities } = this.offer;
    const asked = activities.find((one) => one.PromoterActivityID === id);
    // Where there is one there is nothing to choose.
    if (activities.length !== 1) this.openPage({ name: 'activities' });
    const activity = asked ?? (activities.length === 1 ? activities[0] : undefined);
    // Who was asked for a promotion that has ended meanwhile is no visitor of another one.
    if (activity) this.#open(activity, asked && !isDone ? kept?.visitor : undefined);
  }

  /** New data have come: who is before her is asked what was offered when he came. */
  async onPanelChange(): Promise<void> {
    this.offer = await this.data.transaction(readOffer);
    await this.#count();
  }

  onBackButtonTap(): Promise<boolean> {
    return this.unsaved.stays();
  }

  async onRemovePanel(): Promise<void> {
    this.#leave();
  }

  // Activities --------------------------------------------------------------------------------------------------------------

  get activities(): readonly OfferedActivity[] {
    return activitySearch(this.#searched)(this.offer.activities);
  }

  geTitlebarSearchData(text: string): void {
    this.#searched = text;
  }

  onActivityListItemTap({ record }: RecordTap<OfferedActivity>): void {
    this.#open(record);
  }

  #open(activity: OfferedActivity, entered?: Visitor): void {
    this.openPage({
      name: 'visitor',
      titlebar: { title: this.lan(activity, 'PromoterActivityShortName'), isForVisit: true },
      confirmContainer: () => this.#mayLeave(),
    });
    const visitor = new VisitorSurvey(activity, entered);
    // What the company was asked before the app was killed it answers no more.
    if (!visitor.entered.check?.sentAt) visitor.enter({ check: undefined });
    this.#begin(visitor);
  }

  async #mayLeave(): Promise<boolean> {
    if (!(await this.unsaved.mayGiveUp())) return false;
    this.#leave();
    this.unsaved.keep();
    return true;
  }

  #leave(): void {
    this.pictures.giveUp();
    this.code.follow(undefined);
    this.visitor = undefined;
  }

  // Visitors ----------------------------------------------------------------------------------------------------------------

  /** How many came today: to an activity, with this state, or in all. */
  visitorsToday(activity: OfferedActivity, state?: number): number {
    const counted = this.#today.filter(
      ({ PromoterActivityID, PromoterActivityStateID }) =>
        PromoterActivityID === activity.PromoterActivityID &&
        (state ?? PromoterActivityStateID) === PromoterActivityStateID,
    );
    return sumOf(counted, ({ visitors }) => visitors);
  }
  async #count(): Promise<void> {
    this.#today = await this.data.transaction((tx) => todaysVisitors(tx, this.now()));
  }

  /** He is asked what the company wants to know by now. An activity that has ended goes on until she leaves it. */
  #next(entered?: Visitor): VisitorSurvey {
    const { activity } = this.visitor!;
    const { activities } = this.offer;
    const offered = activities.find((one) => one.PromoterActivityID === activity.PromoterActivityID);
    return new VisitorSurvey(offered ?? activity, entered);
  }

  #begin(visitor: VisitorSurvey): void {
    this.visitor = visitor;
    this.code.follow(visitor.entered.check);
    this.#keep();
  }

  #keep(): void {
    this.missing = undefined;
    this.unsaved.keep();
  }

  enter(changed: Partial<Visitor>): void {
    this.visitor?.enter(changed);
    this.#keep();
  }

  /** With another state, as with the next tap on the same one, somebody else may stand there: nothing of the one before goes on to him. */
  async onStatusListItemTap({ key }: KeyTap): Promise<void> {
    const state = Number(key.split('_')[1]);
    if (!state || !this.visitor) return;
    if (this.visitor.isBegun && (await this.core.showConfirmMessage('changeVisitorState')) !== true) return;
    this.pictures.giveUp();
    this.#begin(this.#next(newVisitor(state)));
    this.focusField(key); // another key by now
  }

  /** One of several answers: by a key of its own, or out of a longer list. */
  async onChoiceTap({ element, key }: KeyTap): Promise<void> {
    const [name, id] = key.split('_') as [ChoiceColumn, string?];
    if (id === 'more') {
      const chosen = await this.core.showMenuList({
        rows: this.choicesOf(name),
        valueField: 'id',
        displayField: 'Name',
        value: this.visitor?.entered[name],
        title: this.text(texts[name]),
        anchor: element,
      });
      if (chosen) this.enter({ [name]: chosen.id });
    } else if (id) this.enter({ [name]: Number(id) });
  }

  /** The reasons are those of the state. */
  choicesOf(name: ChoiceColumn) {
    const state = this.visitor?.entered.PromoterActivityStateID;
    return this.offer.choices[name].filter((choice) => choice.state === null || choice.state === state);
  }

  onSurveyDetailsLabelChange({ key, value }: LabelChange): void {
    this.enter({ [key]: value || null });
  }

  async onSurveyDetailsLabelTap(tap: KeyTap): Promise<void> {
    const { entered } = this.visitor!;
    const { key } = tap;
    if (key === 'IsSmoker' || key === 'SocialMediaAccount' || key === 'IsWithSupervisor')
      this.enter({ [key]: entered[key] ? 0 : 1 });
    else if (key.startsWith('GenderID_')) this.enter({ GenderID: Number(key.split('_')[1]) });
    else if (key === 'sendCode') await this.#sendCode();
    else if (key === 'submit') await this.onConfirmSurvey();
    else await this.pictures.tap(tap);
  }

  async #sendCode(): Promise<void> {
    if (this.visitor!.mobile) await this.code.send();
    else await this.refuseField('VisitorMobile', 'PleaseEnterTheVisitorMobile');
  }

  // Products ----------------------------------------------------------------------------------------------------------------

  /** A tap on a product is one piece of it; the key behind them opens the list, for more. */
  async onProductTap({ key }: KeyTap): Promise<void> {
    const visitor = this.visitor!;
    const [list, id] = key.split('_') as [ListName, string?];
    const opened = visitor.lists.find((one) => LIST_KEYS[one] === key);
    if (opened) return this.#chooseProducts(opened);
    const item = visitor.activity.items[list]?.find(({ ItemID }) => ItemID === Number(id));
    if (!item) return;
    const wantsSerials = list === 'own' && visitor.hasSerials;
    if (!(wantsSerials && visitor.entered.products.own[item.ItemID]) && !visitor.toggle(list, item))
      return this.core.showMessage('QtyExceedMaxQty', [visitor.most(list)]);
    this.#keep();
    if (wantsSerials) await this.#readSerials(item);
  }

  async #chooseProducts(list: ListName): Promise<void> {
    const { activity, entered } = this.visitor!;
    const levels = {
      own: activity.ItemCategoryGroupingBy,
      other: activity.CompetitorItemCategoryGroupingBy,
      gift: activity.GiftItemCategoryGroupingBy,
    };
    const quantities = await this.core.addPanelModal('merch-promoteractivityitem', {
      list,
      items: activity.items[list],
      quantities: entered.products[list],
      maxAllowedQty: this.visitor!.most(list),
      groupByCategoryLevel: levels[list],
      categories: this.offer.categories,
      right: 0,
      hideOnMaskTap: true,
    });
    if (!quantities) return;
    this.visitor!.choose(list, quantities);
    this.#keep();
  }

  async #readSerials(item: PromotedItem): Promise<void> {
    const { products, serials } = this.visitor!.entered;
    const read = await this.core.addPanelModal('merch-promoteractivityserial', {
      item,
      ItemQty: products.own[item.ItemID] ?? 0,
      serials: serials[item.ItemID] ?? [],
      right: 0,
      hideOnMaskTap: true,
    });
    if (read) this.enter({ serials: { ...serials, [item.ItemID]: read } });
  }

  // The end -----------------------------------------------------------------------------------------------------------------

  /** A second tap saves nobody twice. */
  async onConfirmSurvey(): Promise<void> {
    await this.#once(() => this.#save());
  }

  async #save(): Promise<void> {
    const { app, code, core, data } = this;
    const visitor = this.visitor!;
    const typed = await code.typed();
    const here = await data.transaction((tx) => surveysOfNumber(tx, visitor.activity, visitor.mobile));
    this.missing = visitor.missing({ code: typed, here: here.length });
    if (this.missing) {
      const { item, key, message } = this.missing;
      return this.refuseField(key, message, item && [this.lan(item, 'ItemName')]);
    }
    if ((await core.showConfirmMessage('submitSurvey')) !== true || this.visitor !== visitor) return;
    if (!(await core.busy('ConfirmSurvey', () => saveVisitor(app, visitor)))) return;
    this.#begin(this.#next());
    this.focusField('PromoterActivityStateID');
    core.tell('SurveySubmittedSuccessfully');
    this.menu.reloadMenuStatus();
    await this.#count();
  }
}
