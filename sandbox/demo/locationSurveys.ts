/** What merchandisers are asked at the shelves of a shop: one questionnaire at two of them, another one at the first alone. */
import { bfrdMSGroupLocation } from '../../src/data/tables/locations.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';
import { surveyGroups } from './surveys.ts';

export default demo(() => [
  rows(bfrdMSGroupLocation, [
    { LocationID: 1, MSGroupID: surveyGroups.fullness },
    { LocationID: 1, MSGroupID: surveyGroups.labels },
    { LocationID: 2, MSGroupID: surveyGroups.fullness },
  ]),
]);
