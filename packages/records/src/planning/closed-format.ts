import { PLATFORM_NAMES, type Platform } from '../channels/channel.ts'
import { hasHebrew } from '../core/has-hebrew.ts'
import { joinedWithAnd } from '../core/joined-words.ts'
import { oneLine } from '../core/line-fitting.ts'
import { fieldsOf, typedText } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import {
  FORMAT_NAMES,
  FORMAT_PLATFORMS,
  formatAllowsPlatform,
  PIPELINE_FORMATS,
  type PipelineFormat,
} from '../posts/pipeline-format.ts'
import { examplesForFormat, exampleWritesHebrew } from './example-formats.ts'
import { formatInWords } from './planning-format.ts'

/** How people write a Format when they change their mind. */
const NOUNS: Readonly<Record<PipelineFormat, string>> = {
  reel: 'reels?|ריל|רילס|רילז|רילים',
  story: 'story|stories|סטורי|סטוריז',
  picture: 'pictures?|carousels?|תמונה|תמונות|קרוסלה|קרוסלות',
  film: 'films?|סרט|סרטים',
}

const ANOTHER_FORMAT =
  /\b(?:another|different|other|change\s+the)\s+format\b|פורמט\s+אחר|(?:להחליף|לשנות)\s+(?:את\s+ה)?פורמט/i

const ASKED_IN_ENGLISH =
  '(?:make|turn|change|switch)\\s+(?:(?:it|them|these|this|that|to|into)\\s+)+|(?<!not |n.t )(?:want|prefer|rather|actually),?\\s+|no,\\s+'
const ASKED_IN_HEBREW =
  '(?<!לא )(?:תעש|תהפ|תחליפ|תשנ|עשו|הפכו|החליפו|רוצ|מעדיפ|עדיף|בעצם)\\S*\\s+(?:(?:את\\s+)?(?:זה|אותו|אותם|אותן)\\s+)?'

const CHANGES = PIPELINE_FORMATS.map(format => ({ format, words: changeTo(NOUNS[format]) }))

/**
 * What to tell a Member who asks for another Format than their chat has: words like "make it reels instead". Words that
 * only mention one ("the bread from our reels") ask for nothing.
 */
export function formatChangeWords(text: string, chosen: PipelineFormat): string | undefined {
  if (formatInWords(text) === chosen) return undefined
  const asked = CHANGES.filter(({ format, words }) => format !== chosen && words.test(oneLine(text)))
  const [other] = asked
  const now = t('So far this chat plans in the Format {format}.', { format: t(FORMAT_NAMES[chosen]) })
  if (other && asked.length === 1) {
    return `${now} ${t('To change to {format}, choose it here.', { format: t(FORMAT_NAMES[other.format]) })}`
  }
  return other || ANOTHER_FORMAT.test(text)
    ? `${now} ${t('To change it, choose another one here.')}`
    : undefined
}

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

function changeTo(noun: string): RegExp {
  const named = `(?:an?\\s+|ל)?(?:${noun})(?!\\p{L})`
  return new RegExp(
    [
      `^${named}(?:\\s+(?:please|בבקשה))?[.!?]*$`,
      `(?<!\\p{L})(?:${ASKED_IN_ENGLISH}|${ASKED_IN_HEBREW})${named}`,
      `(?<!\\p{L})${named}\\s+(?:instead|במקום)(?!\\p{L})`,
      `במקום\\s+זה\\s+${named}`,
    ].join('|'),
    'iu',
  )
}
