/** How long a round distance is on the map. */
import type { Map as LeafletMap } from 'leaflet';

/** In pixels. */
const LONGEST = 100;

export interface Scale {
  metres: number;
  pixels: number;
}

export function scaleOf(map: LeafletMap): Scale {
  const y = map.getSize().y / 2;
  const longest = map.distance(map.containerPointToLatLng([0, y]), map.containerPointToLatLng([LONGEST, y]));
  const metres = roundDown(longest);
  return { metres, pixels: (LONGEST * metres) / longest };
}

/** To 1, 2 or 5 with zeros. */
function roundDown(metres: number): number {
  const unit = 10 ** Math.floor(Math.log10(metres));
  return unit * ([5, 2].find((step) => step * unit <= metres) ?? 1);
}
