/**
 * What a promoter notes of one visitor. It knows no screen:
 *
 *   const visitor = new VisitorSurvey(activity, newVisitor(VisitorState.stays));
 *   visitor.asked; // who he is, which brand he uses, and why he stays with it
 *   visitor.toggle('other', cigarettes);
 *   visitor.missing(); // { message: 'PleaseSelectVisitorNationality', … }
 *
 * Entered is plain data. What a visitor does not have to be asked is neither missed nor saved.
 */
import { sumOf } from '../../base/arrays.ts';
import { plainDigits } from '../../base/fold.ts';
import {
  ProductListId,
  type PromotedItem,
  type PromoterActivity,
} from '../../data/tables/promoterActivity.ts';

/** What came of the talk, by `PromoterActivityStateID`. */
export const VisitorState = { loyal: 1, switches: 2, stays: 3, refuses: 4 } as const;

interface Asked {
  /** His number, his name, where he comes from and how old he is. */
  person: boolean;
  /** Our products that he uses or takes, and those of others. */
  own: boolean;
  other: boolean;
  reason: boolean;
  /** A customer, a driver …: all that can be told of somebody who does not talk. */
  type: boolean;
  /** Gifts, and the picture of him with it, as far as the activity has them. */
  gift: 'yes' | 'ifAllowed' | 'no';
}

// biome-ignore format: a table, which is read down its columns
const ASKED: Readonly<Record<number, Asked>> = {
  [VisitorState.loyal]:    { person: true,  own: true,  other: false, reason: false, type: false, gift: 'yes' },
  [VisitorState.switches]: { person: true,  own: true,  other: true,  reason: false, type: false, gift: 'yes' },
  [VisitorState.stays]:    { person: true,  own: false, other: true,  reason: true,  type: false, gift: 'ifAllowed' },
  [VisitorState.refuses]:  { person: false, own: false, other: false, reason: true,  type: true,  gift: 'no' },
};
const NOTHING: Asked = { person: false, own: false, other: false, reason: false, type: false, gift: 'no' };
/** States that a company has added itself. */
const PERSON_ALONE: Asked = { ...NOTHING, person: true };

export type ListName = keyof typeof ProductListId;
const LISTS: readonly ListName[] = ['other', 'own', 'gift'];

/** How many pieces of which products, by their ids. */
export type Quantities = Readonly<Record<number, number>>;

export const totalOf = (quantities: Quantities): number => sumOf(Object.values(quantities), (one) => one);

/** What is known of a mobile number since a code was sent to it. It is good for this number alone. */
export interface NumberCheck {
  number: string;
  /** Names the request that sends the code. */
  requestId: string;
  /** When that was done; nothing while it is under way. */
  sentAt?: number;
  isProved?: true;
  /** How many surveys there were of it before, at the company and on this device. */
  earlier: number;
  /** The name that it was given then. Nobody reads it who has not proved that the number is his. */
  name?: string | null;
}

export interface VisitorPicture {
  PictureID: string;
  PictureTakeTime: string;
}

/** What is entered of a visitor. */
export interface Visitor {
  PromoterActivitySurveyGuid: string;
  PromoterActivityStateID: number;
  PromoterActivityVisitorTypeID: number;
  ReasonUseACID: number | null;
  GenderID: number;
  NationalityID: number | null;
  AgeRangeID: number | null;
  IsSmoker: 0 | 1;
  SocialMediaAccount: 0 | 1;
  IsWithSupervisor: 0 | 1;
  VisitorName: string | null;
  VisitorEmail: string | null;
  /** As it was typed. */
  VisitorMobile: string | null;
  PromoterActivitySurveyNote: string | null;
  products: Readonly<Record<ListName, Quantities>>;
  /** Those of own products, by their ids. */
  serials: Readonly<Record<number, readonly string[]>>;
  pictures: readonly VisitorPicture[];
  check?: NumberCheck | undefined;
}

export const newVisitor = (PromoterActivityStateID = 0): Visitor => ({
  PromoterActivitySurveyGuid: crypto.randomUUID(),
  PromoterActivityStateID,
  PromoterActivityVisitorTypeID: 1,
  ReasonUseACID: null,
  GenderID: 1,
  NationalityID: null,
  AgeRangeID: null,
  IsSmoker: 1,
  SocialMediaAccount: 0,
  IsWithSupervisor: 0,
  VisitorName: null,
  VisitorEmail: null,
  VisitorMobile: null,
  PromoterActivitySurveyNote: null,
  products: { own: {}, other: {}, gift: {} },
  serials: {},
  pictures: [],
});

