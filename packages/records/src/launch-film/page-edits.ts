import { closedObject, textField } from '../recipes/answer-fields.ts'
import type { StepSchema } from '../recipes/answer-schema.ts'
import { launchFilmDataSchema } from './film-data.ts'

/** `find` must stand in the page exactly once. */
export type PageEdit = { readonly find: string; readonly replace: string }

/** Applies the edits in turn. `missed` holds the start of each `find` that was not there exactly once. */
export function applyPageEdits(
  page: string,
  edits: readonly PageEdit[],
): { readonly html: string; readonly missed: readonly string[] } {
  let html = page
  const missed: string[] = []
  for (const { find, replace } of edits) {
    const at = html.indexOf(find)
    if (find === '' || at < 0 || html.includes(find, at + 1)) missed.push(find.slice(0, 80))
    else html = html.slice(0, at) + replace + html.slice(at + find.length)
  }
  return { html, missed }
}

/** The form of the AI's fix of a page. Only a page with the runtime has film data to change. */
export function launchFilmFixSchema(runtime: boolean): StepSchema {
  const edit = closedObject({
    find: textField(1, 20_000),
    replace: { type: 'string', maxLength: 200_000 },
  })
  const fields = {
    edits: { type: 'array', items: edit, maxItems: 60 },
    html: textField(1, 2_000_000),
    ...(runtime && { film: launchFilmDataSchema() }),
    notes: { type: 'string', maxLength: 600 },
  }
  return closedObject(fields, ['html', 'film', 'notes'])
}
