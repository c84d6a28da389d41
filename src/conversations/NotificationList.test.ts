/*
 * Plays conversations through the whole app, by taps and typed text, and checks both ends: what
 * stands on the screen, and which messages the company really holds. Most tests sign Sami in, open
 * the list, write, then cut the network, restart the app or make a request fail, and wait for the
 * screen's next look. Opening a conversation clears the chosen kind, so a test picks an `Action_`
 * key before it sends, or answers the menu. The table at the end checks `contentOf` alone.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../tests/app.ts';
import { textOfBase64 } from '../base/encodings.ts';
import { bodyOf, contentOf } from './messages.ts';

const SCREEN = 'notifications-notificationlist';
/** What is new is seen after this time. */
const SOON = 6000;
/** The same where nothing has come for a while. */
const LATER = 31_000;

const start = async (): Promise<TestApp> => {
  const t = await startTestApp({ user: 'sami' });
  await t.open(SCREEN);
  return t;
};

/**
 * Sends in whichever conversation is open. A kind must be chosen before, or a menu opens at the
 * tap and the message stays in the entry.
 */
async function write(t: TestApp, text: string): Promise<void> {
  await t.type('MessageText', text);
  await t.tap('SendMessage');
}

/**
 * One name goes back to the conversation already held with that colleague; two or more begin a new
 * one each time.
 */
async function writeTo(t: TestApp, ...names: string[]): Promise<void> {
  await t.tap('Add');
  for (const name of names) await t.pick(name);
  await t.tap('ok');
}

/** How often a text stands there. */
const count = (t: TestApp, text: string): number => t.shown().split(text).length - 1;

/**
 * The people of each message as the company holds it, so a message that is only shown on the
 * device does not count. `Content` is JSON inside a field, hence the parsing.
 */
const sentTo = async (t: TestApp): Promise<number[][]> =>
  (await t.company.uploaded('Message')).map(({ Content }) => JSON.parse(String(Content)).people);

test('Huda writes to Sami, who hears of it at home, reads it and answers', async () => {
  const sami = await startTestApp({ user: 'sami' });
  expect(sami.shown()).toContain('1 new message');
  const huda = await startTestApp({
    user: 'huda',
    role: 'supervisor',
    hhType: 'KySupervisor',
    company: sami.company,
    device: { identifier: 'hers' },
  });
  await huda.open(SCREEN);
  await huda.tap('conversation', 'Sami Haddad');
  await huda.tap('Action_2');
  await write(huda, 'When will you be there?');
  expect(huda.shown()).toMatch(/When will you be there\? Question · \S+ AM Sent/);

  // Sami has not opened the list yet, so its timer cannot be what brings him the second message.
  await sami.wait(11 * 60_000);
  expect(sami.shown()).toContain('2 new messages');
  await sami.tap('ShowMessages');
  await sami.tap('conversation', 'When will you be there?');
  await sami.tap('Action_1');
  await write(sami, 'At nine');
  // Without news the pause between two looks grows from 5 seconds by half each time, 7.5, 11.25
  // and so on, but stops at 30. So 31 seconds hold at least one look.
  await huda.wait(LATER);
  expect(huda.shown()).toContain('Sami Haddad: At nine');

  // The first step back leaves the conversation for the list, the second leaves the list for home.
  await sami.run(() => sami.app.core.screens.titlebar.onBackButtonTap());
  expect(sami.shown()).toContain('You: At nine');
  await sami.run(() => sami.app.core.screens.titlebar.onBackButtonTap());
  expect(sami.shown()).not.toContain('new message');
});

test('what is meant for one colleague goes on with him alone, and never lands in a group', async () => {
  const t = await start();
  await writeTo(t, 'Youssef Amer');
  expect(t.shown()).toContain('I am at the bridge until two.');
  await t.tap('backButton');
  await writeTo(t, 'Omar Khalil');
  expect(t.shown()).toContain('Write the first message');
  await t.tap('Action_1');
  await write(t, 'Between you and me');
  await t.tap('backButton');
  await writeTo(t, 'Omar Khalil');
  expect(t.shown()).toContain('Between you and me');
  await t.tap('backButton');
  // Omar is among the two, yet his own conversation must not be taken: a group gets a new session,
  // so it starts empty.
  await writeTo(t, 'Huda Nasser', 'Omar Khalil');
  expect(t.shown()).toContain('Write the first message');
  // Nothing was written to the group, so the one message is that to Omar: 501 is Sami, 506 is
  // Omar.
  expect(await sentTo(t)).toEqual([[501, 506]]);
});

