import { type Calendar, readCalendar } from '@vellora/records/calendar/calendar.ts'
import {
  MOVE_INTO_THE_PAST,
  type PostMove,
  type PostTiming,
  postMoveRefusalText,
  readPostMoveRefused,
  readPostTiming,
} from '@vellora/records/calendar/calendar-drag.ts'
import { fieldsOf, isRecord } from '@vellora/records/core/parsed.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls, POST_GONE, refusalSentence } from '../session/online-calls.ts'
import { mayReadLater, unreadableAs } from '../session/unreadable-answer.ts'
import type { MoveBody } from './window-calls.ts'

export type CalendarSource = {
  readonly read: (from: string, until: string) => Promise<Calendar>
  /** Returns the times that the Post had before. */
  readonly move: (pageId: string, postId: string, move: PostMove) => Promise<PostTiming>
}

export function onlineCalendar(deps: SourceDependencies): CalendarSource {
  const online = onlineCalls(deps)
  return {
    read: (from, until) =>
      online.read(
        {
          method: 'GET',
          path: `/calendar?${new URLSearchParams({ from, until })}`,
          what: 'read the Calendar',
          forbidden: 'Vellora may not read the Calendar',
        },
        readCalendar,
        mayReadLater('the Calendar'),
      ),
    move: (pageId, postId, move) =>
      online.read(
        {
          method: 'POST',
          path: `/pages/${pageId}/posts/${postId}/move`,
          json: bodyOf(move),
          what: 'move the Post',
          forbidden: 'Only an Editor or a Manager of the Page can move its Posts',
          refusals: {
            400: pastWords,
            '404 not_found': POST_GONE,
            409: refusalSentence(readPostMoveRefused, ({ state }) => postMoveRefusalText('state', state)),
          },
        },
        body => readPostTiming(fieldsOf(body).before),
        (problem, body) =>
          unreadableAs(
            'The online service moved the Post but sent something that is not the times it had: {problem}',
            !isRecord(body),
          )(problem),
      ),
  }
}

function bodyOf(move: PostMove): MoveBody {
  if (move.kind === 'restore') return { restore: move.timing }
  return { at: move.at, ...(move.platform && { platform: move.platform }) }
}

function pastWords(body: unknown): string | undefined {
  const { problems } = fieldsOf(body)
  return Array.isArray(problems) && problems.includes(MOVE_INTO_THE_PAST) ? MOVE_INTO_THE_PAST : undefined
}
