/*
 * Takes the screen's own panel away as a step after saving.
 */
import type { Follow } from '../save.ts';

const close: Follow = (screen) => screen.core.removePanel(screen);
export default close;
