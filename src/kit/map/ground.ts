/** What lies below the markers: a net of lines that is there without a network, and on it the pictures of the streets. */
import { type Coords, GridLayer, type Layer, TileLayer } from 'leaflet';
import type { MapTiles } from './map.ts';

/** Stands for a picture that cannot be fetched: nothing, through which the lines are seen. */
const NOTHING = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==';

class Lines extends GridLayer {
  protected override createTile(_place: Coords): HTMLElement {
    const square = document.createElement('div');
    square.className = 'lines';
    return square;
  }
}

export function groundLayers(tiles: MapTiles | undefined): Layer[] {
  const lines = new Lines();
  if (!tiles) return [lines];
  // Asked for as open to all pages: browsers count what they may not look into as megabytes each.
  return [
    lines,
    new TileLayer(tiles.address, { maxZoom: 19, crossOrigin: 'anonymous', errorTileUrl: NOTHING }),
  ];
}
