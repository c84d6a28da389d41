/**
 * The blocks that home shows: those that are for this user where he is in his day, as they were read last. Figures that the company has told too
 * long ago are asked for anew, and stay until the new ones come.
 */
import { type Failure, type Outcome, tellWhy } from '../data/outcomes.ts';
import type { HomeBlock, ShownBlock } from './blocks/HomeBlock.ts';
import type { HomeController } from './HomeController.ts';
import { askViews, DailyViews, isShown, type ToldViews, toldViews } from './indicators.ts';

/** The setting that names the blocks which he has opened on his phone; elsewhere, where there is room for all of them, those that he has closed. */
const TURNED_BLOCKS = 'TurnedHomeBlocks';

/** The milliseconds after which home asks again by itself. */
const RENEWAL_PAUSE = 5 * 60_000;

/** What is asked of the company, by the name of its block or of the key that asks it. */
type Question = readonly [name: string, ask: () => Promise<Outcome<object>>];

export class ShownBlocks {
  list: readonly ShownBlock[] = [];
  /** The questions to the company that are on their way, by their names. */
  readonly asking = new Set<string>();

  readonly #home: HomeController;
  readonly #dailyViews = new DailyViews();
  /** Those that could not be read: engineers hear of each once. */
  readonly #broken = new Set<HomeBlock>();
  /** When home has asked for the figures of a block by itself. */
  readonly #renewed = new Map<string, number>();

  constructor(home: HomeController) {
    this.#home = home;
  }

  /** Each in a transaction of its own, so that a tap need not wait for all of them. On a phone the first ones are seen as they come. */
  async read(isLatest: () => boolean): Promise<void> {
    const { app, core } = this.#home;
    // They come with what every day needs, and may be missing where the app is not all there yet.
    const { homeBlocks } = await import('./blocks/homeBlocks.ts').catch(() => ({ homeBlocks: [] }));
    const views = await toldViews(app);
    const areFirst = core.deviceType === 'Phone' && this.list.length === 0;
    const shown: ShownBlock[] = [];
    const old: HomeBlock[] = [];
    for (const block of homeBlocks.filter((one) => this.#isForHim(one, views))) {
      const read = await this.#readBlock(block);
      if (!isLatest()) return;
      if (read?.line || read?.data) {
        shown.push(read);
        if (read.isOld) old.push(block);
      }
      if (!areFirst) continue;
      this.list = [...shown];
      core.redraw();
    }
    this.list = shown;
    if (await this.#dailyViews.ask(app, views)) await this.#home.refreshHome();
    else await this.#renew(old);
  }

  #isForHim({ apps, kpi, levels }: HomeBlock, views: ToldViews | undefined): boolean {
    const { app, core, level } = this.#home;
    return (
      apps.includes(core.hhType) &&
      levels.some((one) => one === level) &&
      (kpi === undefined || isShown(app, kpi, level, views))
    );
  }

  /** One that cannot be read takes none of the others with it. */
  async #readBlock(block: HomeBlock): Promise<(ShownBlock & { isOld: boolean | undefined }) | undefined> {
    const home = this.#home;
    const { core, data } = home;
    const isTurned = this.#turned.includes(block.name);
    const isOpen = !block.line || isTurned !== (core.deviceType !== 'Phone');
    try {
      const told = await block.told?.(home);
      const read = await data.transaction(async (tx) => ({
        line: await block.line?.(home, tx, told),
        data: isOpen ? await block.read(home, tx, told) : undefined,
      }));
      return { block, isOpen, ...read, isOld: block.isOld?.(home, told) };
    } catch (error) {
      if (!this.#broken.has(block)) core.messages.logDefect(error);
      this.#broken.add(block);
      return undefined;
    }
  }

  get #turned(): readonly string[] {
    return JSON.parse(this.#home.core.getSetting(TURNED_BLOCKS, '[]'));
  }

  /** Opens or closes it, for good. */
  turn({ name }: HomeBlock): Promise<void> {
    const turned = this.#turned;
    const others = turned.filter((one) => one !== name);
    const isTurned = others.length < turned.length;
    this.#home.core.setSetting(TURNED_BLOCKS, JSON.stringify(isTurned ? others : [...others, name]));
    return this.#home.refreshHome();
  }

  // What the company tells --------------------------------------------------------------------------------------------

  /** Has figures told anew. Until they come the old ones stay, with their age; where they do not come, he reads why. */
  async ask(name: string, question: Question[1]): Promise<void> {
    await this.#tell(await this.#askAll([[name, question]]));
  }

  /** A supervisor has all her figures told anew. */
  async refreshAll(): Promise<void> {
    const questions = this.#questionsOf(this.list.map(({ block }) => block));
    await this.#tell(await this.#askAll([['views', () => askViews(this.#home.app)], ...questions]));
  }

  /** Figures that are too old are asked for quietly, and again after a while: meanwhile there is a key for it. */
  async #renew(blocks: readonly HomeBlock[]): Promise<void> {
    const now = this.#home.now().getTime();
    const due = blocks.filter(({ name }) => Math.abs(now - (this.#renewed.get(name) ?? 0)) >= RENEWAL_PAUSE);
    if (due.length === 0 || !this.#home.device.isOnline) return;
    for (const { name } of due) this.#renewed.set(name, now);
    await this.#askAll(this.#questionsOf(due));
  }

  #questionsOf(blocks: readonly HomeBlock[]): Question[] {
    return blocks.flatMap(({ name, refresh }) =>
      refresh ? [[name, () => refresh(this.#home)] as const] : [],
    );
  }

  /** Answers the first failure. */
  async #askAll(questions: readonly Question[]): Promise<Failure | undefined> {
    const asked = await Promise.all(
      questions
        .filter(([name]) => !this.asking.has(name))
        .map(([name, ask]) => {
          this.asking.add(name);
          return ask().finally(() => this.asking.delete(name));
        }),
    );
    if (asked.some(({ ok }) => ok)) await this.#home.refreshHome();
    return asked.find((one) => !one.ok) as Failure | undefined;
  }

  /** A silent company is given up after half a minute: whoever does something else by then is left in peace, and home shows how old its figures are. */
  async #tell(failure: Failure | undefined): Promise<void> {
    const { core } = this.#home;
    const isInSight = core.activePanel === this.#home && !core.getActiveModal();
    if (failure && isInSight) await tellWhy(core, failure);
  }
}
