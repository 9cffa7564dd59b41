import { fieldsOf, isNotBlank, recordsIn, typedText } from '@vellora/records/core/parsed.ts'
import type { StoryMemory } from './story-memory.ts'

/**
 * Reads what a Pipeline's past Posts were about out of the online service's answer. Single entries that cannot be
 * read are left out, so that one damaged Post does not hide the others.
 */
export function readPastStories(body: unknown): Pick<StoryMemory, 'briefs' | 'scripts' | 'said'> | undefined {
  const { briefs, scripts, said } = fieldsOf(body)
  if (!Array.isArray(briefs) || !Array.isArray(scripts)) return undefined
  return {
    briefs: recordsIn(briefs).flatMap(({ lane, theme, family, idea }) =>
      isNotBlank(lane) && isNotBlank(theme)
        ? [{ lane, theme, ...(isNotBlank(family) && { family }), ...(isNotBlank(idea) && { idea }) }]
        : [],
    ),
    scripts: recordsIn(scripts).flatMap(({ quote, hook, script, structure, subject }) =>
      isNotBlank(quote)
        ? [
            {
              quote,
              hook: typedText(hook),
              script: typedText(script),
              ...(isNotBlank(structure) && { structure }),
              ...(isNotBlank(subject) && { subject }),
            },
          ]
        : [],
    ),
    // An older online service tells only the quotes.
    said: (Array.isArray(said) ? said : recordsIn(scripts).map(({ quote }) => quote)).filter(isNotBlank),
  }
}
