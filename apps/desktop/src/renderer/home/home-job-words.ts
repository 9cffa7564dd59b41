import { t, tn } from '@vellora/records/core/words.ts'
import { CLIP_KIND_NAMES, CLIP_PLATFORM_NAMES } from '@vellora/records/footage/clip/clip.ts'
import { clipSlotLabel, type HomeJob } from '@vellora/records/home/home-cards.ts'
import { waitsForFreeSlot } from '@vellora/records/post-sheet/changes/clip-slot.ts'
import { homeSlotLabel } from '@vellora/records/posts/slot-label.ts'
import type { Tone } from '../kit/display/tone.ts'
import type { HomeCardRecord } from '../logic/home.ts'
import { isolated } from '../logic/members.ts'

type JobWords = { readonly name: string; readonly why: string; readonly tone: Tone }

export function homeJobWords(): Readonly<Record<HomeJob, JobWords>> {
  return {
    approve: { name: t('Approve', { sense: 'label' }), why: t('Made and checked.'), tone: 'approval' },
    needs_fix: { name: t('Needs a fix'), why: t('The Checks found something.'), tone: 'approval' },
    pick_up: { name: t('Pick up'), why: t('Nobody is making it yet.'), tone: 'unclaimed' },
    fix: { name: t('Fix'), why: t('It did not go out.'), tone: 'failed' },
    continue: { name: t('Continue'), why: t('You are making it by hand.'), tone: 'creating' },
    making: { name: t('Making'), why: t('It comes back for approval.'), tone: 'creating' },
    on_hold: { name: t('On hold'), why: t('Its making waits.'), tone: 'waiting' },
  }
}

export function isTakeOver({ job, post }: HomeCardRecord): boolean {
  return job === 'pick_up' && post.state !== 'unclaimed'
}

/** The card's time. A Clip Post gets one only when it is approved: none is known while it is made, or if that failed. */
export function cardTimeLine(
  { job, post, goesOutAt }: HomeCardRecord,
  now: number,
  timeZone: string,
): string | undefined {
  if (job === 'approve' && post.clip) return clipSlotLabel(post.clipAt, now, timeZone)
  return waitsForFreeSlot(post) && !post.clipAt ? undefined : homeSlotLabel(goesOutAt, now, timeZone)
}

export function clipLine({ job, post: { clip } }: HomeCardRecord): string | undefined {
  if (job !== 'approve' || !clip) return undefined
  const by = t('By {creator} on {platform}', {
    creator: isolated(clip.creator),
    platform: CLIP_PLATFORM_NAMES[clip.platform],
  })
  // By itself, "Fail" would look like the Post's state.
  return `${t('{kind} clip', { kind: t(CLIP_KIND_NAMES[clip.kind]) })} · ${by}`
}

/** What Vellora put right before it asked for approval. */
export function fixedLine({ job, post }: HomeCardRecord): string | undefined {
  const count = post.fixFacts?.repairs?.filter(({ outcome }) => outcome === 'fixed').length
  if (job !== 'approve' || !count) return undefined
  return tn(count, 'Vellora fixed {count} thing by itself.', 'Vellora fixed {count} things by itself.')
}
