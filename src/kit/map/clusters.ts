/**
 * Markers that lie on each other are drawn as one. On a route it shows who comes first there, and how many more: the order
 * of the visits can be read from any distance.
 */
import { DivIcon, type FeatureGroup, type Marker } from 'leaflet';
import { type MarkerCluster, MarkerClusterGroup } from 'leaflet.markercluster';

/** In pixels: closer to each other they could not be told apart, nor tapped. */
const RADIUS = 36;

const places = new WeakMap<Marker, number>();

/** Notes the place of a marker on the route. */
export function setPlace(marker: Marker, text: string | number | undefined): void {
  if (typeof text === 'number') places.set(marker, text);
}

/** What is used of the clusters. Their own types speak of a later version of the map. */
export type Clusters = FeatureGroup & Pick<MarkerClusterGroup, 'addLayers' | 'removeLayers'>;

/** `several` says for those who hear the map how many there are. */
export const markerClusters = (several: (count: number) => string): Clusters =>
  new MarkerClusterGroup({
    maxClusterRadius: RADIUS,
    showCoverageOnHover: false,
    clusterLabel: (cluster) => `${wordsOf(cluster).join(' ')}: ${several(cluster.getChildCount())}`,
    iconCreateFunction: clusterIcon,
  }) as unknown as Clusters;

/** What is read on it; the first word counts most. */
function wordsOf(cluster: MarkerCluster): string[] {
  const count = cluster.getChildCount();
  const numbers = cluster.getAllChildMarkers().flatMap((marker) => places.get(marker) ?? []);
  return numbers.length > 0 ? [String(Math.min(...numbers)), `+${count - 1}`] : [String(count)];
}

function clusterIcon(cluster: MarkerCluster): DivIcon {
  const [first = '', ...more] = wordsOf(cluster);
  const content = document.createElement('div');
  const number = document.createElement('b');
  number.textContent = first;
  content.append(number, ...more.map((word) => ` ${word}`));
  return new DivIcon({ html: content, className: 'cluster', iconSize: [56, 44] });
}
