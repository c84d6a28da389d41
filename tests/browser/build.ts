/** The walks go through the app as it is delivered. */
export { build as default } from '../../scripts/prepare.mjs';
