/** How a supervisor's people were scored: a list by subject and one by person, and behind each row the scores that it is made of. */
import { namesOf } from '../../base/names.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import type { Result } from '../scoreParts.ts';
import {
  type Entry,
  eachOf,
  entriesOf,
  idOf,
  otherSide,
  type Score,
  type ScoreBoard,
  type Side,
  scoreBoards,
} from './scoreBoards.ts';

export class ScoreBoardController extends ScreenController {
  /** What is listed. */
  side: Side = 'Subject';
  entries: Readonly<Record<Side, readonly Entry[]>> = { Subject: [], Person: [] };
  total: Result = { percent: 0 };
  typed = '';
  #opened: Entry | undefined;

  get board(): ScoreBoard {
    return scoreBoards[this.type]!;
  }

  async initPanel(): Promise<void> {
    await this.core.busy('LoadingItem', () => this.#read());
    this.openPage({ name: 'board' });
  }

  async #read(): Promise<void> {
    const { board, core } = this;
    const scores: readonly Score[] = await this.data.transaction((tx) => board.read(tx, core.getDate()));
    const subjects = entriesOf(board, 'Subject', scores);
    this.entries = { Subject: subjects, Person: entriesOf(board, 'Person', scores) };
    this.total = board.total.of(scores, subjects);
  }

  /** A download brings new scores, also of what is open. */
  async onPanelChange(): Promise<void> {
    await this.#read();
    const opened = this.#opened;
    this.#opened = opened && (this.entries[opened.side].find((one) => idOf(one) === idOf(opened)) ?? opened);
  }
  /** So does a new month: it has none yet. */
  refreshInterval(): Promise<void> {
    return this.onPanelChange();
  }

  // What is shown -------------------------------------------------------------------------------------------------------

  /** Whose scores are seen alone, on a page of their own. */
  get opened(): Entry | undefined {
    return this.page?.name === 'details' ? this.#opened : undefined;
  }

  /** On a desktop they stand beside the list. */
  get marked(): Entry | undefined {
    if (this.core.deviceType !== 'Desktop') return undefined;
    const { shown } = this;
    return shown.find((entry) => entry === this.#opened) ?? shown[0];
  }

  get shown(): readonly Entry[] {
    return search(this.typed)(this.entries[this.side]);
  }

  /** What it is made of, each under the name of its other side. On their own page they are searched. */
  scoresOf({ scores, side }: Entry): readonly Entry[] {
    return search(this.opened ? this.typed : '')(eachOf(otherSide(side), scores));
  }

  nameOf({ scores: [score], side }: Entry): string {
    return this.lan(score, side);
  }

  geTitlebarSearchData(text: string): void {
    this.typed = text;
  }

  onScoreBoardFilterLabelTap({ key }: KeyTap): void {
    this.core.endSearch();
    this.side = key === this.board.keys.Person ? 'Person' : 'Subject';
  }

  onScoreBoardListTap({ record }: RecordTap<Entry>): void {
    if (this.opened) return;
    this.#opened = record;
    if (this.marked) return;
    this.openPage({
      name: 'details',
      titlebar: { title: this.board.titles[record.side], option2: 'titlebarSearch' },
    });
  }
}

const search = searchBy<Entry>(({ scores: [score], side }) => namesOf(score, side));
