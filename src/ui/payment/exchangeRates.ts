/**
 * A rate is so much of a currency for one of the company's own: 0.2667 dollars for a riyal. People tell what one of the dearer currency is
 * worth: 3.75 riyals for a dollar. They read and type it that way.
 */

/** From one to the other, in both directions. `rate` says which currency is the dearer one. */
export const turned = (value: number, rate: number): number => (value > 0 && rate < 1 ? 1 / value : value);

/** As it is told: a downloaded 0.2667 means 3.75, not 3.7495. */
export const toldRate = (rate: number): number => Number(turned(rate, rate).toPrecision(4));
