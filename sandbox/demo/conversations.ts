/** Who writes to whom in the company, and what they have written before today's first message. */
import { addDays, toToday, toTolkaString } from '../../src/base/dates.ts';
import { inLan, type Names } from '../data.ts';
import { nameOf, owners, type Person, roleOfOwner, staff, team } from './owners.ts';

/** They know each other by other numbers than the company's vans do. */
const userOf = ({ OwnerID }: Pick<Person, 'OwnerID'>): number => OwnerID + 400;

/**
 * Keyed by OwnerTypeID. The lookup in people asserts that an entry exists, so whoever joins that
 * list needs his type here.
 */
const jobs: Record<number, Names> = {
  1: ['Van salesman', 'مندوب مبيعات', 'Vendeur'],
  4: ['Supervisor', 'مشرفة', 'Superviseure'],
  5: ['Merchandiser', 'منسقة عرض', 'Marchandiseuse'],
  7: ['Warehouse', 'المستودع', 'Entrepôt'],
  8: ['Counter', 'نقطة البيع', 'Comptoir'],
  9: ['Surveys', 'الاستبيانات', 'Enquêtes'],
};

/** Youssef and Tariq have no phones here. */
export const people = [owners.supervisor, ...team, owners.surveyor].map((person) => ({
  UserID: userOf(person),
  OwnerID: person.OwnerID,
  ...inLan('UserName', nameOf(person)),
  ...inLan('UserDesc', jobs[person.OwnerTypeID]!),
  hasPhone: roleOfOwner(person.OwnerID) !== undefined,
}));

/** What a message is, and what a colleague answers who has no phone to answer with. */
export const messageTypes = [
  {
    names: ['Info', 'للعلم', 'Info'],
    answer: ['Thank you, noted.', 'شكرًا، تم العلم.', "Merci, c'est noté."],
  },
  {
    names: ['Question', 'سؤال', 'Question'],
    answer: ['I will find out and write to you.', 'سأتأكد وأكتب لك.', 'Je me renseigne et je vous écris.'],
  },
  {
    names: ['Please do', 'مطلوب تنفيذه', 'À faire'],
    answer: ['I will do it today.', 'سأنجزه اليوم.', "Je le fais aujourd'hui."],
  },
  {
    names: ['Urgent', 'عاجل', 'Urgent'],
    answer: [
      'I am on it, and call you.',
      'أتابع الأمر الآن وسأتصل بك.',
      "Je m'en occupe et je vous appelle.",
    ],
  },
] as const satisfies readonly { names: Names; answer: Names }[];

export interface Message {
  /**
   * Ends in the line's place counted from 1, because 0 is taken by the session.
   */
  NotificationID: string;
  /**
   * Shared by all messages of one talk; this is what holds them together.
   */
  NotificationSession: string;
  /**
   * A number from userOf, which is the OwnerID plus 400, and not the OwnerID itself.
   */
  SenderID: number;
  /** Everybody in the conversation. */
  people: readonly number[];
  /**
   * JSON with the text under data, so it must be parsed before it is shown.
   */
  NotificationBody: string;
  /**
   * The talks use the order of messageTypes counted from 1: 2 goes with a question, 3 with a
   * request.
   */
  NotificationTypeID: number;
  NotificationDate: string;
  /** When the company has it, by its own clock. */
  at: string;
  /** Everybody has read it. */
  isOld?: boolean;
}

/**
 * The talks below read these while the module loads, so they must be set first.
 */
const [sami, maya, huda] = [userOf(staff.sami), userOf(staff.maya), userOf(staff.huda)];
const [omar, youssef] = [userOf(staff.omar), userOf(staff.youssef)];

/** How many days ago, at which time, who, which type, and the text. */
type Line = readonly [days: number, time: string, from: number, type: number, text: string];

/**
 * The place of a talk and of a line goes into their ids, so add new ones at the end to keep the
 * ids that exist.
 */
const talks: readonly { people: readonly number[]; lines: readonly Line[] }[] = [
  {
    people: [huda, sami, omar],
    lines: [
      [2, '16:40', huda, 1, 'From Sunday on, orange juice 1 L is in promotion: 10 and 1 free.'],
      [2, '16:52', omar, 2, 'للسوبرماركت أيضًا؟'],
      [2, '17:05', huda, 1, 'Yes, for everybody on your routes.'],
    ],
  },
  {
    people: [sami, youssef],
    lines: [
      [1, '13:10', sami, 2, 'Do you have any still water left? I am short of four cartons.'],
      [1, '13:18', youssef, 1, 'Six. I am at the bridge until two.'],
    ],
  },
  {
    people: [huda, sami],
    lines: [
      [1, '15:30', sami, 1, 'Al Hilal Grocery wants a second fridge.'],
      [1, '15:41', huda, 2, 'Does he have the place for it? Send me a picture, please.'],
      [0, '06:50', huda, 3, 'Good morning. Please see Al Hilal first: he is out of water.'],
    ],
  },
  {
    people: [huda, maya],
    lines: [[0, '06:55', huda, 3, 'Please count the juice shelf twice today, the last count looked odd.']],
  },
];

const idOf = (talk: number, line: number): string =>
  `5e550000-0000-4000-8${String(talk).padStart(3, '0')}-${String(line).padStart(12, '0')}`;

/**
 * Days are counted back from now, so the talks stay recent whenever the demo starts. Lines of
 * today come out with isOld false, those of earlier days with true.
 */
export const earlierMessages = (now: Date): Message[] =>
  talks.flatMap(({ lines, people }, talk) =>
    lines.map(([days, time, SenderID, NotificationTypeID, text], line) => {
      const [hours, minutes] = time.split(':').map(Number) as [number, number];
      // The day is settled first and the clock time set on it afterwards, so the hour at which the
      // demo starts does not matter.
      const date = addDays(toToday(now), -days);
      // Changes the date in place, in the device's own time zone; '16:40' sets 16 and 40.
      date.setHours(hours, minutes);
      return {
        NotificationID: idOf(talk, line + 1),
        NotificationSession: idOf(talk, 0),
        SenderID,
        people,
        NotificationBody: JSON.stringify({ data: text }),
        NotificationTypeID,
        NotificationDate: toTolkaString(date),
        at: toTolkaString(date),
        isOld: days > 0,
      };
    }),
  );
