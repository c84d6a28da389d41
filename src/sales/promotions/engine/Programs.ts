/**
 * Runs the company's programs that calculate promotions. They come with a download, so they run in an interpreter of their
 * own, which has nothing but their parameters and the basket: no database, no network, no screen, and no more time and memory
 * than they need.
 *
 * A program ends with a class, whose objects are asked one thing after the other:
 *
 *   (class {
 *     setParameter(ProJsonData) { … }            // the parameters of the promotion, as text
 *     calculate(basket, answer) { answer({ proOutput, proInput, proRatio }); }
 *     getItems() { return [1, 2]; }              // the items that it is about
 *     getItemsMode() { return 1; }               // 0 all but these, 1 these, 2 all
 *   });
 *
 * Each calculation has a copy of the basket to itself: programs sort its lists and put marks on its lines.
 */
import interpreter from '@jitl/quickjs-wasmfile-release-sync';
import {
  newQuickJSWASMModuleFromVariant,
  newVariant,
  type QuickJSContext,
  type QuickJSHandle,
  type QuickJSRuntime,
} from 'quickjs-emscripten-core';

/** How many answers are remembered. Downloads bring others, and nobody asks for the old ones again. */
const REMEMBERED = 1000;
/** The memory in pages of 64 KB: what the interpreter begins with, and what a program may make it grow to. */
const MEMORY = { initial: 256, maximum: 512 };
const STACK = 128 * 1024;
/** The steps that a program may take, each some ten thousand jumps: a slow phone grants as many as a fast one. */
const STEPS = 200;
/**
 * The most time in milliseconds. It is looked at after each step, which does not tell what happens between two jumps, such as the sorting
 * of a long list. Programs are done after a few milliseconds, so the slowest phone has time enough.
 */
const TIME = 3_000;
/** The interpreter's words for it when a program has used up the memory. */
const NO_MEMORY = 'out of memory';
/** Why a program was stopped by the clock. */
export const TOO_SLOW = 'too slow';

/** The code that asks a program. It keeps the basket, and makes a new object for each question. */
const ASK = `(function (Template) {
  'use strict';
  const { parse, stringify } = JSON;
  const made = (parameters) => {
    const template = new Template();
    template.setParameter(parameters);
    return template;
  };
  const copyOf = (line) => ({ ...line });
  let basket;
  return {
    take(text) {
      basket = parse(text);
    },
    calculate(parameters, own) {
      const copy = { ...basket, ...parse(own) };
      copy.ItemList = copy.ItemList.map(copyOf);
      copy.BatchList = copy.BatchList.map(copyOf);
      if (copy.OrderDeliveryDate) copy.OrderDeliveryDate = new Date(copy.OrderDeliveryDate);
      let result;
      made(parameters).calculate(copy, (answer) => {
        result = answer;
      });
      return stringify(result ?? null);
    },
    concerns(parameters) {
      const template = made(parameters);
      return stringify({ items: [template.getItems()].flat(), mode: template.getItemsMode?.() ?? 1 });
    },
  };
})`;

/** What a promotion is about: all items but these, these, or all. */
interface Concern {
  items: readonly number[];
  mode: 0 | 1 | 2;
}

/** A program has failed, or wanted too much. */
export class ProgramError extends Error {}

export class Programs {
  #runtime: QuickJSRuntime;
  /** The programs by their texts: a download may bring another one under the same number. */
  #programs = new Map<string, Program>();
  #concerns = new Map<string, Concern>();
  /** The texts of those that took too long to say what a promotion is about. Else they would for each promotion. */
  #slow = new Set<string>();
  #stepsLeft = 0;
  #end = 0;
  /** A program has used up all memory: the interpreter cannot be relied on any more. */
  #isSpent = false;

  private constructor(runtime: QuickJSRuntime) {
    this.#runtime = this.#limited(runtime);
  }

  static async load(): Promise<Programs> {
    return new Programs(await newRuntime());
  }

  /**
   * Begins anew before a calculation when the memory was used up: one program that wanted too much does not keep the others from being
   * asked.
   */
  async renew(): Promise<void> {
    if (!this.#isSpent) return;
    this.#runtime = this.#limited(await newRuntime());
    this.#programs.clear();
    this.#isSpent = false;
  }

  #limited(runtime: QuickJSRuntime): QuickJSRuntime {
    runtime.setMaxStackSize(STACK);
    runtime.setInterruptHandler(() => --this.#stepsLeft < 0 || this.#isLate);
    return runtime;
  }

  get #isLate(): boolean {
    return performance.now() > this.#end;
  }

