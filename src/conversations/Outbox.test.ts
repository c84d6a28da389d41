/*
 * Drives the outbox and the conversations of a test device through real requests to its simulated
 * company, and looks at what the company received in the end. Most cases write into a letter, post
 * it and call deliver, with a failure or a change of owner or members set up around that step.
 * Delays and altered answers come from replacing platform.fetch, while refusals and lost requests
 * come from company.fail. The list has to be loaded before a letter can be made for a listed
 * conversation, which the shared setup sees to. The last cases cover who owns a device and how the
 * people of a conversation are read.
 */
import { expect, test } from 'vitest';
import { askUnreadMessages, unreadMessages } from '../core/product/unreadMessages.ts';
import { TestDevice } from '../data/sync/testDevice.ts';
import { Conversations } from './Conversations.ts';
import { type Conversation, findConversation, peopleIn } from './messages.ts';
import { OTHERS_READ } from './Outbox.ts';

const [SAMI, HUDA, OMAR] = [501, 503, 506];

const start = async () => {
  const device = await TestDevice.start();
  await device.app.sync.connect();
  const outbox = await device.app.conversations.outbox();
  await outbox.company.refreshPeople();
  await outbox.company.refreshList();
  // Arrays are compared as joined text, so all people must match in the same order: find(503)
  // looks for "503" and passes over a conversation of "503,506".
  const find = (...people: number[]): Conversation =>
    outbox.company.listed.find((one) => `${one.people}` === `${people}`)!;
  return { device, outbox, find };
};

/**
 * An empty result means that nothing has reached the company. One entry for each upload also shows
 * when a message was taken twice.
 */
const sendersOf = async ({ company }: TestDevice) =>
  (await company.uploaded('Message')).map(({ Content }) => JSON.parse(String(Content)).SenderID);

test('an answer that was on its way does not take back what was sent meanwhile', async () => {
  const { device, find, outbox } = await start();
  const { company } = outbox;
  const letter = outbox.of(find(HUDA!));
  await company.refreshMessages(letter);
  const { platform } = device.app;
  const { fetch } = platform;
  // The function given to a Promise runs at once, so answer already holds resolve before anything
  // can call it.
  let answer = () => {};
  const waits = new Promise<void>((resolve) => {
    answer = resolve;
  });
  platform.fetch = async (...request) => {
    // Only the first request is held up. Without putting fetch back, the requests of deliver would
    // wait too, and the test would never get to answer().
    platform.fetch = fetch;
    // The company answers before the wait begins, so the held response knows nothing of the
    // message that is sent meanwhile.
    const response = await fetch(...request);
    await waits;
    return response;
  };
  // Not awaited yet: it can end only after answer() is called below.
  const late = company.refreshMessages(letter);
  outbox.write(letter, { MessageText: 'On my way' });
  outbox.post(letter, 1);
  await outbox.deliver();
  answer();
  await late;
  expect(company.messagesOf(letter)!.at(-1)!.MessageText).toBe('On my way');
});

test('a message that the company refuses since it has it already is not told as unsent', async () => {
  const { device, find, outbox } = await start();
  const letter = outbox.of(find(HUDA!));
  outbox.write(letter, { MessageText: 'On my way' });
  outbox.post(letter, 1);
  // It comes after two other requests: the device has looked for it by then, and sends it again.
  device.company.fail('InsertNotificationDetailsList', 'late:2');
  // The message is marked as tried before it goes out, so the next deliver first asks for the
  // conversation and looks for its number there.
  await outbox.deliver();
  device.company.fail('InsertNotificationDetailsList', 'refuse:Exists');
  await outbox.deliver();
  // A refused message still counts as unsent, since it stays in the letter with its refusal.
  expect(outbox.unsent).toBe(1);
  // This brings the message with its number into the known ones. The deliver that follows then
  // drops the refused copy before it sends anything.
  await outbox.company.refreshMessages(letter);
  await outbox.deliver();
  expect(outbox.unsent).toBe(0);
  expect(await sendersOf(device)).toEqual([SAMI]);
});

test('what waits for one colleague is not sent once others are in the conversation, unless its writer wants that', async () => {
  const { device, find, outbox } = await start();
  const { company } = outbox;
  const letter = outbox.of(find(HUDA!));
  outbox.write(letter, { MessageText: 'Between us' });
  outbox.post(letter, 1);
  const { platform } = device.app;
  const { fetch } = platform;
  // The altered list uses the session of the letter, so both rows speak of the conversation for
  // which the message was written.
  const { NotificationSession } = letter;
  // Some companies tell a row for each of the others.
  const data = [HUDA, OMAR].map((UserID) => ({ NotificationSession, UserID, ChatUserIDs: `${UserID},` }));
  platform.fetch = async (...request) =>
    String(request[0]).endsWith('GetNotificationsList')
      ? Response.json({ success: true, data })
      : fetch(...request);
  await company.refreshList();
  // Only exactly the same people count as a match: the conversation now has 503 and 506, so a
  // search for 503 alone finds none.
  expect(findConversation(company.listed, [HUDA!])).toBeUndefined();
  // The message was written for [503], and the conversation now has [503, 506]. Since 506 is not
  // among the first, it is kept here with OTHERS_READ and no request carries it.
  await outbox.deliver();
  expect(letter.sent).toMatchObject([{ MessageText: 'Between us', refusal: OTHERS_READ }]);
  expect(await sendersOf(device)).toEqual([]);
  // Trying again takes over the present people of the letter and clears the refusal, so the
  // message really goes out. The new refusal is the company's own answer, as it does not come from
  // the check of people.
  await outbox.tryAgain(letter, letter.sent[0]!);
  expect(letter.sent).toMatchObject([{ refusal: 'NoPrivilegeToAccess', people: [HUDA, OMAR] }]);
});

