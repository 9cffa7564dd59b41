import { fitLine } from '../core/line-fitting.ts'
import { fieldsOf, typedText } from '../core/parsed.ts'

export const UNMET_WANTED_MAX = 60
export const UNMET_SUMMARY_MAX = 200
export const UNMET_TOPIC_MAX = 80

/** What the agent writes of a request that Vellora can't meet; the Member never sees it. */
export type UnmetAsk = {
  /** The kind of Post wanted, a few words in the plural. */
  readonly wanted: string
  readonly summary: string
  /** What the Page is about. */
  readonly topic: string
}

export function readUnmetAsk(value: unknown): UnmetAsk | undefined {
  const fields = fieldsOf(value)
  const wanted = fitLine(typedText(fields.wanted), UNMET_WANTED_MAX)
  const summary = fitLine(typedText(fields.summary), UNMET_SUMMARY_MAX)
  const topic = fitLine(typedText(fields.topic), UNMET_TOPIC_MAX)
  return wanted && summary && topic ? { wanted, summary, topic } : undefined
}
