import { PLATFORM_NAMES, type Platform } from '../channels/channel.ts'
import { hasHebrew } from '../core/has-hebrew.ts'
import { joinedWithAnd } from '../core/joined-words.ts'
import { fieldsOf, typedText } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import {
  FORMAT_NAMES,
  FORMAT_PLATFORMS,
  formatAllowsPlatform,
  type PipelineFormat,
} from '../posts/pipeline-format.ts'
import { examplesForFormat, exampleWritesHebrew } from './example-formats.ts'

/** What to tell a Member who chose a Format that no Channel of the Page can take. */
export function formatWithoutChannelWords(
  format: PipelineFormat,
  channels: readonly { readonly platform: Platform }[],
): string | undefined {
  if (channels.some(({ platform }) => formatAllowsPlatform(format, platform))) return undefined
  return t(
    'This Page has no Channel that takes the Format {format}: it goes to {platforms}. A Manager connects one on Connections. Then choose it again.',
    {
      format: t(FORMAT_NAMES[format]),
      platforms: joinedWithAnd(FORMAT_PLATFORMS[format].map(platform => PLATFORM_NAMES[platform])),
    },
  )
}

/** What to tell a Member whose Pipelines would have Hebrew words in a Format that can't draw them. */
export function formatWithoutHebrewWords(
  format: PipelineFormat,
  proposals: readonly unknown[],
): string | undefined {
  const isHebrew = proposals.some(proposal => hasHebrew(typedText(fieldsOf(proposal).sample)))
  if (!isHebrew || examplesForFormat(format).some(exampleWritesHebrew)) return undefined
  return t('The Format {format} cannot have Hebrew words on it. A Reel can: choose it here.', {
    format: t(FORMAT_NAMES[format]),
  })
}
