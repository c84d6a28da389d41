/** For trying by hand, in a browser beside the app: what the company has received, and ways to let something go wrong. */
import { Hono } from 'hono';
import { html } from 'hono/html';
import type { Owner } from '../src/data/tables/owner.ts';
import { MOODS, type Mood } from './Colleague.ts';
import type { Company } from './company.ts';
import { type CompanyData, tableOf } from './data.ts';
import { buyersAt, eInvoicing, jordanianRates, linesOfBusiness, unregistered } from './eInvoicing.ts';
import type { Fault } from './faults.ts';
import { isAtWarehouse, latestOf, ORDERS, OrderState, putOrder } from './loadOrders.ts';
import { phone } from './loyalty/phone.ts';
import { printOnPages } from './papers/papers.ts';

/** One tap each; the addresses take every operation, fault and number. */
const TRIES = [
  ['Connect/drop?times=20', 'The company cannot be reached'],
  ['InsertUploadRecords/lose', 'The next upload arrives, but its answer is lost'],
  ['SyncUploadPicture/delay:5000?times=9', 'Photos take their time'],
  ['GetSyncStream/cut', 'The next download breaks off'],
  ['SyncDownload/refuse:syncAborted', 'The company prepares no data'],
  ['purchase/lose', 'The next card is charged, but its terminal says nothing'],
  ['purchase/delay:9000', 'The next customer looks for his card'],
  ['spanPayment/lose', 'The next card is charged at the counter, but its machine says nothing'],
  ['spanPayment/delay:9000', 'The next customer at the counter looks for his card'],
  ['print/refuse:OutOfReach', 'The printer is out of reach for the next paper'],
  ['print/delay:5000', 'The printer takes its time'],
] as const;

const NOTES = { ZatcaGenerateModeID: 2 };
/** What the tax authority can begin to want, with the changes that it takes. */
const E_INVOICES: Record<string, readonly [name: string, ...((data: CompanyData) => void)[]]> = {
  own: ['Devices number and sign e-invoices', eInvoicing(1)],
  notes: ['The same, and businesses get delivery notes first', eInvoicing(1, NOTES)],
  register: [
    'Devices have to register before: any six digits are a code, each once',
    eInvoicing(1),
    unregistered,
  ],
  lines: ['Food and drinks have tax numbers of their own', eInvoicing(1), linesOfBusiness],
  gateway: ['A gateway numbers and signs them', eInvoicing(2)],
  jordan: ['They go to the system of Jordan, at its rates', eInvoicing(3), jordanianRates],
};
/** What becomes of the next one. */
const DECISIONS = [
  ['reject/No such street', 'The next e-invoice is rejected'],
  ['warn/The street is new to us', 'The next e-invoice is cleared with a warning'],
] as const;

/**
 * All routes answer GET, even those that change something, so that a link or a typed address is
 * enough. The links on the page begin with /practice, so the routes have to be mounted there. What
 * they change is kept in the company, not here.
 */