test('a message whose answer was lost is there once, also after a killed app', async () => {
  const t = await start();
  await t.tap('conversation', 'Youssef Amer');
  await t.tap('Action_2');
  t.company.fail('InsertNotificationDetailsList', 'lose');
  // The message cannot be confirmed while this fails too, so the app is killed with it still
  // marked as not sent.
  t.company.fail('Connect', 'drop', { times: 9 });
  await write(t, 'Are you still there?');
  expect(t.shown()).toContain('Are you still there? Not sent yet');
  await t.restart();
  t.company.start();
  await t.signIn('sami');
  // Watched only from here, so the first sending is not counted and any insert found below would
  // be a second one.
  const asked = vi.spyOn(t.company, 'fetch');
  await t.open(SCREEN);
  await t.wait(SOON);
  await t.tap('conversation', 'Youssef Amer');
  // Not every company knows a message again.
  expect(asked.mock.calls.filter(([address]) => /Insert/.test(String(address)))).toEqual([]);
  // The copy kept on the device and the one the company tells must become one message.
  expect(count(t, 'Are you still there?')).toBe(1);
  expect(t.shown()).not.toContain('Not sent yet');
  expect(t.shown()).toContain('I will find out and write to you.');
  expect(await sentTo(t)).toHaveLength(2);
});

test('without a network what is typed stays, over a killed app as well, and goes when there is one', async () => {
  const t = await start();
  t.isOnline = false;
  await t.tap('conversation', 'Huda Nasser');
  await t.type('MessageText', 'He wants two fridges');
  await t.restart();
  await t.signIn('sami');
  await t.open(SCREEN);
  expect(t.shown()).toContain('No connection to the company');
  await t.tap('conversation', 'He wants two fridges');
  // No kind was chosen since the conversation was opened, so this tap opens the menu, and the
  // message is posted only after the pick.
  await t.tap('SendMessage');
  await t.pick('Info');
  expect(t.shown()).toContain('He wants two fridges Not sent yet');
  t.isOnline = true;
  // While the device is offline after a failure, each look sets the pause back to 5 seconds, so 6
  // are enough however long it was cut off.
  await t.wait(SOON);
  expect(t.shown()).toMatch(/He wants two fridges Info · \S+ AM Sent/);
});

test('what was written without a network goes out from home as well', async () => {
  const t = await start();
  t.isOnline = false;
  await t.tap('conversation', 'Huda Nasser');
  await t.tap('Action_1');
  await write(t, 'He is out of water');
  // Back to the list, then home. Closing the list stops its timer, so the message has to go
  // without that screen.
  for (let page = 0; page < 2; page++) await t.run(() => t.app.core.screens.titlebar.onBackButtonTap());
  expect(t.shown()).toContain('1 message not sent yet');
  t.isOnline = true;
  await t.wait(6 * 60_000);
  expect(await sentTo(t)).toEqual([[501, 503]]);
  expect(t.shown()).not.toContain('not sent yet');
});

test('on a desktop the list stays beside a conversation, and what is begun in one does not go to another', async () => {
  const t = await startTestApp({ user: 'sami', device: { deviceType: 'Desktop' } });
  await t.open(SCREEN);
  await t.tap('conversation', 'Youssef Amer');
  await t.type('MessageText', 'Only for you');
  await t.tap('conversation', 'Omar Khalil');
  await t.tap('Action_1');
  // A kind is chosen, so only the empty entry holds this back: had the text for Youssef come
  // along, it would be sent here.
  await t.tap('SendMessage');
  expect(await sentTo(t)).toEqual([]);
  await write(t, 'Thank you both');
  await t.tap('conversation', 'Only for you');
  // The kind chosen for the other conversation ended with the change, so it is chosen anew.
  await t.tap('Action_1');
  await t.tap('SendMessage');
  expect(await sentTo(t)).toContainEqual([501, 507]);
  // The first message went to the group, Sami and two others; the text for Youssef went to 501 and
  // 507 alone.
  expect((await sentTo(t))[0]).toHaveLength(3);
  await t.tap('backButton');
  expect(t.shown()).toContain('Only for you');
});

test('with a keyboard Enter sends, and whoever writes goes on writing', async () => {
  const t = await startTestApp({ user: 'sami', device: { deviceType: 'Desktop' } });
  await t.open(SCREEN);
  await t.tap('conversation', 'Huda Nasser');
  await t.tap('Action_1');
  // The kind is chosen once and holds for both messages, as the conversation is not left between
  // them.
  for (const text of ['First', 'Second']) {
    await t.type('MessageText', text);
    await t.press('Enter');
  }
  expect(await sentTo(t)).toHaveLength(2);
  expect(t.shown()).toMatch(/First Info · \S+ AM Sent You: Second Info/);
  expect(document.activeElement!.getAttribute('key')).toBe('MessageText');
});

