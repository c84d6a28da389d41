/** Draws the activities, and what is asked of the visitor who stands there: no more than his state needs. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import type { PromotedItem } from '../../data/tables/promoterActivity.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, tip } from '../../kit/parts.ts';
import { verificationFieldView } from '../../ui/verification-field/VerificationField.ts';
import { LIST_KEYS, type PromoterActivityController as Screen } from './PromoterActivityController.ts';
import type { Choice, ChoiceColumn } from './queries.ts';
import texts from './texts.ts';
import type { ListName, VisitorSurvey } from './VisitorSurvey.ts';

/**
 * The page follows from `screen.visitor` alone. Opening an activity sets it and leaving clears it,
 * which brings the list of activities back.
 */
export const promoterActivityView = (screen: Screen): TemplateResult =>
  screen.visitor ? visitorPage(screen, screen.visitor) : activitiesPage(screen);

/**
 * The rows are filtered by what is searched, while `offer.activities` is not. So an empty list
 * with something on offer means that the search found nothing, and an empty offer gets its own
 * hint.
 */
const activitiesPage = (screen: Screen): TemplateResult =>
  html`<div class="body">${list({
    rows: screen.activities,
    key: ({ PromoterActivityID }) => PromoterActivityID,
    row: (activity) => html`<button class="row" key="activity">
      <span class="name">${screen.lan(activity, 'PromoterActivityShortName')}</span>
      <span class="meta">${screen.text(texts.visitorsToday, screen.visitorsToday(activity))}</span>
    </button>`,
    tap: screen.onActivityListItemTap,
    blank:
      screen.offer.activities.length > 0
        ? blank('search', screen.text('nothingFound'))
        : blank('user', screen.text(texts.none), screen.text(texts.noneHint)),
  })}</div>`;

/**
 * What is drawn comes from the same getters that `missing()` reads, so a question that can hold up
 * the save is also in sight. The foot stands outside the condition on the state: a save with no
 * state chosen is let through to `missing()`, which then asks for one.
 */
function visitorPage(screen: Screen, visitor: VisitorSurvey): TemplateResult {
  const { asked, entered, lists, wantsPicture } = visitor;
  // State 0 is what `newVisitor()` begins with. Nothing is asked then, yet `more` would still draw
  // the note and the supervisor flag, so the whole block has to wait for a state.
  const isThere = entered.PromoterActivityStateID !== 0;
  return html`
    <div class="body blocks">
      <section class="pack">${states(screen, visitor)}</section>
      ${asked.person ? html`<section class="pack">${person(screen, visitor)}</section>` : nothing}
      ${
        isThere
          ? html`<div>
              <section class="pack">${lists.map((one) => products(screen, visitor, one))}
              ${asked.reason ? question(screen, 'ReasonUseACID') : nothing}
              ${asked.type ? question(screen, 'PromoterActivityVisitorTypeID') : nothing}
              ${wantsPicture ? pictures(screen) : nothing}</section>
              ${more(screen, visitor)}
            </div>`
          : nothing
      }
    </div>
    <footer class="foot" ${label({ tap: screen.onSurveyDetailsLabelTap })}>
      <div class="acts">
        <div class="figure"><span>${screen.text(texts.today)}</span>${num(screen.visitorsToday(visitor.activity))}</div>
        <button class="btn main" key="submit">${icon('check')}${screen.text(texts.save)}</button>
      </div>
    </footer>`;
}

/** A question that is answered with a tap. A refused save leads here by its key, and what it missed stays in sight. */
function asking(
  screen: Screen,
  title: Text,
  key: string,
  answers: unknown,
  tap: (tap: KeyTap) => unknown,
): TemplateResult {
  const { missing } = screen;
  // Without a match the empty object leaves `item` and `message` undefined, and the tip has no
  // text. The mobile number and the name are not drawn through here, so a message with their keys
  // does not show in this tip.
  const { item, message } = missing?.key === key ? missing : {};
  // With `tabindex="-1"` the group can take the focus from code, though it is no stop for the Tab
  // key. The controller focuses `PromoterActivityStateID` this way after a save.
  return html`<div class="field" key=${key} tabindex="-1" role="group" aria-label=${screen.text(title)} ${label({ tap })}>
    <span>${screen.text(title)}</span>${answers}
    ${tip(message && screen.text(message, item && screen.lan(item, 'ItemName')))}
  </div>`;
}

// The talk ----------------------------------------------------------------------------------------------------------------

/** The next visitor begins with large keys. Once he is there they make room for what is asked of him. */
function states(screen: Screen, { activity, entered }: VisitorSurvey): TemplateResult {
  const { PromoterActivityStateID: chosen } = entered;
  const all = screen.offer.choices.PromoterActivityStateID;
  // Tile and chip share the key `state_3` for state 3. The handler reads the number behind the
  // underscore, and after the redraw it focuses the same key, which is a chip by then.
  const tile = (state: Choice) => html`<button class="key" key=${`state_${state.id}`}>
    <span class="figure"><span>${screen.lan(state, 'Name')}</span>${num(screen.visitorsToday(activity, state.id))}</span>
  </button>`;
  // A tap on a chip does not correct the state of this visitor: `onStatusListItemTap` begins a new
  // one, and asks first if anything was entered.
  return asking(
    screen,
    texts.PromoterActivityStateID,
    'PromoterActivityStateID',
    chosen
      ? html`<div class="chips">
          ${all.map((state) => chip(`state_${state.id}`, state.id === chosen, screen.lan(state, 'Name')))}
        </div>`
      : html`<div class="tiles" style="grid-template-columns: 1fr 1fr">${all.map(tile)}</div>`,
    screen.onStatusListItemTap,
  );
}

