import { WEEKDAYS_LONG, weekdayOf } from '@vellora/records/core/calendar-days.ts'
import { fieldsOf, isText, type ReadResult, unreadable } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { readTakenIdea, type TakenIdea } from '@vellora/records/pipelines/pipeline-ideas.ts'
import { systemClock } from '../../base/clock.ts'
import type { SourceDependencies } from '../../session/online-asker.ts'
import { onlineCalls } from '../../session/online-calls.ts'
import { mayReadLater } from '../../session/unreadable-answer.ts'
import { MAKES_ITS_POSTS } from '../../session/version-path.ts'
import { askAgain, type Pause } from '../ask-again.ts'
import { type JobLog, logGoesWithout } from '../job-log.ts'

export type IdeaTakerDeps = SourceDependencies & { readonly log: JobLog; readonly pause?: Pause }

/** Takes the Pipeline's next idea for a Post. Without one, the step comes up with its own. */
export function ideaTaker(deps: IdeaTakerDeps) {
  return taker(deps, {
    thing: 'idea',
    read: body => {
      const taken = readTakenIdea(body)
      return taken.ok ? { ok: true, value: taken.value ? dated(taken.value) : undefined } : taken
    },
    without: "The Pipeline's Idea list could not be read, so the Idea step comes up with its own idea",
  })
}

function dated({ text, day }: TakenIdea): string {
  return day ? `${text} (written on ${WEEKDAYS_LONG[weekdayOf(day)]}, ${day})` : text
}

/** A taken idea without its day. */
export function ideaAsWritten(idea: string): string {
  return idea.replace(/ \(written on [^()]*\)$/, '')
}

/** Takes the theme whose turn it is for a Post. */
export function themeTaker(deps: IdeaTakerDeps) {
  return taker(deps, {
    thing: 'theme',
    read: body => {
      const { theme } = fieldsOf(body)
      if (theme === null) return { ok: true, value: undefined }
      return isText(theme) ? { ok: true, value: theme } : unreadable('The answer names no theme.')
    },
    without: "The Pipeline's themes could not be read, so the Post is made without one",
  })
}

type Taking = {
  readonly thing: 'idea' | 'theme'
  readonly read: (body: unknown) => ReadResult<string | undefined>
  /** Said in the log when nothing could be taken. */
  readonly without: string
}

function taker(
  { log, pause = systemClock.wait, ...dependencies }: IdeaTakerDeps,
  { thing, read, without }: Taking,
) {
  const online = onlineCalls(dependencies)
  return async (pageId: string, postId: string, signal: AbortSignal): Promise<string | undefined> => {
    const call = {
      method: 'PUT',
      path: `/pages/${pageId}/posts/${postId}/${thing}`,
      what: sentence("take the Pipeline's next {thing} for this Post", { thing: asSentence(thing) }),
      forbidden: MAKES_ITS_POSTS,
    }
    try {
      return await askAgain(
        () => online.read(call, read, mayReadLater(`the ${thing} of this Post`)),
        pause,
        signal,
      )
    } catch (error) {
      logGoesWithout(log, without, error)
      return undefined
    }
  }
}
