import {
  BEAT_CUT_SLOW,
  type Blueprint,
  type BlueprintPart,
  type FootagePart,
  isPartRuleCall,
  PART_RULES,
  type PartRuleCall,
  type SoundPart,
  type WordsPart,
} from '../../blueprint/blueprint.ts'
import { parseBlueprint } from '../../blueprint/parse-blueprint.ts'
import { jsonText, type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { type ChartMaker, keepsToAnswer } from '../../steps/chart-answers.ts'

/** One answer to a question about a Part. Its texts are for `t`. */
type Answer<Part extends BlueprintPart> = {
  readonly id: string
  readonly label: string
  readonly small: string
  readonly is: (part: Part, blueprint: Blueprint) => boolean
  /** The changed Part; nothing takes it out of the Blueprint. */
  readonly apply: (part: Part, blueprint: Blueprint) => BlueprintPart | undefined
}

export type PartChoice = Answer<BlueprintPart>

export type PartQuestion = {
  readonly question: string
  readonly asks: (part: BlueprintPart, blueprint: Blueprint) => boolean
  readonly choices: readonly PartChoice[]
}

/** The answers that a Part offers, in English. */
export type PartChoices = {
  readonly part: string
  readonly question: string
  readonly choices: readonly Pick<PartChoice, 'id' | 'label' | 'small'>[]
  /** The answer that the Part has now. */
  readonly chosen?: string
}

export const NO_MUSIC = 'no_music'
/** How loud music is that never dips, in LUFS. */
const QUIET_MUSIC = -24
const ZONE_TOP: readonly (string | undefined)[] = ['top', 'upper']
const ZONE_BOTTOM: readonly (string | undefined)[] = ['lower', 'bottom']

const FOOTAGE_CUT: Answer<FootagePart> = {
  id: 'beat',
  label: 'Cut on the beat',
  small: 'Quick cuts that land with the music',
  is: part => hasBeatCut(part) && !isSlow(part),
  apply: (part, blueprint) => cutOn(part, blueprint),
}
const OTHER_FOOTAGE_CUTS: readonly Answer<FootagePart>[] = [
  {
    id: 'slow',
    label: 'Slow and long',
    small: 'Fewer cuts, in slow motion',
    is: isSlow,
    apply: (part, blueprint) => cutOn(part, blueprint, { every: 'bar', [BEAT_CUT_SLOW]: 'all' }),
  },
  {
    id: 'uncut',
    label: 'One video, uncut',
    small: 'A single take from start to end',
    is: ({ items }) => items !== undefined && !isPartRuleCall(items) && items.length === 1,
    apply: part => ({ ...part, items: [{ from: 0 }] }),
  },
]

/** A Part has the first question that is about it. */
export const QUESTIONS: readonly PartQuestion[] = [
  questionAbout('How should the footage be cut?', isPerformance, [
    {
      ...FOOTAGE_CUT,
      label: 'In time with the song',
      small: 'A performance of it plays through, other videos are cut on the beat',
    },
    ...OTHER_FOOTAGE_CUTS,
  ]),
  questionAbout('How should the footage be cut?', isLibraryFootage, [FOOTAGE_CUT, ...OTHER_FOOTAGE_CUTS]),
  questionAbout('Where should the words sit?', isWords, [
    {
      id: 'top',
      label: 'Near the top',
      small: 'Above the middle of the picture',
      is: ({ zone }) => ZONE_TOP.includes(zone),
      apply: part => ({ ...part, zone: part.zone === 'top' ? 'top' : 'upper' }),
    },
    {
      id: 'middle',
      label: 'In the middle',
      small: 'Across the centre of the picture',
      is: ({ zone }) => zone === 'middle',
      apply: part => ({ ...part, zone: 'middle' }),
    },
    {
      id: 'bottom',
      label: 'Near the bottom',
      small: 'Below the middle, clear of the edge',
      is: ({ zone }) => ZONE_BOTTOM.includes(zone),
      apply: part => ({ ...part, zone: 'lower' }),
    },
  ]),
  questionAbout('How should the music sit?', isMusicBesideVoice, [
    {
      id: 'under_voice',
      label: 'Under the voice',
      small: 'It dips while the voice speaks',
      is: ({ under }) => under !== undefined,
      apply: ({ loudness, ...part }, blueprint) => ({ ...part, under: voiceOf(blueprint)?.id }),
    },
    {
      id: 'quiet',
      label: 'Quiet all through',
      small: 'Soft from start to end, never dipping',
      is: ({ under }) => under === undefined,
      apply: ({ under, ...part }) => ({ ...part, loudness: QUIET_MUSIC }),
    },
    {
      id: NO_MUSIC,
      label: 'No music',
      small: 'Only the voice is heard',
      is: () => false,
      apply: () => undefined,
    },
  ]),
  questionAbout('Which part of the song?', isSongStretch, [
    stretchChoice('loudest', 'The loudest part', 'Where the song is fullest'),
    stretchChoice('start', 'From the start', "The song's first seconds"),
  ]),
]

/** The answers that take a Part out, so that it can be put back. */
export const TAKES_OUT: readonly string[] = [NO_MUSIC]

/** What a Member may choose about a Part, as far as its maker keeps to it; `undefined` when there is no choice. */
export function partChoices(
  blueprint: Blueprint,
  partId: string,
  maker?: ChartMaker,
): PartChoices | undefined {
  const part = partWithId(blueprint, partId)
  const asked = part && questionOf(part, blueprint)
  if (!part || !asked) return undefined
  const offered = asked.choices.filter(
    choice =>
      (!maker || keepsToAnswer(maker, part.id, choice.id)) &&
      (choice.is(part, blueprint) || applied(blueprint, part, choice).ok),
  )
  if (offered.length < 2) return undefined
  const chosen = offered.find(({ is }) => is(part, blueprint))
  return {
    part: part.id,
    question: asked.question,
    choices: offered.map(({ id, label, small }) => ({ id, label, small })),
    ...(chosen && { chosen: chosen.id }),
  }
}

/** The Blueprint with an answer that its Part offers. */
export function choosePart(
  blueprint: Blueprint,
  partId: string,
  choiceId: string,
  maker?: ChartMaker,
): ReadResult<Blueprint> {
  const part = partWithId(blueprint, partId)
  const isOffered = partChoices(blueprint, partId, maker)?.choices.some(({ id }) => id === choiceId)
  const choice = part && questionOf(part, blueprint)?.choices.find(({ id }) => id === choiceId)
  return part && choice && isOffered
    ? applied(blueprint, part, choice)
    : unreadable(t('Part {id} has no choice {choice}.', { id: jsonText(partId), choice: jsonText(choiceId) }))
}

function questionOf(part: BlueprintPart, blueprint: Blueprint): PartQuestion | undefined {
  return QUESTIONS.find(({ asks }) => asks(part, blueprint))
}

/** Ties a question to the kind of Part that it is about. */
function questionAbout<Part extends BlueprintPart>(
  question: string,
  asks: (part: BlueprintPart, blueprint: Blueprint) => part is Part,
  answers: readonly Answer<Part>[],
): PartQuestion {
  const choices = answers.map(
    (answer): PartChoice => ({
      ...answer,
      is: (part, blueprint) => asks(part, blueprint) && answer.is(part, blueprint),
      apply: (part, blueprint) => (asks(part, blueprint) ? answer.apply(part, blueprint) : part),
    }),
  )
  return { question, asks, choices }
}

function stretchChoice(id: string, label: string, small: string): Answer<SongStretch> {
  return {
    id,
    label,
    small,
    is: ({ part: stretch }) => stretch.choose === id,
    apply: part => ({ ...part, part: { ...part.part, choose: id } }),
  }
}

/** The Blueprint with an answer, read again: what still points at a Part that went makes it fail. */
function applied(blueprint: Blueprint, part: BlueprintPart, choice: PartChoice): ReadResult<Blueprint> {
  const changed = choice.apply(part, blueprint)
  const parts = blueprint.parts.flatMap(other => (other === part ? (changed ?? []) : other))
  return parseBlueprint({ ...blueprint, parts })
}

function partWithId({ parts }: Blueprint, partId: string): BlueprintPart | undefined {
  return parts.find(({ id }) => id === partId)
}

function isLibraryFootage(part: BlueprintPart, blueprint: Blueprint): part is FootagePart {
  return (
    part.kind === 'footage' &&
    part.from !== undefined &&
    'linked' in part.from &&
    cutTo(part, blueprint) !== undefined
  )
}

/** Footage under the words of the song that it is cut to. It may show the song being sung. */
function isPerformance(part: BlueprintPart, blueprint: Blueprint): part is FootagePart {
  if (!isLibraryFootage(part, blueprint) || voiceOf(blueprint)) return false
  const song = cutTo(part, blueprint)
  return blueprint.parts.some(
    other => other.kind === 'words' && isPartRuleCall(other.items) && other.items.follow === song,
  )
}

function isWords(part: BlueprintPart): part is WordsPart {
  return part.kind === 'words'
}

function isMusicBesideVoice(part: BlueprintPart, blueprint: Blueprint): part is SoundPart {
  return isMusic(part) && voiceOf(blueprint) !== undefined
}

type SongStretch = SoundPart & { readonly part: NonNullable<SoundPart['part']> }

function isSongStretch(part: BlueprintPart, blueprint: Blueprint): part is SongStretch {
  return isMusic(part) && part.part !== undefined && !voiceOf(blueprint)
}

export function isMusic(part: BlueprintPart): part is SoundPart {
  return part.kind === 'sound' && part.role === 'music'
}

function voiceOf({ parts }: Blueprint): BlueprintPart | undefined {
  return parts.find(part => part.kind === 'sound' && part.role === 'voice')
}

function beatCutOf({ items }: FootagePart): PartRuleCall | undefined {
  return isPartRuleCall(items) && items.rule === PART_RULES.footage ? items : undefined
}

function hasBeatCut(part: FootagePart): boolean {
  return beatCutOf(part) !== undefined
}

function isSlow(part: FootagePart): boolean {
  return beatCutOf(part)?.[BEAT_CUT_SLOW] === 'all'
}

/** The sound Part whose beat the footage is cut to, or would be. */
function cutTo(part: FootagePart, { length, parts }: Blueprint): string | undefined {
  const to = beatCutOf(part)?.to
  if (typeof to === 'string') return to
  const lasting = typeof length === 'object' && 'of' in length ? length.of : undefined
  const sounds = parts.filter(({ kind }) => kind === 'sound')
  return (sounds.find(({ id }) => id === lasting) ?? sounds.find(isMusic))?.id
}

function cutOn(part: FootagePart, blueprint: Blueprint, extra: object = {}): BlueprintPart {
  const { rule, to, every, ...kept } = beatCutOf(part) ?? { rule: PART_RULES.footage }
  const { [BEAT_CUT_SLOW]: slow, ...quick } = kept
  const settings = slow === 'all' ? quick : kept
  return {
    ...part,
    items: { ...settings, rule: PART_RULES.footage, to: cutTo(part, blueprint), ...extra },
  }
}
