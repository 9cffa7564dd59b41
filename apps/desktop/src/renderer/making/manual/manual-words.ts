import { platformName } from '@vellora/records/channels/channel.ts'
import { clockInZone } from '@vellora/records/core/calendar-days.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { t, tn, wordsLanguage, wordsLocale } from '@vellora/records/core/words.ts'
import type { ManualStepView } from '@vellora/records/making/manual/manual-making.ts'
import type { ManualFinishCard, ManualSession } from '@vellora/records/making/manual/manual-making-state.ts'
import { ALL_DISCONNECTED } from '@vellora/records/post-sheet/changes/approval-rules.ts'
import { picturesWords } from '@vellora/records/posts/pipeline-format.ts'
import { localTimeZone } from '../../logic/dates.ts'
import { timesTogether } from '../../logic/posts/goes-out-words.ts'

/** The last step, which is no step of the Recipe. */
export const finishStep = { id: 'finish', name: 'Finish and schedule', tool: 'Vellora' } as const

/** The line about what a step wrote. Its names and sizes stay as they are. */
export function fileLine(english: string): string {
  const pictures = Number(/^(\d+) pictures?$/.exec(english)?.[1])
  if (pictures > 0) return picturesWords(pictures)
  const [, folder = '', files] = /^(.+ · )(\d+) files?$/.exec(english) ?? []
  if (files) return folder + tn(Number(files), '{count} file', '{count} files', { count: Number(files) })
  const line = english
    .split('. ')
    .map(part => t(part))
    .join('. ')
  // A video's own name comes first, and would give the line its direction.
  if (!line.startsWith('\u2068')) return line
  return (wordsLanguage() === 'he' ? '\u200F' : '\u200E') + line
}

/** Where the step at the front stands; `undefined` is the finish. */
export function stepStateWords(step: ManualStepView | undefined, isWorking: boolean): string {
  if (!step) return t('ready to schedule')
  if (isWorking) return t('being made')
  switch (step.state) {
    case 'judge':
      return t('waiting for your OK')
    case 'making':
      return t('being made')
    case 'failed':
      return step.stopped ? t('stopped') : t('did not finish')
    case 'waiting':
      return t('waiting for you to make it')
    case 'oked':
    case 'later':
      return t('comes next')
  }
}

export function checksFailed(
  { cards }: Pick<ManualSession, 'cards'>,
  { id }: { readonly id: string },
): boolean {
  return ownValue(cards, id)?.checks?.passed === false
}

/** It can be scheduled all the same: a Channel may be connected again by its time. */
export function unreachedWords({ words, channels }: ManualFinishCard): string | undefined {
  return words.length > 0 && channels.length === 0 ? t(ALL_DISCONNECTED) : undefined
}

/** When and where a Post goes out that was just scheduled. */
export function scheduledWords({ goesOutAt, finish }: Pick<ManualSession, 'goesOutAt' | 'finish'>): string {
  const unreached = finish && unreachedWords(finish)
  if (unreached) return unreached
  const named = (finish?.channels ?? []).map(({ platform, at }) => ({ label: platformName(platform), at }))
  // However many accounts the Page has there.
  const places = [...new Map(named.map(place => [`${place.label} ${place.at}`, place])).values()]
  const { at, others } = timesTogether(places, goesOutAt, Date.now(), localTimeZone())
  const together = places.filter(place => Date.parse(place.at) === Date.parse(at)).map(({ label }) => label)
  const first = joinedWithAnd(together)
  const platforms = others === '' ? first : t('{first}; {others}', { first, others })
  const values = { inASentence: inASentence(at), platforms }
  return places.length === 0
    ? t('It publishes {inASentence}. No separate approval: finishing a Manual Post schedules it.', values)
    : t(
        'It publishes {inASentence} on {platforms}. No separate approval: finishing a Manual Post schedules it.',
        values,
      )
}

/** When the Post goes out, as it stands in a sentence. */
export function inASentence(at: string): string {
  const timeZone = localTimeZone()
  return t('on {weekday} at {time}', {
    weekday: new Date(at).toLocaleDateString(wordsLocale(), {
      weekday: 'long',
      day: 'numeric',
      month: 'long',
      timeZone,
    }),
    time: clockInZone(at, timeZone).time,
  })
}

/** Of somebody who was removed from the Page, or left it, while the Post was open. */
export function removedWords(pageName: string): string {
  return t('You are no longer a Member of {pageName}, so this Post is not yours to make any more.', {
    pageName,
  })
}
