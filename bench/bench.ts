/** Measures and prints one table. The columns come from one run, so their ratio holds on any machine. */
import { build } from 'vite';
import { createCompany } from '../sandbox/company.ts';
import { largeData } from '../sandbox/large.ts';
import { allOrders, OrderState, putOrder } from '../sandbox/loadOrders.ts';
import { databasePackage } from '../sandbox/packages.ts';
import { root } from '../scripts/prepare.mjs';
import type { OrderItem } from '../src/stock/orders/orderRows.ts';
import { launch, serveApp } from '../tests/browser/launch.ts';
import type { Measured, Results } from './page.ts';

/**
 * Vite resolves this against root, and serveApp hands out the same folder, so the page that is
 * measured is the one just built.
 */
const FOLDER = 'node_modules/.cache/bench';

/**
 * Builds the page, serves it from a practice company together with its data, and has a desktop
 * browser run the page's own measure(). What comes back crosses from the browser by value, which
 * works because Results holds nothing but numbers.
 */
async function dataLayer(): Promise<Results> {
  await build({
    root,
    configFile: false,
    logLevel: 'error',
    publicDir: false,
    worker: { format: 'es' },
    build: {
      outDir: FOLDER,
      emptyOutDir: true,
      target: 'es2023',
      rolldownOptions: { input: 'bench/index.html' },
    },
  });
  const company = createCompany();
  const data = await largeData('salesman', 'Tolka', new Date());
  // The app imports this package while the engine inserts the rows of /rows.json. Both are made
  // from the same data, so the two import times are for the same rows.
  const content = await databasePackage(data);
  company.app.get('/package.zip', (c) => c.body(content));
  company.app.get('/rows.json', (c) => c.json([...data]));
  // Prepared before the browser starts, so that making these replies costs nothing while the page
  // measures.
  const orders = await largeOrders();
  company.app.get('/orders.json', (c) => c.json(orders));
  const { server, address } = await serveApp(company, { folder: FOLDER });
  const browser = await launch('desktop');
  const page = await browser.newPage();
  // A page cannot slow its own processor, so it calls slowDown, which passes the rate on through
  // this session. A rate of 4 makes it four times slower and 1 gives full speed back.
  const processor = await browser.newCDPSession(page);
  await page.exposeFunction('slowDown', (rate: number) =>
    processor.send('Emulation.setCPUThrottlingRate', { rate }),
  );
  await page.goto(`${address}bench/index.html`);
  // The cast borrows the type of dataLayer because measure() also takes nothing and promises
  // Results. evaluate waits for that promise, so the browser is closed only after the last round.
  const measured = await page.evaluate(() => (window as unknown as { measure: typeof dataLayer }).measure());
  await browser.close();
  server.close();
  return measured;
}

/** What a supervisor and a warehouse get to see of an order with all items of that company. */
async function largeOrders(): Promise<Record<string, unknown>> {
  // A company apart from the one that is served, so the order is changed in records of its own.
  const company = createCompany({ data: largeData });
  const ask = async (operation: string, fields: Record<string, string>) => {
    const body = new URLSearchParams({ ownerId: '102', ...fields });
    const url = `http://company.example/TolkaService.svc/${operation}`;
    return (await company.fetch(url, { method: 'POST', body })).json();
  };
  const [salesman] = (await ask('GetSupervisorLoadOwner', {})).data;
  const load = await ask('GetSupervisorLoadDetails', { supervisorId: salesman.OwnerID });
  // At least one accepted order has to exist: its type and number are read below without a check.
  const [order] = allOrders(await company.records, new Date()).filter(
    ({ state }) => state === OrderState.accepted,
  );
  // One line of 12 pieces for each item of the load, so the order becomes as long as the load
  // itself.
  const goods = load.data.map(({ ItemID }: OrderItem) => ({ ItemID, ItemStatusID: 0, ItemQty: 12 }));
  // The new goods come after the spread and so replace the order's own. They have to be stored
  // before the warehouse's question below, whose reply is to list them.
  await putOrder(await company.records, { ...order!, goods });
  // The keys are the names of the operations, because the page looks up its replies by them.
  return {
    GetSupervisorLoadDetails: load,
    GetLoadOrderItemWithSerials: await ask('GetLoadOrderItemWithSerials', {
      StockIOType: String(order!.StockIOType),
      StockIONumber: order!.StockIONumber,
    }),
  };
}

