import { fieldsOf, isText } from '@vellora/records/core/parsed.ts'
import { readAgentCaptions } from '@vellora/records/posts/captions/agent-captions.ts'
import { linkSpans } from '@vellora/records/posts/captions/text-links.ts'
import { tryReadJson } from '../../files/json-file.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { writeJson } from '../../runner/step-io.ts'

const NO_LINK =
  'The caption for x has a link or a web address. Say it in words: name a site without its ending, as "Hollow" for "hollow.com".'

/**
 * Has an AI answer once more where its caption for X has a link: what is left of a sentence without its link makes no
 * sense. If the link stays, another caption of the Post takes its place, the general one first, as the Post must not fail
 * for it. A link that a person `typed` is kept.
 */
export function xCaptionStep(ai: StepExecutor, typed = ''): StepExecutor {
  return async (step, context) => {
    await ai(step, context)
    const answer = await linkedAnswer(context.output, typed)
    if (!answer) return
    const refused = { writes: step.writes, answer, problems: [NO_LINK] }
    await ai(step, { ...context, refused, resume: undefined }).catch((error: unknown) => {
      // The first answer still stands.
      if (context.signal.aborted) throw error
    })
    const again = await linkedAnswer(context.output, typed)
    if (!again) return
    const captions = fieldsOf(again.captions)
    const others = [again, ...Object.values(captions)].map(other => fieldsOf(other).caption)
    const caption = others.find(other => isText(other) && linkSpans(other).length === 0)
    if (!caption) return
    const x = { ...fieldsOf(captions.x), caption }
    await writeJson(context.output, { ...again, captions: { ...captions, x } })
  }
}

/** An answer whose caption for X has a link of the AI's own. */
async function linkedAnswer(output: string, typed: string) {
  const answer = fieldsOf(await tryReadJson(output))
  const captions = readAgentCaptions(answer.captions)
  const { caption = '' } = (captions.ok && captions.value.x) || {}
  return linkSpans(caption).length > 0 && !typed.includes(caption) ? answer : undefined
}
