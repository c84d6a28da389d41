/**
 * Gives tests a document to draw into; it is there as soon as a test loads a view. Node keeps its own requests, streams
 * and timers: only what Node lacks is taken from the stand-in for a browser, and the events, which have to be of the
 * document's own kind.
 */
import { readFile } from 'node:fs/promises';
import { Window } from 'happy-dom';
import { getContext, toBlob } from './canvas.ts';
import { watched } from './quiet.ts';

const EVENTS = ['Event', 'CustomEvent', 'EventTarget'];
/** Higher than any phone, so that lists draw their rows without being scrolled. */
const HEIGHT = 4000;

const inMap = (size: number) =>
  function (this: { className: string }): number {
    return this.className.includes('leaflet-container') ? size : 0;
  };

if (!('document' in globalThis)) {
  const window = new Window({ url: 'http://localhost/', width: 360, height: HEIGHT });
  for (const name of Object.getOwnPropertyNames(window)) {
    if (name in globalThis && !EVENTS.includes(name)) continue;
    Object.defineProperty(globalThis, name, {
      value: Reflect.get(window, name),
      configurable: true,
      writable: true,
    });
  }
  Object.defineProperties(window.HTMLElement.prototype, {
    offsetWidth: { get: () => 360 },
    offsetHeight: { get: () => HEIGHT },
    // Maps draw only what lies within them.
    clientWidth: { get: inMap(360) },
    clientHeight: { get: inMap(HEIGHT) },
  });
  Object.assign(window.HTMLCanvasElement.prototype, { getContext, toBlob });
  // The app's own files, such as fonts, lie in this folder.
  const { fetch } = globalThis;
  const files = watched({ readFile });
  const fetchFile = async (...request: Parameters<typeof fetch>) =>
    String(request[0]).startsWith('/')
      ? new Response(await files.readFile(`.${request[0]}`))
      : fetch(...request);
  Object.assign(globalThis, { fetch: fetchFile });
  Object.assign(globalThis, { litIssuedWarnings: new Set(['dev-mode']) });
  // A frame comes as soon as the work at hand is done.
  Object.assign(globalThis, { requestAnimationFrame: setImmediate, cancelAnimationFrame: clearImmediate });
}
