import { readdir } from 'node:fs/promises'
import { sightDistance } from '@vellora/records/timings/shots/footage-moments.ts'
import { expect, onTestFinished, test } from 'vitest'
import { pictureModel } from '../../../testing/stand-ins/engines/tiny-models.ts'
import { pinOf, startFileSite } from '../../../testing/stand-ins/file-site.ts'
import { FOOTAGE_SEER_MODEL_FILE } from '../../first-use/script-kits.ts'
import { listenToSteps } from '../../runner/fixtures/test-engines.ts'
import { ffmpeg, mediaFolder, signal } from '../../runner/fixtures/test-media.ts'
import { seeFootage } from './footage-seer.ts'

/** The real seer, with the tiny model that is to be had at `url`. */
function seerFetchingFrom(url: string): string {
  const kit = { id: 'tiny', version: '1', files: [pinOf(pictureModel(), url, FOOTAGE_SEER_MODEL_FILE)] }
  return `import { runFootageSeer } from ${JSON.stringify(new URL('see-footage.ts', import.meta.url))}
    await runFootageSeer(process.argv.slice(2), ${JSON.stringify(kit)})`
}

/** A second of red, then one of blue. */
async function footageSeenBy(script: string) {
  const media = await mediaFolder()
  await media.write('seer.mjs', script)
  const footage = await media.make(
    'work/clip.mp4',
    "color=red:size=64x32:duration=2,drawbox=c=blue:t=fill:enable='gte(t,1)'",
  )
  const job = { seer: media.path('seer.mjs'), ffmpeg, footage, work: media.path('work'), signal }
  try {
    return await seeFootage({ ...job, models: media.path('models') })
  } finally {
    expect(await readdir(job.work)).toEqual(['clip.mp4'])
  }
}

test('the seer fetches its model and gives a sight of length 1 for every half second', async () => {
  const { status } = listenToSteps()
  const site = await startFileSite(pictureModel())
  onTestFinished(site.stop)
  const sights = await footageSeenBy(seerFetchingFrom(site.url))
  const far = expect.toSatisfy((distance: number) => distance > 0.5)
  expect(sights.map(sight => sightDistance(sight, sights[0]))).toEqual([
    expect.closeTo(0),
    expect.closeTo(0),
    far,
    far,
  ])
  expect(status.at(-1)).toBeNull()
})

test('a seer whose model cannot be fetched says so', async () => {
  const { url, stop } = await startFileSite(pictureModel())
  await stop()
  await expect(footageSeenBy(seerFetchingFrom(url))).rejects.toThrow(
    'Vellora could not get the footage seer: this computer could not reach the site',
  )
})

test.each([
  ['process.exitCode = 2', 'Vellora stopped looking at the footage before it was done.'],
  [
    `(await import('fs')).writeFileSync(process.argv[5], '{"sights":[["x"]]}')`,
    'The footage seer wrote no sights.',
  ],
])('a seer that does %s fails and leaves nothing behind', async (script, sentence) => {
  await expect(footageSeenBy(script)).rejects.toThrow(sentence)
})
