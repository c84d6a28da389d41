/** Where on the screen that is seen the explained elements lie. */

export interface Spot {
  name: string;
  /** In the app's own pixels. */
  left: number;
  top: number;
  width: number;
  height: number;
}

/** The app's element, which all screens lie in, and its size. */
export const appSize = (): DOMRect => document.querySelector('.app')!.getBoundingClientRect();

/** Of those that are there several times, as in the rows of a list, the first. What is not in view has none. */
export function findSpots(names: readonly string[]): Spot[] {
  const screen = document.querySelector('.app > .screen:not([hidden])');
  const app = appSize();
  return names.flatMap((name) => {
    const named = screen?.querySelectorAll(`[key="${CSS.escape(name)}"], [help="${CSS.escape(name)}"]`) ?? [];
    for (const element of named) {
      const { left, top, width, height } = element.getBoundingClientRect();
      if (width > 0 && height > 0)
        return [{ name, left: left - app.left, top: top - app.top, width, height }];
    }
    return [];
  });
}
