import type { AgentMessage } from '@vellora/records/agent/chat/agent-chat.ts'
import type { ReadingMeasures } from '@vellora/records/checks/reference/reading-measures.ts'
import { capitalised } from '@vellora/records/core/capitalised.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { oneLine } from '@vellora/records/core/line-fitting.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { spokenIn, t, tn } from '@vellora/records/core/words.ts'
import { COST_TOOL_NAMES } from '@vellora/records/costs/cost-tools.ts'
import { costQuantity } from '@vellora/records/costs/cost-words.ts'
import { type AgentPick, PICKED_KINDS } from '@vellora/records/planning/agent-picks.ts'
import type { BuildTerms } from '@vellora/records/planning/build-terms.ts'
import { type ChoiceOption, choiceMessage } from '@vellora/records/planning/chat-choices.ts'
import { formatOfWords } from '@vellora/records/planning/planning-format.ts'
import { CUTS_ON_BEAT_SHARE } from '@vellora/records/planning/reference/reading-gaps.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'

export type BuildFact = {
  readonly icon: 'clock' | 'tries' | 'spark'
  readonly strong: string
  readonly rest: string
}

export type ChoiceState = { readonly open: boolean; readonly picked: number | null }

const COUNT_WORDS: Readonly<Record<(typeof PICKED_KINDS)[number], (count: number) => string>> = {
  image: count => tn(count, '1 picture', '{count} pictures'),
  video: count => tn(count, '1 video', '{count} videos'),
  audio: count => tn(count, '1 track', '{count} tracks'),
  font: count => tn(count, '1 font', '{count} fonts'),
  document: count => tn(count, '1 document', '{count} documents'),
  folder: count => tn(count, '1 Folder', '{count} Folders'),
}

/** What a Member is told before a Build starts. */
export function buildFacts(terms: BuildTerms): readonly BuildFact[] {
  return [
    { icon: 'clock', strong: t('About {from} to {to} minutes', terms.minutes), rest: t(' to build it') },
    {
      icon: 'tries',
      strong: tn(terms.tries, 'Up to {count} try', 'Up to {count} tries'),
      rest: t(', then it stops'),
    },
    priceFact(terms, t(' for the finished one, made once. Every try before it is free.')),
  ]
}

/** `paidFor` follows the price, when there is one. */
export function priceFact(
  { price, planPosts }: Pick<BuildTerms, 'price' | 'planPosts'>,
  paidFor: string,
): BuildFact {
  if (price.length > 0) return { icon: 'spark', strong: buildPriceWords(price), rest: paidFor }
  const onPlan = tn(
    planPosts,
    ' It runs on your Claude plan, about as much as making {count} Post.',
    ' It runs on your Claude plan, about as much as making {count} Posts.',
  )
  return { icon: 'spark', strong: t('Free.'), rest: onPlan }
}

/** A Build pays no more than this, and often less. */
export function buildPriceWords(price: BuildTerms['price']): string {
  const words = joinedWithAnd(
    price.map(({ tool, amount }) =>
      t('{amount} on {tool}', { amount: costQuantity(tool, amount), tool: COST_TOOL_NAMES[tool] }),
    ),
  )
  return capitalised(t('up to {words}', { words }))
}

/** By the index of each message that offered choices. Only the newest set is open. */
export function chatChoiceStates(messages: readonly AgentMessage[]): ReadonlyMap<number, ChoiceState> {
  const states = new Map<number, ChoiceState>()
  let asked: { readonly index: number; readonly options: readonly ChoiceOption[] } | undefined
  for (const [index, message] of messages.entries()) {
    if (message.role === 'person') {
      const picked = asked?.options.findIndex(option => namesOption(message.text, option)) ?? -1
      if (asked && picked >= 0) states.set(asked.index, { open: true, picked })
    } else if (message.choices && !message.problem) {
      if (asked) states.set(asked.index, { open: false, picked: states.get(asked.index)?.picked ?? null })
      asked = { index, options: message.choices.options }
      states.set(index, { open: true, picked: null })
    }
  }
  return states
}

/** The Format that the Member named in answer to the message at `index`. */
export function formatAnswered(messages: readonly AgentMessage[], index: number): PipelineFormat | null {
  const [question, answer] = [messages[index], messages[index + 1]]
  if (question?.role !== 'agent' || !question.plan?.askFormat || answer?.role !== 'person') return null
  return formatOfWords(answer.text) ?? null
}

export function pickedWords(pick: AgentPick): string {
  if (pick.kind === 'post') {
    const { title, when } = pick
    return when ? t('Post: {title}, {when}', { title, when }) : t('Post: {title}', { title })
  }
  const [first] = pick.items
  if (first && sumOf(Object.values(pick.counts)) === 1) return t('{name} picked', { name: first.name })
  const counts = PICKED_KINDS.flatMap(kind => {
    const count = pick.counts[kind] ?? 0
    return count > 0 ? [COUNT_WORDS[kind](count)] : []
  })
  return t('{what} picked', { what: joinedWithAnd(counts) })
}

/** What was measured in a video that the Member likes. */
export function likedVideoFacts({
  seconds,
  cuts,
  beat,
  slowMotion,
  zooms,
}: ReadingMeasures): readonly string[] {
  const length = Math.max(1, Math.round(seconds))
  return [
    tn(length, 'It is about {count} second long.', 'It is about {count} seconds long.'),
    ...(cuts.count === 0 ? [t('It is one shot, with no cuts.')] : []),
    beatWords(beat),
    ...(slowMotion.segments.length > 0 ? [t('I found slow motion in some of its shots.')] : []),
    ...(zooms.count > 0 ? [t('I found zooms in some of its shots.')] : []),
  ]
}

function beatWords(beat: ReadingMeasures['beat']): string {
  if (!beat.found || beat.onBeatShare === undefined) return t('I found no clear beat.')
  return beat.onBeatShare >= CUTS_ON_BEAT_SHARE
    ? t('Most of its cuts land on the beat.')
    : t('Its cuts do not follow the beat.')
}

/** The pick may have been made while the window spoke the other language. */
function namesOption(text: string, option: ChoiceOption): boolean {
  const picks = (['en', 'he'] as const).map(language => spokenIn(language, () => choiceMessage(option)))
  return [option.title, ...picks].map(folded).includes(folded(text))
}

function folded(text: string): string {
  return oneLine(text).toLowerCase()
}
