/** A calendar to choose a day from. Most screens open it with `tolka.showDatePicker`. */
import { screen } from '../../core/screens/screen.ts';
import { DatePickerController } from './DatePickerController.ts';
import { datePickerView } from './DatePickerView.ts';

declare global {
  interface Screens {
    'tolka-datepicker': DatePickerController;
  }
}

export default screen({ type: 'datepicker', controller: DatePickerController, view: datePickerView });
