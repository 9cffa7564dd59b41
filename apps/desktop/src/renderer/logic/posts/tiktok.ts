import { t } from '@vellora/records/core/words.ts'
import type { TiktokChoices, TiktokCreatorInfo } from '@vellora/records/posts/tiktok-choices.ts'

export type TiktokInHand = TiktokChoices & { readonly commercialOn: boolean }

export type TiktokCreator =
  | { readonly kind: 'loading' }
  | { readonly kind: 'blocked' | 'unavailable'; readonly text: string }
  | { readonly kind: 'ready'; readonly info: TiktokCreatorInfo }

export function choicesInHand(choices: TiktokChoices): TiktokInHand {
  return { ...choices, commercialOn: choices.yourBrand || choices.brandedContent }
}

/** The first thing that keeps these choices from being saved. */
export function tiktokProblem(
  inHand: TiktokInHand,
  creator: TiktokCreator,
  seconds: number | null,
  approving: boolean,
): string | null {
  const untick = t('To post without TikTok, untick it in Channels and times.')
  if (creator.kind === 'loading') return t('Asking TikTok about this account.')
  if (creator.kind === 'blocked') return `${creator.text} ${untick}`
  const text = creator.kind === 'ready' && tiktokTooLong(seconds, creator.info)
  if (text) return t('{text} Redo it shorter. {untick}', { text, untick })
  const { privacy, commercialOn, yourBrand, brandedContent } = inHand
  if (!privacy)
    return approving
      ? t('Pick who can see it on TikTok to approve.')
      : t('Pick who can see it on TikTok to save.')
  if (commercialOn && !yourBrand && !brandedContent) return t('Choose Your brand or Branded content.')
  if (brandedContent && privacy === 'SELF_ONLY')
    return t("Branded content can't be private. Pick another audience first.")
  return null
}

export function lengthLabel(seconds: number): string {
  const whole = Math.round(seconds)
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`
}

function tiktokTooLong(seconds: number | null, { maxVideoSeconds }: TiktokCreatorInfo): string | null {
  if (seconds === null || Math.round(seconds) <= maxVideoSeconds) return null
  return t(
    'This video is {lengthLabel} long, and TikTok lets this account post videos of up to {lengthLabel2}.',
    { lengthLabel: lengthLabel(seconds), lengthLabel2: lengthLabel(maxVideoSeconds) },
  )
}
