/*
 * Reads and saves two parts of a Pipeline, its rules and look and its fonts and animations, in two
 * handler sets of the same shape. The rows begin with the Page's id and the Pipeline's, and a save
 * adds two values that must each pass that part's check before the source is asked.
 */
import { checkRulesLook, rulesLookProblemText } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import { checkTextStyle } from '@vellora/records/text-style/text-style.ts'
import type { RulesLookSource } from '../../pipelines/rules-look-source.ts'
import type { TextStyleSource } from '../../pipelines/text-style-source.ts'
import { RULES_LOOK_CHANNELS, TEXT_STYLE_CHANNELS } from '../../pipelines/window-calls.ts'
import { argumentBy, OF_PIPELINE } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const rulesLookOf = argumentBy(checkRulesLook, rulesLookProblemText)
/**
 * `String` is enough here to turn a problem into the words of the refusal.
 */
const textStyleOf = argumentBy(checkTextStyle, String)

export function serveRulesLook(link: WindowLink, source: RulesLookSource | undefined): void {
  link.handleWindowCalls(rulesLookHandlers(source))
}

export function serveTextStyle(link: WindowLink, source: TextStyleSource | undefined): void {
  link.handleWindowCalls(textStyleHandlers(source))
}

/**
 * The check stands twice in the save row because two looks are sent, and each is checked by its
 * position.
 */
export function rulesLookHandlers(source: RulesLookSource | undefined): WindowHandlers {
  return handlersOf(
    RULES_LOOK_CHANNELS,
    passingOnTo(source)({
      read: ['read the rules and look', ...OF_PIPELINE],
      save: ['save the rules and look', ...OF_PIPELINE, rulesLookOf, rulesLookOf],
    }),
  )
}

export function textStyleHandlers(source: TextStyleSource | undefined): WindowHandlers {
  return handlersOf(
    TEXT_STYLE_CHANNELS,
    passingOnTo(source)({
      read: ['read the fonts and animations', ...OF_PIPELINE],
      save: ['save the fonts and animations', ...OF_PIPELINE, textStyleOf, textStyleOf],
    }),
  )
}
