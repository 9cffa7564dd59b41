import { rename } from 'node:fs/promises'
import { testLibrary } from '@vellora/online-service/fixtures/test-library.ts'
import { expect, test, vi } from 'vitest'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { createLibraryCache } from './library-cache.ts'
import { onlineLibrarySource } from './library-source.ts'

vi.mock('node:fs/promises', async original => {
  const files = await original<typeof import('node:fs/promises')>()
  return { ...files, rename: vi.fn(files.rename) }
})
vi.mock('node:timers/promises', async original => ({
  ...(await original<typeof import('node:timers/promises')>()),
  setTimeout: vi.fn(async () => {}),
}))

test('a copy that another program holds is put in its place later, without a second download', async () => {
  const library = await testLibrary()
  library.asset(library.brandId, 'logo.png', 'image')
  const fetched = vi.fn(globalThis.fetch)
  const cache = createLibraryCache({
    root: library.root,
    source: onlineLibrarySource(signedInAt(library.address, library.token)),
    fetch: fetched,
    allowLoopback: library.address,
  })
  const busy = Object.assign(new Error('busy'), { code: 'EBUSY' })
  for (let turn = 0; turn < 17; turn += 1) vi.mocked(rename).mockRejectedValueOnce(busy)
  await expect(cache.prepare(library.pageId, [])).rejects.toMatchObject({
    retryable: true,
    message: expect.stringContaining('could not move logo.png into place'),
  })
  expect((await cache.prepare(library.pageId, [])).assets).toHaveLength(1)
  expect(fetched).toHaveBeenCalledTimes(1)
})