test('who writes on while a message is still on its way waits for nothing, and both arrive in their order', async () => {
  const t = await start();
  await t.tap('conversation', 'Huda Nasser');
  await t.tap('Action_1');
  t.company.fail('InsertNotificationDetailsList', 'delay:20000');
  await write(t, 'First');
  await write(t, 'Second');
  expect(t.shown()).toMatch(/First Sending You: Second Sending/);
  // Just past the 20 seconds for which the first answer is held back; the second message has to
  // follow within the one left.
  await t.wait(21_000);
  expect(t.shown()).toMatch(/First Info · \S+ AM Sent You: Second Info/);
});

test('what somebody has begun to write is neither seen nor sent by a colleague who signs in after him', async () => {
  const t = await start();
  const signOut = async () => {
    await t.run(() => t.app.menu.onMenuLabelTap({ key: 'logoutButton' }));
    await t.tap('yes');
  };
  await t.tap('conversation', 'Huda Nasser');
  await t.type('MessageText', 'Between us');
  await signOut();
  await t.signIn('omar');
  await t.open(SCREEN);
  // Shows that Omar's list is really there, so the missing draft below means something. Drafts are
  // kept under the user's id.
  expect(t.shown()).toContain('Huda Nasser');
  expect(t.shown()).not.toContain('Between us');
  await signOut();
  await t.signIn('sami');
  await t.open(SCREEN);
  expect(t.shown()).toContain('Draft Between us');
  expect(await sentTo(t)).toEqual([]);
});

test('what the company does not want is told with its reason, and can be changed', async () => {
  const t = await start();
  await t.tap('conversation', 'Huda Nasser');
  await t.tap('Action_1');
  t.company.fail('InsertNotificationDetailsList', 'refuse:NoPrivilegeToAccess');
  await write(t, 'Something');
  expect(t.shown()).toContain('Something The company did not take it You have no right to do this');
  // Time for one more look. The refusal holds for a single request, as the sending below succeeds,
  // so a repeat by itself would have arrived by now.
  await t.wait(SOON);
  expect(await sentTo(t)).toEqual([]);
  // The key ends in the message's own id, which the test cannot know beforehand, so it is found by
  // its beginning. The tap puts the text back into the entry.
  await t.tap(t.keyed.find((one) => one.getAttribute('key')?.startsWith('change'))!.getAttribute('key')!);
  await t.tap('SendMessage');
  expect(count(t, 'Something')).toBe(1);
  expect(await sentTo(t)).toHaveLength(1);
});

test('a picture goes along, and is seen by who gets it', async () => {
  const t = await start();
  await t.tap('conversation', 'Youssef Amer');
  await t.tap('Action_1');
  await t.tap('Camera');
  await t.takePicture();
  // No text was typed: a picture alone is enough to send.
  await t.tap('SendMessage');
  const [{ Content }] = (await t.company.uploaded('Message')) as [{ Content: string }];
  const { ImageSrc } = contentOf(JSON.parse(Content).NotificationBody);
  // The test camera writes the size it was asked for into its picture, which shows that the limit
  // of 1024 reached it. The part before the comma only names the type.
  expect(textOfBase64(ImageSrc!.split(',')[1]!)).toBe('a picture in 1024×1024 at 50');
  expect(document.querySelector(`.own img`)!.getAttribute('src')).toBe(ImageSrc);
});

const picture = 'data:image/png;base64,AAAA';
// A body may come in any shape, and `contentOf` must always give a text and a picture or null. A
// PNG held in the body stays, while a web address or an SVG is dropped and the text kept. What is
// not JSON is the text itself, and a million characters are cut to 10,000 and an ellipsis.
test.each([
  [bodyOf({ MessageText: 'Good "day"', ImageSrc: null }), 'Good "day"', null],
  [bodyOf({ MessageText: 'Look', ImageSrc: picture }), 'Look', picture],
  ['{"data":{"MessageText":"Look","ImageSrc":"https://elsewhere.example/spy.png"}}', 'Look', null],
  ['{"data":{"ImageSrc":"data:image/svg+xml;base64,AAAA"}}', '', null],
  ['{"data":{"Location":[1,2]}}', '', null],
  ['{"data":12}', '12', null],
  ['Good day', 'Good day', null],
  ['x'.repeat(1_000_000), `${'x'.repeat(10_000)}…`, null],
  [null, '', null],
])('the body %.60s says "%.60s"', (body, MessageText, ImageSrc) => {
  expect(contentOf(body)).toEqual({ MessageText, ImageSrc });
});
