/** Every value fits its column, before anybody is charged. */
import type { Check } from '../../../../ui/asking/agree.ts';
import type { Draft } from '../saveVoucher.ts';

const fit: Check<Draft> = ({ app, rows }) => {
  const wrong = app.data.checkData(rows);
  return wrong && { message: 'CheckData', params: [wrong.columnName] };
};
export default fit;
