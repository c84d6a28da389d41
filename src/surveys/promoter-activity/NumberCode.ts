/**
 * The code by which a visitor proves that a mobile number is his: it is sent to the number, and he reads it out. Meanwhile the promoter
 * goes on asking. What comes back belongs to the number that was asked about, and counts for no other one.
 */
import { tellWhy } from '../../data/outcomes.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { int, text } from '../../data/tables/table.ts';
import { VerificationField } from '../../ui/verification-field/VerificationField.ts';
import type { PromoterActivityController } from './PromoterActivityController.ts';
import { surveysOfNumber } from './queries.ts';
import type { NumberCheck } from './VisitorSurvey.ts';

/** What the company says of a number when it sends a code there. */
const visitors = { columns: { VisitorName: text } };
const counts = { columns: { ExecutionCount: int } };

/** The value of `NotificationSmsType` for these codes. */
const VISITOR_CODE = 2;

export class NumberCode {
  /** Takes the code, once it was sent. */
  field: VerificationField | undefined;
  readonly #screen: PromoterActivityController;
  /** The company is looking at what was typed. */
  #verifying: Promise<void> | undefined;

  constructor(screen: PromoterActivityController) {
    this.#screen = screen;
  }

  /** A new visitor, or what a killed app has left of one. */
  follow(check: NumberCheck | undefined): void {
    this.field?.clearTimer();
    this.#verifying = undefined;
    this.field =
      check?.sentAt && !check.isProved
        ? new VerificationField(this.#screen, {
            sentAt: new Date(check.sentAt),
            complete: (code) => {
              this.#verifying = this.#verify(check, code);
              return this.#verifying;
            },
            timeout: () => undefined, // a new one can be asked for
          })
        : undefined;
  }

  /** What is typed of the code, when the company has said what it thinks of it. */
  async typed(): Promise<string> {
    const verifying = this.#verifying;
    if (verifying) await this.#screen.core.busy('Connecting', () => verifying);
    return this.field?.digits ?? '';
  }

  async send(): Promise<void> {
    const { core, data, sync, tolka } = this.#screen;
    const visitor = this.#screen.visitor!;
    const check: NumberCheck = { number: visitor.mobile, requestId: crypto.randomUUID(), earlier: 0 };
    this.#know(check);
    const sent = await sync.request<{ data?: unknown; data1?: unknown }>(
      'OtpRequest',
      {
        MobileNumber: check.number,
        PromoterActivityID: visitor.activity.PromoterActivityID,
        NotificationUrl: tolka.getSetting('NotificationUrl'),
        NotificationSmsType: VISITOR_CODE,
        otpRequestID: check.requestId,
      },
      { standard: ['dbVersion', 'CompanyID'], silent: true },
    );
    // She asks about another number by now, or somebody else.
    if (!this.#isCurrent(check)) return;
    if (!sent.ok) {
      this.#know(undefined);
      await tellWhy(core, sent);
      return;
    }
    const here = await data.transaction((tx) => surveysOfNumber(tx, visitor.activity, check.number));
    if (!this.#isCurrent(check)) return;
    const [known] = asRows(visitors, sent.reply.data, ['VisitorName']);
    const [count] = asRows(counts, sent.reply.data1, ['ExecutionCount']);
    this.#know({
      ...check,
      sentAt: core.getDate().getTime(),
      earlier: here.filter(({ isWaiting }) => isWaiting).length + (count?.ExecutionCount ?? 0),
      name: here[0]?.VisitorName ?? known?.VisitorName ?? null,
    });
  }

  async #verify(check: NumberCheck, Password: string): Promise<void> {
    const { core, sync } = this.#screen;
    const visitor = this.#screen.visitor!;
    const { field } = this;
    const { number: Username, requestId: otpRequestID } = check;
    const verified = await sync.request(
      'OtpRequestVerification',
      { Username, Password, otpRequestID },
      { silent: true },
    );
    if (!this.#isCurrent(check)) return;
    if (verified.ok) {
      visitor.prove();
      this.#know(visitor.entered.check);
    } else if (verified.reason === 'refused') field?.setVerified(false);
    else {
      // Nobody has looked at the code: it is typed once more.
      field?.reset(false);
      await tellWhy(core, verified);
    }
  }

  #isCurrent({ requestId }: NumberCheck): boolean {
    return this.#screen.visitor?.entered.check?.requestId === requestId;
  }

  #know(check: NumberCheck | undefined): void {
    this.#screen.enter({ check });
    this.follow(check);
  }
}
