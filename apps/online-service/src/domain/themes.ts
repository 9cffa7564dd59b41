import { table } from '../base/database.ts'
import type { Service } from '../base/service-context.ts'
import { looksOf } from './pipeline-looks.ts'
import { latestVersion, type Post } from './posts/posts.ts'

const postThemes = table('postThemes', {
  postId: 'text',
  pipelineId: 'text',
  theme: 'text',
  /** Counts the Pipeline's Posts that took a theme. */
  turn: 'number',
})

export const THEME_TABLES = `
  CREATE TABLE postThemes (
    postId TEXT PRIMARY KEY REFERENCES posts (id) ON DELETE CASCADE,
    pipelineId TEXT NOT NULL,
    theme TEXT NOT NULL,
    turn INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX themesOfPipeline ON postThemes (pipelineId, turn);
`

/**
 * The theme whose turn it is when a Post is made: the one that has rested longest. The Post keeps it, unless the theme
 * is taken off the list before there is a Version.
 */
export function takeTheme(
  { store }: Pick<Service, 'store'>,
  { id: postId, pipelineId }: Post,
): string | undefined {
  const { themes } = looksOf(store, pipelineId).rulesLook.rules
  const own = store.find(postThemes, { postId })?.theme
  if (latestVersion(store, postId) || (own !== undefined && themes.includes(own))) return own
  const past = store.list(postThemes, { pipelineId }, 'turn').filter(taken => taken.postId !== postId)
  const theme = longestRested(
    themes,
    past.map(taken => taken.theme),
  )
  store.remove(postThemes, { postId })
  if (theme !== undefined) {
    store.insert(postThemes, { postId, pipelineId, theme, turn: (past.at(-1)?.turn ?? 0) + 1 })
  }
  return theme
}

function longestRested(themes: readonly string[], past: readonly string[]): string | undefined {
  return themes.toSorted((one, other) => past.lastIndexOf(one) - past.lastIndexOf(other))[0]
}
