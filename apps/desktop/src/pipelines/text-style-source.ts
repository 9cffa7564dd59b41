import {
  type PipelineTextStyle,
  readPipelineTextStyle,
  type TextStyle,
} from '@vellora/records/text-style/text-style.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineWholeSettings, type WholeSettingsSource } from './whole-settings-source.ts'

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
    sent: ({ box, ...style }) => ({ ...style, ...(box && { box }) }),
    whyNot: String,
  })
}
