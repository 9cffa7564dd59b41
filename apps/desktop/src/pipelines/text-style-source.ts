/*
 * Reads and saves a Pipeline's fonts and animations online, by handing the shared whole-settings
 * source their path, words and reader, and two adjustments: what a save sends, and how a refusal
 * is explained.
 */
import { t } from '@vellora/records/core/words.ts'
import {
  type PipelineTextStyle,
  readPipelineTextStyle,
  type TextStyle,
} from '@vellora/records/text-style/text-style.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineWholeSettings, type WholeSettingsSource } from './whole-settings-source.ts'

const SERVICE_IS_OLDER =
  'It is older than this Vellora. On the computer that runs it, run "git pull" and start Vellora again.'

/** The fonts and animations of a Pipeline's Posts. */
export type TextStyleSource = WholeSettingsSource<TextStyle, PipelineTextStyle>

export function onlineTextStyle(dependencies: SourceDependencies): TextStyleSource {
  return onlineWholeSettings(dependencies, {
    path: 'text-style',
    names: { is: 'the fonts and animations', sent: 'fonts and animations' },
    reading: 'read the fonts and animations',
    saving: 'save the fonts and animations',
    refusal: 'The online service would not take the fonts and animations: {problem}',
    read: readPipelineTextStyle,
    // Leaves a falsy `box`, such as null, out of the JSON. `basedOn` passes through here as well,
    // so both halves of a save have the same shape.
    sent: ({ box, ...style }) => ({ ...style, ...(box && { box }) }),
    // A service from before 30 December 2026 doesn't know what the settings were based on.
    whyNot: problem => (String(problem).includes('"basedOn"') ? t(SERVICE_IS_OLDER) : String(problem)),
  })
}