/**
 * `aria-pressed` is bound as a plain attribute, without the `?` of lit, so that false is written
 * out as "false" and the chip still counts as a toggle that is off.
 */
const chip = (key: string, isOn: boolean, content: unknown): TemplateResult =>
  html`<button type="button" class="chip" key=${key} aria-pressed=${isOn}>${content}</button>`;

/** Some answers are keys; the others are found in a list. */
const MOST_KEYS = 6;

function question(screen: Screen, name: ChoiceColumn): TemplateResult {
  const all = screen.choicesOf(name);
  const chosen = screen.visitor!.entered[name];
  // Six choices are all drawn as keys. Of seven, five are drawn and the sixth place goes to the
  // key that opens the list, so there are never more than six.
  const keys = all.length > MOST_KEYS ? all.slice(0, MOST_KEYS - 1) : all;
  // An answer picked from the list has no key of its own. With eight choices and the seventh
  // chosen, the last chip is pressed and bears its name; otherwise `other` is undefined and the
  // chip reads as the way to the rest.
  const other = all.find(({ id }) => id === chosen && !keys.some((key) => key.id === id));
  // `onChoiceTap` splits the keys at the underscore into column and id, with `more` in place of an
  // id for the list. A column with an underscore in its name would break this.
  return asking(
    screen,
    texts[name],
    name,
    html`<div class="chips">
      ${keys.map((choice) => chip(`${name}_${choice.id}`, choice.id === chosen, screen.lan(choice, 'Name')))}
      ${
        keys.length < all.length
          ? chip(
              `${name}_more`,
              other !== undefined,
              other ? screen.lan(other, 'Name') : screen.text(texts.others),
            )
          : nothing
      }
    </div>`,
    screen.onChoiceTap,
  );
}

// The visitor -------------------------------------------------------------------------------------------------------------

/** His number comes first: while the code travels, the rest is asked. */
const person = (screen: Screen, visitor: VisitorSurvey): TemplateResult => html`
  ${mobile(screen, visitor)}
  ${field(screen, 'VisitorName', texts.name, visitor, visitor.check?.name ? screen.text(texts.nameFollows) : '')}
  ${question(screen, 'NationalityID')}
  ${question(screen, 'AgeRangeID')}
  ${asking(
    screen,
    texts.about,
    'about',
    html`<div class="chips">
      ${chip('GenderID_1', visitor.entered.GenderID === 1, screen.text(texts.man))}
      ${chip('GenderID_2', visitor.entered.GenderID === 2, screen.text(texts.woman))}
      ${flag(screen, visitor, 'IsSmoker')}
    </div>`,
    screen.onSurveyDetailsLabelTap,
  )}`;

/**
 * The chip has no handler itself. Whatever encloses it must pass taps to
 * `onSurveyDetailsLabelTap`, which knows the three flags by their bare keys and turns 0 into 1 and
 * back.
 */
const flag = (
  screen: Screen,
  { entered }: VisitorSurvey,
  key: 'IsSmoker' | 'SocialMediaAccount' | 'IsWithSupervisor',
): TemplateResult => chip(key, entered[key] === 1, screen.text(texts[key]));

/**
 * The key is the name of the field in `Visitor`, under which the change is entered. An emptied
 * input is kept as null and drawn as '' again. `.value` sets the property, because the attribute
 * no longer changes what an input shows once somebody has typed in it.
 */
const field = (
  screen: Screen,
  key: 'VisitorName' | 'VisitorEmail' | 'PromoterActivitySurveyNote',
  name: Text,
  { entered }: VisitorSurvey,
  hint = '',
): TemplateResult =>
  html`<label class="field" ${label({ input: screen.onSurveyDetailsLabelChange })}>${screen.text(name)}<span class="entry">
    <input key=${key} dir="auto" autocomplete="off" inputmode=${key === 'VisitorEmail' ? 'email' : 'text'}
      placeholder=${hint} .value=${entered[key] ?? ''} />
  </span></label>`;

