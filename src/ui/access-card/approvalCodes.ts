/**
 * How a supervisor allows something when their devices cannot reach each other: two short codes that are read out over the
 * phone.
 *
 *   const request = writeRequest(rules, { ownerKey, transKey, challenge, values: [itemId, quantity] }); // the salesman's device
 *   const asked = readRequest(rules, request); // the supervisor's: who asks for what
 *   const answer = writeAnswer(rules, { userKey, challenge: asked.challenge, values: [{ value: 149.5, isDecimal: true }] });
 *   readAnswer(rules, answer)?.challenge === challenge; // the salesman's again: the answer to this very request
 *
 * Both are digits, scrambled over an alphabet that the company gives to its devices, by a key that changes every day. The
 * keys in them are secrets: they are never shown, logged or stored outside of the company's data.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toDateTolkaString } from '../../base/dates.ts';

/** What both devices must have alike. `codeRules` makes it of the company's settings. */
export interface CodeRules {
  /** Ten digits at least, in the company's own order, each character once. */
  alphabet: string;
  /** The numbers of places by which the characters are moved, in turns. They hold for one day. */
  vector: readonly number[];
  /** How many digits each key has. */
  lengths: { owner: number; trans: number; challenge: number; user: number };
}

/** What a salesman asks for: an operation. */
export interface CodeRequest {
  ownerKey: number;
  transKey: number;
  /** What the answer has to repeat. As a text, since zeros at its head count. */
  challenge: string;
  /** What it is about, such as an item and its quantity. */
  values: readonly number[];
}

/** What a supervisor answers who allows it. */
export interface CodeAnswer {
  userKey: number;
  challenge: string;
  /** Up to where he allows it. */
  values: readonly CodeValue[];
}

export interface CodeValue {
  value: number;
  isDecimal: boolean;
}

/** Draws digits at random, so that no answer serves twice. */
export const newChallenge = ({ lengths }: CodeRules): string =>
  [...crypto.getRandomValues(new Uint32Array(lengths.challenge))].map((random) => random % 10).join('');

// Requests -----------------------------------------------------------------------------------------------------------

export function writeRequest(rules: CodeRules, request: CodeRequest): string {
  const { owner, trans } = rules.lengths;
  const fields = [withZeros(request.ownerKey, owner), withZeros(request.transKey, trans), request.challenge];
  const values = request.values.map((value) => writeValue({ value, isDecimal: false }));
  // A value that does not fit would garble those behind it.
  return encodeKey(weave(fields) + (values.includes(undefined) ? '' : values.join('')), rules);
}

/** Nothing for a text that is no request of today. Whether its keys exist, the company's data tell. */
export function readRequest(rules: CodeRules, code: string): CodeRequest | undefined {
  const { owner, trans, challenge } = rules.lengths;
  const read = unweave(decodeKey(code, rules), [owner, trans, challenge]);
  if (!read) return undefined;
  const [ownerKey, transKey, asked] = read.fields as [string, string, string];
  return {
    ownerKey: Number(ownerKey),
    transKey: Number(transKey),
    challenge: asked,
    values: readWholeValues(read.rest),
  };
}

function readWholeValues(text: string): number[] {
  const values: number[] = [];
  for (let at = 0; at < text.length; ) {
    const end = at + 1 + Number(text[at]);
    // The last one may have been cut short.
    if (end > at + 1 && end <= text.length) values.push(Number(text.slice(at + 1, end)));
    at = end;
  }
  return values;
}

// Answers ------------------------------------------------------------------------------------------------------------

/** Nothing when a value does not fit into a code. */
export function writeAnswer(
  rules: CodeRules,
  { userKey, challenge, values }: CodeAnswer,
): string | undefined {
  const written = values.map(writeValue);
  if (written.includes(undefined)) return undefined;
  const text = written.join('');
  const fields = [withZeros(userKey, rules.lengths.user), challenge];
  return encodeKey(weave(fields) + text + (text && checkDigit(text)), rules);
}

export interface ReadAnswer {
  /** The supervisor's key with its zeros, which the log names. */
  userKey: string;
  challenge: string;
  /** What he allows, as `allowedValue` reads it; empty when he has set no limit. */
  values: string;
}

