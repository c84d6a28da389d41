/** Runs in the browser: the app, in the production build, beside the engine alone. */
import '../src/kit/styles/index.css';
import '../src/core/main/main.css';
import '../src/core/shellTexts.ts';
import { App } from '../src/app.ts';
import { drawApp } from '../src/core/main/MainView.ts';
import { savedDocuments } from '../src/documents/saved/savedKind.ts';
import { savedKinds } from '../src/documents/saved/savedKinds.ts';
import { browserPlatform } from '../src/platform/browserPlatform.ts';
import { scanning } from './counter.ts';
import { drawn } from './drawn.ts';
import type { EngineTask } from './engine.worker.ts';
import { comingHome } from './home.ts';
import { listenTo, openOrder, openPicking, ordering, picking } from './orders.ts';
import { askToSave, openPriceCheck, savePriceCheck, ticking } from './prices.ts';
import { printing } from './printing.ts';
import { earning } from './promotions.ts';
import { savedWeek } from './savedWeek.ts';
import { countingShelves, enterShop, openShelves } from './shelves.ts';
import { counting, filling, openLoad, openRequest } from './stock.ts';
import { answering, meetCompetitors, openSurvey } from './surveys.ts';
import { openInvoice, typing } from './voucher.ts';
import { ITEMS, invoice } from './work.ts';

export interface Measured {
  app: number;
  engine: number;
}

export interface Results {
  load: Measured;
  read: Measured;
  write: Measured;
  /** The route list of 3,000 customers, beside its query. */
  routeList: Measured;
  /** The list of 26,000 open invoices, beside its query. */
  openInvoices: Measured;
  /** The 2,000 documents of a week, beside their query. */
  openSaved: Measured;
  /** An invoice with 5,000 items, beside its queries. */
  openInvoice: Measured;
  /** A stock request with as many, and all that it lacks entered at once. */
  openRequest: Measured;
  /** The same of a load. */
  openLoad: Measured;
  /** An order of as many items for the van of a salesman, and the same where it is picked. */
  openOrder: Measured;
  openPicking: Measured;
  /** One quantity of these, also with a slow processor. */
  order: number;
  slowOrder: number;
  pick: number;
  slowPick: number;
  /** A price check with as many items, one of them ticked, and all of them saved, beside the inserts. */
  openPriceCheck: Measured;
  tick: number;
  savePriceCheck: Measured;
  /** A market survey of as many items and ten competitors, and one of their pairs answered, also with a slow processor. */
  openSurvey: Measured;
  answer: number;
  slowAnswer: number;
  /** The 40 shelves of a shop with 2,000 items, and one of these counted, also with a slow processor. */
  openShelves: Measured;
  shelf: number;
  slowShelf: number;
  fill: number;
  /** One more quantity of a count of as many items. */
  count: number;
  /** With 200 lines on that invoice: from a key to the new total, and from a letter to what is found. */
  digit: number;
  letter: number;
  /** From a scan at a counter with as many items to the new total, also with a slow processor. */
  scan: number;
  slowScan: number;
  /** From the lines of an invoice to what they earn. */
  promotions: number;
  /** An invoice, from the tap to the printer's bytes. */
  printing: number;
  /** Home, until its next step is there, and until all its figures are. */
  nextStep: number;
  figures: number;
  /** The engine alone, from nothing to an open database. */
  open: number;
}

/** Has the page think so many times slower, as on a cheap device. */
declare const slowDown: (times: number) => Promise<void>;

/** As fast as every fourth round: the slower ones tell what else the machine was doing. */
const quiet = (times: number[]): number => times.sort((a, b) => a - b)[Math.floor(times.length / 4)]!;

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

async function openEngine(): Promise<{ run: (task: EngineTask) => Promise<number>; close: () => void }> {
  const worker = new Worker(new URL('./engine.worker.ts', import.meta.url), { type: 'module' });
  const answer = () =>
    new Promise<number>((resolve, reject) => {
      worker.onmessage = ({ data }) => resolve(data);
      worker.onerror = ({ message }) => reject(new Error(message));
    });
  await answer();
  const run = (task: EngineTask) => {
    worker.postMessage(task);
    return answer();
  };
  return { run, close: () => worker.terminate() };
}

/** In turns, so that both see the same machine. The first rounds only warm up. What leads to the work is not measured. */
async function inTurns(
  rounds: number,
  app: () => Promise<unknown>,
  engine: () => Promise<number>,
  prepare: () => unknown = () => {},
): Promise<Measured> {
  const times = { app: [] as number[], engine: [] as number[] };
  for (let round = -3; round < rounds; round++) {
    await prepare();
    const [byApp, byEngine] = [await timed(app), await engine()];
    if (round < 0) continue;
    times.app.push(byApp);
    times.engine.push(byEngine);
  }
  return { app: quiet(times.app), engine: quiet(times.engine) };
}

async function alone(work: () => Promise<unknown>): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < 40; round++) times.push(await timed(work));
  return quiet(times.slice(10));
}

/** From the tap to the rows on the screen. */
const openRouteList = ({ core }: App): Promise<void> =>
  drawn('.list > li', () => core.run(() => core.addPanel('tolka-customerlist', { ignorePosition: true })));

const openOpenInvoices = ({ core }: App): Promise<void> =>
  drawn('.list > li', () => core.run(() => core.addPanel('sales-outstandinginvoice')));

