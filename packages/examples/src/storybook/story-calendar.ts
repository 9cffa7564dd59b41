import { fieldsOf, isCount, isFilledTextList, isRecord, isText } from '@vellora/records/core/parsed.ts'
import { newest, type PastBrief } from './story-memory.ts'
import { type Settings, usableSetting } from './text-step-settings.ts'

/** How a kind of reel looks and sounds. */
type StoryLane = { readonly look: string; readonly voice: string }

/** What reels may be about, and for how many Posts each thing rests after it was used. */
export type StoryCalendar = {
  readonly lanes: ReadonlyMap<string, StoryLane>
  readonly moods: readonly string[]
  readonly themes: readonly string[]
  readonly cooldown: number
  /** The themes by family, where the calendar has families. */
  readonly families?: ReadonlyMap<string, readonly string[]>
  readonly familyCooldown: number
  /** The families that rest for a time of their own. */
  readonly rare: ReadonlyMap<string, number>
}

/** A Pipeline's own themes, which take the place of the Recipe's. */
export type ThemeRotation = { readonly themes: readonly string[]; readonly rest?: number }

/** Reads the calendar out of an idea step's settings. Throws what cannot be used. */
export function readStoryCalendar(settings: Settings): StoryCalendar {
  const calendar = usableSetting(settings)('calendar', isRecord, "Hollowfern's lanes, themes and moods")
  const setting = usableSetting(calendar, 'calendar')
  const lanes = readLanes(setting('LANES', isRecord, 'the lanes, each with a look and a voice'))
  const moods = setting('MOODS', isFilledTextList, 'a list of moods')
  const cooldown = setting('THEME_COOLDOWN', isCount, 'how many Posts a theme rests')
  if (!Object.hasOwn(calendar, 'SUBJECTS')) {
    const themes = setting('THEMES', isFilledTextList, 'a list of themes')
    return { lanes, moods, themes, cooldown, familyCooldown: 0, rare: new Map() }
  }
  const families = new Map(Object.entries(setting('SUBJECTS', isSubjects, 'the subjects of each family')))
  return {
    lanes,
    moods,
    themes: [...families.values()].flat(),
    cooldown,
    families,
    familyCooldown: setting('FAMILY_COOLDOWN', isCount, 'how many Posts a family rests'),
    rare: new Map(Object.entries(setting('RARE', areCounts, 'how many Posts each rare family rests'))),
  }
}

/** The calendar with a Pipeline's own themes, when it has any. */
export function withRotation(calendar: StoryCalendar, rotation: ThemeRotation | undefined): StoryCalendar {
  if (!rotation || rotation.themes.length === 0) return calendar
  const { lanes, moods, cooldown } = calendar
  const { themes, rest = cooldown } = rotation
  return { lanes, moods, themes, cooldown: rest, familyCooldown: 0, rare: new Map() }
}

/** The first family that has a theme among its subjects. */
export function familyOf({ families }: Pick<StoryCalendar, 'families'>, theme: string): string | undefined {
  return [...(families ?? [])].find(([, subjects]) => subjects.includes(theme))?.[0]
}

/** The lanes and themes that the next reel may take. */
export function allowedStories(
  calendar: StoryCalendar,
  briefs: readonly PastBrief[],
): { readonly lanes: readonly string[]; readonly themes: readonly string[] } {
  const all = [...calendar.lanes.keys()]
  const lanes = all.filter(lane => lane !== briefs.at(-1)?.lane)
  return { lanes: lanes.length > 0 ? lanes : all, themes: allowedThemes(calendar, briefs) }
}

/** An idea step's lanes by their names; `undefined` when its calendar cannot be read. */
export function ideaLanes(settings: unknown): StoryCalendar['lanes'] | undefined {
  try {
    return readStoryCalendar(fieldsOf(settings)).lanes
  } catch {
    return undefined
  }
}

function readLanes(lanes: Settings): StoryCalendar['lanes'] {
  const read = Object.entries(lanes).map(([name, lane]) => {
    const { look, voice } = fieldsOf(lane)
    if (isText(look) && isText(voice)) return [name, { look, voice }] as const
    throw new Error(`has a lane "${name}" without a look and a voice.`)
  })
  if (read.length === 0) throw new Error('has a calendar without lanes.')
  return new Map(read)
}

function allowedThemes(calendar: StoryCalendar, briefs: readonly PastBrief[]): readonly string[] {
  const resting = new Set(newest(briefs, calendar.cooldown).map(({ theme }) => theme))
  const awake = (themes: readonly string[]) => themes.filter(theme => !resting.has(theme))
  if (!calendar.families) {
    const themes = awake(calendar.themes)
    return themes.length > 0 ? themes : calendar.themes
  }
  return openFamilies(calendar, briefs).flatMap(subjects => {
    const themes = awake(subjects)
    return themes.length > 0 ? themes : longestUnused(subjects, briefs)
  })
}

/** The subjects of the families that do not rest; of all, when every one rests. */
function openFamilies(calendar: StoryCalendar, briefs: readonly PastBrief[]): readonly (readonly string[])[] {
  const families = [...(calendar.families ?? [])]
  const past = briefs.map(({ family, theme }) => family ?? familyOf(calendar, theme))
  const open = families.filter(([family]) => {
    const rest = calendar.rare.get(family) ?? calendar.familyCooldown
    // With a rest of 0 the whole past counts: a family comes again once all have had their turn.
    return !past.slice(-rest).includes(family)
  })
  return (open.length > 0 ? open : families).map(([, subjects]) => subjects)
}

function longestUnused(subjects: readonly string[], briefs: readonly PastBrief[]): readonly string[] {
  const lastUse = (subject: string) => briefs.findLastIndex(({ theme }) => theme === subject)
  return [...subjects].sort((one, other) => lastUse(one) - lastUse(other)).slice(0, 1)
}

function isSubjects(value: unknown): value is Readonly<Record<string, readonly string[]>> {
  const families = isRecord(value) ? Object.values(value) : []
  return families.length > 0 && families.every(isFilledTextList)
}

function areCounts(value: unknown): value is Readonly<Record<string, number>> {
  return isRecord(value) && Object.values(value).every(isCount)
}
