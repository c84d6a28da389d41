/** `npm start`: the app and the practice company on one address, on a machine that has Node.js and nothing else. */
import { prepare } from './prepare.mjs';

prepare();
const tsx = await import('tsx/esm/api');
tsx.register();
await import('../sandbox/server.ts');
