/** The states in which goods are, a chip for each: a tap lists what is in that state alone. */
import { html, nothing, type TemplateResult } from 'lit';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { StockPlace } from '../../documents/places.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import texts from './texts.ts';

const ALL_STATES = '-1';

interface StateChips extends ScreenController {
  /** In which state the listed goods are; undefined for all. */
  readonly ItemFilterID: number | undefined;
  readonly states: readonly StockPlace[];
  onStateTap: (tap: KeyTap) => void;
}

export function stateChips(screen: StateChips): TemplateResult | typeof nothing {
  const { ItemFilterID, states } = screen;
  if (states.length < 2) return nothing;
  const chip = (id: number | undefined, name: string) =>
    html`<button class="chip" key=${`Status_${id ?? ALL_STATES}`} aria-pressed=${id === ItemFilterID}>${name}</button>`;
  // Between the chips is nothing to tap.
  const tap = (one: KeyTap) => one.key && screen.onStateTap(one);
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.states)} ${label({ tap })}>
    ${chip(undefined, screen.text(texts.allStates))}
    ${states.map((state) => chip(state.ItemStatusID, screen.lan(state, 'ItemStatusDesc')))}
  </div>`;
}

/** The state that a chip stands for. */
export function tappedState({ key }: KeyTap): number | undefined {
  const id = key.replace('Status_', '');
  return id === ALL_STATES ? undefined : Number(id);
}

/** Each once, sound goods first. */
export function statesIn(lines: readonly { places: readonly StockPlace[] }[]): StockPlace[] {
  const places = lines.flatMap((line) => line.places);
  const byId = new Map(places.map((place) => [place.ItemStatusID, place]));
  return [...byId.values()].sort((one, other) => one.ItemStatusID - other.ItemStatusID);
}
