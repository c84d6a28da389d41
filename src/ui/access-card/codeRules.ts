/** What the codes of a day are made and read with. All devices of a company have it from the same settings. */
import type { App } from '../../app.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import { type CodeRules, newChallenge } from './codes.ts';

/** None where the company has not set up its codes completely: then no code is made, and none is accepted. */
export function codeRules({ core, tolka }: App, day = core.getDate()): CodeRules | undefined {
  const alphabet = tolka.getSetting('ACEncryptKeyGroup', '');
  const key = tolka.getSetting('ACEncryptKeyValue', Number.NaN);
  const lengths = {
    owner: tolka.getSetting('ACOwnerLength', 0),
    trans: tolka.getSetting('ACTransLength', 0),
    challenge: tolka.getSetting('ACRandLength', 0),
    user: tolka.getSetting('ACUserLength', 0),
  };
  const isComplete =
    [...'0123456789'].every((digit) => alphabet.includes(digit)) &&
    new Set(alphabet).size === alphabet.length &&
    Number.isInteger(key) &&
    Object.values(lengths).every((length) => length > 0);
  if (!isComplete) return undefined;
  const vector = [core.customerId, core.getIntSetting('companyId', 0), day.getDate(), key];
  return { alphabet, vector, lengths };
}

/** The day, and what answers had to repeat on it. */
const ASKED = 'ACChallenges';

/**
 * What an answer has to repeat. An answer does not say what it allows: who could have the same asked again would get something else with
 * it. So that comes only when all others of the day are used up.
 */
export function drawChallenge({ core }: App, rules: CodeRules): string {
  const today = toDateTolkaString(core.getDate());
  const [day, ...asked] = core.getSetting(ASKED, '').split(' ');
  const isNew = day !== today || asked.length >= 10 ** rules.lengths.challenge;
  const before = new Set(isNew ? [] : asked);
  let challenge = newChallenge(rules);
  while (before.has(challenge)) challenge = newChallenge(rules);
  core.setSetting(ASKED, [today, ...before, challenge].join(' '));
  return challenge;
}

/** Some companies scramble the digits into letters as well. These are typed on the keyboard of the device. */
export const codesHaveLetters = (app: App): boolean => /\D/.test(codeRules(app)?.alphabet ?? '');
