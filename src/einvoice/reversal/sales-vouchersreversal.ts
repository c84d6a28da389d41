/*
 * Joins a controller and its view under one translated title into the screen definition exported
 * here.
 */
import { screen } from '../../core/screens/screen.ts';
import texts from './texts.ts';
import { VouchersReversalController } from './VouchersReversalController.ts';
import { vouchersReversalView } from './VouchersReversalView.ts';

/**
 * Declaration merging adds the key at compile time only; nothing of it runs.
 */
declare global {
  interface Screens {
    'sales-vouchersreversal': VouchersReversalController;
  }
}

export default screen({
  type: 'vouchersreversal',
  controller: VouchersReversalController,
  view: vouchersReversalView,
  titlebar: { title: texts.title, isForVisit: true },
});
