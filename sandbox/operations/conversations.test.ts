/*
 * Checks through the company's own fetch, without a network, that a conversation stays with those
 * who began it. One message and its answer set up a session; outsiders then try to write, members
 * try to bring others in, and reading shows what was kept. The steps share one company, so their
 * order matters.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../company.ts';
import { people } from '../demo/conversations.ts';

const [sami, huda, omar, youssef] = ['Sami', 'Huda', 'Omar', 'Youssef'].map(
  (name) => people.find(({ UserNameLan1 }) => UserNameLan1.startsWith(name))!.UserID,
) as [number, number, number, number];

test('who is not in a conversation neither reads it nor writes there, and nobody is let in later', async () => {
  const company = createCompany();
  const ask = async (operation: string, fields: Record<string, string | number>) => {
    const body = new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value)]));
    const address = `http://company.example/TolkaService.svc/${operation}`;
    return (await company.fetch(address, { method: 'POST', body })).json();
  };
  // Each receiver is followed by a comma, the last one too: 5 and 7 become "5,7,".
  const write = (SenderID: number, ...receivers: number[]) =>
    ask('InsertNotificationDetailsList', {
      SenderID,
      ReceiverID: receivers.map((id) => `${id},`).join(''),
      NotificationBody: '{"data":"Good day"}',
      NotificationTypeID: 1,
      NotificationID: crypto.randomUUID(),
      NotificationSession: 'between them',
    });
  const read = (UserID: number) =>
    ask('GetNotificationDetailsList', { UserID, NotificationSession: 'between them' });

  expect(await write(sami, huda)).toMatchObject({ success: true });
  expect(await write(huda, sami)).toMatchObject({ success: true });
  // The first two are sent by an outsider; the last two by a member, but to somebody outside.
  for (const [sender, ...receivers] of [
    [omar, sami],
    [omar, sami, huda],
    [sami, huda, youssef],
    [sami, omar],
  ])
    expect(await write(sender!, ...receivers)).toMatchObject({ success: false });
  // Still two: none of the refused messages was stored.
  expect((await read(huda)).data).toHaveLength(2);
  expect(await read(omar)).toEqual({ success: false, messageCode: 'NoPrivilegeToAccess' });
  const asSami = { ownerId: 101, UserID: huda };
  expect(await ask('GetNotificationsList', asSami)).toMatchObject({ success: false });
});
