import { isRecordId } from '@vellora/records/core/record-id.ts'
import type { LessonsSource } from '../../pipelines/lessons-source.ts'
import { LESSONS_CHANNELS } from '../../pipelines/window-calls.ts'
import { argument, OF_PIPELINE } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const WORDS_MOST = 4000

const lessonIdOf = argument(isRecordId, "That is not a Lesson of Vellora's.")
const switchOf = argument(value => typeof value === 'boolean', 'A Lesson is switched on or off.')
const wordsOf = argument(
  (value): value is string => typeof value === 'string' && value.length <= WORDS_MOST,
  'A Lesson is made of words.',
)

export function serveLessons(link: WindowLink, source: LessonsSource | undefined): void {
  link.handleWindowCalls(lessonsHandlers(source))
}

export function lessonsHandlers(source: LessonsSource | undefined): WindowHandlers {
  return handlersOf(LESSONS_CHANNELS, {
    ...passingOnTo(source)({
      read: ['read the Lessons', ...OF_PIPELINE],
      reword: ['reword the Lesson', ...OF_PIPELINE, lessonIdOf, wordsOf, wordsOf],
      remove: ['remove the Lesson', ...OF_PIPELINE, lessonIdOf],
      restore: ['put the Lesson back', ...OF_PIPELINE, lessonIdOf],
      check: ['switch the Lesson', ...OF_PIPELINE, lessonIdOf, switchOf],
    }),
    ...passingOnTo(source, 'add a Lesson')({ add: ['add the Lesson', ...OF_PIPELINE, wordsOf] }),
  })
}
