import { isRecordId } from '@vellora/records/core/record-id.ts'
import type { LessonsSource } from '../../pipelines/lessons-source.ts'
import { LESSONS_CHANNELS } from '../../pipelines/window-calls.ts'
import { argument, pageIdOf, pipelineIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answeringFrom } from '../window-calls/reading.ts'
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
  const online = answeringFrom(source)
  return handlersOf(LESSONS_CHANNELS, {
    read: online('read the Lessons', (lessons, page, pipeline) =>
      lessons.read(pageIdOf(page), pipelineIdOf(pipeline)),
    ),
    add: answeringFrom(source, 'add a Lesson')('add the Lesson', (lessons, page, pipeline, words) =>
      lessons.add(pageIdOf(page), pipelineIdOf(pipeline), wordsOf(words)),
    ),
    reword: online('reword the Lesson', (lessons, page, pipeline, lesson, words) =>
      lessons.reword(pageIdOf(page), pipelineIdOf(pipeline), lessonIdOf(lesson), wordsOf(words)),
    ),
    remove: online('remove the Lesson', (lessons, page, pipeline, lesson) =>
      lessons.remove(pageIdOf(page), pipelineIdOf(pipeline), lessonIdOf(lesson)),
    ),
    restore: online('put the Lesson back', (lessons, page, pipeline, lesson) =>
      lessons.restore(pageIdOf(page), pipelineIdOf(pipeline), lessonIdOf(lesson)),
    ),
    check: online('switch the Lesson', (lessons, page, pipeline, lesson, on) =>
      lessons.check(pageIdOf(page), pipelineIdOf(pipeline), lessonIdOf(lesson), switchOf(on)),
    ),
  })
}