export function practice(company: Company): Hono {
  const routes = new Hono();

  routes.get('/', async (c) => {
    const records = await company.records;
    const files = records.files();
    // The html tag escapes the values put into it, such as names of tables and files, while nested
    // html pieces and lists of them go in as markup. Files are sorted by how their names begin:
    // papers first, then pictures as images, and the rest as links. isPaper is defined below this
    // function, which is fine because it is first called when a request comes in.
    return c.html(html`<!doctype html>
      <meta name="viewport" content="width=device-width">
      <title>The practice company</title>
      <style>
        body { margin: 2rem auto; padding: 0 1rem; max-width: 40rem; font: 1rem/1.5 system-ui, sans-serif; }
        img { height: 8rem; margin: 0 .5rem .5rem 0; }
        .paper { height: auto; width: 18rem; vertical-align: top; border: 1px solid #999; }
      </style>
      <h1>The practice company</h1>
      <h2>What it has received</h2>
      <ul>${[...records.tables()].map(
        ([table, count]) => html`<li><a href="/practice/uploaded/${table}">${table}</a>: ${count}</li>`,
      )}</ul>
      ${files.filter(isPaper).map((name) => html`<img class="paper" src="/practice/file/${name}" alt="${name}">`)}
      ${files
        .filter((name) => !isPaper(name))
        .map((name) =>
          name.startsWith('picture-')
            ? html`<img src="/practice/file/${name}" alt="${name}">`
            : html`<p><a href="/practice/file/${name}">${name}</a></p>`,
        )}
      <h2>What may go wrong</h2>
      <ul>${TRIES.map(([path, name]) => html`<li><a href="/practice/fail/${path}">${name}</a></li>`)}</ul>
      <p><a href="/practice/start">All is well again</a></p>
      <p>A document is refused by its number: /practice/refuse/INV00007/CustomerClosed</p>
      <p>Settings change with the next synchronisation: /practice/set/GpsTrackingMode/2</p>
      <h2>What the tax authority wants</h2>
      <p>From the next synchronisation on:</p>
      <ul>${Object.entries(E_INVOICES).map(
        ([how, [name]]) => html`<li><a href="/practice/einvoicing/${how}">${name}</a></li>`,
      )}</ul>
      <ul>${DECISIONS.map(([path, name]) => html`<li><a href="/practice/authority/${path}">${name}</a></li>`)}</ul>
      <p>On today's route number ${buyersAt.business} is a business with a tax number, ${buyersAt.abroad} a customer abroad,
        ${buyersAt.proved} has proved who he is, and ${buyersAt.shop} is a shop without a tax number.</p>
      <h2>What Youssef does when you hand over money</h2>
      <p>He has no phone here, and answers all the same. He is among your colleagues there. From now on he</p>
      <ul>${Object.entries(MOODS).map(
        ([mood, name]) => html`<li><a href="/practice/colleague/${mood}">${name}</a></li>`,
      )}</ul>
      <h2>What technicians want for their points</h2>
      <p><a href="/practice/technicians">Their phone</a> asks for rewards, and confirms them.</p>
      <h2>How the company works</h2>
      <p><a href="/practice/pages">Invoices are printed on A4 pages, not on receipts</a></p>
      <p><a href="/practice/set/LoadScreenMode/2">Warehouses say what a van gets, and are asked before it is unloaded</a></p>
      <p><a href="/practice/set/ApproveStockRequests/1">What salesmen ask for waits for Huda, then for Walid</a>. Where
        Walid has no phone here, he <a href="/practice/orders/pick">picks whatever is ordered</a>, or
        <a href="/practice/orders/back">sends it back</a>.</p>
      <p>A working day is opened
        <a href="/practice/set/AllowOpenCloseWorkingDay/1">once a day</a>,
        <a href="/practice/set/AllowOpenCloseWorkingDay/2">when a supervisor allows it</a>,
        <a href="/practice/set/AllowOpenCloseWorkingDay/3">from 6:00 to 22:00</a> or
        <a href="/practice/set/AllowOpenCloseWorkingDay/4">whenever he wants</a>. When it is closed,
        <a href="/practice/set/BehaviorAfterTheEOD/1">its paper</a> is offered, or
        <a href="/practice/set/BehaviorAfterTheEOD/2">what the van lacks</a> is shown.</p>
      <p>What goes back to the vendor
        <a href="/practice/set/ReturnToVendorReasonMode/2">needs a reason</a>, or
        <a href="/practice/set/ReturnToVendorReasonMode/3">a supervisor who allows it</a>.</p>
      <p><a href="/practice/warehouse">Salesmen sell what the warehouse holds, not their van</a></p>`);
  });
  routes.get('/uploaded/:table', async (c) => c.json(await company.uploaded(c.req.param('table'))));
  routes.get('/file/:name', async (c) => {
    const content = (await company.records).file(c.req.param('name'));
    // A name without content gives a 404 instead of an empty answer.
    return content ? c.body(content) : c.notFound();
  });
  routes.get('/fail/:operation/:fault', (c) => {
    const { operation, fault } = c.req.param();
    // Values in a query are texts, hence the conversion below. Without them the fault strikes once
    // and at once. Connect/drop?times=20 gives the operation Connect, the fault drop and 20 times.
    const { after = 0, times = 1 } = c.req.query();
    // Whatever follows a colon stays part of the fault: SyncUploadPicture/delay:5000 passes
    // delay:5000 whole. The cast checks nothing, so a typed address has to spell the fault
    // exactly.
    company.fail(operation, fault as Fault, { after: Number(after), times: Number(times) });
    return c.text(`${operation}: ${fault}`);
  });
  routes.get('/refuse/:number/:reason?', (c) => {
    const { number, reason } = c.req.param();
    // The reason may be left out of the address. The company then gets undefined for this number,
    // and the answer says 'welcome' instead of a reason.
    company.refuse(number, reason);
    return c.text(`${number}: ${reason ?? 'welcome'}`);
  });
  routes.get('/set/:code/:value', (c) => {
    const { code, value } = c.req.param();
    // What reads as a number is set as one, everything else as text: 2 becomes the number 2, while
    // abc stays as it is. A text made of digits cannot be set this way, and 007 would arrive as 7.
    company.setSetting(code, Number.isNaN(Number(value)) ? value : Number(value));
    return c.text(`${code}: ${value}`);
  });
  routes.get('/einvoicing/:how', (c) => {
    // The first element is the text for the page, the others are the changes. For an unknown key
    // the empty list leaves the name undefined and no changes, so the loop does nothing and the
    // answer is a 404.
    const [name, ...changes] = E_INVOICES[c.req.param('how')] ?? [];
    // The changes are applied in the order of the list: register first sets up e-invoicing and
    // then runs unregistered.
    for (const change of changes) company.change(change);
    return name ? c.text(`${name}, from the next synchronisation on.`) : c.notFound();
  });
  routes.get('/authority/:kind/:message', (c) => {
    const { kind, message } = c.req.param();
    // Also narrows kind to the two words that order is given below, so a new kind of decision has
    // to be added here as well as to DECISIONS.
    if (kind !== 'reject' && kind !== 'warn') return c.notFound();
    company.taxAuthority.order({ kind, message });
    return c.text(`The next e-invoice: ${message}`);
  });
  routes.get('/colleague/:mood', (c) => {
    const mood = c.req.param('mood') as Mood;
    // The cast above proves nothing, so the word is looked up among the moods. hasOwn leaves out
    // inherited names such as toString, which a plain lookup would find.
    if (!Object.hasOwn(MOODS, mood)) return c.notFound();
    company.colleague.mood = mood;
    return c.text(`Youssef ${MOODS[mood]}.`);
  });
  routes.get('/orders/:answer', async (c) => {
    // An answer other than pick or back finds no state and ends in a 404. The test below is for
    // truth, so a state with the value 0 would count as unknown too.
    const state = { pick: OrderState.picked, back: OrderState.sentBack }[c.req.param('answer')];
    if (!state) return c.notFound();
    const taken = await company.records;
    // The filter looks at what latestOf leaves of the orders, not at all their rows. Nothing
    // waiting is no error: the loop is skipped and the answer counts 0.
    const waiting = latestOf(taken.rows(ORDERS)).filter((order) => isAtWarehouse(order));
    // One order is written after the other, each awaited. The copy carries over all fields but the
    // state, so the row that was read is not altered.
    for (const order of waiting) await putOrder(taken, { ...order, state });
    // The orders have been written to the records already, so there is nothing left to alter in
    // the data themselves.
    company.change(() => {});
    return c.text(
      `Orders that Walid has ${state === OrderState.picked ? 'picked' : 'sent back'}: ${waiting.length}`,
    );
  });
  routes.get('/pages', (c) => {
    // Passed as a function, since change is what hands it the data.
    company.change(printOnPages);
    return c.text(
      'Invoices are A4 pages from the next synchronisation on: choose the printer of the system.',
    );
  });
  routes.get('/warehouse', (c) => {
    company.change((data) => {
      // Sets the flag for all owners in the table, not just for the salesman who is trying the
      // app. No address here clears it singly.
      for (const owner of tableOf<Owner>(data, 'bfrdOwner')) owner.AllowOnlineInvoice = 1;
    });
    return c.text('Salesmen sell what the warehouse holds from the next synchronisation on.');
  });
  // Mounted as routes of its own under this path. company.loyalty is read now, while the routes
  // are built, and not at each request as records is.
  routes.route('/technicians', phone(company.loyalty));
  routes.get('/start', (c) => {
    company.start();
    return c.text('All is well again.');
  });
  // The caller decides where these are mounted; the paths above are relative to that place.
  return routes;
}

/** What has come out of a printer. */
const isPaper = (name: string): boolean => name.startsWith('paper-');
