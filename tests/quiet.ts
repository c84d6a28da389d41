/**
 * Waits until the app has nothing left to do but wait for its user or for time to pass.
 *
 * The practice company answers inside the process and tests hold the clock, so most work is done within a few turns of
 * the event loop. Only what runs beside it is waited for by name: modules and files being loaded, cryptography, compilers and the storage.
 */
import { vi } from 'vitest';

const TURNS = 4;
const nextTurn = setImmediate;

let running = 0;

/** The same object; `quiet` waits for what its functions have promised. */
export function watched<Watched extends object>(object: Watched): Watched {
  return new Proxy(object, {
    get(target, name) {
      const member: unknown = Reflect.get(target, name);
      if (typeof member === 'function')
        return (...args: unknown[]) => watchedResult(member.apply(target, args));
      return member?.constructor === Object ? watched(member) : member;
    },
  });
}

function watchedResult(result: unknown): unknown {
  if (!(result instanceof Promise)) return result;
  running++;
  return result.finally(() => {
    running--;
  });
}

Object.defineProperty(crypto, 'subtle', { value: watched(crypto.subtle), configurable: true });

/** The interpreter for the company's programs is compiled when it is first needed. */
const assembly = watched({ compile: WebAssembly.compile, instantiate: WebAssembly.instantiate });
Object.assign(WebAssembly, { compile: assembly.compile, instantiate: assembly.instantiate });

export async function quiet(): Promise<void> {
  for (let still = 0; still < TURNS; still++) {
    await vi.dynamicImportSettled();
    await new Promise((resolve) => nextTurn(resolve));
    if (running > 0) still = 0;
  }
}
