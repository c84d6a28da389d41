/**
 * A supervisor goes from salesman to salesman, or from van to van, and answers one question about each: in which state the van is, or
 * whether he has left for his route.
 */
import { toTolkaString } from '../../base/dates.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { CheckController } from '../checks/CheckController.ts';
import { readSalesmen } from './queries.ts';
import { type CheckedSalesman, type KeptSalesman, Said, SalesmenCheck } from './SalesmenCheck.ts';
import texts from './texts.ts';

interface Kept {
  salesmen: readonly KeptSalesman[];
}

/**
 * Joins the screen to a `SalesmenCheck`, which holds the answers and their rules. Taps change the
 * team, what changed is kept against a killed app, and confirming hands it to `save`.
 */
export class SalesmenCheckController extends CheckController<Kept> {
  readonly leaving = 'CancelVanMaintenance';
  team!: SalesmenCheck;
  /** Whose note is open. */
  salesman!: CheckedSalesman;

  get kept(): Kept {
    return { salesmen: this.team.kept };
  }

  /** There is nothing left to save, not even that all are checked. */
  get isClosed(): boolean {
    return this.team.isClosed && this.app.survey.isDone(this.record);
  }

  /**
   * The team has to exist before the page opens, since the view draws from it.
   */
  async offer(kept?: Kept): Promise<unknown> {
    const salesmen = await this.data.transaction(readSalesmen);
    if (salesmen.length === 0) return this.refuse('NoResult');
    const options = {
      answerCount: this.check.answers?.length ?? 0,
      canCorrect: this.canCorrect,
      now: () => toTolkaString(this.core.getDate()),
    };
    const saved = await this.foundToday(this.record);
    // Entries kept from a killed app are laid over today's saved ones, so the later word wins.
    this.team = new SalesmenCheck(salesmen, options, saved, kept?.salesmen);
    return this.openPage({ name: 'salesmen' });
  }

  /**
   * The keys come from the buttons in the view: `answer2` gives answer 2, and a tap elsewhere on
   * the row moves to the next answer.
   */
  onItemListItemTap({ key, record }: RecordTap<CheckedSalesman>): void {
    const { team } = this;
    if (key === 'note') this.onItemListItemTapHold({ record });
    else if (key === 'Checked') team.tick(record);
    else if (key.startsWith('answer')) team.answer(record, Number(key.slice('answer'.length)));
    else team.nextAnswer(record);
    // A tap on a locked row changes nothing, so there may be nothing to keep.
    if (team.changed.length > 0) this.unsaved.keep();
  }

  /** What was written about him. */
  onItemListItemTapHold({ record }: Pick<RecordTap<CheckedSalesman>, 'record'>): void {
    // Set before the page opens, because the note page reads its text and lock from here.
    this.salesman = record;
    const titlebar = { title: texts.vanNote, subtitle: this.lan(record, 'SupervisorOwnerDesc') };
    this.openPage({ name: 'note', titlebar });
    if (record.isLocked) return;
    // Opening the note counts as having looked at the van, so it becomes a yes unless something
    // was said before. Without answers `write` would make it a no, so there it waits until
    // something is typed.
    if (this.check.answers) {
      this.team.write(record, record.note);
      this.unsaved.keep();
    }
    this.focusField('vanNoteField');
  }

  onNoteChange({ value }: LabelChange): void {
    this.team.write(this.salesman, value);
    this.unsaved.keep();
  }

  async onFootTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'done') await this.closePage();
    else await this.onConfirmButtonTap();
  }

  async onConfirmButtonTap(): Promise<void> {
    const { record, team } = this;
    // Only salesmen changed here are sent, so `changedAt` is set on each. The list may be empty
    // when all were answered earlier; then saving just finishes the record.
    await this.save({
      results: team.changed.map(({ answer, changedAt, checked, note, SupervisorOwnerID }) => ({
        record,
        MainEntityValue: SupervisorOwnerID,
        CustomBit1: checked === Said.yes ? 1 : 0,
        CustomInt1: answer,
        CustomText1: note,
        SurveyBatchDate: changedAt!,
      })),
      finished: team.isComplete ? [record] : [],
      total: this.text('checkedOf', team.checked.length, team.salesmen.length),
    });
  }
}
