/** `npm run bench`: what the app costs over the database engine alone, measured side by side in a real browser. */
import { prepare } from './prepare.mjs';

prepare();
const tsx = await import('tsx/esm/api');
tsx.register();
await import('../bench/bench.ts');
