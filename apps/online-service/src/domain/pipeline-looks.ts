import { DEFAULT_RULES_LOOK, type RulesLook } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import { DEFAULT_TEXT_STYLE, type TextStyle } from '@vellora/records/text-style/text-style.ts'
import { json, type RowOf, type Store, table } from '../base/database.ts'

/** What a Pipeline's Posts keep to and how they look; one that nobody changed has no row. */
const pipelineLooks = table('pipelineLooks', {
  pipelineId: 'text',
  rulesLook: json<RulesLook>(),
  textStyle: json<TextStyle>(),
})
type Looks = Omit<RowOf<typeof pipelineLooks>, 'pipelineId'>

export const LOOK_TABLES = `
  CREATE TABLE pipelineLooks (
    pipelineId TEXT PRIMARY KEY REFERENCES pipelines (id) ON DELETE CASCADE,
    rulesLook TEXT NOT NULL,
    textStyle TEXT NOT NULL
  ) STRICT;
`

export function looksOf(store: Store, pipelineId: string): Looks {
  const { rulesLook = DEFAULT_RULES_LOOK, textStyle = DEFAULT_TEXT_STYLE } =
    store.find(pipelineLooks, { pipelineId }) ?? {}
  return { rulesLook, textStyle }
}

export function saveLooks(store: Store, pipelineId: string, change: Partial<Looks>): void {
  const looks = { ...looksOf(store, pipelineId), ...change }
  store.remove(pipelineLooks, { pipelineId })
  store.insert(pipelineLooks, { pipelineId, ...looks })
}
