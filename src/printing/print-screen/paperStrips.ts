/**
 * Shows a drawing: `<div ${paperStrips(screen.drawing)}></div>`. A list of all that is in a van is longer than any canvas may be, so it
 * stands in strips, which are painted when they come into sight.
 */
import { noChange } from 'lit';
import { AsyncDirective, directive } from 'lit/async-directive.js';
import type { ElementPart } from 'lit/directive.js';
import type { Drawing } from '../drawing/Drawing.ts';
import { paint } from '../output/paint.ts';

/** In dots: a phone's screen or two. */
const STRIP = 1500;

class PaperStripsDirective extends AsyncDirective {
  #drawing: Drawing | undefined;
  #seen: IntersectionObserver | undefined;

  render(_drawing: Drawing): unknown {
    return noChange;
  }

  override update({ element }: ElementPart, [drawing]: [Drawing]): unknown {
    if (drawing !== this.#drawing) {
      this.#drawing = drawing;
      this.#show(element as HTMLElement, drawing);
    }
    return noChange;
  }

  #show(element: HTMLElement, drawing: Drawing): void {
    this.#seen?.disconnect();
    this.#seen = new IntersectionObserver(
      (entries) => {
        for (const { isIntersecting, target } of entries) {
          const canvas = target as HTMLCanvasElement;
          if (isIntersecting) paintStrip(canvas, drawing);
          // Cheap phones have no memory for what nobody looks at.
          else canvas.height = 0;
        }
      },
      { root: element.parentElement, rootMargin: '100%' },
    );
    const strips = Array.from({ length: Math.ceil(drawing.height / STRIP) }, (_, index) => {
      const canvas = document.createElement('canvas');
      const top = index * STRIP;
      canvas.dataset.top = String(top);
      canvas.style.aspectRatio = `${drawing.width} / ${Math.min(STRIP, drawing.height - top)}`;
      return canvas;
    });
    element.replaceChildren(...strips);
    for (const strip of strips) this.#seen.observe(strip);
  }

  override disconnected(): void {
    this.#seen?.disconnect();
    this.#drawing = undefined;
  }
}

function paintStrip(canvas: HTMLCanvasElement, drawing: Drawing): void {
  const top = Number(canvas.dataset.top);
  const height = Math.min(STRIP, drawing.height - top);
  if (canvas.height === height && canvas.width === drawing.width) return;
  canvas.width = drawing.width;
  canvas.height = height;
  paint(drawing, canvas.getContext('2d')!, top, height);
}

export const paperStrips = directive(PaperStripsDirective);
