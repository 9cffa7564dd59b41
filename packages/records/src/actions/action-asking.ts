import type { Language } from '../core/words.ts'
import { accessAtLeast, type MemberAccess } from '../people/page.ts'
import { findAction, isListed, isNever } from './action-list.ts'
import {
  type ActionAccess,
  type ActionArea,
  type ActionScreen,
  type ListedEntry,
  type NeverEntry,
  type NeverReason,
  type WaitingEntry,
  type WordPair,
  wordPair,
} from './action-list-entries.ts'

/** Who asks for an action, as far as is known. */
export type Asker = {
  readonly access?: MemberAccess
  /** The Page's name as the sentence is to show it. */
  readonly pageName?: string
  readonly isMaker?: boolean
  /** The Maker's user name, for a refusal to anybody else. */
  readonly maker?: string
}

export type Asking =
  | { readonly may: true; readonly action: ListedEntry }
  | {
      readonly may: false
      readonly why: 'unknown' | 'never' | 'not_moved_yet' | 'access'
      readonly sentence: string
      /** Where they can do it themselves, or see who can. */
      readonly screen: ActionScreen | null
    }

const AREA_SCREEN: Readonly<Record<Exclude<ActionArea, 'bell'>, ActionScreen>> = {
  library: 'library',
  calendar: 'calendar',
  pipelines: 'pipelines',
  posts: 'calendar',
  making: 'home',
  stats: 'stats',
  channels: 'connections',
  page: 'page_settings',
  members: 'members',
  addons: 'addons',
  connections: 'connections',
  computer: 'settings',
  you: 'settings',
}

export const SCREEN_NAME: Readonly<Record<ActionScreen, WordPair>> = {
  home: wordPair('Home', 'בית'),
  calendar: wordPair('the Calendar', 'לוח השנה'),
  pipelines: wordPair('Pipelines', 'מסלולי תוכן'),
  library: wordPair('the Library', 'הספרייה'),
  stats: wordPair('Stats', 'נתונים'),
  members: wordPair('Members', 'חברים'),
  page_settings: wordPair('Page settings', 'הגדרות עמוד'),
  addons: wordPair('Add-ons', 'תוספים'),
  connections: wordPair('Connections', 'חיבורים'),
  settings: wordPair('Settings', 'הגדרות'),
}

export const ACCESS_NAME: Readonly<Record<MemberAccess, WordPair>> = {
  viewer: wordPair('a Viewer', 'צופה'),
  editor: wordPair('an Editor', 'עורך'),
  manager: wordPair('a Manager', 'מנהל'),
}

/** Where the prefix rule would say "in the" wrongly. */
const IN_SCREEN_HE: Partial<Record<ActionScreen, string>> = { library: 'בספרייה' }

/** Hebrew puts whom an action is for first, so its form says "only" and "can" too. */
const FOR_WHOM: Readonly<Record<Exclude<ActionAccess, 'self' | 'maker'>, WordPair>> = {
  viewer: wordPair("the Page's Members", 'רק חברי העמוד יכולים'),
  editor: wordPair('Editors and Managers', 'רק עורכים ומנהלים יכולים'),
  manager: wordPair('Managers', 'רק מנהלים יכולים'),
}

const NEVER_LINE: Readonly<Record<NeverReason, WordPair>> = {
  sign_in: wordPair(
    "Signing in and out is yours to do: I never see or change anyone's sign-ins.",
    'כניסה ויציאה מחשבונות הן שלך בלבד: אני אף פעם לא רואה ולא משנה פרטי כניסה.',
  ),
  delete_page: wordPair(
    'Deleting a Page is for its Managers to do themselves: I never do that.',
    'מחיקת עמוד היא של המנהלים שלו בלבד: את זה אני אף פעם לא עושה.',
  ),
  operator: wordPair(
    'Inviting people to Vellora itself is for whoever runs it: I never do that.',
    'הזמנת אנשים ל-Vellora עצמו היא של מי שמפעיל אותו: את זה אני אף פעם לא עושה.',
  ),
  window: wordPair(
    "That belongs to Vellora's own window: only you press there.",
    'זה שייך לחלון של Vellora: שם רק לך מותר ללחוץ.',
  ),
}

