/*
 * Checks and cleans the rules and look of a Pipeline, both when they are typed and when the online
 * service sends them. `checkRulesLook` runs the field checks, which report through one shared
 * `refuse`, so a single pass gathers the problems of many fields. `readPipelineRulesLook` fills in
 * later settings first and then uses the same check, so stored values meet the same limits.
 * `rulesLookProblemText` words a problem and also copes with fields and rules it does not know.
 */
import type { PipelineLook } from '../checks/look/look-settings.ts'
import { capitalised } from '../core/capitalised.ts'
import {
  areStrings,
  type CheckResult,
  type FieldProblem,
  isRecord,
  isWholeBetween,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { isComplete } from '../core/read-fields.ts'
import { t } from '../core/words.ts'
import { hasHiddenCharacter } from '../people/page.ts'
import {
  DEFAULT_TIKTOK_PRIVACY,
  isTiktokPrivacyLevel,
  type TiktokPrivacyLevel,
} from '../posts/tiktok-choices.ts'
import { DEFAULT_YOUTUBE_PRIVACY, isYoutubePrivacy, type YoutubePrivacy } from '../posts/youtube-privacy.ts'
import { isTextColour } from '../text-style/text-look.ts'

/** How many of each there may be, and how many characters one may have. */
export const RULES_LOOK_LIMITS = {
  themes: 30,
  themeChars: 60,
  words: 100,
  wordChars: 60,
  quoteMemory: 100,
  themeRest: 30,
  noteChars: 200,
  colours: 8,
} as const

/** Whether a Pipeline's Posts go out with music when nobody chose. */
export const DEFAULT_ADD_MUSIC = true

/** What a Pipeline's Posts keep to, and who may see them. */
export type RulesLook = {
  readonly rules: {
    readonly themes: readonly string[]
    /** For how many Posts a theme rests after it was used. */
    readonly themeRest: number
    /** For how many Posts a quote does not come again. */
    readonly quoteMemory: number
    readonly wordsToAvoid: readonly string[]
  }
  readonly look: PipelineLook
  readonly aiMadeLabel: boolean
  readonly tiktokPrivacy: TiktokPrivacyLevel
  readonly youtubePrivacy: YoutubePrivacy
  readonly youtubeMadeForKids: boolean
  readonly addMusic: boolean
  readonly instagramTrialReels: boolean
}

/**
 * Kept by `readPipelineRulesLook` only where the service sent exactly `true`; otherwise the key is
 * absent, never false.
 */
const MARKS = ['tiktokPrivacyAsked', 'youtubePrivacyHeld', 'alsoStory'] as const

/** A Pipeline's rules and look, with what the online service marks. */
export type PipelineRulesLook = RulesLook & { readonly pageId: string; readonly pipelineId: string } & {
  readonly [Mark in (typeof MARKS)[number]]?: true
}

/**
 * Also the source of the values that fill gaps in stored settings, so changing one here changes
 * how older settings read.
 */
export const DEFAULT_RULES_LOOK: RulesLook = {
  rules: { themes: [], themeRest: 0, quoteMemory: 0, wordsToAvoid: [] },
  look: { captions: '', colours: [], voice: '' },
  aiMadeLabel: true,
  tiktokPrivacy: DEFAULT_TIKTOK_PRIVACY,
  youtubePrivacy: DEFAULT_YOUTUBE_PRIVACY,
  youtubeMadeForKids: false,
  addMusic: DEFAULT_ADD_MUSIC,
  instagramTrialReels: false,
}

/** The names of the fields inside a sentence, for `t`. */
const FIELD_NAMES = {
  'rules.themes': 'themes',
  'rules.wordsToAvoid': 'words to avoid',
  'rules.themeRest': 'the Posts a theme rests',
  'rules.quoteMemory': 'the Posts a quote is not repeated in',
  'look.captions': 'the captions',
  'look.colours': 'the colours',
  'look.voice': 'the voice',
  aiMadeLabel: 'the AI-made label',
  tiktokPrivacy: 'who can see the Posts on TikTok',
  youtubePrivacy: 'who can see the videos on YouTube',
  youtubeMadeForKids: 'whether the videos are made for kids',
  addMusic: 'whether the Posts go out with music',
  instagramTrialReels: 'whether Reels go to Instagram as trial reels',
  rules: 'the rules',
  look: 'the look',
} as const
/**
 * Dotted keys name a field inside `rules` or `look`; the bare `rules` and `look` are for when the
 * whole part is missing or is no record.
 */
export type RulesLookField = keyof typeof FIELD_NAMES
type Rule = 'required' | 'invalid' | 'too_long' | 'too_many' | 'characters' | 'out_of_range'
export type RulesLookProblem = FieldProblem<RulesLookField, Rule>

type ListLimits = { readonly count: number; readonly chars: number }

/**
 * Keyed by plain text so that any field name can be looked up. Notes and colours are not in it;
 * their limits are read from `RULES_LOOK_LIMITS` directly.
 */
const LIST_LIMITS: ReadonlyMap<string, ListLimits> = new Map([
  ['rules.themes', { count: RULES_LOOK_LIMITS.themes, chars: RULES_LOOK_LIMITS.themeChars }],
  ['rules.wordsToAvoid', { count: RULES_LOOK_LIMITS.words, chars: RULES_LOOK_LIMITS.wordChars }],
])

/** Records a broken rule and returns `undefined` in place of the value. */
type Refuse = (field: RulesLookField, rule: Rule) => undefined

/**
 * Works in two rounds: first the type of each top-level field, then the contents of `rules` and
 * `look`. The value returned holds the cleaned lists and notes, not the typed ones.
 */
export function checkRulesLook(typed: unknown): CheckResult<RulesLook, RulesLookProblem> {
  if (!isRecord(typed)) return { ok: false, problems: [{ field: 'rules', rule: 'required' }] }
  const problems: RulesLookProblem[] = []
  const refuse: Refuse = (field, rule) => {
    problems.push({ field, rule })
    return undefined
  }
  // Tells a field that was left out from one of the wrong kind: `undefined` is `required`, while
  // `null` is `invalid`.
  const checkedField = <Value>(field: keyof RulesLook, guard: (value: unknown) => value is Value) => {
    const value = typed[field]
    return guard(value) ? value : refuse(field, value === undefined ? 'required' : 'invalid')
  }
  const given = {
    rules: checkedField('rules', isRecord),
    look: checkedField('look', isRecord),
    aiMadeLabel: checkedField('aiMadeLabel', isSwitch),
    tiktokPrivacy: checkedField('tiktokPrivacy', isTiktokPrivacyLevel),
    youtubePrivacy: checkedField('youtubePrivacy', isYoutubePrivacy),
    youtubeMadeForKids: checkedField('youtubeMadeForKids', isSwitch),
    addMusic: checkedField('addMusic', isSwitch),
    instagramTrialReels: checkedField('instagramTrialReels', isSwitch),
  }
  // A part that already failed is skipped, so a missing `rules` gives one problem and not one for
  // each field inside it.
  const clean = {
    ...given,
    rules: given.rules && checkRules(given.rules, refuse),
    look: given.look && checkLook(given.look, refuse),
  }
  // An empty problem list decides the outcome; `isComplete` also shows the type checker that no
  // field is undefined.
  return problems.length === 0 && isComplete(clean) ? { ok: true, value: clean } : { ok: false, problems }
}

/** A broken rule as a sentence; the problem may be the online service's. */
export function rulesLookProblemText({ field, rule }: FieldProblem): string {
  const name = fieldName(field)
  const capital = capitalised(name)
  // Found only for the themes and the words to avoid. Without it a length problem is worded as a
  // note's: 'at most 200 characters', with no 'each'.
  const list = LIST_LIMITS.get(field)
  switch (rule) {
    case 'required':
      return t('The save does not say {name}.', { name })
    case 'too_long':
      return t('{capital} may be at most {most} characters{each}.', {
        capital,
        most: list?.chars ?? RULES_LOOK_LIMITS.noteChars,
        each: list ? t(' each') : '',
      })
    case 'too_many': {
      // Colours have no entry in `LIST_LIMITS`, so their limit and their short name are chosen
      // here.
      const isColours = field === 'look.colours'
      return t('At most {most} {name} can be listed.', {
        most: isColours ? RULES_LOOK_LIMITS.colours : (list?.count ?? 0),
        name: isColours ? t('colours') : name,
      })
    }
    case 'characters':
      return t('{capital} has a character that cannot be seen or typed.', { capital })
    case 'out_of_range':
      return t('{capital} must be a whole number from 0 to {most}.', {
        capital,
        most: field === 'rules.themeRest' ? RULES_LOOK_LIMITS.themeRest : RULES_LOOK_LIMITS.quoteMemory,
      })
    // Takes `invalid` as well as any rule this code does not know, since the problem may have come
    // from the online service.
    default:
      return field === 'look.colours'
        ? t('Colours are written like #1a2b3c, six digits after the #.')
        : t('The save has {name} in a form Vellora cannot read.', { name })
  }
}

export function readPipelineRulesLook(
  body: unknown,
  pageId: string,
  pipelineId: string,
): ReadResult<PipelineRulesLook> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not a Pipeline's rules and look."))
  if (body.pageId !== pageId || body.pipelineId !== pipelineId) {
    return unreadable(t('The online service answered with another Pipeline than the one asked for.'))
  }
  // Takes out the three settings that stored data must hold itself. What is left in `later` may be
  // missing and then gets its usual value.
  const { rules: _rules, look: _look, aiMadeLabel: _label, ...later } = DEFAULT_RULES_LOOK
  // `body` is spread last, so what was stored wins over the usual values. A setting that is stored
  // but wrong is therefore still refused and not replaced.
  const checked = checkRulesLook({ ...later, ...body })
  if (checked.ok) {
    const marks = MARKS.filter(mark => body[mark] === true).map(mark => [mark, true])
    return { ok: true, value: { pageId, pipelineId, ...checked.value, ...Object.fromEntries(marks) } }
  }
  // Only the first problem is told. Those of the top-level fields come before those inside `rules`
  // and `look`.
  const [first] = checked.problems
  return unreadable(
    t('The rules and look the online service sent cannot be read ({rulesLookProblemText}).', {
      rulesLookProblemText: first ? rulesLookProblemText(first) : '',
    }),
  )
}

