import type { ManualShown } from '@vellora/records/agent/changes/agent-manual-shown.ts'
import type { PostSheetShown } from '@vellora/records/agent/changes/agent-post-shown.ts'
import { platformName } from '@vellora/records/channels/channel.ts'
import { CHECKS } from '@vellora/records/checks/checks.ts'
import { checkReasonLine } from '@vellora/records/checks/words/check-reason-words.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { t } from '@vellora/records/core/words.ts'
import { choiceName } from '@vellora/records/making/manual/manual-card-text.ts'
import type {
  CardField,
  ManualCard,
  ManualPicture,
  ManualSession,
} from '@vellora/records/making/manual/manual-making-state.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { AGENT_CAPTION_PLATFORMS } from '@vellora/records/posts/captions/agent-captions.ts'
import { captionLabel, captionPlatform, captionRule } from '@vellora/records/posts/captions/caption-rules.ts'
import { CAPTION_KEYS } from '@vellora/records/posts/captions/platform-texts.ts'
import { publishedCaption } from '@vellora/records/posts/captions/published-captions.ts'
import { asHashtags, checksSummary, fieldText, foundLines } from '../posts/manual-making.ts'

type ShownText = { readonly label: string; readonly text: string }

/** What a card asks an OK for, so that nobody says yes to what they never saw. */
export type ShownForOk = {
  readonly pictures?: readonly Pick<ManualPicture, 'src' | 'says'>[]
  readonly video?: string
  readonly sound?: string
  readonly texts: readonly ShownText[]
  readonly checks?: string
  /** What the failed Checks found, a line for each. */
  readonly found: readonly string[]
}

/** What a step made, or the whole Post before it goes out. */
export function madeByHand(
  card: ManualShown,
  { postId, view, cards, finish, uploaded }: ManualSession,
): ShownForOk | undefined {
  if (postId !== card.post.id) return undefined
  if (card.press === 'finish') {
    const made = Object.values(cards)
    const seen = made.findLast(({ pictures, played, video }) => pictures || video || played?.kind === 'video')
    const checks = made.findLast(each => each.checks)?.checks
    const texts = finish?.words.map(({ platform, text }) => ({ label: platformName(platform), text })) ?? []
    return { ...(seen && mediaOf(seen)), texts: sameOnce(texts), found: foundIn(checks) }
  }
  // A card holds no more than the start of a long name.
  const step =
    card.press === 'ok' &&
    view.steps.findLast(({ id, name }) => name.startsWith(card.step) && ownValue(cards, id))
  const made = step && ownValue(cards, step.id)
  if (!made) return undefined
  const { fields, checks } = made
  return {
    ...mediaOf(made),
    texts: sameOnce(fields.flatMap(textsOf)),
    checks: checks && checksSummary(checks, uploaded !== null),
    found: foundIn(checks),
  }
}

/** The words of the Version that a card approves, and what its Checks found. */
export function postForOk(
  { version: number }: Pick<PostSheetShown, 'version'>,
  { versions, channels }: Pick<PostSheet, 'versions' | 'channels'>,
): Pick<ShownForOk, 'texts' | 'found'> {
  const version = versions.find(each => each.number === number)
  if (!version) return { texts: [], found: [] }
  const platforms = new Set(channels.filter(({ included }) => included).map(({ platform }) => platform))
  const texts = CAPTION_KEYS.filter(key => platforms.has(captionPlatform(key))).map(key => ({
    label: captionRule(key).label,
    text: publishedCaption(version, key),
  }))
  const found = (version.checks ?? []).flatMap(({ passed, reason, he }, place) =>
    passed || !reason
      ? []
      : `${t(CHECKS[place]?.name ?? '')}: \u2068${checkReasonLine(reason, place + 1, he)}\u2069`,
  )
  return { texts: sameOnce(texts), found }
}

function mediaOf({ pictures, played, video }: ManualCard) {
  return {
    pictures,
    video: video?.src ?? (played?.kind === 'video' ? played.src : undefined),
    sound: played?.kind === 'sound' ? played.src : undefined,
  }
}

function foundIn(checks: ManualCard['checks']): readonly string[] {
  return (checks?.checks ?? []).flatMap(outcome =>
    outcome.passed ? [] : foundLines(outcome).map(line => `${t(outcome.name)}: \u2068${line}\u2069`),
  )
}

function textsOf(field: CardField): readonly ShownText[] {
  if (field.kind !== 'captions') return [{ label: t(field.label), text: textOf(field) }]
  return AGENT_CAPTION_PLATFORMS.flatMap(platform => {
    const written = field.value[platform]
    if (!written) return []
    const text = [written.caption, asHashtags(written.hashtags)].filter(Boolean).join('\n')
    return [{ label: captionLabel(platform, 'caption'), text }]
  })
}

/** As Manual making shows it. */
function textOf(field: CardField): string {
  if (field.kind === 'choice') return choiceName(field.value)
  return field.kind === 'shown' ? t(field.value) : fieldText(field)
}

/** The platforms often have the same words. */
function sameOnce(texts: readonly ShownText[]): readonly ShownText[] {
  const written = texts.filter(({ text }) => text.trim() !== '')
  return [...Map.groupBy(written, ({ text }) => text)].map(([text, same]) => ({
    label: same.map(({ label }) => label).join(', '),
    text,
  }))
}