function mobile(screen: Screen, visitor: VisitorSurvey): TemplateResult {
  // This `check` belongs to the number as it is typed now. One changed digit makes it undefined,
  // and the proof, the code field and the tip about too many surveys disappear with it.
  const { check, wantsCode } = visitor;
  const codeField = check?.sentAt && !check.isProved ? screen.code.field : undefined;
  const isOver = codeField?.RemainingTime === 0;
  // A check without `sentAt` is a request under way. The button stays in place but is disabled, so
  // that no second code is asked for meanwhile.
  const isSending = check && !check.sentAt;
  const events = { tap: screen.onSurveyDetailsLabelTap, input: screen.onSurveyDetailsLabelChange };
  // The button goes through four stages: send, sending while disabled, hidden while the time of
  // the code runs, and again once `RemainingTime` is 0. After the proof it is gone. `isUsedUp()`
  // needs no count of this device here, since a check brings its own `earlier`.
  return html`<div class="field" ${label(events)}>
      <label for="visitor-mobile">${screen.text(texts.mobile)}</label>
      <div class="acts">
        <span class="entry"><input id="visitor-mobile" key="VisitorMobile" type="tel" dir="ltr" autocomplete="off"
          .value=${visitor.entered.VisitorMobile ?? ''} /></span>
        ${
          wantsCode && !check?.isProved && (!codeField || isOver)
            ? html`<button type="button" class="btn" key="sendCode" submitButton ?disabled=${isSending}>
                ${screen.text(isSending ? texts.sending : isOver ? texts.again : texts.send)}
              </button>`
            : nothing
        }
      </div>
      ${check?.isProved ? html`<span class="state" role="status">${icon('check')}${screen.text(texts.proved)}</span>` : nothing}
      ${tip(check?.sentAt && visitor.isUsedUp() ? screen.text('VisitorMobileHasExecutedManyTimes') : undefined)}
    </div>
    ${
      codeField
        ? html`<div class="field"><span>${screen.text(texts.sent)}</span>${verificationFieldView(codeField, false)}</div>`
        : nothing
    }`;
}

// Products and pictures ---------------------------------------------------------------------------------------------------

function products(screen: Screen, visitor: VisitorSurvey, name: ListName): TemplateResult {
  const { activity, entered, hasSerials } = visitor;
  const quantityOf = ({ ItemID }: PromotedItem) => entered.products[name][ItemID] ?? 0;
  const all = activity.items[name];
  // Whatever is noted stays in sight, however far down the list it is. Of ten products with the
  // ninth taken, the first six and the ninth are drawn, in the order of the offer.
  const keys = all.filter((item, index) => index < MOST_KEYS || quantityOf(item) > 0);
  const product = (item: PromotedItem) => {
    const quantity = quantityOf(item);
    const serials = entered.serials[item.ItemID]?.length ?? 0;
    // A single piece is told by the pressed chip alone; the number appears from two on.
    const count = quantity > 1 ? html`<b>×\u00a0${quantity}</b>` : nothing;
    // The number beside the scan icon is that of the serials read so far, which may differ from
    // the pieces. `missing()` objects only when it is the larger one.
    const read = name === 'own' && hasSerials && quantity > 0 ? html`${icon('scan')}${serials}` : nothing;
    return chip(
      `${name}_${item.ItemID}`,
      quantity > 0,
      html`${screen.lan(item, 'ItemName')} ${count} ${read}`,
    );
  };
  // The key with the plus is left out where taps can do everything: one piece at most, and each
  // product drawn. It bears a key from `LIST_KEYS`, which `onProductTap` compares as a whole
  // before it looks for a product by its id.
  return asking(
    screen,
    texts[name],
    name,
    html`<div class="chips">
      ${keys.map(product)}
      ${
        visitor.most(name) > 1 || keys.length < all.length
          ? html`<button type="button" class="chip" key=${LIST_KEYS[name]} aria-label=${`${screen.text(texts[name])}: ${screen.text(texts.quantities)}`}>
              ${icon('plus')}</button>`
          : nothing
      }
    </div>`,
    screen.onProductTap,
  );
}

/**
 * `pictures` is the key that `missing()` gives when a picture is lacking. A tap on `capture`
 * matches no other case in `onSurveyDetailsLabelTap` and so ends up at the picture grid, as do
 * taps on its own keys.
 */
const pictures = (screen: Screen): TemplateResult =>
  asking(
    screen,
    texts.picture,
    'pictures',
    screen.pictures.pictures.length > 0
      ? html`${screen.pictures.tiles()}<div class="acts">${screen.pictures.keys()}</div>`
      : html`<div class="acts">
          <button type="button" class="btn" key="capture">${icon('camera')}${screen.text(texts.takePicture)}</button>
        </div>`,
    screen.onSurveyDetailsLabelTap,
  );

/** What is rarely told. */
const more = (screen: Screen, visitor: VisitorSurvey): TemplateResult => html`<details>
  <summary class="row">${icon('next', 'lead')}<span class="name">${screen.text(texts.more)}</span></summary>
  <div class="pack">
    ${visitor.asked.person ? field(screen, 'VisitorEmail', texts.email, visitor) : nothing}
    ${field(screen, 'PromoterActivitySurveyNote', texts.note, visitor)}
    <div class="chips" ${label({ tap: screen.onSurveyDetailsLabelTap })}>
      ${visitor.asked.person ? flag(screen, visitor, 'SocialMediaAccount') : nothing}
      ${flag(screen, visitor, 'IsWithSupervisor')}
    </div>
  </div>
</details>`;