/** What keeps a survey from being saved: the key of a message, and that of the question which it is about. */
export interface Missing {
  message: string;
  key: string;
  item?: PromotedItem | undefined;
}

/** An activity with what is offered in its lists. */
export interface OfferedActivity extends PromoterActivity {
  items: Readonly<Record<ListName, readonly PromotedItem[]>>;
}

/** The values with which the company's settings of an activity ask for no code, and for each of the others. */
const NO_CODE = 1;
const NEEDED = { gift: 1, picture: 2, serials: 2 };
const CODE_LENGTH = 4;

export class VisitorSurvey {
  readonly activity: OfferedActivity;
  entered: Visitor;

  constructor(activity: OfferedActivity, entered = newVisitor()) {
    this.activity = activity;
    this.entered = entered;
  }

  enter(changed: Partial<Visitor>): void {
    this.entered = { ...this.entered, ...changed };
  }

  /** Something would have to be asked again. */
  get isBegun(): boolean {
    const { PromoterActivitySurveyGuid, PromoterActivityStateID } = this.entered;
    const untouched = { ...newVisitor(PromoterActivityStateID), PromoterActivitySurveyGuid };
    return JSON.stringify(this.entered) !== JSON.stringify(untouched);
  }

  // What is asked ---------------------------------------------------------------------------------------------------------

  get asked(): Asked {
    const { PromoterActivityStateID: state } = this.entered;
    return state === 0 ? NOTHING : (ASKED[state] ?? PERSON_ALONE);
  }

  /** The lists of products from which something may be noted of him. */
  get lists(): readonly ListName[] {
    const { gift, ...asked } = this.asked;
    const isGiven = gift === 'yes' || (gift === 'ifAllowed' && this.activity.IsAllowGiftOnRefusal === 1);
    return LISTS.filter((list) =>
      list === 'gift' ? isGiven && this.activity.items.gift.length > 0 && this.most('gift') > 0 : asked[list],
    );
  }

  get wantsPicture(): boolean {
    return this.asked.gift === 'yes' && this.activity.PromoterActivityPictureModeID === NEEDED.picture;
  }
  get wantsCode(): boolean {
    return this.asked.person && this.activity.PromoterActivityMobileNumberVerificationModeID !== NO_CODE;
  }
  get hasSerials(): boolean {
    return this.activity.PromoterActivityItemSerialModeID === NEEDED.serials;
  }

  // His number --------------------------------------------------------------------------------------------------------------

  get mobile(): string {
    return plainDigits(this.entered.VisitorMobile ?? '').replace(/[^\d+]/g, '');
  }

  /** What is known of the number that is typed now. */
  get check(): NumberCheck | undefined {
    const { check } = this.entered;
    return check?.number === this.mobile ? check : undefined;
  }

  /** Whoever has it may not take part any more. Where the company was not asked, the surveys count that were made `here`. */
  isUsedUp(here = 0): boolean {
    return (this.check?.earlier ?? here) >= this.activity.ExecutionCountLimit;
  }

