import { dayInZone, shortDay } from '@vellora/records/core/calendar-days.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import type { Lesson } from '@vellora/records/lessons/lessons.ts'
import type { Idea } from '@vellora/records/pipelines/pipeline-ideas.ts'
import {
  type PipelineSuggestion,
  POST_LINE,
  RECENT_POSTS,
} from '@vellora/records/pipelines/pipeline-suggestion.ts'
import { type PipelineFormat, testPostName } from '@vellora/records/posts/pipeline-format.ts'

export type SuggestionWords = {
  readonly tone: 'ready' | 'low'
  readonly title: string
  readonly text: string
  readonly act: string
  readonly other: string
  readonly chip: string
}

export function suggestionWords(suggestion: PipelineSuggestion): SuggestionWords {
  if (suggestion.kind === 'autopilot') {
    return {
      tone: 'ready',
      title: t('Ready for Autopilot?'),
      text: t('{count} of its last 10 Posts needed nothing from you.', { count: suggestion.neededNothing }),
      act: t('Switch to Autopilot'),
      other: t('Not now'),
      chip: t('Ready for Autopilot'),
    }
  }
  const { neededYou: count, mostFor } = suggestion
  return {
    tone: 'low',
    title: t('This Pipeline keeps needing you'),
    text:
      mostFor === null
        ? t('{count} of its last 10 Posts did.', { count })
        : t('{count} of its last 10 Posts did. Most often: {why}.', { count, why: t(POST_LINE[mostFor]) }),
    act: t('Fix it with the agent'),
    other: t('See the {count} Posts', { count: RECENT_POSTS }),
    chip: t('Keeps needing you'),
  }
}

export function ideaListWords(ideas: readonly Idea[]) {
  return {
    title: t('Idea list'),
    count: t('{length} waiting', { length: ideas.length }),
    lead: t(
      "The agent takes the next Post's idea from here first. When it is empty, it comes up with one from the goal and rules, and from how the Pipeline's best and worst Posts did.",
    ),
    takesNone: t('Its Posts are about what is said in their clips, so they take no ideas.'),
    rows: ideas.map(({ id, text, addedBy }, place) => ({
      id,
      text,
      addedByLine: addedBy === null ? null : t('added by {addedBy}', { addedBy }),
      next: place === 0,
      removeLabel: t('Remove the idea: {text}', { text }),
      reorderLabel: t('Move the idea: {text}', { text }),
    })),
    upNext: { label: t('Up next'), tip: t('The next Post takes this idea.') },
    grip: { tip: t('Drag to reorder'), hint: t('Press the up or down arrow to move this idea.') },
    empty: t(
      'No ideas yet. The agent comes up with one from the goal and rules, and from how the best and worst Posts did.',
    ),
    placeholder: t('Add an idea…'),
  }
}

export function lessonSourceWords(
  { at, origin, whose }: Pick<Lesson, 'at' | 'origin' | 'whose'>,
  format: PipelineFormat,
  timeZone: string,
): string {
  const day = shortDay(dayInZone(at, timeZone))
  const isFix = origin === 'build_fix' || origin === 'live_fix'
  if (isFix && whose === 'member') return t('You reworded what Vellora fixed, {day}', { day })
  switch (origin) {
    case 'build_fix':
      return t('Vellora fixed this on the {name}, {day}', { name: testPostName(format), day })
    case 'live_fix':
      return t('Vellora fixed this on a Post, {day}', { day })
    case 'worth_knowing':
      return t('You kept a note, {day}', { day })
    case 'added':
      return t('You added this, {day}', { day })
    case 'asked':
      return t('You asked, {day}', { day })
  }
}

export const ideaRemovedWords = (text: string) => t('Removed the idea: {text}', { text })
export const ideaBackWords = () => t('The idea is back on the list.')
export const lessonOffWords = (count = 1) =>
  tn(
    count,
    'Lesson removed. New Posts are made without it.',
    '{count} Lessons removed. New Posts are made without them.',
  )
export const lessonBackWords = (count = 1) =>
  tn(count, 'The Lesson is back.', 'The {count} Lessons are back.')

/** `place` counts from 0. */
export function ideaMovedWords(place: number, count: number): string {
  return t('Moved to place {place} of {count}.', { place: place + 1, count })
}
