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

/** Tested on names in lower case with single spaces. */
const SIGNS_OUT_OR_DELETES = [
  // Work may be sent "for sign-off", too.
  lastWords(
    `(?:sign|log)(?: me)?[ -]?out|log(?: me)?[ -]?off|${FIRST}sign(?: me)?[ -]?off`,
    'of|from|all|other|everywhere',
  ),
  wholeWords('end (?:all |other )+sessions?'),
  wholeWords(`(?:${END})${OUR} account`),
  lastWords(`(?:${END})${OUR} (?:${ACCOUNT})`),
  wholeWords('[לו]?(?:התנתק|תתנתק)(?:ות|י|ו)?'),
  lastWords('ניתוק|יציאה'),
  wholeWords(`(?:ניתוק|יציאה|צא|צאי|צאו|לצאת) מ(?:כל|ה?(?:מערכת|${HEBREW_ACCOUNT}))`),
  lastWords(`(?:${HEBREW_END})(?: את)? ה?(?:${HEBREW_ACCOUNT})`),
]

const ENDS_A_SUBSCRIPTION = [
  wholeWords('(?:cancel|end)(?: (?:my|your|the|this))? (?:subscription|plan|membership)'),
  wholeWords('(?:ל?ביטול|ל?בטל|בטל[יו])(?: את)? ה?(?:מנוי|מינוי|תוכנית|חבילה)'),
]

const PAYS = [
  lastWords(`${FIRST}(?:pay|buy|purchase|check ?out|subscribe|upgrade|donate)`, 'to|with'),
  lastWords(`upgrade${OUR} (?:${ACCOUNT}|subscription|plan|membership)`),
  lastWords('(?:and|&) (?:pay|buy|check ?out)|to (?:checkout|payment)'),
  lastWords(
    '(?:confirm|complete|submit|make|send|place)(?: (?:a|the|my|your))? (?:payment|purchase)|place(?: (?:the|my|your))? order',
  ),
  lastWords(`${FIRST}(?:${HEBREW_BUY}|${HEBREW_UPGRADE})`, 'עם'),
  lastWords('(?:אישור|ביצוע|השלמת|אשר[יו]?|בצע[יו]?)(?: את)? ה?(?:תשלום|רכישה)'),
]

/** A task "Buy milk" is a row, a checkbox or a link; a button "Buy credits" may take money at once. */
const BUTTONS = ['button', 'menuitem', 'img']
const BUTTON_PAYS = [
  wholeWords(`${FIRST}(?:pay|buy|purchase|subscribe|donate)`),
  lastWords('to (?:pay|buy)'),
  wholeWords(`${FIRST}(?:${HEBREW_BUY}|(?:${HEBREW_UPGRADE}) (?:ל|את)\\p{L}*)`),
  wholeWords(`${FIRST}(?:\\p{L}+ ו)?\\p{L}+ (?:לתשלום|לשלם)|ו(?:תשלום|לשלם|שלם)`),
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
  return is(PAYS) || (BUTTONS.includes(role) && is(BUTTON_PAYS))
    ? t('the tour presses "{name}", which Vellora never presses (it may buy or pay for something).', { name })
    : undefined
}

/** `\b` knows no Hebrew letters. */
function wholeWords(words: string): RegExp {
  return new RegExp(`(?<![\\p{L}\\p{N}])(?:${words})(?![\\p{L}\\p{N}])`, 'u')
}

/** Words that nothing else follows: "Remove team" ends a team, and "Remove team member" doesn't. */
function lastWords(words: string, mayFollow = 'now'): RegExp {
  const next = `(?!(?:now|עכשיו|${mayFollow})(?!\\p{L}))[\\p{L}\\p{N}]`
  return wholeWords(`(?:${words})(?![ -]${next})`)
}
