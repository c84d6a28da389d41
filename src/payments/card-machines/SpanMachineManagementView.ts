/** Draws the card machines, and the one that is being set up. */
import { html, nothing, type TemplateResult } from 'lit';
import { readObject } from '../../base/encodings.ts';
import type { SpanMachine } from '../../data/tables/cardMachines.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, tabs, tick } from '../../kit/parts.ts';
import { formActs, formFields } from '../../ui/form/formFields.ts';
import { connectionOf } from './machines.ts';
import type { SpanMachineManagementController as Screen } from './SpanMachineManagementController.ts';
import texts from './texts.ts';

/**
 * Draws one of two layouts. On a phone the open machine fills the page; elsewhere the list stays
 * and the footer holds the open machine, or a hint and the add key while none is open.
 */
export function spanMachineManagementView(screen: Screen): TemplateResult {
  const { mayAdd, open, opensBeside, page } = screen;
  // Put on the element around the forms, so one pair of handlers serves every key and field inside
  // it.
  const changes = label({
    tap: screen.onSpanMachineDetailLabelTap,
    input: screen.onSpanMachineDetailLabelChange,
  });
  // The controller compares these two keys literally, so they have to be spelled as it expects.
  const acts = html`<div ${label({ tap: screen.onSpanMachineBottomLabelTap })}>
    ${formActs(screen, screen.text(texts.save), { ok: 'Save', cancel: 'Cancel' })}
  </div>`;
  // Both are tested because the controller clears the open machine before it closes the page. A
  // drawing in between falls through to the list instead of failing on a machine that is gone.
  if (page?.name === 'machine' && open)
    return html`<div class="body" ${changes}><div class="pack">${details(screen, open)}</div></div>
      <footer class="foot">${acts}</footer>`;

  const add = label({ tap: screen.onNewDeviceLabelTap });
  const hint = html`<p class="quiet">${screen.text(texts.choose)}</p>`;
  const addKey = html`<div class="acts" ${add}>
    <button class="btn main" key="addNew">${icon('plus')}${screen.text(texts.addNew)}</button>
  </div>`;
  // The hint needs something to choose, so it is left out for an empty list, where the list shows
  // its own blank text.
  const foot = open
    ? html`<div class="pack" ${changes}>${details(screen, open)}</div>${acts}`
    : html`${opensBeside && screen.machineStore.totalCount > 0 ? hint : nothing}${mayAdd ? addKey : nothing}`;
  return html`<div class="body">
      ${list({
        store: screen.machineStore,
        key: ({ SpanMachineID }) => SpanMachineID,
        row: (machine) => machineRow(screen, machine),
        tap: screen.onSpanMachineListTap,
        blank: blank('card', screen.text(texts.none), screen.text(texts.noneHint)),
      })}
      ${
        open && mayAdd
          ? html`<div ${add}><button class="row" key="addNew">
              ${icon('plus', 'lead')}<span class="name">${screen.text(texts.addNew)}</span>
            </button></div>`
          : nothing
      }
    </div>
    ${opensBeside || mayAdd ? html`<footer class="foot">${foot}</footer>` : nothing}`;
}

function machineRow(screen: Screen, machine: SpanMachine): TemplateResult {
  // With no machine open the right side is undefined, which matches no id, so no row is marked.
  const isOn = machine.SpanMachineID === screen.open?.form.values.SpanMachineID;
  const { IPAddress, Port } = readObject(machine.SpanMachineConnectionModeParamJsonValue);
  const place = [IPAddress, Port].filter(Boolean).join(':');
  const about = [machine.SpanMachineDeviceModel, machine.SpanMachineDeviceNumber].filter(Boolean);
  return html`<button class="row ${isOn ? 'on' : ''} ${machine.SpanMachineIsActive ? '' : 'past'}" key="machine"
    aria-current=${isOn || nothing}>
    ${icon('card', 'lead')}
    <span class="name">${machine.SpanMachineDescription}</span>
    <span class="end">${code(place)}</span>
    <span class="meta">
      <span><bdi>${about.join(' · ')}</bdi></span>
      ${machine.SpanMachineIsActive ? nothing : html`<span class="state">${screen.text(texts.onHold)}</span>`}
      ${machine.SpanMachineIsDefault ? html`<span class="state">${icon('check')}${screen.text(texts.isDefault)}</span>` : nothing}
    </span>
  </button>`;
}

/**
 * Shared by both layouts. The switch for use goes in with the machine's own fields, then come the
 * ways to connect and the parameters of the chosen way.
 */
function details(screen: Screen, { form, parameters }: NonNullable<Screen['open']>): TemplateResult {
  const isActive = form.values.SpanMachineIsActive === 1;
  // The key carries the state that a tap leads to: a machine in use offers 'hold', one on hold
  // offers 'active'.
  const inUse = html`<button type="button" class="row check" role="checkbox" aria-checked=${isActive} key=${isActive ? 'hold' : 'active'}>
    ${tick(isActive)}<span class="name">${screen.text(texts.active)}</span>
  </button>`;
  // Each key serves three times: to find its text, to mark the current tab and as the tap that the
  // controller passes to #connectBy.
  const ways = (['ipAddress', 'com'] as const).map((key) => ({ key, text: screen.text(texts[key]) }));
  return html`${formFields(form, inUse)}
    ${tabs(screen.text(texts.connection), connectionOf(form.values), ways)}
    ${formFields(parameters)}`;
}
