import { t } from '../core/words.ts'
import { type PageControl, plainName } from './page-controls.ts'

/** What an account is called, or the place that all its work is in. */
const ACCOUNT = 'account|workspace|organi[sz]ation|team|profile|company|store|shop'
const HEBREW_ACCOUNT = 'חשבון|חשבונ[יך]|סביבת ה?עבודה|מרחב ה?עבודה|ארגון|צוות|פרופיל|חנות'
const END = 'delete|close|deactivate|remove|erase|leave'
const HEBREW_END =
  'ל?מחיקת|ל?מחוק|מחק[יו]?|ל?סגירת|ל?סגור|סגר[יו]|ל?השבתת|להשבית|השבת[יו]?|ל?הסרת|להסיר|הסר|הסיר[יו]|עזיבת|עזוב'
const HEBREW_BUY = 'ל?תשלום|ל?שלם|שלמ[יו]|ל?קנ(?:ה|י|ו|ות|ייה|יית)|ל?רכיש[הת]|ל?רכוש|רכש[יו]'
const HEBREW_UPGRADE = 'ל?שדרוג|שדרג[יו]?'
const OUR = '(?: (?:my|your|the|this|our|entire|whole))*'
const FIRST = '^[^\\p{L}]*'

// What may follow, since it makes the whole plainly another thing: "Remove team" ends a team, and "Remove team member"
// doesn't. Anything else is refused: that costs one more answer of an AI, and a wrong press somebody's work. A team may
// be called "Design" or "Events", and an account too.
const THINGS =
  'members?|visitors?|items?|photo|picture|image|logo|note|comment|review|event|task|invoice|expense|report|document|order|meeting|channel|tag|category|menu|panel|dialog|sidebar'
const SIGNED_OUT_THINGS = 'visitors?|items?|sheet|equipment'
const SIGNED_OFF_THINGS = `${THINGS}|timesheet|design`
const PAID_THINGS = '(?:reminder|receipt|report|link)s?|settings|history'
const UPGRADED_THINGS = `${THINGS}|quality|resolution|firmware|software`
const CHECKED_OUT_THINGS = '(?:guest|visitor|book|room|device|file)s?|equipment|branch|settings|our|what|how'

/** Tested on names in lower case with single spaces. */
const SIGNS_OUT_OR_DELETES = [
  // Work may be sent "for sign-off", too.
  unless(SIGNED_OFF_THINGS, `${FIRST}sign(?: me)?[ -]?off`),
  unless(SIGNED_OUT_THINGS, '(?:sign|log)(?: me)?[ -]?out|log(?: me)?[ -]?off'),
  wholeWords('end (?:all |other )+sessions?'),
  wholeWords(`(?:${END})${OUR} account`),
  unless(THINGS, `(?:${END})${OUR} (?:${ACCOUNT})`),
  wholeWords('[לו]?(?:התנתק|תתנתק)(?:ות|י|ו)?'),
  unless(
    'ה?(?:מכשיר(?! ה?זה)|מצלמה|שיחה)|ל(?:טיול|סיור|הפסקה)|ממסך מלא|ממצב|מה?עריכה|מה?תצוגה',
    'ניתוק|יציאה',
  ),
  wholeWords(`(?:צא|צאי|צאו|לצאת) מ(?:כל|ה?(?:מערכת|${HEBREW_ACCOUNT}))`),
  unless('צילום|לקוח|ספק|עובד|בנק', `(?:${HEBREW_END})(?: את)? ה?(?:${HEBREW_ACCOUNT})`),
]

const ENDS_A_SUBSCRIPTION = [
  wholeWords('(?:cancel|end)(?: (?:my|your|the|this))? (?:subscription|plan|membership)'),
  wholeWords('(?:ל?ביטול|ל?בטל|בטל[יו])(?: את)? ה?(?:מנוי|מינוי|תוכנית|חבילה)'),
]

