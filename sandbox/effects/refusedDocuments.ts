/** Everybody hears what was refused of his work, whatever device he uses now. */
import { effect } from '../effect.ts';

export default effect((data, { refused }) => void data.set('bfrdRefusedDocument', refused()));