  /** What the program answers for a promotion. `own` is what the basket holds for this promotion alone. */
  calculate(text: string, parameters: string, basket: object, own: object = {}): unknown {
    return this.#ask(text, (program) => program.calculate(parameters, basket, own));
  }

  /** What a promotion is about. The answer is remembered: each customer's promotions are mostly those of the one before. */
  concernOf(text: string, parameters: string): Concern {
    const question = parameters + text;
    const known = this.#concerns.get(question);
    if (known) return known;
    if (this.#slow.has(text)) throw new ProgramError(TOO_SLOW);
    try {
      const concern = this.#ask(text, (program) => program.ask('concerns', parameters)) as Concern;
      if (this.#concerns.size >= REMEMBERED) this.#concerns.clear();
      this.#concerns.set(question, concern);
      return concern;
    } catch (error) {
      if (error instanceof ProgramError && error.message === TOO_SLOW) this.#slow.add(text);
      throw error;
    }
  }

  /** A program that has failed begins anew: what it has left behind would take memory from the others. */
  #ask(text: string, question: (program: Program) => unknown): unknown {
    if (this.#isSpent) throw new ProgramError(NO_MEMORY);
    this.#stepsLeft = STEPS;
    this.#end = performance.now() + TIME;
    let program = this.#programs.get(text);
    try {
      program ??= new Program(this.#runtime.newContext());
      this.#programs.set(text, program);
      program.start(text);
      return question(program);
    } catch (error) {
      this.#programs.delete(text);
      this.#isSpent = !(error instanceof ProgramError) || error.message === NO_MEMORY;
      if (this.#isSpent) throw new ProgramError(NO_MEMORY);
      program?.dispose();
      throw this.#isLate ? new ProgramError(TOO_SLOW) : error;
    }
  }
}

async function newRuntime(): Promise<QuickJSRuntime> {
  const limited = newVariant(interpreter, { wasmMemory: new WebAssembly.Memory(MEMORY) });
  return (await newQuickJSWASMModuleFromVariant(limited)).newRuntime();
}

class Program {
  #context: QuickJSContext;
  #program: QuickJSHandle | undefined;
  #basket: object | undefined;

  constructor(context: QuickJSContext) {
    this.#context = context;
  }

  start(text: string): void {
    if (this.#program) return;
    const context = this.#context;
    const template = this.#resultOf(context.evalCode(text, 'template.js'));
    const ask = this.#resultOf(context.evalCode(ASK, 'ask.js'));
    this.#program = this.#resultOf(context.callFunction(ask, context.undefined, template));
    template.dispose();
    ask.dispose();
  }

  dispose(): void {
    this.#program?.dispose();
    this.#context.dispose();
  }

  /** The basket is handed over once for all promotions that are calculated from it. */
  calculate(parameters: string, basket: object, own: object): unknown {
    if (basket !== this.#basket) this.ask('take', JSON.stringify(basket));
    this.#basket = basket;
    return this.ask('calculate', parameters, JSON.stringify(own));
  }

  ask(question: string, ...texts: string[]): unknown {
    const context = this.#context;
    const handles = [
      context.getProp(this.#program!, question),
      ...texts.map((text) => context.newString(text)),
    ];
    const [method, ...args] = handles as [QuickJSHandle, ...QuickJSHandle[]];
    try {
      const answer = this.#resultOf(context.callFunction(method, context.undefined, ...args));
      const text = context.typeof(answer) === 'string' ? context.getString(answer) : undefined;
      answer.dispose();
      return text === undefined ? undefined : JSON.parse(text);
    } finally {
      for (const handle of handles) handle.dispose();
    }
  }

  #resultOf(result: ReturnType<QuickJSContext['evalCode']>): QuickJSHandle {
    if (!result.error) return result.value;
    const { message = 'unknown' } = (this.#context.dump(result.error) ?? {}) as { message?: string };
    result.error.dispose();
    throw new ProgramError(message);
  }
}
