/*
 * Builds the help entries for the current language and Autopilot setting, looks up the agent's
 * question in them, and reports side effects through the context. Only the text and the error flag
 * go back to the agent.
 */
import type { ToolAnswer } from '@vellora/records/agent/tools/tool-answer.ts'
import type { Language } from '@vellora/records/core/words.ts'
import { answerHelpCall, type HelpCall } from '@vellora/records/help/agent-help.ts'
import { helpEntries } from '@vellora/records/help/help-search.ts'
import type { WindowCall } from '@vellora/records/window/window-call.ts'
import { AUTOPILOT_CHANNELS } from '../autopilot/window-calls.ts'
import { guideNotes } from './guide-notes.ts'
import type { ToolCallContext } from './tool-run.ts'

/** Answers the help tool from Help, Getting started and the screens' Guides. */
export async function answerHelp(
  asked: HelpCall,
  call: WindowCall,
  language: Language,
  context: Pick<ToolCallContext, 'show' | 'helpUnanswered'>,
): Promise<ToolAnswer> {
  // A refused or rejected call counts as Autopilot not being open, so help is still answered.
  const autopilotOpen = await call(AUTOPILOT_CHANNELS.isOpen).then(
    answer => answer.ok && answer.value,
    () => false,
  )
  const entries = helpEntries(language, { autopilotOpen }, await guideNotes(autopilotOpen))
  const { text, isError, shown, unanswered } = answerHelpCall(asked, entries)
  if (shown) context.show(shown)
  if (unanswered) context.helpUnanswered()
  return { text, isError }
}
