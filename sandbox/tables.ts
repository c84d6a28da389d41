/** The app's tables, as the company knows them: without the bundler that finds them for the app. */
import { catalogue, type Subject } from '../src/data/tables/catalogue.ts';
import { modulesIn } from './folder.ts';

const subjects = await modulesIn<Subject>(new URL('../src/data/tables/', import.meta.url));

export const { tables, indexes, tableByName, version } = catalogue(subjects);
