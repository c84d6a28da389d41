/**
 * Things that go wrong, on order:
 *
 *   company.fail('GetSyncStream', 'cut');                        the next download breaks off in the middle
 *   company.fail('InsertUploadRecords', 'stop', { after: 2 });   takes two batches and is gone until `start()`
 */
export type Fault =
  /** The request never arrives. */
  | 'drop'
  /** The request is carried out, but its answer never arrives. */
  | 'lose'
  /** The answer breaks off in the middle. */
  | 'cut'
  /** A page of somebody else's answers, as in a hotel's network. */
  | 'garbage'
  /** The service is gone, for this operation and all others, until it is started again. */
  | 'stop'
  /** The service says no, with this message key. */
  | `refuse:${string}`
  /** The answer takes so many milliseconds longer, but comes as soon as all faults are ended. */
  | `delay:${number}`
  /** An error page comes at once, and the request is carried out all the same: after so many others. */
  | `late:${number}`;

export interface FaultOptions {
  /** So many requests go well before. 0 unless said otherwise. */
  after?: number;
  /** How many requests it befalls. 1 unless said otherwise. */
  times?: number;
}

export class Faults {
  #planned: { operation: string; fault: Fault; after: number; times: number }[] = [];
  #isStopped = false;
  /** Requests that are still to be carried out, and after how many others. */
  #late: { left: number; carryOut: () => Promise<unknown> }[] = [];
  /** Answers that are delayed. */
  #delayed = new Set<() => void>();

  plan(operation: string, fault: Fault, { after = 0, times = 1 }: FaultOptions = {}): void {
    this.#planned.push({ operation, fault, after, times });
  }

  clear(): void {
    this.#planned = [];
    this.#isStopped = false;
    for (const goOn of this.#delayed) goOn();
    this.#delayed.clear();
  }

  /** Answers a request with what was ordered for it. Without an answer, the connection is to be broken. */
  async befall(operation: string, answer: () => Promise<Response>): Promise<Response | undefined> {
    await this.#carryOutLate();
    const fault = this.#next(operation);
    if (fault === 'stop') this.#isStopped = true;
    if (this.#isStopped || fault === 'drop') return undefined;
    if (fault === 'garbage') return new Response('<html><title>Welcome to our network</title></html>');
    const [kind, detail = ''] = fault?.split(/:(.*)/s) ?? [];
    if (kind === 'refuse') return Response.json({ success: false, messageCode: detail });
    if (kind === 'late') {
      this.#late.push({ left: Number(detail), carryOut: answer });
      return new Response('<html><title>Gateway timeout</title></html>', { status: 504 });
    }
    if (kind === 'delay')
      await new Promise<void>((goOn) => {
        const timer = setTimeout(goOn, Number(detail));
        this.#delayed.add(() => {
          clearTimeout(timer);
          goOn();
        });
      });
    const response = await answer();
    if (fault === 'lose') return undefined;
    return fault === 'cut' ? halfOf(response) : response;
  }

  async #carryOutLate(): Promise<void> {
    const due = this.#late.filter((one) => --one.left < 0);
    this.#late = this.#late.filter((one) => !due.includes(one));
    for (const { carryOut } of due) await carryOut();
  }

  #next(operation: string): Fault | undefined {
    const planned = this.#planned.find((one) => one.operation === operation);
    if (!planned) return undefined;
    if (planned.after > 0) {
      planned.after--;
      return undefined;
    }
    if (--planned.times <= 0) this.#planned.splice(this.#planned.indexOf(planned), 1);
    return planned.fault;
  }
}

/** Promises the whole answer and breaks off half-way. */
async function halfOf(response: Response): Promise<Response> {
  const body = new Uint8Array(await response.arrayBuffer());
  const parts = [body.slice(0, Math.ceil(body.length / 2))];
  const stream = new ReadableStream({
    pull(controller) {
      const part = parts.pop();
      if (part) controller.enqueue(part);
      else controller.error(new TypeError('The connection broke off'));
    },
  });
  const headers = new Headers(response.headers);
  headers.set('Content-Length', String(body.length));
  return new Response(stream, { status: response.status, headers });
}
