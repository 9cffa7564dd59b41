/*
 * Reads and saves a Pipeline's rules and look by giving the shared whole-settings source its path,
 * wordings and reader. On top of that, a saver for planned looks reads the current settings, lays
 * the planned values over them and saves the result.
 */
import { fieldsOf, typedText } from '@vellora/records/core/parsed.ts'
import {
  type PipelineRulesLook,
  type RulesLook,
  readPipelineRulesLook,
  rulesLookProblemText,
} from '@vellora/records/pipelines/pipeline-rules-look.ts'
import type { PlannedLook } from '@vellora/records/planning/planned-look.ts'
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
    // The settings go out in the same shape in which they are held.
    sent: settings => settings,
    whyNot(problem) {
      const { field, rule } = fieldsOf(problem)
      return rulesLookProblemText({ field: typedText(field), rule: typedText(rule) })
    },
  })
}

/** Leaves a Pipeline's other rules and looks as they are. */
export function plannedLookSaver({ read, save }: RulesLookSource) {
  return async (pageId: string, pipelineId: string, planned: Omit<PlannedLook, 'letters'>): Promise<void> => {
    const settings = await read(pageId, pipelineId)
    // Defaults apply only to undefined, so a planned addMusic of false replaces a current true,
    // while a plan without colours keeps the present ones.
    const { colours = settings.look.colours, addMusic = settings.addMusic } = planned
    const changed = { ...settings, addMusic, look: { ...settings.look, colours } }
    // The settings as they were read go along with the changed ones, so the read has to come
    // first.
    await save(pageId, pipelineId, changed, settings)
  }
}