function checkRules(
  rules: Readonly<Record<string, unknown>>,
  refuse: Refuse,
): RulesLook['rules'] | undefined {
  const { themeRest, quoteMemory } = RULES_LOOK_LIMITS
  // All four checks run before the result is judged, so each broken field is reported and not just
  // the first.
  const clean = {
    themes: checkList(rules.themes, 'rules.themes', refuse),
    themeRest: checkCount(rules.themeRest, 'rules.themeRest', themeRest, refuse),
    quoteMemory: checkCount(rules.quoteMemory, 'rules.quoteMemory', quoteMemory, refuse),
    wordsToAvoid: checkList(rules.wordsToAvoid, 'rules.wordsToAvoid', refuse),
  }
  return isComplete(clean) ? clean : undefined
}

function checkLook(look: Readonly<Record<string, unknown>>, refuse: Refuse): RulesLook['look'] | undefined {
  const clean = {
    captions: checkNote(look.captions, 'look.captions', refuse),
    voice: checkNote(look.voice, 'look.voice', refuse),
    colours: checkColours(look.colours, refuse),
  }
  return isComplete(clean) ? clean : undefined
}

function checkList(
  value: unknown,
  field: 'rules.themes' | 'rules.wordsToAvoid',
  refuse: Refuse,
): readonly string[] | undefined {
  if (value === undefined) return refuse(field, 'required')
  if (!areStrings(value)) return refuse(field, 'invalid')
  // The lower-case text is the key and the first spelling is kept: ['Calm', ' calm ', '', 'Focus']
  // becomes ['Calm', 'Focus'].
  const kept = new Map<string, string>()
  for (const entry of value.map(text => text.trim()).filter(text => text !== '')) {
    const key = entry.toLowerCase()
    if (!kept.has(key)) kept.set(key, entry)
  }
  const entries = [...kept.values()]
  const { count, chars } = LIST_LIMITS.get(field) ?? { count: 0, chars: 0 }
  // Gives one rule for each broken entry, so two themes that are too long report the same problem
  // twice.
  const broken: Rule[] = entries.flatMap(entry => textRule(entry, chars) ?? [])
  // Counted after blanks and repeats are gone, so 31 typed themes with one repeat still fit the
  // limit of 30.
  if (entries.length > count) broken.push('too_many')
  for (const rule of broken) refuse(field, rule)
  return broken.length === 0 ? entries : undefined
}