test('after the first message the conversation is known, also without a network and after a new start', async () => {
  const { device, outbox } = await start();
  const letter = outbox.of({ NotificationSession: 'new', people: [OMAR!] });
  outbox.write(letter, { MessageText: 'On my way' });
  outbox.post(letter, 1);
  // With the messages of the conversation out of reach, the test cannot pass by asking for them
  // after sending.
  device.company.fail('GetNotificationDetailsList', 'drop');
  await outbox.deliver();
  const anew = new Conversations(device.app);
  // Nothing here asks the new object to refresh its list, so the conversation must come from what
  // takeUp finds.
  await anew.takeUp();
  expect(findConversation(anew.listed, [OMAR!])).toMatchObject({ NotificationSession: 'new' });
});

test('a picture that the company does not want stays while there is another one in the entry', async () => {
  const { device, find, outbox } = await start();
  const letter = outbox.of(find(HUDA!));
  const [first, second] = ['data:image/png;base64,AAAA', 'data:image/png;base64,BBBB'];
  outbox.write(letter, { ImageSrc: first });
  outbox.post(letter, 1);
  device.company.fail('InsertNotificationDetailsList', 'refuse:TooLarge');
  await outbox.deliver();
  outbox.write(letter, { ImageSrc: second });
  // The entry already holds the second picture and has room for one only, so nothing moves and
  // nothing is lost.
  outbox.takeBack(letter, letter.sent[0]!);
  expect([letter.sent[0]?.ImageSrc, letter.entry.ImageSrc]).toEqual([first, second]);
  // With the picture gone from the entry there is room: the same call now puts the first one back
  // and removes the message from the letter.
  outbox.write(letter, { ImageSrc: null });
  outbox.takeBack(letter, letter.sent[0]!);
  expect([letter.sent.length, letter.entry.ImageSrc]).toEqual([0, first]);
});

test('a device that goes to a colleague keeps what its salesman has written, and sends it under his name only', async () => {
  const { device, find, outbox } = await start();
  const { app, company } = device;
  const letter = outbox.of(find(HUDA!));
  outbox.write(letter, { MessageText: 'Between us' });
  outbox.post(letter, 1);
  company.assign(app.device.getDeviceId(), 'merchandiser');
  await app.sync.connect();
  // The outbox made for the salesman is still at hand and still holds his message, but must not
  // send it while the device is his colleague's.
  await outbox.deliver();
  // The count is that of the present owner, so the waiting message of the salesman does not show
  // up in it.
  expect(await app.conversations.unsent()).toBe(0);
  await app.conversations.sendWaiting();
  expect(await sendersOf(device)).toEqual([]);
  company.assign(app.device.getDeviceId(), 'salesman');
  await app.sync.connect();
  await app.conversations.sendWaiting();
  expect(await sendersOf(device)).toEqual([SAMI]);
});

test('a device that goes to a colleague while it is asked whose it is gets his number', async () => {
  const device = await TestDevice.start();
  const { app, company } = device;
  const { platform } = app;
  const { fetch } = platform;
  platform.fetch = async (...request) => {
    const response = await fetch(...request);
    if (String(request[0]).endsWith('GetOwnerUserId')) {
      // Put back before connecting, so that the requests of connect itself do not run into this
      // function again.
      platform.fetch = fetch;
      // The response is already there and was given for the former owner. The device changes hands
      // before the caller gets to see it.
      company.assign(app.device.getDeviceId(), 'merchandiser');
      await app.sync.connect();
    }
    return response;
  };
  await askUnreadMessages(app);
  // 502 is the number of the merchandiser; the late answer for the salesman must not win.
  expect(unreadMessages(app)?.OwnerUserID).toBe(502);
});

test.each([
  ['503,', [HUDA]],
  ['501,503,506,', [HUDA, OMAR]],
  ['503; 506', [HUDA, OMAR]],
  [null, [HUDA]],
])('in a conversation of "%s" are %j', (ChatUserIDs, people) => {
  // UserID is always 503 and the user himself 501. For "501,503,506," the numbers are 503, 501,
  // 503, 506; without the repeated one and himself, 503 and 506 remain.
  expect(peopleIn({ ChatUserIDs, UserID: HUDA! }, SAMI!)).toEqual(people);
});
