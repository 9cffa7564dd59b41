import { fieldsOf, typedText } from '@vellora/records/core/parsed.ts'
import {
  type PipelineRulesLook,
  type RulesLook,
  readPipelineRulesLook,
  rulesLookProblemText,
} from '@vellora/records/pipelines/pipeline-rules-look.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineWholeSettings, type WholeSettingsSource } from './whole-settings-source.ts'

/** What the Posts of a Pipeline keep to, and how they look. */
export type RulesLookSource = WholeSettingsSource<RulesLook, PipelineRulesLook>

export function onlineRulesLook(dependencies: SourceDependencies): RulesLookSource {
  return onlineWholeSettings(dependencies, {
    path: 'rules-look',
    names: { is: 'the rules and look', sent: 'rules and a look' },
    reading: 'read the rules and look',
    saving: 'save the rules and look',
    refusal: 'The online service would not take the rules and look: {problem}',
    read: readPipelineRulesLook,
    sent: settings => settings,
    whyNot(problem) {
      const { field, rule } = fieldsOf(problem)
      return rulesLookProblemText({ field: typedText(field), rule: typedText(rule) })
    },
  })
}

/** Saves a Pipeline's colours, and leaves its other rules and looks as they are. */
export function coloursSaver({ read, save }: RulesLookSource) {
  return async (pageId: string, pipelineId: string, colours: readonly string[]): Promise<void> => {
    const settings = await read(pageId, pipelineId)
    await save(pageId, pipelineId, { ...settings, look: { ...settings.look, colours } }, settings)
  }
}
