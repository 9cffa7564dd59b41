import type { PipelineOnPage } from '@vellora/records/pipelines/pipeline-on-page.ts'
import { PageTile } from '../../shared/pictures/PageTile.tsx'

/** The tile of the Page that a Pipeline is on. */
export function PipelinePageTile({ pipeline }: { readonly pipeline: PipelineOnPage }) {
  const { pageId, pageName, pageColour, pageLogo } = pipeline
  return <PageTile name={pageName} colour={pageColour} page={{ id: pageId, logo: pageLogo }} />
}
