import { areStrings, isAbsent, isRecord, type ReadResult, unreadable } from '../../core/parsed.ts'
import { blockJson, replyBlock } from '../../core/reply-block.ts'

export const ADAPT_OPEN = '<vellora-adapt>'
export const ADAPT_CLOSE = '</vellora-adapt>'

/** A step, or fields of one, as an AI wrote it. */
export type WrittenFields = Readonly<Record<string, unknown>>

/** How an AI changes an Example's Recipe to fit a request. */
export type AdaptAnswer = {
  /** The ids of the steps to take out. */
  readonly drop: readonly string[]
  readonly swap: readonly { readonly id: string; readonly step: WrittenFields }[]
  /** Each with the id of the step that it comes after; null for the first place. */
  readonly add: readonly { readonly step: WrittenFields; readonly after: string | null }[]
  readonly edit: readonly { readonly id: string; readonly fields: WrittenFields }[]
  /** What the Post is made of after the changes. */
  readonly blueprint?: unknown
}

export function readAdaptReply(reply: string): ReadResult<AdaptAnswer> {
  const block = replyBlock(reply, ADAPT_OPEN, ADAPT_CLOSE)
  if (!block) return unreadable('The reply holds no adapt block.')
  if (block.after === undefined) return unreadable('The reply stopped before its adapt block was finished.')
  const answer = blockJson(block.inside)
  return answer === undefined ? unreadable('The adapt block is not JSON.') : readAdaptAnswer(answer)
}

export function readAdaptAnswer(value: unknown): ReadResult<AdaptAnswer> {
  if (!isRecord(value)) return unreadable('The answer is not an object.')
  const problems: string[] = []
  const { drop = [], blueprint } = value
  if (!areStrings(drop)) problems.push('drop is not a list of step ids.')
  const lists = {
    swap: readObjects(value, 'swap', problems),
    add: readObjects(value, 'add', problems),
    edit: readObjects(value, 'edit', problems),
  }
  const swap = lists.swap.flatMap(({ id, step }, place) => {
    if (typeof id === 'string' && isRecord(step)) return [{ id, step }]
    problems.push(`swap ${place + 1} has no id and step.`)
    return []
  })
  const add = lists.add.flatMap(({ after, step }, place) => {
    if ((typeof after === 'string' || after === null) && isRecord(step)) return [{ step, after }]
    problems.push(`add ${place + 1} has no step and no after (a step id, or null for first).`)
    return []
  })
  const edit = lists.edit.flatMap(({ id, fields }, place) => {
    if (typeof id === 'string' && isRecord(fields)) return [{ id, fields }]
    problems.push(`edit ${place + 1} has no id and fields.`)
    return []
  })
  return problems.length > 0 || !areStrings(drop)
    ? { ok: false, problems }
    : { ok: true, value: { drop, swap, add, edit, ...(!isAbsent(blueprint) && { blueprint }) } }
}

/** A list of objects, which may be left out. */
function readObjects(answer: WrittenFields, field: string, problems: string[]): readonly WrittenFields[] {
  const list = answer[field]
  if (list === undefined) return []
  const objects: readonly unknown[] | undefined = Array.isArray(list) ? Array.from(list) : undefined
  if (objects?.every(isRecord)) return objects
  problems.push(`${field} is not a list of objects.`)
  return []
}