const PAYS = [
  unless(THINGS, `upgrade${OUR} (?:${ACCOUNT}|subscription|plan|membership)`),
  unless(PAID_THINGS, '(?:and|&) (?:pay|buy|check ?out)|to (?:checkout|payment)'),
  unless(
    PAID_THINGS,
    '(?:confirm|complete|submit|make|send|place)(?: (?:a|the|my|your))? (?:payment|purchase)|place(?: (?:the|my|your))? order',
  ),
  wholeWords('(?:אישור|ביצוע|השלמת|אשר[יו]?|בצע[יו]?)(?: את)? ה?(?:תשלום|רכישה)'),
]

/** A task "Buy milk" is a row or a checkbox; a button or a link "Buy credits" may take money at once. */
const PRESSED = ['button', 'link', 'menuitem', 'menuitemcheckbox', 'menuitemradio', 'switch', 'img']
const LISTED_PAYS = [
  lastWords(`${FIRST}(?:pay|buy|purchase|check ?out|subscribe|upgrade|donate)`, 'now|to|with'),
  lastWords(`${FIRST}(?:${HEBREW_BUY}|${HEBREW_UPGRADE})`, 'עכשיו|עם'),
]
const PRESSED_PAYS = [
  wholeWords(
    `${FIRST}(?:pay(?! (?:runs|periods|slips|stubs))|purchase(?! (?:orders|requests|invoices|history))|buy|subscribe|donate)`,
  ),
  unless(CHECKED_OUT_THINGS, `${FIRST}check ?out`),
  unless(UPGRADED_THINGS, `${FIRST}upgrade`),
  // "Invoices to pay" is a list, and "Use points to pay" or "Press to pay" is none.
  wholeWords('(?<!^\\P{L}*\\p{L}*[^s]s )to (?:pay|buy)'),
  wholeWords(`${FIRST}(?:${HEBREW_BUY})`),
  unless('ה?(?:תמונ|איכות)\\p{L}*', `${FIRST}(?:${HEBREW_UPGRADE})`),
  wholeWords(`${FIRST}(?:\\p{L}+ ו)?\\p{L}+(?<!ים|ות) (?:לתשלום|לשלם)|ו(?:תשלום|לשלם|שלם)`),
]

/** Says why a control isn't pressed, when it signs out, deletes an account or a workspace, ends a subscription or pays. */
export function neverPressed({ role, name }: PageControl): string | undefined {
  // Without Hebrew's vowel points and direction marks, which are not seen as letters.
  const plain = plainName(name.replace(/[\p{Mn}\p{Cf}]/gu, ''))
  const is = (patterns: readonly RegExp[]) => patterns.some(pattern => pattern.test(plain))
  if (is(SIGNS_OUT_OR_DELETES)) {
    return t(
      'the tour presses "{name}", which Vellora never presses (it signs out, or deletes the account).',
      { name },
    )
  }
  if (is(ENDS_A_SUBSCRIPTION)) {
    return t('the tour presses "{name}", which Vellora never presses (it ends a subscription).', { name })
  }
  return is(PAYS) || is(PRESSED.includes(role) ? PRESSED_PAYS : LISTED_PAYS)
    ? t('the tour presses "{name}", which Vellora never presses (it may buy or pay for something).', { name })
    : undefined
}

/** `\b` knows no Hebrew letters. */
function wholeWords(words: string): RegExp {
  return new RegExp(`(?<![\\p{L}\\p{N}])(?:${words})(?![\\p{L}\\p{N}])`, 'u')
}

/** These words, unless one of `things` follows. */
function unless(things: string, words: string): RegExp {
  return wholeWords(`(?:${words})(?!(?: (?:on|the|this|an?))*[ -](?:${things})(?!\\p{L}))`)
}

/** These words alone, or before one of `next`. */
function lastWords(words: string, next: string): RegExp {
  return wholeWords(`(?:${words})(?![ -](?!(?:${next})(?!\\p{L}))[\\p{L}\\p{N}])`)
}
