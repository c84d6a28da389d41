/** Loads that the salesman was asked to take wait no more once he has answered. */
import type { LoadRequest } from '../../src/data/tables/loadRequests.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const nameOf = ({ LoadRequestNumber, LoadRequestType, YearID }: LoadRequest) =>
    `${YearID} ${LoadRequestType} ${LoadRequestNumber}`;
  const answered = new Set(uploaded<LoadRequest>('bfruLoadRequestHeader').map(nameOf));
  for (const request of tableOf<LoadRequest>(data, 'bfrdLoadRequestHeader'))
    if (answered.has(nameOf(request))) request.LoadRequestStatusID = 'A';
});
