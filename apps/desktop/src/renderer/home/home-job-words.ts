import { POST_STATE_NAMES } from '@vellora/records/calendar/calendar.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { CLIP_KIND_NAMES, CLIP_PLATFORM_NAMES } from '@vellora/records/footage/clip/clip.ts'
import { clipSlotLabel, type HomeJob } from '@vellora/records/home/home-cards.ts'
import { homeStuck } from '@vellora/records/home/home-fix-facts.ts'
import { HELD_BACK_STRIP_TITLE, HELD_BACK_TITLE } from '@vellora/records/making/autopilot-words.ts'
import { makingStoppedLine } from '@vellora/records/making/stop-reason.ts'
import { isMakerAway } from '@vellora/records/making/take-over.ts'
import { makingOutlookLine } from '@vellora/records/posts/making-outlook.ts'
import { homeSlotLabel } from '@vellora/records/posts/slot-label.ts'
import type { Tone } from '../kit/display/tone.ts'
import { type HomeCardRecord, storyExpiryWords } from '../logic/home.ts'
import { isolated } from '../logic/members.ts'
import { stepWhyLine } from '../logic/posts/post-retries.ts'

type JobWords = { readonly name: string; readonly why: string; readonly tone: Tone }

/** `title` is the whole text, when the line is only its start. */
export type WhyLine = { readonly line: string; readonly title?: string }

export function homeJobWords(): Readonly<Record<HomeJob, JobWords>> {
  return {
    approve: { name: t('Approve'), why: t('Made and checked.'), tone: 'approval' },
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

/** The card's time. A Clip Post gets its own only when it is approved. */
export function cardTimeLine(
  { job, post, goesOutAt }: HomeCardRecord,
  now: number,
  timeZone: string,
): string {
  return job === 'approve' && post.clip
    ? clipSlotLabel(post.clipAt, now, timeZone)
    : homeSlotLabel(goesOutAt, now, timeZone)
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

/** Why the card is on Home. `waitEnds` and `isNotBegun` are known while this Computer makes the Post. */
export function whyLine(
  card: HomeCardRecord,
  now: number,
  timeZone: string,
  {
    waitEnds,
    isNotBegun = false,
  }: { readonly waitEnds?: string | undefined; readonly isNotBegun?: boolean } = {},
): WhyLine {
  const { job, post, missed } = card
  const stateName = t(POST_STATE_NAMES[post.state])
  const outlook = post.outlook && makingOutlookLine(post.outlook)
  if (job === 'on_hold' && outlook) return { line: outlook }
  if (post.asksOk) {
    return {
      line: job === 'continue' ? t('The new version needs your OK.') : t("It waits for its Maker's OK."),
    }
  }
  const stuck = job === 'needs_fix' && homeStuck(post.state, post.fixFacts)
  if (stuck) return { line: stuck.title, title: [stuck.line, stuck.note].filter(Boolean).join(' ') }
  if (job === 'on_hold')
    return waitEnds ? { line: waitEnds, title: `${stateName}. ${waitEnds}` } : { line: stateName }
  if (job === 'approve' && !missed && post.heldBack) {
    const short = t(post.heldBack.short)
    return { line: `${t(HELD_BACK_TITLE)}. ${short}`, title: `${t(HELD_BACK_STRIP_TITLE)} ${short}` }
  }
  const expiry = job === 'approve' && storyExpiryWords(post.expiresAt, now, timeZone)
  if (expiry) return { line: expiry }
  if (post.maker && isMakerAway(post.maker) && (job === 'making' || (job === 'pick_up' && post.maker.you))) {
    return {
      line: post.maker.you
        ? t('Your other computer has it, and is off.')
        : t("Not made now: {maker}'s computer is off.", { maker: isolated(`@${post.maker.username}`) }),
    }
  }
  if (job === 'making' && post.maker && !post.maker.you) {
    return { line: t('{maker} is making it.', { maker: isolated(`@${post.maker.username}`) }) }
  }
  if (job === 'making' && post.maker?.elsewhere) {
    return {
      line: post.manual
        ? t('You are making it by hand on your other computer.')
        : t('Your other computer is making it.'),
    }
  }
  if (job === 'making' && post.state === 'creating' && post.maker?.you && isNotBegun) {
    return { line: t('It waits for its turn on this computer.') }
  }
  if (missed && job !== 'making') {
    return {
      line: post.wasMissed
        ? t('Its time passed while the online service was away.')
        : t('Its time passed before it was approved.'),
    }
  }
  if (isTakeOver(card) && post.maker) {
    return {
      line: t('{maker} was making it and is offline.', { maker: isolated(`@${post.maker.username}`) }),
    }
  }
  if (job === 'continue' && post.state !== 'creating') return { line: stateName }
  if (job === 'fix' && post.failure) {
    const { step, why, whyHe } = post.failure
    return { line: stepWhyLine(post.failure), title: makingStoppedLine(step, why, whyHe) }
  }
  if (job === 'fix' && post.outcome)
    return { line: t('It went out on {published} of {of} Channels.', post.outcome) }
  return { line: (job === 'making' && outlook) || homeJobWords()[job].why }
}