/** Nothing for a text that is no whole answer. Whether it answers this request, its challenge tells. */
export function readAnswer(rules: CodeRules, code: string): ReadAnswer | undefined {
  const read = unweave(decodeKey(code, rules), [rules.lengths.user, rules.lengths.challenge]);
  if (!read) return undefined;
  const { fields, rest } = read;
  const [values, check] = [rest.slice(0, -1), rest.slice(-1)];
  if (rest && (!values || checkDigit(values) !== check)) return undefined;
  return { userKey: fields[0]!, challenge: fields[1]!, values };
}

/**
 * The value in an answer that has one: 150 is "3150", and 149.5 is "411495", with the count of its decimals behind that of
 * its digits. Which form it has shows in its length.
 */
export function allowedValue(values: string): number | undefined {
  const digits = Number(values[0]);
  const decimals = { [digits + 1]: 0, [digits + 2]: Number(values[1]) }[values.length];
  if (!digits || decimals === undefined) return undefined;
  return Number(`${values.slice(-digits)}e-${decimals}`);
}

export const fitsIntoCode = (value: CodeValue): boolean => writeValue(value) !== undefined;

/** Nothing for what a code cannot say: less than nothing, ten digits and more, and parts of what is counted in wholes. */
function writeValue({ value, isDecimal }: CodeValue): string | undefined {
  const [, whole = '', fraction = ''] = /^(\d+)(?:\.(\d+))?$/.exec(String(value)) ?? [];
  // 0.5 is written as .5
  const digits = (fraction && whole === '0' ? '' : whole) + fraction;
  if (!digits || digits.length > 9 || (fraction && !isDecimal)) return undefined;
  return `${digits.length}${isDecimal ? fraction.length : ''}${digits}`;
}

const checkDigit = (text: string): string => String(sumOf([...text], (digit) => Number(digit)) % 10);

const withZeros = (key: number, length: number): string => String(key).padStart(length, '0');

// Fields one into the other ------------------------------------------------------------------------------------------

/** One digit of each field in turns; the longer ones go on alone. */
function weave(fields: readonly string[]): string {
  const rounds = Math.max(...fields.map(({ length }) => length));
  return Array.from({ length: rounds }, (_, round) =>
    fields.map((field) => field[round] ?? '').join(''),
  ).join('');
}

/** The fields and what follows them; nothing for a text that is too short or has more in it than digits. */
function unweave(text: string, lengths: readonly number[]): { fields: string[]; rest: string } | undefined {
  const total = sumOf(lengths, (length) => length);
  if (text.length < total || /\D/.test(text)) return undefined;
  const fields = lengths.map(() => '');
  for (let at = 0; at < total; ) {
    for (const [index, length] of lengths.entries()) {
      const field = fields[index]!;
      if (field.length < length) fields[index] = field + text[at++];
    }
  }
  return { fields, rest: text.slice(total) };
}

// Scrambling ---------------------------------------------------------------------------------------------------------

export const encodeKey = (text: string, rules: Ring): string => move(text, rules, 1);
export const decodeKey = (code: string, rules: Ring): string => move(code, rules, -1);

type Ring = Pick<CodeRules, 'alphabet' | 'vector'>;

/** Each character goes on by its places, around the alphabet. One that the alphabet lacks counts as the last. */
function move(text: string, { alphabet, vector }: Ring, direction: 1 | -1): string {
  const { length } = alphabet;
  return Array.from(text, (character, index) => {
    const places = direction * (vector[index % vector.length] ?? 0);
    return alphabet.at((alphabet.indexOf(character) + places) % length);
  }).join('');
}

// The rules of a day ---------------------------------------------------------------------------------------------------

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

/** The device setting with the day, and what answers had to repeat on it. */
const ASKED = 'ACChallenges';

/**
 * Draws what an answer has to repeat. An answer does not say what it allows: who could have the same asked again would get something else with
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

/** Whether the company scrambles the digits into letters as well. These are typed on the keyboard of the device. */
export const codesHaveLetters = (app: App): boolean => /\D/.test(codeRules(app)?.alphabet ?? '');
