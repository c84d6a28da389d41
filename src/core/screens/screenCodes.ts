/**
 * What opens by which code. Each screen tells it beside its declaration, and with its controller also what it is opened
 * with and, as a dialog, what it answers:
 *
 *   declare global {
 *     interface Screens {
 *       'tolka-customerlist': CustomerListController;
 *     }
 *   }
 *
 * Codes that are only known when the app runs, such as those of the company's menu, open as well: they are a `string`.
 */
import type { ScreenController } from './ScreenController.ts';
import type { DialogConfig } from './ScreenStack.ts';

declare global {
  interface Screens {}
}

type ScreenCode = keyof Screens;
/** A configuration may be written into the code: `sales-invoice.{featureCode:'QUO'}`. */
type WithLiteral = `${ScreenCode}.${string}`;

/** Accepts the codes of all screens there are, and any text that the compiler cannot know. */
export type Code<Given extends string> = string extends Given
  ? Given
  : Given extends ScreenCode | WithLiteral
    ? Given
    : ScreenCode;

export type ScreenOf<Given extends string> = Given extends `${infer Type}.${string}`
  ? ScreenOf<Type>
  : Given extends ScreenCode
    ? Screens[Given]
    : ScreenController;

export type AnswerOf<Given extends string> =
  ScreenOf<Given> extends { close(answer?: infer Answer): void } ? Answer : never;

/** The second argument: what the screen is opened with. It may only be left out where nothing in it is needed. */
export type ConfigFor<Given extends string> = string extends Given
  ? [config?: object]
  : Given extends WithLiteral
    ? [config?: Partial<ScreenOf<Given>['config']>]
    : Optional<ScreenOf<Given>['config']>;

export type DialogConfigFor<Given extends string> = string extends Given
  ? [config?: object]
  : Optional<ScreenOf<Given>['config'] & DialogConfig>;

type Optional<Config extends object> = object extends Config ? [config?: Config] : [config: Config];
