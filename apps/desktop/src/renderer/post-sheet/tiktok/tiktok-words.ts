/*
 * Turns TikTok choices into words and ticks for the form and the summary. Both go through
 * `interactionsOf`, so a choice the account forbids is unticked in the one and left out of the
 * other.
 */
import { t } from '@vellora/records/core/words.ts'
import { TIKTOK_PRIVACY_NAMES } from '@vellora/records/posts/tiktok-choices.ts'
import { appliedPrivacy, type TiktokCreator, type TiktokInHand } from '../../logic/posts/tiktok.ts'

export const COMMERCIAL_KINDS = [
  { key: 'yourBrand', label: 'Your brand' },
  { key: 'brandedContent', label: 'Branded content' },
] as const

const INTERACTIONS = [
  { key: 'allowComment', forbiddenBy: 'commentDisabled', label: 'Comment' },
  { key: 'allowDuet', forbiddenBy: 'duetDisabled', label: 'Duet' },
  { key: 'allowStitch', forbiddenBy: 'stitchDisabled', label: 'Stitch' },
] as const

/** Pictures have no Duet or Stitch. `off`: the account has it turned off. */
export function interactionsOf(inHand: TiktokInHand, creator: TiktokCreator, isPictures: boolean) {
  return INTERACTIONS.filter(({ key }) => !isPictures || key === 'allowComment').map(
    ({ key, forbiddenBy, label }) => {
      // Until the account has answered, nothing counts as forbidden. With `allowDuet` true and
      // `duetDisabled` true this gives `off` true and `on` false, while the choice in hand stays
      // true.
      const off = creator.kind === 'ready' && creator.info[forbiddenBy]
      return { key, label: t(label), off, on: inHand[key] && !off }
    },
  )
}

/**
 * The order is privacy, interactions, commercial kinds. Privacy always gives a pill, so the list
 * is not empty even when nothing is picked.
 */
export function summaryPills(
  inHand: TiktokInHand,
  creator: TiktokCreator,
  isPictures: boolean,
): readonly string[] {
  const privacy = appliedPrivacy(inHand.privacy, creator)
  return [
    privacy ? t(TIKTOK_PRIVACY_NAMES[privacy]) : t('Not picked yet'),
    ...interactionsOf(inHand, creator, isPictures).flatMap(({ on, label }) => (on ? label : [])),
    ...COMMERCIAL_KINDS.flatMap(({ key, label }) => (inHand[key] ? t(label) : [])),
  ]
}