/** The one gate: whether the agent may go on with an action for someone, or a sentence that says why not. */
export function askAction(name: string, asker: Asker, language: Language): Asking {
  const entry = findAction(name)
  if (!entry) return { may: false, why: 'unknown', sentence: UNKNOWN[language], screen: null }
  if (isNever(entry)) {
    return { may: false, why: 'never', sentence: neverSentence(entry, language), screen: entry.screen }
  }
  const notMoved = () =>
    ({
      may: false,
      why: 'not_moved_yet',
      sentence: notMovedSentence(entry, language),
      screen: entry.area === 'bell' ? null : AREA_SCREEN[entry.area],
    }) as const
  const listed = isListed(entry)
  if (entry.access === 'maker' && asker.isMaker === undefined && !listed) return notMoved()
  if (!mayAsk(entry.access, asker)) {
    const screen = entry.access === 'maker' ? null : 'members'
    return { may: false, why: 'access', sentence: accessSentence(entry, asker, language), screen }
  }
  return listed ? { may: true, action: entry } : notMoved()
}

const IN_THE_BELL = wordPair(
  'You can do it in the bell, at the top of the window.',
  'אפשר לעשות את זה בפעמון, בראש החלון.',
)

const UNKNOWN = wordPair("Vellora can't do that yet.", 'את זה Vellora עדיין לא יודע לעשות.')

export function mayAsk(access: ActionAccess, asker: Asker): boolean {
  if (access === 'self') return true
  if (access === 'maker') {
    return asker.isMaker === true && (asker.access === undefined || accessAtLeast(asker.access, 'editor'))
  }
  return asker.access !== undefined && accessAtLeast(asker.access, access)
}

export function whereToDoIt(screen: ActionScreen, language: Language): string {
  const name = SCREEN_NAME[screen][language]
  return language === 'he'
    ? `אפשר לעשות את זה ${IN_SCREEN_HE[screen] ?? inHebrew(name)}.`
    : `You can do it in ${name}.`
}

function accessSentence(entry: ListedEntry | WaitingEntry, asker: Asker, language: Language): string {
  const doing = entry.doing[language]
  const forWhom = whomWords(entry.access, asker, language)
  const rule = language === 'he' ? `${forWhom} ${doing}.` : `${doing} is for ${forWhom}.`
  if (asker.access === undefined) return rule
  const accessName = ACCESS_NAME[asker.access][language]
  const page = asker.pageName ?? ''
  return language === 'he'
    ? `${rule} אתה ${accessName} ${inHebrew(page)}.`
    : `${rule} You're ${accessName} on ${page}.`
}

function whomWords(access: ActionAccess, { maker }: Asker, language: Language): string {
  if (access === 'self') return ''
  if (access !== 'maker') return FOR_WHOM[access][language]
  const name = maker === undefined ? '' : `, \u2068@${maker}\u2069`
  return language === 'he' ? `רק היוצר של הפוסט${name && `${name},`} יכול` : `the Post's Maker${name}`
}

function notMovedSentence(entry: ListedEntry | WaitingEntry, language: Language): string {
  const doing = entry.doing[language]
  const refusal =
    language === 'he'
      ? `עדיין אני לא יכול ${doing}.`
      : `I can't help with ${doing.charAt(0).toLowerCase()}${doing.slice(1)} yet.`
  const where = entry.area === 'bell' ? IN_THE_BELL[language] : whereToDoIt(AREA_SCREEN[entry.area], language)
  return `${refusal} ${where}`
}

function neverSentence(entry: NeverEntry, language: Language): string {
  const line = NEVER_LINE[entry.why][language]
  return entry.screen ? `${line} ${whereToDoIt(entry.screen, language)}` : line
}

/** The Hebrew "in": joined to a Hebrew name, with a hyphen before any other. */
function inHebrew(name: string): string {
  return /^[א-ת]/.test(name) ? `ב${name}` : `ב-${name}`
}
