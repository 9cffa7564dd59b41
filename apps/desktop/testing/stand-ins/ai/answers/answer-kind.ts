import { type Fields, fieldsOf } from '@vellora/records/core/parsed.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import type { Piece } from '../choose-piece.ts'

export type Question = {
  readonly prompt: string
  /** Set for a step, whose answer is a value. A one-shot question is answered with a text, a chat turn with a `Conversation`. */
  readonly schema: StepSchema | undefined
  readonly system: string | undefined
}

export type Answering = Question & {
  /** The Post's folder, for a step. */
  readonly cwd: string
  readonly failsCheck: boolean
  /** Picks one of the written pieces: in the right language, not used lately, and suiting the Pipeline. */
  readonly choose: <Chosen extends Piece>(pieces: readonly Chosen[]) => Chosen
}

/** One kind of step or question, and how the stand-in answers it. */
export type AnswerKind = {
  readonly name: string
  readonly fits: (question: Question) => boolean
  readonly answer: (answering: Answering) => unknown
}

/** Recognises a step by the fields of its answer, which stay when a Member edits the prompt. */
export function asksFor(...names: readonly string[]): AnswerKind['fits'] {
  return ({ schema }) => names.every(name => Object.hasOwn(propertiesOf(schema), name))
}

export function propertiesOf(schema: unknown): Fields {
  return fieldsOf(fieldsOf(schema).properties)
}

/** The wanted value of a field with a list of choices, or its first choice when the Recipe has other ones. */
export function choiceOf(schema: unknown, field: string, wanted: string): unknown {
  const choices = fieldsOf(propertiesOf(schema)[field]).enum
  return Array.isArray(choices) && !choices.includes(wanted) ? choices[0] : wanted
}