const openSaved = ({ core }: App): Promise<void> =>
  drawn('.list > li', () => core.run(() => core.addPanel('sales-viewsales')));

async function measure(): Promise<Results> {
  const openings: number[] = [];
  for (let round = 0; round < 7; round++) {
    openings.push(await timed(async () => (await openEngine()).close()));
  }
  const { run: engine } = await openEngine();

  const platform = await browserPlatform();
  const app = new App(platform);
  const { data, sync } = app;
  await data.checkDatabaseStructure();
  const read = () => data.transaction((tx) => tx.getStore({ text: ITEMS }));

  await platform.storage.files.write('package.zip', (await fetch('/package.zip')).body!);
  const load = {
    app: await timed(() => data.importPackage('package.zip', { useUploadData: true, keepFrom: 0 })),
    engine: await engine('load'),
  };
  const rows = (await read())?.count;
  if (rows !== 5000)
    throw new Error(`The large company should have 5000 items to read, but there are ${rows}`);

  await sync.readMasterData();
  // Nobody is there to close what explains a screen.
  app.core.setSetting('showHelpNextTime', 0);
  drawApp(app, document.body.appendChild(document.createElement('div')));

  /** The engine's turn is time enough for the screen to go. */
  const closeThen = (task: EngineTask) => {
    app.core.removePanel();
    return engine(task);
  };
  let serial = 0;
  const results = {
    load,
    read: await inTurns(40, read, () => engine('read')),
    write: await inTurns(
      30,
      () => data.transaction((tx) => tx.insertData(invoice(++serial))),
      () => engine('write'),
    ),
    routeList: await inTurns(
      15,
      () => openRouteList(app),
      () => closeThen('readCustomers'),
    ),
    openInvoices: await inTurns(
      15,
      () => openOpenInvoices(app),
      () => closeThen('readOpenInvoices'),
    ),
    openInvoice: await inTurns(
      15,
      () => openInvoice(app),
      () => closeThen('readVoucher'),
    ),
    openRequest: await inTurns(
      15,
      () => openRequest(app),
      () => closeThen('readStock'),
    ),
    openLoad: await inTurns(
      15,
      () => openLoad(app),
      () => closeThen('readStock'),
    ),
    open: quiet(openings),
  };
  const fill = await alone(await filling(app));
  app.core.removePanel();
  const count = await alone(await counting(app));
  app.core.removePanel();
  await enterShop(app);
  const shelves = await inTurns(
    15,
    () => openShelves(app),
    () => closeThen('readVoucher'),
  );
  const counted = await countingShelves(app);
  const shelf = await alone(counted);
  await slowDown(4);
  const slowShelf = await alone(counted);
  await slowDown(1);
  app.core.removePanel();
  const prices = await inTurns(
    15,
    () => openPriceCheck(app),
    () => closeThen('readVoucher'),
  );
  const tick = await alone(await ticking(app));
  app.core.removePanel();
  const savedPrices = await inTurns(
    10,
    () => savePriceCheck(app),
    () => engine('savePrices'),
    () => askToSave(app),
  );
  await meetCompetitors(app);
  const surveys = await inTurns(
    15,
    () => openSurvey(app),
    () => closeThen('readVoucher'),
  );
  const answered = await answering(app);
  const answer = await alone(answered);
  await slowDown(4);
  const slowAnswer = await alone(answered);
  await slowDown(1);
  app.core.removePanel();
  app.core.setSetting('VisitCustomerID', 0);
  const scanned = await scanning(app);
  const scan = await alone(scanned);
  await slowDown(4);
  const slowScan = await alone(scanned);
  await slowDown(1);
  app.core.removePanel();
  const promotions = await alone(await earning(app));
  const printed = await alone(await printing(app));
  // Home has a week behind it then, as on the road.
  await data.transaction((tx) => tx.insertData(savedWeek()));
  await engine('saveWeek');
  const query = savedDocuments(savedKinds('sales')).text;
  const saved = await inTurns(
    15,
    () => openSaved(app),
    () => closeThen({ query }),
  );
  const { digit, letter } = await typing(app);
  const typed = { letter: await alone(letter), digit: await alone(digit) };
  const home = await comingHome(app);
  const homeTimes = { figures: await alone(home.figures), nextStep: await alone(home.step) };
  // Their lists would be taken for its own.
  for (const panel of app.core.panels) app.core.removePanel(panel);
  await listenTo(app);
  const orders = {
    openOrder: await inTurns(
      15,
      () => openOrder(app),
      () => closeThen('readStock'),
    ),
    openPicking: await inTurns(
      15,
      () => openPicking(app),
      () => closeThen('readStock'),
    ),
  };
  const ordered = await ordering(app);
  const order = await alone(ordered);
  await slowDown(4);
  const slowOrder = await alone(ordered);
  await slowDown(1);
  app.core.removePanel();
  const picked = await picking(app);
  const pick = await alone(picked);
  await slowDown(4);
  const slowPick = await alone(picked);
  await slowDown(1);
  return {
    ...results,
    ...orders,
    ...homeTimes,
    order,
    slowOrder,
    pick,
    slowPick,
    ...typed,
    openSaved: saved,
    openPriceCheck: prices,
    tick,
    savePriceCheck: savedPrices,
    openSurvey: surveys,
    answer,
    slowAnswer,
    openShelves: shelves,
    shelf,
    slowShelf,
    fill,
    count,
    scan,
    slowScan,
    promotions,
    printing: printed,
  };
}

Object.assign(window, { measure });
