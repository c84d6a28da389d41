/** On a wide screen a pick list hangs below the element it belongs to, or stands above it, and points at it. */

/** Entries are often longer than the key that asks for them. */
const LEAST_WIDTH = 256;
const ARROW = { width: 20, height: 10 };

export function placeBeside(layer: HTMLElement, anchor: Element): void {
  const sheet = layer.querySelector<HTMLElement>('.sheet');
  // On phones it rises from below like all others.
  const isWide = matchMedia('(min-width: 60rem)').matches;
  layer.classList.toggle('beside', isWide);
  // An element that was drawn anew meanwhile has no place any more; the list keeps its own.
  if (!sheet || !isWide || !anchor.isConnected) return;

  const room = layer.getBoundingClientRect();
  const element = anchor.getBoundingClientRect();
  sheet.style.inlineSize = `${Math.max(element.width, LEAST_WIDTH)}px`;
  const width = sheet.offsetWidth;
  const height = sheet.offsetHeight + ARROW.height;

  const alongLeft = element.left - room.left;
  const alongRight = element.right - room.left - width;
  const fits = (left: number): boolean => left >= 0 && left + width <= room.width;
  const isRtl = layer.closest('[dir]')?.getAttribute('dir') === 'rtl';
  const sides = isRtl ? [alongRight, alongLeft] : [alongLeft, alongRight];
  const left = sides.find(fits) ?? (room.width - width) / 2;

  const above = element.top - room.top;
  const below = element.bottom - room.top;
  const place = below + height <= room.height ? 'below' : above >= height ? 'above' : 'middle';
  layer.dataset.place = place;
  // Its height may change while it is searched: the side that points at the element keeps its place.
  Object.assign(sheet.style, {
    left: `${left}px`,
    top: { below: `${below + ARROW.height}px`, above: 'auto', middle: `${(room.height - height) / 2}px` }[
      place
    ],
    bottom: place === 'above' ? `${room.height - above + ARROW.height}px` : 'auto',
  });
  const middle = element.left - room.left + element.width / 2;
  layer.style.setProperty('--arrow-left', `${middle - ARROW.width / 2}px`);
  layer.style.setProperty('--arrow-top', `${place === 'below' ? below : above - ARROW.height}px`);
}
