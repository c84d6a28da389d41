import { expectTypeOf, test } from 'vitest';
import type { CoreController } from '../CoreController.ts';
import type { MessageAnswer } from '../messages/Messages.ts';

/** The compiler is asked here; nothing runs. */
const opened = (core: CoreController, fromMenu: string) => ({
  screen: core.addPanel('tolka-home'),
  dialog: core.addPanelModal('core-messagebox', { key: 'CheckData', params: [], width: '100%' }),
  withLiteral: core.addPanel('tolka-customerlist.{isOffSite:1}'),
  atRunTime: core.addPanel(fromMenu, { any: 1 }),
  wrong: [
    // @ts-expect-error: no such screen
    core.addPanel('tolka-hoem'),
    // @ts-expect-error: no such key
    core.addPanel('tolka-customerlist', { isOfSite: 1 }),
    // @ts-expect-error: of the wrong type
    core.addPanel('tolka-customerlist', { isOffSite: '1' }),
    // @ts-expect-error: no message to show
    core.addPanelModal('core-messagebox'),
  ],
});

test('the compiler knows what opens by which code, with what, and what comes back', () => {
  type Opened = ReturnType<typeof opened>;
  expectTypeOf<Opened['dialog']>().resolves.toEqualTypeOf<MessageAnswer | undefined>();
  expectTypeOf<Awaited<Opened['screen']>>().toEqualTypeOf<Screens['tolka-home'] | undefined>();
  expectTypeOf<Awaited<Opened['withLiteral']>>().toEqualTypeOf<Screens['tolka-customerlist'] | undefined>();
});
