/** The phone of the technicians, in a browser beside the app: they ask for rewards, confirm what they have got, and read their codes. */
import { Hono } from 'hono';
import { html } from 'hono/html';
import { gifts, type LoyaltyService } from './LoyaltyService.ts';

/**
 * The keys are values of RequestStatusID. A status without an entry, such as 4, yields undefined,
 * so the list can name a new one only once its words stand here.
 */
const STATES: Readonly<Record<number, string>> = {
  1: 'waits for a salesman',
  2: 'a salesman has handed it over',
  3: 'received',
  5: 'rejected',
};
const TO_CONFIRM = 2;
/** What they ask for, in cash. */
const SUMS = [25, 75, 400];

/**
 * Builds the routes around one service, which holds whatever the page shows. Links are enough for
 * the page, so actions are GET routes too: each waits for the service and then redirects to the
 * list. The browser thus ends on the list's address, and the refresh every five seconds reads the
 * list again instead of repeating the action.
 */
export function phone(loyalty: LoyaltyService): Hono {
  const routes = new Hono();

  routes.get('/', async (c) => {
    const [requests, users] = [await loyalty.requests(), await loyalty.users()];
    const page = '/practice/technicians';
    return c.html(html`<!doctype html>
      <meta name="viewport" content="width=device-width">
      <meta http-equiv="refresh" content="5">
      <title>The technicians' phone</title>
      <style>
        body { margin: 2rem auto; padding: 0 1rem; max-width: 30rem; font: 1rem/1.5 system-ui, sans-serif; }
        a { display: inline-block; padding: .25rem 0; margin-inline-end: 1rem; }
      </style>
      <h1>The technicians' phone</h1>
      <p>The first two work for the ninth customer of today's route.</p>
      ${users.map(({ MobileNumber, PendingRequest, SystemUserName: name }) => {
        const own = requests.filter(({ SystemUserName }) => SystemUserName === name);
        const at = `${page}/${encodeURIComponent(name)}`;
        return html`<h2>${name}</h2>
          <p>${MobileNumber} ${loyalty.codeOf(MobileNumber) ? html`<b>Code ${loyalty.codeOf(MobileNumber)}</b>` : ''}
            ${PendingRequest ? html`<a href="${at}/verify">Yes, that is me</a>` : ''}</p>
          <ul>${own.map(
            ({ IsGiveaway, RequestID, RequestNumber, RequestStatusID, RequestValue }) =>
              html`<li>${RequestNumber}: ${RequestValue} ${IsGiveaway ? 'gifts' : 'SAR'}, ${STATES[RequestStatusID]}
                ${RequestStatusID === TO_CONFIRM ? html`<br><a href="${at}/confirm/${RequestID}"><b>I have got it</b></a>` : ''}</li>`,
          )}</ul>
          <p>Ask for ${SUMS.map((sum) => html`<a href="${at}/ask/${sum}">${sum} SAR</a>`)}
            ${gifts.map(({ ItemID, names }) => html`<a href="${at}/ask/1/${ItemID}">a ${names[0].toLowerCase()}</a>`)}</p>`;
      })}`);
  });
  // One route serves both kinds of request. For /ask/75 there is no gift: Number(undefined) is
  // NaN, which equals no ItemID, so find gives undefined and 75 is asked for without a gift. With
  // an ItemID at the end the value is 1 and the gift goes along. The name arrives decoded, as the
  // page encoded it for the link.
  routes.get('/:name/ask/:value/:gift?', async (c) => {
    const { gift, name, value } = c.req.param();
    await loyalty.ask(
      name,
      Number(value),
      gifts.find(({ ItemID }) => ItemID === Number(gift)),
    );
    return c.redirect('/practice/technicians');
  });
  routes.get('/:name/confirm/:id', async (c) => {
    const { id, name } = c.req.param();
    await loyalty.confirm(name, id);
    return c.redirect('/practice/technicians');
  });
  routes.get('/:name/verify', async (c) => {
    await loyalty.verify(c.req.param('name'));
    return c.redirect('/practice/technicians');
  });
  return routes;
}
