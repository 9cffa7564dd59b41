import { fitLine, oneLine } from '../../core/line-fitting.ts'
import { isAbsent, isNotBlank, isRecord, type ReadResult, unreadable } from '../../core/parsed.ts'
import { blockJson, replyBlock } from '../../core/reply-block.ts'
import { t } from '../../core/words.ts'
import type { ExampleId } from '../../recipes/examples.ts'
import type { Step } from '../../recipes/recipe.ts'
import type { AddonStep } from '../addon-entry.ts'
import { slotsOf, type ToolSlot } from './recipe-slots.ts'
import { readStepNeed, STEP_NEED_WORDS_MOST, type StepNeed } from './step-need.ts'
import type { StepTool } from './step-tools.ts'

/** What a Recipe's steps need, by the kind of step. */
export type StepNeeds = Readonly<Partial<Record<AddonStep, StepNeed>>>

/** What the question for the needs tells of a Pipeline. */
export type NeedsQuestion = {
  readonly example: ExampleId
  readonly name: string
  readonly goal: string
  /** What the Member wants changed in the Recipe. */
  readonly request?: string
  readonly current?: readonly StepTool[]
  readonly steps?: readonly Step[]
}

const NEEDS_OPEN = '<vellora-needs>'
const NEEDS_CLOSE = '</vellora-needs>'

export const NEEDS_SYSTEM_PROMPT = [
  "You are the agent in Vellora, an app that plans, makes and posts short videos for a Page. You write what each step of a Pipeline's Recipe needs, in your own words, so that Vellora can pick the right tool for it.",
  "You have no tools, no files and no web. Never name a tool, a product or a price: Vellora picks the tool by fixed rules from what the Member's accounts and Computer can run.",
  `Reply with one block and nothing else: ${NEEDS_OPEN}[{"step":"voice","words":"A calm English voice for slow city shots"}]${NEEDS_CLOSE}`,
  '- step: one of the steps you are asked about. words: up to 80 characters on what the step must do for this idea (the language, the mood, the look). hebrew: true only when the Post is in Hebrew (it is also true when the words say Hebrew).',
  '- Leave a step out when the idea says nothing special of it.',
].join('\n')

const DEFAULT_NEED_WORDS: Readonly<Record<ToolSlot['step'], string>> = {
  voice: 'A clear voice',
  pictures: 'Pictures for the scenes',
  music_and_sound: 'A music bed under the voice',
}

export function needsPrompt(question: NeedsQuestion): string {
  const { example, name, goal, request, current = [], steps } = question
  const areas = new Set(slotsOf(example, steps).map(({ step }) => step))
  return [
    `Pipeline: ${name}`,
    `Goal: ${oneLine(goal) || '(none written)'}`,
    `Recipe: the ${example} Example. Steps you write needs for: ${[...areas].join(', ') || 'none'}.`,
    ...(current.length > 0 ? ['What the steps need now:'] : []),
    ...current.map(({ step, need }) => `- ${step}: ${need.words}`),
    ...(isNotBlank(request) ? ['What the Member asked for:', request.trim()] : []),
    'Write what each step needs.',
  ].join('\n')
}

/** Reads the needs out of an AI's whole answer; one without a block of them gives none. */
export function readNeedsReply(
  reply: string,
  example: ExampleId,
  steps?: readonly Step[],
): ReadResult<StepNeeds> {
  const block = replyBlock(reply, NEEDS_OPEN, NEEDS_CLOSE)
  if (block?.after === undefined) return { ok: true, value: {} }
  const needs = blockJson(block.inside)
  if (needs === undefined) return unreadable('The needs the agent wrote were not JSON.')
  return readNeeds(needs, example, undefined, steps)
}

/** Reads a list of needs. Those that no slot of the Example asks for are passed over. */
export function readNeeds(
  value: unknown,
  example: ExampleId,
  cut: (words: string) => string = cutWords,
  steps?: readonly Step[],
): ReadResult<StepNeeds> {
  if (isAbsent(value)) return { ok: true, value: {} }
  if (!Array.isArray(value)) return unreadable(t('The needs are not a list.'))
  const wanted = new Set<AddonStep>(slotsOf(example, steps).map(({ step }) => step))
  const needs = new Map<AddonStep, StepNeed>()
  const problems: string[] = []
  for (const item of value) {
    const read = readStepNeed(withWordsCut(item, cut))
    if (!read.ok) for (const problem of read.problems) problems.push(problem)
    else if (wanted.has(read.value.step) && !needs.has(read.value.step))
      needs.set(read.value.step, read.value)
  }
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: Object.fromEntries(needs) }
}

/** What each slot of an Example needs, in the slots' order. */
export function needsFor(example: ExampleId, needs: StepNeeds, steps?: readonly Step[]): readonly StepNeed[] {
  return slotsOf(example, steps).map(
    ({ step }) => needs[step] ?? { step, words: DEFAULT_NEED_WORDS[step], hebrew: false },
  )
}

function cutWords(words: string): string {
  return fitLine(words, STEP_NEED_WORDS_MOST)
}

function withWordsCut(item: unknown, cut: (words: string) => string): unknown {
  if (!isRecord(item) || typeof item.words !== 'string') return item
  return { step: item.step, words: cut(oneLine(item.words)), hebrew: item.hebrew }
}
