import {
  type ChannelRef,
  platformsNamed,
  publishNowRefusalText,
  skippedForLogin,
} from '@vellora/records/channels/channel-login.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { t } from '@vellora/records/core/words.ts'
import type { SheetFailure } from '@vellora/records/making/making-failure.ts'
import { canRetryStepNow } from '@vellora/records/making/making-failure.ts'
import { whyInLanguage } from '@vellora/records/making/stop-reason.ts'
import { workingFilesAreDue } from '@vellora/records/making/working-files.ts'
import { accessAtLeast, CONNECT_CHANNELS_ACCESS } from '@vellora/records/people/page.ts'
import { retryPublishRefusalText } from '@vellora/records/post-sheet/changes/publish-retry.ts'
import { filesDeleted } from '@vellora/records/post-sheet/failure-actions.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { capAmount } from '@vellora/records/post-sheet/post-sheet-buttons.ts'
import { channelLabel, failedChannels, loginMended } from '@vellora/records/posts/post-channels.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'

export type OutcomeWords = { readonly title: string; readonly text: string }

type RetryWay =
  { readonly kind: 'retry' | 'publish_now' } | { readonly kind: 'refused'; readonly text: string }

const STEP_WHY_MOST = 90

export function retryWay({ state, failure, access, channels: feed, stories = [] }: PostSheet): RetryWay {
  const refused = (text: string): RetryWay => ({ kind: 'refused', text })
  const channels = [...feed, ...stories]
  if (state !== 'failed' && state !== 'publishing')
    return refused(retryPublishRefusalText('not_failed', state))
  if (failure) return refused(retryPublishRefusalText('making_failure', state))
  if (failedChannels(channels).length > 0) return { kind: 'retry' }
  const skipped = channels.filter(skippedForLogin)
  if (skipped.some(loginMended)) return { kind: 'publish_now' }
  if (state === 'publishing') return refused(retryPublishRefusalText('not_failed', state))
  return refused(
    skipped.length > 0
      ? publishNowRefusalText('login_dead', skipped, accessAtLeast(access, CONNECT_CHANNELS_ACCESS))
      : retryPublishRefusalText('nothing_failed', state),
  )
}

export function publishAgainWords(
  pipelineName: string,
  { channels }: Pick<PostSheet, 'channels'>,
  ids: readonly string[],
): OutcomeWords {
  const labels = channels
    .filter(({ channelId }) => ids.includes(channelId))
    .map(channel => channelLabel(channel, channels))
  const kept = t('What already went out is not posted twice.')
  return {
    title: t('Publishing "{pipelineName}" again.', { pipelineName }),
    text:
      labels.length === 0
        ? t('Only the Channels that failed are tried again. {kept}', { kept })
        : t('Only {names} {verb} tried again. {kept}', {
            names: joinedWithAnd(labels),
            verb: labels.length === 1 ? 'is' : 'are',
            kept,
          }),
  }
}

export function postingNowWords(
  pipelineName: string,
  posting: readonly Pick<ChannelRef, 'platform'>[],
): OutcomeWords {
  return {
    title: t('Posting "{pipelineName}" now.', { pipelineName }),
    text: t('It goes out on {platforms}.', {
      platforms: platformsNamed(posting.map(({ platform }) => platform)),
    }),
  }
}

export function failureNote(failure: SheetFailure, now: number): string {
  const { kind, maker, slotCame, remake, tool, creditCap } = failure
  if (maker === 'gone') return t('Its Maker is no longer on this Page, so nobody can make it again.')
  if (slotCame) return t("Its Slot came before it was made, so it can't be made for it any more.")
  const deleted = workingFilesAreDue(failure.at, now) && `${t(filesDeleted)}.`
  switch (kind) {
    case 'step_failed':
      if (deleted) return deleted
      return remake
        ? t('Retry step makes {step} again, and the steps after it.', { step: stepName(remake) })
        : t('Retry step makes only this step again, and the steps that finished are kept.')
    case 'credit_cap': {
      const note = canRetryStepNow(failure, creditCap)
        ? t('The Credit cap is now {capAmount}: press Retry step.', { capAmount: capAmount(tool, creditCap) })
        : t("Raise the Credit cap on the Pipeline's Autonomy and credits tab, then press Retry step.")
      return deleted ? `${note} ${deleted}` : note
    }
    case 'may_have_charged':
      return maker === 'you'
        ? t('Only you can have it ordered again.')
        : t('Only the Maker can order it again.')
  }
}

export function makingAgainWords(
  pipelineName: string,
  failed: string,
  remake: string | undefined,
  orderedAgain: boolean,
): OutcomeWords {
  const title = t('Making "{pipelineName}" again.', { pipelineName })
  const step = stepName(remake ?? failed)
  if (orderedAgain)
    return {
      title,
      text: t('{step} is ordered again, as you said. The steps that finished are kept.', { step }),
    }
  return {
    title,
    text: remake
      ? t('{step} is made again, and the steps after it.', { step })
      : t('Only {step} is made again. The steps that finished are kept.', { step }),
  }
}

export function stepWhyLine(
  { step, why, whyHe }: Pick<SheetFailure, 'step' | 'why' | 'whyHe'>,
  most = STEP_WHY_MOST,
): string {
  const name = stepName(step)
  const text = whyInLanguage(why, whyHe).replace(/\s+/g, ' ').trim()
  const sentence = withClosedQuote(/^.*?[.!?]\u2069?(?= |$)/.exec(text)?.[0] ?? text)
  if (!sentence) return name
  const room = most - name.length - 2
  if (sentence.length <= room) return `${name}: ${sentence}`
  let rest = sentence.slice(0, Math.max(0, room))
  if (!/[ ,;:.!?]/.test(sentence.charAt(rest.length)))
    rest = rest.slice(0, Math.max(0, rest.lastIndexOf(' ')))
  const pause = Math.max(rest.lastIndexOf(','), rest.lastIndexOf(';'))
  if (pause >= room / 2) rest = rest.slice(0, pause)
  // Brackets that would stay open.
  rest = rest.replace(/ \([^)]*$/, '')
  rest = rest.replace(/[ ,;:.!?-]+$/, '')
  return rest ? `${name}: ${withClosedQuote(rest)}.` : name
}

/** What a tool said stands between marks that keep its direction apart; a cut may have taken the second. */
function withClosedQuote(text: string): string {
  return text.lastIndexOf('\u2068') > text.lastIndexOf('\u2069') ? `${text}\u2069` : text
}
