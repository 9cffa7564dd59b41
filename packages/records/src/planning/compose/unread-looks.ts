import { fieldsOf, isTextList, jsonText } from '../../core/parsed.ts'
import { LYRIC_ACCENTS } from '../../footage/lyric/lyric-plan.ts'
import { TALKING_RENDER_ACTION } from '../../footage/talking/talking.ts'
import { DEFAULT_TALKING_STYLE, readTalkingStyle } from '../../footage/talking/talking-style.ts'
import type { Step } from '../../recipes/recipe.ts'
import { paletteNames } from '../../steps/own-colours.ts'

/**
 * What an AI wrote of a Recipe's looks that the steps drawing them would not read: the usual look would show. `before` are
 * the steps that it changed.
 */
export function unreadLookProblems(steps: readonly Step[], before: readonly Step[]): readonly string[] {
  return [
    ...steps.flatMap(talkingLookProblems),
    ...steps.flatMap(accentProblems),
    ...paletteProblems(steps, paletteNames(before)),
  ]
}

function talkingLookProblems({ id, settings }: Step): readonly string[] {
  if (settings.action !== TALKING_RENDER_ACTION || settings.style === undefined) return []
  const read = readTalkingStyle(settings.style)
  const unknown = Object.keys(fieldsOf(settings.style)).filter(
    name => !Object.hasOwn(DEFAULT_TALKING_STYLE, name),
  )
  return [
    ...(read.ok ? [] : read.problems),
    ...unknown.map(name => `Its look has no ${jsonText(name)}, so nothing would change.`),
  ].map(problem => `Step "${id}": ${problem}`)
}

/** The words over somebody's footage have one of a few accents. */
function accentProblems(step: Step): readonly string[] {
  if (step.settings.lyricMotion === undefined) return []
  return offeredBy(step, 'accent')
    .filter(name => !Object.hasOwn(LYRIC_ACCENTS, name))
    .map(name => `Step "${step.id}": the accent ${jsonText(name)} is not one that is drawn.`)
}

/** An AI step offers the names of the palettes that a later one draws in. */
function paletteProblems(steps: readonly Step[], own: readonly string[]): readonly string[] {
  const drawn = paletteNames(steps)
  const offered = steps.flatMap(step => [...offeredBy(step, 'look'), ...offeredBy(step, 'palette')])
  if (drawn.length === 0 || offered.length === 0) return []
  return [
    ...offered
      .filter(name => !drawn.includes(name))
      .map(name => `The look ${jsonText(name)} is offered to an AI step, and no step draws it.`),
    ...drawn
      .filter(name => !offered.includes(name) && !own.includes(name))
      .map(name => `The look ${jsonText(name)} is new, and no AI step may choose it.`),
  ]
}

function offeredBy({ settings }: Step, field: string): readonly string[] {
  const { properties } = fieldsOf(settings.schema)
  const names = fieldsOf(fieldsOf(properties)[field]).enum
  return isTextList(names) ? names : []
}
