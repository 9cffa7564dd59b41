import type { PanelProps } from '../builder.ts'
import { TabStack } from '../TabPieces.tsx'
import { IdeaListView } from './IdeaListView.tsx'
import { LinkedAssets } from './LinkedAssets.tsx'

export function IdeasAndAssetsTab({
  builder: { page, head, editable, toast, askLink, onLinkShown },
}: PanelProps) {
  const shared = { pageId: page.id, pipelineId: head.id, editable, onToast: toast }
  return (
    <TabStack>
      <IdeaListView {...shared} page={page} />
      <LinkedAssets {...shared} pipelineName={head.name} askLink={askLink} onLinkShown={onLinkShown} />
    </TabStack>
  )
}
