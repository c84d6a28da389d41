/** `npm start`: the app and the practice company on one address, on a machine that has Node.js and nothing else. */
import { build, install } from './prepare.mjs';

install();
try {
  build();
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
}
const tsx = await import('tsx/esm/api');
tsx.register();
await import('../sandbox/server.ts');