  get #name(): string | null {
    return this.entered.VisitorName?.trim() || this.check?.name || null;
  }

  /** He has read out the code that was sent to his number. */
  prove(): void {
    this.enter({ check: { ...this.entered.check!, isProved: true } });
    this.enter({ VisitorName: this.#name });
  }

  // Products ----------------------------------------------------------------------------------------------------------------

  most(list: ListName): number {
    const { MaximumCompetitorItemCount, MaximumGiftItemCount, MaximumItemCount } = this.activity;
    return { own: MaximumItemCount, other: MaximumCompetitorItemCount, gift: MaximumGiftItemCount }[list];
  }

  choose(list: ListName, quantities: Quantities): void {
    this.enter({ products: { ...this.entered.products, [list]: quantities } });
  }

  /** One piece of it, or none any more. Where there is one at most, it takes the place of the other. False when there are enough. */
  toggle(list: ListName, { ItemID }: PromotedItem): boolean {
    const { [ItemID]: quantity = 0, ...others } = this.entered.products[list];
    const most = this.most(list);
    if (quantity > 0) this.choose(list, others);
    else if (most === 1) this.choose(list, { [ItemID]: 1 });
    else if (totalOf(others) >= most) return false;
    else this.choose(list, { ...others, [ItemID]: 1 });
    return true;
  }

  // The end -----------------------------------------------------------------------------------------------------------------

  /** The first that is missing. `code` is what is typed of the code, `here` the surveys of his number that were made on this device. */
  missing({ code = '', here = 0 } = {}): Missing | undefined {
    const { activity, asked, check, entered, lists } = this;
    const { other, own, person, reason } = asked;
    const wantsGift =
      asked.gift === 'yes' && lists.includes('gift') && activity.GiveawayMandatoryModeID === NEEDED.gift;
    const codeField = check?.sentAt ? 'verificationField' : 'VisitorMobile';
    const isIn = (list: ListName) => totalOf(entered.products[list]) > 0;
    const overfull = this.#overfull;
    const demands: readonly (readonly [isAsked: boolean, isMet: unknown, message: string, key: string])[] = [
      [true, entered.PromoterActivityStateID, 'PleaseSelectVisitorState', 'PromoterActivityStateID'],
      [person, entered.NationalityID, 'PleaseSelectVisitorNationality', 'NationalityID'],
      [person, entered.AgeRangeID, 'PleaseSelectAgeRange', 'AgeRangeID'],
      [person, this.mobile, 'PleaseEnterTheVisitorMobile', 'VisitorMobile'],
      [person, this.#name, 'PleaseEnterTheVisitorName', 'VisitorName'],
      [person, entered.IsSmoker, 'VisitorMustBeSmoker', 'about'],
      [person, !this.isUsedUp(here), 'VisitorMobileHasExecutedManyTimes', 'VisitorMobile'],
      [own, isIn('own'), 'PleaseSelectFromOurProduct', 'own'],
      [other, isIn('other'), 'PleaseSelectFromOtherProduct', 'other'],
      [reason, entered.ReasonUseACID, 'PleaseSelectRefusalReasonRec', 'ReasonUseACID'],
      [this.wantsCode, check?.isProved, this.#unproved(code), codeField],
      [wantsGift, isIn('gift'), 'PleaseSelectFromGiftProduct', 'gift'],
      [this.wantsPicture, entered.pictures.length, 'mustTackePicture', 'pictures'],
      [own, !overfull, 'SerialExceedItemQty', 'own'],
    ];
    const first = demands.find(([isAsked, isMet]) => isAsked && !isMet);
    return first && { message: first[2], key: first[3], item: overfull };
  }

  #unproved(code: string): string {
    if (!this.check?.sentAt) return 'PleaseValidateMobileNumber';
    return code.length < CODE_LENGTH ? 'PleaseFillOtp' : 'OTPInvalid';
  }

  /** The first product with more serials than pieces. */
  get #overfull(): PromotedItem | undefined {
    const { products, serials } = this.entered;
    return this.activity.items.own.find(({ ItemID }) => {
      const quantity = products.own[ItemID] ?? 0;
      return this.hasSerials && quantity > 0 && (serials[ItemID]?.length ?? 0) > quantity;
    });
  }

  /** What the company gets of him: nothing that he did not have to be asked. */
  get rows() {
    const { asked, entered, lists } = this;
    const { check, pictures, products, serials, ...told } = entered;
    const { PromoterActivitySurveyGuid } = entered;
    const isProved = this.wantsCode && this.check?.isProved;
    const person = {
      GenderID: told.GenderID,
      NationalityID: told.NationalityID,
      AgeRangeID: told.AgeRangeID,
      IsSmoker: told.IsSmoker,
      SocialMediaAccount: told.SocialMediaAccount,
      VisitorName: this.#name,
      VisitorEmail: told.VisitorEmail,
      VisitorMobile: this.mobile,
    };
    const items = lists.flatMap((list) =>
      Object.entries(products[list]).map(([ItemID, ItemQty]) => ({
        PromoterActivitySurveyGuid,
        ItemStoreID: ProductListId[list],
        ItemID: Number(ItemID),
        ItemQty,
      })),
    );
    const ofOwn = this.hasSerials ? items.filter(({ ItemStoreID }) => ItemStoreID === ProductListId.own) : [];
    return {
      survey: {
        PromoterActivitySurveyGuid,
        PromoterActivityID: this.activity.PromoterActivityID,
        PromoterActivityStateID: told.PromoterActivityStateID,
        PromoterActivityVisitorTypeID: asked.type ? told.PromoterActivityVisitorTypeID : 1,
        ReasonUseACID: asked.reason ? told.ReasonUseACID : null,
        ...(asked.person && person),
        VerificationStatus: isProved ? 1 : 0,
        OtpRequestID: isProved ? check!.requestId : null,
        IsWithSupervisor: told.IsWithSupervisor,
        PromoterActivitySurveyNote: told.PromoterActivitySurveyNote,
      },
      items,
      serials: ofOwn.flatMap(({ ItemID }) =>
        (serials[ItemID] ?? []).map((ItemBatch) => ({ PromoterActivitySurveyGuid, ItemID, ItemBatch })),
      ),
      pictures: this.wantsPicture ? pictures.map((one) => ({ ...one, PromoterActivitySurveyGuid })) : [],
    };
  }
}
