import { PART_KINDS, type PartKind } from '../../blueprint/blueprint.ts'
import { textStart } from '../../core/cut-text.ts'
import { fitLine, oneLine } from '../../core/line-fitting.ts'
import {
  fieldsOf,
  isAbsent,
  isNotBlank,
  isOneOf,
  isRecord,
  isWholeBetween,
  type ReadResult,
  recordsIn,
  typedText,
  unreadable,
} from '../../core/parsed.ts'
import { blockJson, replyBlock } from '../../core/reply-block.ts'
import { type ExampleId, isExampleId } from '../../recipes/examples.ts'
import { PROPOSAL_LINE_MAX } from '../planning-limits.ts'

export const FIT_OPEN = '<vellora-fit>'
export const FIT_CLOSE = '</vellora-fit>'
export const FIT_CHANGE_KINDS = ['drop', 'add', 'swap', 'style'] as const
/** Who gives a Part of a request. */
export const PART_FROM = ['member', 'vellora'] as const
export const REQUEST_PARTS_MAX = 12

const PART_WHAT_MAX = 200
const LINE_SAYS = ['yes', 'no', 'unsure'] as const
type LineSays = (typeof LINE_SAYS)[number]

/** One Part of the Post that a Member asks for, as the AI wrote it down. */
export type RequestPart = {
  readonly kind: PartKind
  readonly what: string
  readonly from: (typeof PART_FROM)[number]
  /** Whether the request would not stand without it. */
  readonly point: boolean
  /** Whether Vellora can't make it at all. */
  readonly cannot: boolean
}

/** One thing that an Example would have to change to fit a request. */
export type FitChange = { readonly change: (typeof FIT_CHANGE_KINDS)[number]; readonly what: string }

/** What is true of an Example for a request. */
export type ExampleAnswer = {
  readonly example: ExampleId
  /** Whether the Post is one that the Example is for. */
  readonly for: LineSays
  readonly notFor: LineSays
  /** Whether the Member's files are exactly what it needs. */
  readonly files: LineSays
  readonly changes: readonly FitChange[]
}

/** A refusal that the AI found to be true; its rule may be one that there is not. */
export type FoundRefusal = {
  readonly rule: string
  /** The place of the Part that it is about; missing for the whole request. */
  readonly part?: number
  readonly speech?: true
}

/** What the AI says of a Member's request. It describes, and never chooses. */
export type FitAnswer = {
  readonly refused: readonly FoundRefusal[]
  readonly parts: readonly RequestPart[]
  readonly namesKind: boolean
  readonly examples: readonly ExampleAnswer[]
  /** The Post without what it can't have, in a sentence for the Member. */
  readonly post?: string
}

export function readFitReply(reply: string): ReadResult<FitAnswer> {
  const block = replyBlock(reply, FIT_OPEN, FIT_CLOSE)
  if (!block) return unreadable('The reply holds no fit block.')
  if (block.after === undefined) return unreadable('The reply stopped before its fit block was finished.')
  const answer = blockJson(block.inside)
  return answer === undefined ? unreadable('The fit block is not JSON.') : readFitAnswer(answer)
}

export function readFitAnswer(value: unknown): ReadResult<FitAnswer> {
  if (!isRecord(value)) return unreadable('The answer is not an object.')
  const { namesKind } = value
  const post = fitLine(typedText(value.post), PROPOSAL_LINE_MAX)
  const parts = readParts(value.parts)
  const refused = readRefusals(value.refused, parts.values.length)
  const problems = [...parts.problems, ...refused.problems]
  if (typeof namesKind !== 'boolean') {
    problems.push('The answer does not say whether the request names a kind of Post (namesKind).')
  }
  return problems.length > 0 || typeof namesKind !== 'boolean'
    ? { ok: false, problems }
    : {
        ok: true,
        value: {
          refused: refused.values,
          parts: parts.values,
          namesKind,
          examples: readExamples(value.examples),
          ...(post && { post }),
        },
      }
}

type ReadEntries<Value> = { readonly values: readonly Value[]; readonly problems: readonly string[] }

function readEntries<Value>(
  entries: readonly unknown[],
  read: (entry: unknown, at: number) => Value | string,
): ReadEntries<Value> {
  const values: Value[] = []
  const problems: string[] = []
  for (const [at, entry] of entries.entries()) {
    const result = read(entry, at)
    if (typeof result === 'string') problems.push(result)
    else values.push(result)
  }
  return { values, problems }
}

function readParts(value: unknown): ReadEntries<RequestPart> {
  if (!Array.isArray(value) || value.length === 0) {
    return { values: [], problems: ['The answer writes the request as no Parts.'] }
  }
  return value.length > REQUEST_PARTS_MAX
    ? {
        values: [],
        problems: [`The answer writes the request as more than ${REQUEST_PARTS_MAX} Parts.`],
      }
    : readEntries(value, readPart)
}

/** The Part, or what is wrong with it. Places count from 0, as they do where a refusal names a Part. */
function readPart(value: unknown, at: number): RequestPart | string {
  if (!isRecord(value)) return `Part ${at} is not an object.`
  const { kind, what, from, point, cannot } = value
  if (!isOneOf(PART_KINDS, kind)) return `Part ${at} has no kind: one of ${PART_KINDS.join(', ')}.`
  if (!isNotBlank(what)) return `Part ${at} says nothing of what it is.`
  if (!isOneOf(PART_FROM, from)) return `Part ${at} does not say whether the Member or Vellora gives it.`
  return {
    kind,
    what: textStart(oneLine(what), PART_WHAT_MAX),
    from,
    point: point === true,
    cannot: cannot === true,
  }
}

function readRefusals(value: unknown, parts: number): ReadEntries<FoundRefusal> {
  if (value === undefined) return { values: [], problems: [] }
  if (!Array.isArray(value)) return { values: [], problems: ['refused is not a list.'] }
  return readEntries(value, entry => {
    const { rule, part, speech } = fieldsOf(entry)
    if (!isNotBlank(rule)) return 'A refusal names no rule.'
    const id = oneLine(rule)
    if (!isAbsent(part) && !isWholeBetween(part, 0, parts - 1)) {
      return `The refusal ${id} names a Part there is not.`
    }
    return { rule: id, ...(!isAbsent(part) && { part }), ...(speech === true && { speech }) }
  })
}

/** One answer for each Example: an unknown Example is left out, and the first of two answers counts. */
function readExamples(value: unknown): readonly ExampleAnswer[] {
  const answers = new Map<ExampleId, ExampleAnswer>()
  for (const entry of recordsIn(value)) {
    const { example } = entry
    if (!isExampleId(example) || answers.has(example)) continue
    const changes = entry.changes === undefined ? [] : readChanges(entry.changes)
    answers.set(example, {
      example,
      // An Example whose changes are unknown must not pass.
      for: changes ? lineSays(entry.for) : 'unsure',
      notFor: lineSays(entry.notFor),
      files: lineSays(entry.files),
      changes: changes ?? [],
    })
  }
  return [...answers.values()]
}

function lineSays(value: unknown): LineSays {
  return isOneOf(LINE_SAYS, value) ? value : 'unsure'
}

function readChanges(value: unknown): readonly FitChange[] | undefined {
  if (!Array.isArray(value)) return undefined
  const changes = value.flatMap((entry: unknown): readonly FitChange[] => {
    const { change, what } = fieldsOf(entry)
    return isOneOf(FIT_CHANGE_KINDS, change) ? [{ change, what: oneLine(typedText(what)) }] : []
  })
  return changes.length === value.length ? changes : undefined
}
