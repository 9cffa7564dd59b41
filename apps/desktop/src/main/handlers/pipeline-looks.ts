import { checkRulesLook, rulesLookProblemText } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import { checkTextStyle } from '@vellora/records/text-style/text-style.ts'
import type { RulesLookSource } from '../../pipelines/rules-look-source.ts'
import type { TextStyleSource } from '../../pipelines/text-style-source.ts'
import { RULES_LOOK_CHANNELS, TEXT_STYLE_CHANNELS } from '../../pipelines/window-calls.ts'
import { checked, pageIdOf, pipelineIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export function serveRulesLook(link: WindowLink, source: RulesLookSource | undefined): void {
  link.handleWindowCalls(rulesLookHandlers(source))
}

export function serveTextStyle(link: WindowLink, source: TextStyleSource | undefined): void {
  link.handleWindowCalls(textStyleHandlers(source))
}

export function rulesLookHandlers(source: RulesLookSource | undefined): WindowHandlers {
  const online = answeringFrom(source)
  return handlersOf(RULES_LOOK_CHANNELS, {
    read: online('read the rules and look', (rules, page, pipeline) =>
      rules.read(pageIdOf(page), pipelineIdOf(pipeline)),
    ),
    save: online('save the rules and look', (rules, page, pipeline, typed) =>
      rules.save(
        pageIdOf(page),
        pipelineIdOf(pipeline),
        checked(checkRulesLook(typed), rulesLookProblemText),
      ),
    ),
  })
}

export function textStyleHandlers(source: TextStyleSource | undefined): WindowHandlers {
  const online = answeringFrom(source)
  return handlersOf(TEXT_STYLE_CHANNELS, {
    read: online('read the fonts and animations', (style, page, pipeline) =>
      style.read(pageIdOf(page), pipelineIdOf(pipeline)),
    ),
    save: online('save the fonts and animations', (style, page, pipeline, typed) =>
      style.save(pageIdOf(page), pipelineIdOf(pipeline), checked(checkTextStyle(typed), String)),
    ),
  })
}