/** From the start of the page to the drawn login screen, and the script that the very first screen took, as it was transferred. */
async function coldStart(): Promise<{ time: number; bytes: number; files: number }> {
  const { server, address } = await serveApp(createCompany());
  const browser = await launch('phone');
  // Runs in each new page ahead of the page's own scripts, so the login screen cannot appear
  // unobserved. requestAnimationFrame passes its timestamp to resolve, counted in milliseconds
  // from the start of that page: 180 means the frame came 180 ms after it. Later mutations call
  // resolve again without effect.
  await browser.addInitScript(() => {
    const shown = new Promise((resolve) =>
      new MutationObserver(() => {
        if (document.querySelector('[key=login]')) requestAnimationFrame(resolve);
      }).observe(document, { childList: true, subtree: true }),
    );
    Object.assign(window, { shown });
  });
  const open = async () => {
    const page = await browser.newPage();
    await page.goto(address);
    return page;
  };

  const first = await open();
  await first.waitForSelector('[key=start]');
  // Read before the tap on start, so scripts fetched later do not count. encodedBodySize is the
  // size of the body before it is decompressed, and workers are left out by their name.
  const script = await first.evaluate(() => {
    const scripts = (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).filter(
      ({ name }) => name.endsWith('.js') && !/worker/i.test(name),
    );
    return {
      bytes: scripts.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0),
      files: scripts.length,
    };
  });
  // Only this first visit taps start. The timed ones just wait for the login screen, so it has to
  // come up by itself from then on.
  await first.click('[key=start]');
  await first.waitForSelector('[key=login]');
  // Once the service worker is active, the first visit can end, and the timed ones find it
  // installed. The void keeps the registration from being sent back as a result.
  await first.evaluate(async () => void (await navigator.serviceWorker.ready));
  await first.close();

  const times: number[] = [];
  for (let round = 0; round < 7; round++) {
    const page = await open();
    // shown is a promise, so its time is still right when it is asked for after the screen was
    // drawn.
    times.push(await page.evaluate(() => (window as unknown as { shown: Promise<number> }).shown));
    await page.close();
  }
  await browser.close();
  server.close();
  // The median of seven: sorted, 190, 195, 200, 205, 210, 220 and 400 give 205, so one slow round
  // does not move it. Without the comparison, sort would order the numbers as text, with 1000
  // before 90.
  return { time: times.sort((a, b) => a - b)[3]!, ...script };
}

const {
  load,
  read,
  write,
  routeList,
  openInvoices,
  openSaved,
  openInvoice,
  openRequest,
  openLoad,
  openOrder,
  order,
  slowOrder,
  openPicking,
  pick,
  slowPick,
  openPriceCheck,
  tick,
  savePriceCheck,
  openSurvey,
  answer,
  slowAnswer,
  openShelves,
  shelf,
  slowShelf,
  fill,
  count,
  digit,
  letter,
  scan,
  slowScan,
  promotions,
  printing,
  nextStep,
  figures,
  open,
} = await dataLayer();
/**
 * Starts after dataLayer has closed its browser, so the two do not compete for the processor.
 */
const start = await coldStart();

/**
 * Names are filled up on the right and numbers on the left, so the numbers end in line. A name
 * longer than 44 characters is not cut but pushes its row to the right.
 */
const line = (what: string, app: string, engine = '', ratio = '') =>
  console.log(`${what.padEnd(44)}${app.padStart(10)}${engine.padStart(14)}${ratio.padStart(8)}`);
/**
 * The ratio is how many times as long the app takes: 12 ms beside 8 ms gives 1.50.
 */
const compare = (what: string, { app, engine }: Measured) =>
  line(what, `${app.toFixed(1)} ms`, `${engine.toFixed(1)} ms`, (app / engine).toFixed(2));

line('', 'app', 'SQLite alone', 'ratio');
compare('Import of a company of 230,000 rows', load);
compare('5,000 joined rows into a store', read);
compare('A document of 50 lines, until it is durable', write);
compare('Route list of 3,000 customers, from the tap', routeList);
compare('List of 26,000 open invoices, from the tap', openInvoices);
compare('2,000 documents of a week, from the tap', openSaved);
compare('Invoice with 5,000 items, from the tap', openInvoice);
compare('Stock request with 5,000 items, from the tap', openRequest);
compare('Load with 5,000 items, from the tap', openLoad);
compare('Order for a van, 5,000 items, from the tap', openOrder);
line('A quantity changed there, drawn and kept', `${order.toFixed(1)} ms`);
line('The same with a processor 4 times slower', `${slowOrder.toFixed(1)} ms`);
compare('The same order where it is picked, from the tap', openPicking);
line('A quantity picked there, drawn and kept', `${pick.toFixed(1)} ms`);
line('The same with a processor 4 times slower', `${slowPick.toFixed(1)} ms`);
compare('Price check with 5,000 items, from the tap', openPriceCheck);
line('An item ticked there and drawn', `${tick.toFixed(1)} ms`);
compare('All of it saved', savePriceCheck);
compare('Market survey of 5,000 items, from the tap', openSurvey);
line('A competitor found there, drawn and kept', `${answer.toFixed(1)} ms`);
line('The same with a processor 4 times slower', `${slowAnswer.toFixed(1)} ms`);
compare('A shop of 2,000 items on 40 shelves, from the tap', openShelves);
line('An item counted there, drawn and kept', `${shelf.toFixed(1)} ms`);
line('The same with a processor 4 times slower', `${slowShelf.toFixed(1)} ms`);
line('Home, until its next step is there', `${nextStep.toFixed(1)} ms`);
line('Home, until all its figures are', `${figures.toFixed(1)} ms`);
line('All that it lacks, entered and drawn at once', `${fill.toFixed(1)} ms`);
line('A quantity counted and drawn, 5,000 items', `${count.toFixed(1)} ms`);
line('A scan at a counter until the total is drawn', `${scan.toFixed(1)} ms`);
line('The same with a processor 4 times slower', `${slowScan.toFixed(1)} ms`);
line('A digit until the total is drawn, 200 lines', `${digit.toFixed(1)} ms`);
line('A letter until the found items are drawn', `${letter.toFixed(1)} ms`);
line('Promotions of 50 lines, 200 on offer', `${promotions.toFixed(1)} ms`);
line('Invoice of 50 lines, until the printer has it', `${printing.toFixed(1)} ms`);
// The engine's column holds the time from creating its worker to its ready message, measured in
// the desktop run.
compare('Cold start to the login screen', { app: start.time, engine: open });
// A KB is 1000 bytes here, so 123,456 bytes print as 123 KB.
line(`Compressed script of the first screen, ${start.files} files`, `${(start.bytes / 1000).toFixed(0)} KB`);
