/**
 * A supervisor's answer to the request code of a salesman. A screen holds one and draws it with the parts of `answerParts.ts`:
 *
 *   readonly generator = new AnswerGenerator(this, limitsByPhone);
 *
 *   if (await this.generator.check(code)) … // who asks for what stands in `asked`
 *   this.generator.answer;                  // the code to be read out, for what she allows now
 *
 * Where the request came over the network, `decide` tells the company what she has decided.
 */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap } from '../../kit/label.ts';
import { codeRules, writeAnswer } from '../../ui/access-card/approvalCodes.ts';
import { allow } from '../../ui/access-card/approvalLimits.ts';
import { updateRequest } from '../../ui/access-card/OnlineRequest.ts';
import { CodeEntry } from '../../ui/pad/CodeEntry.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { type Asked, type LimitRules, type Parameter, rangeText, readCode } from './readCode.ts';
import texts from './texts.ts';

export class AnswerGenerator {
  /** The code as it is typed, while the salesman reads it out. */
  readonly entry = new CodeEntry();
  /** What the last code says; nothing when it was refused. */
  asked: Asked | undefined;
  parameters: readonly Parameter[] = [];

  #screen: ScreenController;
  #rules: LimitRules;
  #userKey: number | null = null;
  #amounts: UnitQuantity<Parameter>;
  #counts: UnitQuantity<Parameter>;

  constructor(screen: ScreenController, rules: LimitRules) {
    this.#screen = screen;
    this.#rules = rules;
    this.#amounts = this.#keypad('money');
    this.#counts = this.#keypad('int');
  }

  #keypad(fieldType: 'money' | 'int'): UnitQuantity<Parameter> {
    const screen = this.#screen;
    return new UnitQuantity<Parameter>(screen, {
      title: ({ record }) => screen.lan(record, 'ACParameterDesc'),
      about: ({ limits }) => rangeText(screen, limits),
      fieldList: [
        {
          fieldName: 'value',
          fieldType,
          title: texts.value,
          confirm: (parameter, value) => this.#take(parameter, value),
        },
      ],
    });
  }

  /** Opens the keypad on one of the parameters. */
  readonly onParameterTap = async ({ key }: KeyTap): Promise<void> => {
    const parameter = this.parameters.find(({ record }) => key === `ACParam${record.ACParamID}`);
    if (parameter) await (parameter.limits.isDecimal ? this.#amounts : this.#counts).show(parameter);
  };

  /** Reads a request code. What she has allowed stays when it is read again. `needed` is the least that helps the salesman. */
  async check(code: string, needed?: number): Promise<boolean> {
    const { app, core } = this.#screen;
    const message = await core.busy('LoadingAC', async () => {
      const read = await readCode(app, code);
      if (!read.ok) return read.message;
      const parameters = await this.#limit(read.asked, needed);
      if (!parameters) return 'InvalidACParam';
      const owner = await app.data.transaction((tx) => app.tolka.getOwner(tx));
      this.#userKey = owner?.UserACKey ?? null;
      this.asked = read.asked;
      this.parameters = parameters;
      return undefined;
    });
    if (!message) return true;
    this.#clear();
    this.entry.refuse();
    await core.showMessage(message);
    return false;
  }

  /** The keys of a screen on which codes are typed. */
  readonly onGenerateLabelTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'next') this.forget();
    if (key === 'generate') await this.onGenerateButton();
  };

  async onGenerateButton(): Promise<void> {
    const { text } = this.entry;
    if (text) await this.check(text);
    else await this.#screen.core.showMessage('EnterACKey');
  }

  /** Makes room for the next code. */
  forget(): void {
    this.entry.take('');
    this.#clear();
  }

  #clear(): void {
    this.asked = undefined;
    this.parameters = [];
  }

  async #limit(asked: Asked, needed: number | undefined): Promise<Parameter[] | undefined> {
    const known = asked.code === this.asked?.code ? this.parameters : [];
    const parameters: Parameter[] = [];
    for (const record of asked.parameters) {
      const limits = await this.#rules.limitsOf(this.#screen.app, record, asked.values);
      if (!limits) return undefined;
      // What has no limit is allowed as a whole.
      if (!limits.min && !limits.max) continue;
      const before = known.find((one) => one.record.ACParamID === record.ACParamID);
      const value = before ? before.value : needed || (this.#rules.propose(limits) ?? null);
      parameters.push({ record, limits, value });
    }
    return parameters;
  }

  #take(parameter: Parameter, value: number): Answer {
    if (!allow(value, parameter.limits)) {
      void this.#screen.core.showMessage('InvalidACParam');
      return false;
    }
    parameter.value = value;
    return true;
  }

  /** The message that tells what is missing for an answer. */
  get obstacle(): string | undefined {
    if (this.parameters.some(({ value }) => value === null)) return 'PleaseEnterTheACParamsValueFirst';
    if (this.#values.includes(undefined)) return 'InvalidACParam';
    return this.answer ? undefined : 'GenerateKeyFirst';
  }

  get #values() {
    return this.parameters.map(({ limits, value }) => allow(value ?? undefined, limits));
  }

  /**
   * The answer code. It holds every value that she saw, or the salesman would not be held to it. None while one is missing or
   * out of its limits.
   */
  get answer(): string | undefined {
    const rules = codeRules(this.#screen.app);
    const values = this.#values.filter((value) => value !== undefined);
    if (!rules || !this.asked || this.#userKey === null || values.length < this.parameters.length) {
      return undefined;
    }
    return writeAnswer(rules, { userKey: this.#userKey, challenge: this.asked.challenge, values });
  }
}

// Requests that came over the network ---------------------------------------------------------------------------------

export interface RequestToDecide {
  ACRequestID: number;
  /** The request code. */
  ACKeyCode: string;
}

/**
 * What she is told of requests that are settled already. The first decision holds, and who has taken his request back needs
 * none.
 */
const SETTLED: Record<string, string> = {
  A: 'ACAlreadyApproved',
  C: 'ACAlredyCanceled',
  D: 'ACAlreadyRejected',
  R: 'ACAlreadyRejected',
};

/**
 * Tells the company her decision, once she has said that she means it. Answers how the request stands then; nothing when it is
 * as it was.
 */
export async function decide(
  screen: ScreenController,
  generator: AnswerGenerator,
  { ACKeyCode, ACRequestID }: RequestToDecide,
  status: 'A' | 'R',
): Promise<string | undefined> {
  const { app, core } = screen;
  if (!(await generator.check(ACKeyCode))) return undefined;
  // Who is refused needs no limit.
  const obstacle = status === 'A' ? generator.obstacle : undefined;
  if (obstacle) return void (await core.showMessage(obstacle));

  const { operation, salesman } = generator.asked!;
  const names = [screen.lan(salesman, 'SupervisorOwnerDesc'), screen.lan(operation, 'ACTransDesc')];
  const question = status === 'A' ? 'ConfirmSendKey' : 'ConfirmRejectKey';
  if (!(await core.showConfirmMessage(question, names))) return undefined;

  const acKey = generator.answer ?? '';
  const outcome = await updateRequest(app, { ACRequestID, acKey }, status, { silent: false });
  if (!outcome.ok) {
    if (outcome.reason !== 'diverted') await core.showMessage(outcome.message, outcome.params);
    return undefined;
  }
  const until = outcome.reply.data?.[0]?.ACRequestStatusID ?? '';
  if (!SETTLED[until]) return status;
  await core.showMessage(SETTLED[until]);
  return until;
}
