/** Where an element lies on the screen: its margins taken in, its paddings and lower border left out. */
export function getBoundingRect(element: Element): DOMRect {
  const { left, top, right, bottom } = element.getBoundingClientRect();
  const style = getComputedStyle(element);
  const size = (name: string): number => Number.parseFloat(style.getPropertyValue(name)) || 0;
  const x = left - size('margin-left');
  const y = top - size('margin-top');
  const paddingAcross = size('padding-left') + size('padding-right');
  const paddingAlong = size('padding-top') + size('padding-bottom');
  const end = right - size('margin-right') - paddingAcross;
  const foot = bottom - size('margin-bottom') - paddingAlong - size('border-bottom-width');
  return new DOMRect(x, y, end - x, foot - y);
}
