/**
 * Small expressions that companies write, such as `Iif([Qty] > 0, [Total] / [Qty], 0)` on their papers or `@p12 = 'yes'` in their surveys. An
 * expression reaches the values that its language gives it by name, and nothing else of the program.
 */

/** Computes an expression for what it is about, such as a row. */
export type Compute<About> = (about: About) => unknown;

type Operator = (one: unknown, other: unknown) => unknown;

export interface ExpressionLanguage<About> {
  /** The loosest first: those of a later group are done before those of an earlier one. */
  operators: readonly Readonly<Record<string, Operator>>[];
  /** What `not` binds: the place of the comparisons among the operators. */
  comparisons: number;
  functions?: Readonly<Record<string, (...values: unknown[]) => unknown>>;
  constants?: Readonly<Record<string, unknown>>;
  /** A field in brackets. */
  field?: (name: string) => Compute<About>;
  /** A word that begins with "@". */
  reference?: (name: string) => Compute<About>;
  isTrue: (value: unknown) => boolean;
  numberOf: (value: unknown) => number;
}

/** A field in brackets, a text in quotes that are doubled inside it, a number, a word, or a sign. */
const TOKEN =
  /\s*(?:\[([^\]]*)\]|'((?:[^']|'')*)'|"((?:[^"]|"")*)"|(\d+(?:\.\d*)?|\.\d+)|(@?[a-z_]\w*)|(<=|>=|<>|!=|==|&&|\|\||[-+*/%&=<>!(),]))/giy;

/** Throws where the expression is none of this language. */
export const parseExpression = <About>(text: string, language: ExpressionLanguage<About>): Compute<About> =>
  new Parser(text, language).parse();

class Parser<About> {
  readonly #language: ExpressionLanguage<About>;
  readonly #tokens: RegExpExecArray[];
  #next = 0;

  constructor(expression: string, language: ExpressionLanguage<About>) {
    this.#language = language;
    const text = expression.trim();
    this.#tokens = [...text.matchAll(TOKEN)];
    if (this.#tokens.map(([token]) => token).join('') !== text) throw new SyntaxError(text);
  }

  parse(): Compute<About> {
    const compute = this.#operation(0);
    if (this.#next < this.#tokens.length) throw new SyntaxError();
    return compute;
  }

  /** The sign or word that comes next. */
  get #sign(): string | undefined {
    const token = this.#tokens[this.#next];
    return (token?.[6] ?? token?.[5])?.toLowerCase();
  }

  #takes(sign: string): boolean {
    if (this.#sign !== sign) return false;
    this.#next++;
    return true;
  }

  #expect(sign: string): void {
    if (!this.#takes(sign)) throw new SyntaxError(sign);
  }

  #operation(level: number): Compute<About> {
    const operators = this.#language.operators[level];
    if (!operators) return this.#operand();
    let compute = this.#operation(level + 1);
    for (;;) {
      const sign = this.#sign;
      if (sign === undefined || !Object.hasOwn(operators, sign)) return compute;
      this.#next++;
      const [one, other, operator] = [compute, this.#operation(level + 1), operators[sign]!];
      compute = (about) => operator(one(about), other(about));
    }
  }

  #operand(): Compute<About> {
    const { comparisons, isTrue, numberOf } = this.#language;
    if (this.#takes('not') || this.#takes('!')) {
      const condition = this.#operation(comparisons);
      return (about) => !isTrue(condition(about));
    }
    if (this.#takes('-')) {
      const value = this.#operand();
      return (about) => -numberOf(value(about));
    }
    if (this.#takes('(')) {
      const inner = this.#operation(0);
      this.#expect(')');
      return inner;
    }
    const [, field, single, double, number, word] = this.#tokens[this.#next++] ?? [];
    if (field !== undefined) return this.#named(this.#language.field, field);
    const text = single?.replaceAll("''", "'") ?? double?.replaceAll('""', '"') ?? number;
    if (text !== undefined) return () => (number ? Number(number) : text);
    if (word === undefined) throw new SyntaxError();
    if (word.startsWith('@')) return this.#named(this.#language.reference, word.slice(1));
    return this.#sign === '(' ? this.#call(word.toLowerCase()) : this.#constant(word.toLowerCase());
  }

  #named(find: ((name: string) => Compute<About>) | undefined, name: string): Compute<About> {
    if (!find) throw new SyntaxError(name);
    return find(name);
  }

  #call(name: string): Compute<About> {
    const { functions = {} } = this.#language;
    if (!Object.hasOwn(functions, name)) throw new SyntaxError(name);
    const values: Compute<About>[] = [];
    this.#expect('(');
    while (!this.#takes(')')) {
      if (values.length > 0) this.#expect(',');
      values.push(this.#operation(0));
    }
    return (about) => functions[name]!(...values.map((value) => value(about)));
  }

  #constant(name: string): Compute<About> {
    const { constants = {} } = this.#language;
    if (!Object.hasOwn(constants, name)) throw new SyntaxError(name);
    return () => constants[name];
  }
}
