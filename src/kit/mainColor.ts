/** The colour of the app type. Bar, main buttons and whatever else wears it follow, in shades that can be read. */
export function setMainColor(color: string, app: HTMLElement = document.documentElement): void {
  app.style.setProperty('--main', color);
}
