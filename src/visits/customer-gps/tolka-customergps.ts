import { html, nothing, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { customerChips, customerRows } from '../customers/customerRows.ts';
import { placeOf } from '../position/PlaceChoice.ts';
import { placeKeys, placeMap } from '../position/PositionView.ts';
import { CustomerGpsController, FILTERS } from './CustomerGpsController.ts';
import texts from './texts.ts';

function customerGpsView(screen: CustomerGpsController): TemplateResult {
  const { choice, core, customerData } = screen;
  if (choice && customerData && screen.page?.name === 'position') {
    return html`<div class="body">${placeMap(screen, choice, placeOf(customerData))}</div>
      <footer class="foot" ${label({ tap: screen.onCustomerMapLabelTap })}>
        ${placeKeys(screen)}
        <button class="btn main" key="save">${screen.text(texts.save)}</button>
      </footer>`;
  }
  return html`${core.searchIsActive ? nothing : customerChips(screen, FILTERS, screen.onCustomerLabelTap)}
    ${customerRows(screen, {
      tap: screen.onCustomerListItemTap,
      state: (customer) =>
        placeOf(customer)
          ? nothing
          : html`<span class="state warn">${icon('pin')}${screen.text(texts.unplaced)}</span>`,
    })}`;
}

declare global {
  interface Screens {
    'tolka-customergps': CustomerGpsController;
  }
}

export default screen({
  type: 'customergps',
  controller: CustomerGpsController,
  view: customerGpsView,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
});
