/**
 * How a keypad gets from one place to the next. The opener may have to ask a supervisor before it leaves, so a way can be long,
 * and people tap and type in the meantime. Ways follow each other; where one is refused, those behind it end as well.
 */
export class Way {
  /** The latest one. */
  #last: Promise<boolean> | undefined;
  /** What is to be done at its end. */
  #next: (() => unknown)[] = [];
  #isArriving = false;

  get isOpen(): boolean {
    return this.#last !== undefined;
  }
  get hasNext(): boolean {
    return this.#next.length > 0;
  }

  /** For when the way has come to its end. It is dropped with a way that does not. */
  next(work: () => unknown): void {
    this.#next.push(work);
  }

  forget(): void {
    this.#last = undefined;
    this.#next = [];
  }

  /** Answers whether it got there. */
  async go(mayLeave: () => Promise<boolean>, there: () => unknown): Promise<boolean> {
    // Whoever is asked for the next place may lead there himself.
    if (this.#isArriving) {
      await there();
      return true;
    }
    const way = this.#follow(this.#last, mayLeave, there);
    this.#last = way;
    let isThere = false;
    try {
      isThere = await way;
    } finally {
      if (this.#last === way) {
        const next = this.#next;
        this.forget();
        if (isThere) for (const work of next) await work();
      }
    }
    return isThere;
  }

  async #follow(
    before: Promise<boolean> | undefined,
    mayLeave: () => Promise<boolean>,
    there: () => unknown,
  ): Promise<boolean> {
    if (before && !(await before.catch(() => false))) return false;
    if (!(await mayLeave())) return false;
    this.#isArriving = true;
    try {
      await there();
    } finally {
      this.#isArriving = false;
    }
    return true;
  }
}
