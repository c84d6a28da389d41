/** The screen is gone by now: a line tells that the document is kept, under which number, and what it came to. */
import { titleOf } from '../../model/save/title.ts';
import type { Follow } from '../save.ts';

const tellSaved: Follow = ({ app, voucher }, stamp) => {
  const [title, number, total] = titleOf({ app, voucher, stamp });
  app.core.tell('documentSaved', [number, title, total]);
};
export default tellSaved;
