/**
 * How a screen or dialog is declared. Its file is found by its name: the code `tolka-customerlist` opens the default
 * export of `tolka-customerlist.ts`, wherever under src/ that lies. `Screens` tells the compiler of it.
 *
 *   declare global { interface Screens { 'tolka-customerlist': CustomerListController } }
 *
 *   export default screen({
 *     type: 'customerlist',
 *     controller: CustomerListController,
 *     view: customerListView,
 *     titlebar: { title: texts.title, option2: 'titlebarSearch' },
 *   });
 */
import type { TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import type { Text } from '../../base/translations.ts';
import type { IconName } from '../../kit/icon.ts';
import type { ScreenController } from './ScreenController.ts';

/** The title bar of a screen or of one of its inner pages. */
export interface Titlebar {
  /** A text, or the name of one in the shared tables; a name without a text is shown as it is. */
  title?: Text | string;
  /** A short second line: for whom, or since when. */
  subtitle?: string;
  /** Without a second line of its own the screen has the name of the visited customer there. */
  isForVisit?: boolean;
  /** Numbers on the buttons, by their keys: `{ options: 3 }`. */
  badges?: Readonly<Record<string, number | string | undefined>>;
  hideTitlebar?: boolean;
  /** The screen has no back: the back key does nothing. */
  hideBack?: boolean;
  hideBackCls?: boolean;
  /** Keys of the option buttons. Without `option1` the first button opens the menu. */
  option1?: string;
  option2?: string;
  option3?: string;
  /** Icons of the screen's own buttons. One without an icon shows its text. */
  icons?: Readonly<Record<string, IconName>>;
  /** No menu button; dialogs have none anyway. */
  hideSetting?: boolean;
  hideMenuCls?: boolean;
  hideBarcodeCls?: boolean;
  hideRefreshCls?: boolean;
  smartFilterActiveCls?: boolean;
}

/** What is passed when a screen or dialog opens, besides its own keys. */
export interface ScreenConfig {
  /** The variant of a multi-purpose screen. */
  featureCode?: string;
  /** Screens that may not lie on each other share this code. */
  PanelRestrictioncode?: string;
  /** Open without showing. */
  silent?: boolean;
}

export interface ScreenDefinition<Screen extends ScreenController = ScreenController> {
  /** The name by which other screens know the controller, such as "customerlist". */
  type: string;
  controller: new (app: App) => Screen;
  /** What the screen shows: a pure function of the controller's state. */
  view: (screen: Screen) => TemplateResult;
  titlebar?: Titlebar;
  /** What is explained to new users, in this order. */
  help?: Help;
  /** Shows the progress of its work itself, so that no mask need cover it. */
  showsProgress?: boolean;
  /** Keeps the screen's unsaved work over a restart. */
  enableRuntime?: boolean;
  /** It asks the company as it opens: after a restart that waits until its user has signed in. */
  isOnline?: boolean;
  /** The name under which it is kept; screens with one name share one entry. */
  enableRuntimeCode?: string;
  /** Names the controller types that this screen's restriction code keeps from opening on it; without it, all. */
  AllowedPanels?: string[];
  /** A dialog that takes the place of the foot of the screen it opens on. What that screen shows above stays live. */
  inFoot?: boolean;
  /** A dialog that always needs the whole app, whatever it is opened with. */
  coversApp?: boolean;
  /** Dialogs are open once, a new one taking the place of its kind. Those that say so open above each other. */
  stacks?: boolean;
}

export function screen<Screen extends ScreenController>(
  definition: ScreenDefinition<Screen>,
): ScreenDefinition {
  // The stack creates the controller from this very definition, so the view always gets its own kind.
  return definition as unknown as ScreenDefinition;
}

/**
 * What a screen explains about itself, element by element. The names are those of keys, or of attributes `help` on what has
 * no key:
 *
 *   export default screen({
 *     …,
 *     help: { VisitCustomer: texts.helpVisit, customer: [texts.helpChoose, texts.helpHold] },
 *   });
 *
 * What speaks of fingers has a variant for who works with keyboard and mouse: `{ main: […], Desktop: […] }`.
 */
export type Help = Readonly<Record<string, Text | readonly Text[]>>;

/** A text is a list too: of its translations. */
const isOneText = (entry: Text | readonly Text[]): entry is Text =>
  !Array.isArray(entry) || typeof entry[0] === 'string';

/** The texts that explain one element. */
export const textsOf = (entry: Text | readonly Text[]): readonly Text[] =>
  isOneText(entry) ? [entry] : entry;
