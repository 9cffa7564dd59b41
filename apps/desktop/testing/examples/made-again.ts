/** What the AI steps of a finished Post are shown of their own answers when a person sends it back. */

import { FRESH_MAKING, keepAsMade } from '@vellora/online-service/domain/posts/makers.ts'
import { movePost } from '@vellora/online-service/domain/posts/post-moves.ts'
import { isRecord, parsedJson } from '@vellora/records/core/parsed.ts'
import { expect } from 'vitest'
import { until } from '../journeys/launcher/until.ts'
import { aiCalls } from '../stand-ins/ai/calls.ts'
import { LAST_ANSWER } from '../stand-ins/ai/keep-last.ts'
import { DRAWN_QUICKLY } from '../stand-ins/engines/engine-stand-ins.ts'
import type { AskedStep } from './shaped-post.ts'
import type { Studio } from './studio.ts'

const NOTE = 'Give it another title.'
const ASKING_MS = 600_000

/**
 * Sends a Post back to its first step for its title alone, until each AI step was asked again. Returns what they were
 * not shown of their last answers, such as "Writes the film: .shots.figures", and what was paid for again.
 */
export async function lostWhenRemade(
  { service, make, post, aiFolder, paidTools, environment }: Studio,
  postId: string,
  steps: readonly AskedStep[],
): Promise<readonly string[]> {
  const inside = service.inside()
  const stored = () => post(postId) ?? expect.unreachable()
  const earlier = aiCalls(aiFolder).length
  const sold = paidTools.sales().length
  const askedAgain = ({ does }: AskedStep) =>
    aiCalls(aiFolder)
      .slice(earlier)
      // The question which step the note is about tells what each does.
      .find(({ kind, prompt }) => kind !== 'redo route' && prompt.includes(does))
  const work = { kind: 'redo', redoId: 'warmer', note: NOTE, approved: true } as const
  movePost(inside, stored(), 'changes_requested', { making: { ...FRESH_MAKING, work } })

  Object.assign(environment, DRAWN_QUICKLY)
  const stop = new AbortController()
  const making = make(postId, stop.signal)
  const allAsked = until('each AI step to be asked again', () => steps.every(askedAgain), ASKING_MS)
  const ended = await Promise.race([allAsked, making])
  if (ended !== true) throw new Error(`Not every step was asked again: ${JSON.stringify(ended)}`)
  stop.abort()
  await making
  keepAsMade(inside, stored())

  const forgotten = steps.flatMap(step => {
    const [, shown = ''] = LAST_ANSWER.exec(askedAgain(step)?.prompt ?? '') ?? []
    const kept = pathsIn(parsedJson(shown))
    const lost = pathsIn(step.answer).filter(path => !kept.includes(path))
    return Array.from(new Set(lost), path => `${step.does}: ${path}`)
  })
  const paidAgain = paidTools.sales().slice(sold)
  return [...forgotten, ...paidAgain.map(({ tool, prompt }) => `${tool} was paid again: ${prompt}`)]
}

/** Where something stands in an answer. What a step found no use for is missing from a list, not from all of them. */
function pathsIn(value: unknown, path = ''): readonly string[] {
  if (Array.isArray(value)) return value.flatMap(entry => pathsIn(entry, path))
  if (!isRecord(value)) return [path]
  return Object.entries(value).flatMap(([name, field]) => pathsIn(field, `${path}.${name}`))
}
