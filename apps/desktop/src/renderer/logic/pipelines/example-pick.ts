import { t } from '@vellora/records/core/words.ts'
import { examplesForFormat } from '@vellora/records/planning/example-formats.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { LinkedFilesCount } from './linked-assets.ts'

export type ExamplePick =
  | {
      readonly sure: true
      readonly example: ExampleId
      readonly reason: string
      /** What spoke for it, the goal first; nothing for a Format's only Example. */
      readonly fits?: 'goal' | 'files'
    }
  | { readonly sure: false; readonly examples: readonly ExampleId[] }

/** The words of a goal that point to an Example, and the kinds of linked files that it works with. */
type Signs = { readonly goal: RegExp; readonly files?: readonly (keyof LinkedFilesCount)[] }

const SIGNS: Readonly<Partial<Record<ExampleId, Signs>>> = {
  storybook: { goal: /\b(stor(y|ies)|tales?|bedtime)\b|סיפור/i },
  lyric_motion: { goal: /\b(lyrics?|songs?)\b|שיר/i, files: ['audio', 'lyrics'] },
  motion_promo: { goal: /\b(promos?|products?|offers?|ads?)\b|מוצר|מבצע|פרסומת/i },
  kinetic: { goal: /\b(kinetic|typography|slogans?)\b|טיפוגרפי|סיסמ/i },
  talking: { goal: /\b(talk(s|ing)?|interviews?|podcasts?)\b|ראיון|פודקאסט/i, files: ['videos'] },
  footage_line: { goal: /\b(footage|b-roll|my videos)\b|צילומי/i, files: ['videos'] },
  quote_picture: { goal: /\b(quotes?|sayings?)\b|ציטוט/i },
  swipe_pictures: { goal: /\b(swipe|carousels?|tips|steps)\b|קרוסל|טיפים/i },
}

const GOAL_BONUS = 2
const SURE_FROM = 2

/** The Example that a new Pipeline starts from, or those to ask about. */
export function exampleForFormat(format: PipelineFormat, goal: string, files: LinkedFilesCount): ExamplePick {
  const examples = examplesForFormat(format)
  const [best, second] = examples
    .map(example => scored(example, goal, files))
    .sort((one, other) => other.score - one.score)
  if (best && !second)
    return { sure: true, example: best.example, reason: t('It is the one Example for this Format.') }
  if (best && second && best.score >= SURE_FROM && best.score > second.score) {
    const { example, fitsGoal, fitting } = best
    if (!fitsGoal) return { sure: true, example, fits: 'files', reason: t('It fits the linked files.') }
    const reason =
      fitting > 0
        ? t('It fits the linked files and the goal “{goal}”.', { goal })
        : t('It fits the goal “{goal}”.', { goal })
    return { sure: true, example, fits: 'goal', reason }
  }
  const tied = examples.filter(example => scored(example, goal, files).score === best?.score)
  return { sure: false, examples: tied.length > 1 ? tied : examples }
}

function scored(example: ExampleId, goal: string, files: LinkedFilesCount) {
  const signs = SIGNS[example]
  const fitsGoal = signs?.goal.test(goal) ?? false
  const fitting = signs?.files?.filter(kind => files[kind] > 0).length ?? 0
  return { example, fitsGoal, fitting, score: fitting + (fitsGoal ? GOAL_BONUS : 0) }
}
