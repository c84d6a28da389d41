/** What the codes of a day are made and read with. All devices of a company have it from the same settings. */
import type { App } from '../../app.ts';
import type { CodeRules } from './codes.ts';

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

/** Some companies scramble the digits into letters as well. These are typed on the keyboard of the device. */
export const codesHaveLetters = (app: App): boolean => /\D/.test(codeRules(app)?.alphabet ?? '');
