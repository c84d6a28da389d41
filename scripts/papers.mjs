/** `npm run papers`: pictures of everything that the practice company's customers get on paper. With numbers, of those layouts only. */
import { install } from './prepare.mjs';

install();
const tsx = await import('tsx/esm/api');
tsx.register();
await import('../sandbox/papers/pictures.ts');
