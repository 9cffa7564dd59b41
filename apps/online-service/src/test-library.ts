import { join } from 'node:path'
import type { AssetType } from '@vellora/records/library/library.ts'
import type { PipelineLink } from '@vellora/records/library/library-use.ts'
import { addAsset, addFolder, foldersOf, keepLinks } from './store/library.ts'
import { livePipeline } from './test-pipelines.ts'
import { testService } from './test-service.ts'

/** A Page whose Library a test fills, with a Pipeline, and a folder for copies that goes with the service's. */
export async function testLibrary() {
  const online = await testService()
  const { service } = online
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const { pipeline } = livePipeline(service, pageId)

  return {
    service,
    address: online.address,
    token: noa.token,
    pageId,
    pipelineId: pipeline.id,
    root: join(online.dataFolder, 'copies'),
    passTime: online.passTime,
    brandId: foldersOf(service.store, pageId)[0]?.id ?? '',
    folder: (name: string) => addFolder(service.store, pageId, name).id,
    asset(folderId: string, name: string, type: AssetType, text = name): string {
      const bytes = Buffer.from(text)
      const fileId = service.files.add(bytes, 'application/octet-stream').id
      return addAsset(service, { pageId, folderId, name, type, size: bytes.length, fileId }).id
    },
    link: (linked: readonly PipelineLink[]) => keepLinks(service.store, pipeline.id, linked),
  }
}