function checkNote(value: unknown, field: RulesLookField, refuse: Refuse): string | undefined {
  if (typeof value !== 'string') return refuse(field, value === undefined ? 'required' : 'invalid')
  // Trimmed before it is measured, so spaces at the ends do not count. An empty note is allowed,
  // as in the defaults.
  const note = value.trim()
  const rule = textRule(note, RULES_LOOK_LIMITS.noteChars)
  return rule ? refuse(field, rule) : note
}

function checkCount(value: unknown, field: RulesLookField, most: number, refuse: Refuse): number | undefined {
  if (isWholeBetween(value, 0, most)) return value
  if (value === undefined) return refuse(field, 'required')
  // With a limit of 30, both 31 and -1 are `out_of_range`, while 2.5 and '5' are `invalid`.
  return refuse(field, Number.isInteger(value) ? 'out_of_range' : 'invalid')
}

function checkColours(value: unknown, refuse: Refuse): readonly string[] | undefined {
  if (value === undefined) return refuse('look.colours', 'required')
  if (!areStrings(value)) return refuse('look.colours', 'invalid')
  // Lower-cased before the `Set`, so '#FFFFFF' and '#ffffff' count as one colour.
  const colours = [...new Set(value.map(colour => colour.trim().toLowerCase()))].filter(
    colour => colour !== '',
  )
  // One unreadable colour refuses the whole list with a single problem, and the count is then not
  // looked at.
  if (!colours.every(isTextColour)) return refuse('look.colours', 'invalid')
  return colours.length > RULES_LOOK_LIMITS.colours ? refuse('look.colours', 'too_many') : colours
}

function textRule(text: string, chars: number): 'characters' | 'too_long' | undefined {
  if (hasHiddenCharacter(text)) return 'characters'
  // `length` counts UTF-16 units and is never below the number of code points, so a text within it
  // needs no second count. Only a longer one is spread: 200 emoji of two units each measure 400,
  // then 200, and pass a limit of 200.
  return text.length > chars && [...text].length > chars ? 'too_long' : undefined
}

/**
 * Takes real booleans only; 1 or 'true' is refused and not converted.
 */
function isSwitch(value: unknown): value is boolean {
  return typeof value === 'boolean'
}

function fieldName(field: string): string {
  // A field without a name here is shown as the service wrote it.
  return isNamed(field) ? t(FIELD_NAMES[field], { sense: 'post' }) : field
}

function isNamed(field: string): field is RulesLookField {
  // Looks at own keys only, so an inherited name such as 'constructor' does not pass for a field.
  return Object.hasOwn(FIELD_NAMES, field)
}
