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

/** How a Pipeline's Posts go out on the platforms, where nobody chose otherwise for a Post. */
export type PlatformRules = Omit<RulesLook, 'rules' | 'look'>

export const LOOK_TABLES = `
  CREATE TABLE pipelineLooks (
    pipelineId TEXT PRIMARY KEY REFERENCES pipelines (id) ON DELETE CASCADE,
    rulesLook TEXT NOT NULL,
    textStyle TEXT NOT NULL
  ) STRICT;
`

/** What was approved earlier goes out as its Pipeline says at this moment. */
export const APPROVED_PLATFORM_RULES = `
  UPDATE posts SET platformRules = coalesce(
    (SELECT json_remove(rulesLook, '$.rules', '$.look') FROM pipelineLooks WHERE pipelineId = posts.pipelineId),
    '{"aiMadeLabel":true,"tiktokPrivacy":"PUBLIC_TO_EVERYONE","youtubePrivacy":"public","youtubeMadeForKids":false,"addMusic":true,"instagramTrialReels":false}'
  ) WHERE state IN ('scheduled', 'publishing') OR (state = 'failed' AND failure = 'null');
`

export function looksOf(store: Store, pipelineId: string): Looks {
  const { rulesLook = DEFAULT_RULES_LOOK, textStyle = DEFAULT_TEXT_STYLE } =
    store.find(pipelineLooks, { pipelineId }) ?? {}
  return { rulesLook, textStyle }
}

export function platformRulesOf(store: Store, pipelineId: string): PlatformRules {
  const { rules: _, look: __, ...onPlatforms } = looksOf(store, pipelineId).rulesLook
  return onPlatforms
}

export function saveLooks(store: Store, pipelineId: string, change: Partial<Looks>): void {
  const looks = { ...looksOf(store, pipelineId), ...change }
  store.remove(pipelineLooks, { pipelineId })
  store.insert(pipelineLooks, { pipelineId, ...looks })
}
