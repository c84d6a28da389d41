/** How the company's papers look. */
import { bfrdPrintLayout } from '../../src/data/tables/printing.ts';
import { rows } from '../data.ts';
import { layouts } from '../papers/papers.ts';
import { demo } from './demo.ts';

export default demo(() => [rows(bfrdPrintLayout, [...layouts])]);
