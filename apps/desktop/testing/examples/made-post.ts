import { execFile } from 'node:child_process'
import { copyFile, mkdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { type PostVersion, postVersions, versionFiles } from '@vellora/online-service/domain/posts/posts.ts'
import { TO_JPEG_COLOURS } from '../../src/programs/video-colours.ts'
import { readJournal } from '../../src/runner/journal-file.ts'
import type { ExamplePipeline } from './set-up.ts'
import type { Studio } from './studio.ts'

/** A Post as it arrived at the online service. */
export type MadePost = {
  readonly postId: string
  readonly version: PostVersion
  /** Paths in the online service's storage, by a name such as "picture-2.jpg" or "video.mp4". */
  readonly files: ReadonlyMap<string, string>
  /** The Checks' own report, in the Post's folder. */
  readonly report: string | undefined
  /** Why it did not pass its Checks at the first try; empty when it did. */
  readonly troubles: readonly string[]
  /** From the pick-up to the hand-in. */
  readonly tookMs: number
}

const VIDEOS = ['video', 'story', 'reel']
const SHEET = { columns: 6, rows: 2, tileWidth: 270 }

/** Picks a new Post of the Pipeline up and makes it. Throws, with the making log, unless it is handed in. */
export async function makeExample(
  studio: Studio,
  example: ExamplePipeline,
  beforePickUp?: (postId: string) => void,
): Promise<MadePost> {
  const postId = studio.plan(example)
  beforePickUp?.(postId)
  const startedAt = performance.now()
  await studio.pickUp(postId)
  const outcome = await studio.make(postId).finally(example.product?.stop)
  const tookMs = performance.now() - startedAt

  const { store, files } = studio.service.inside()
  const version = store.find(postVersions, { postId })
  if (outcome.kind !== 'handed_in' || !version)
    throw new Error([JSON.stringify(outcome), ...studio.log].join('\n'))
  const named = store
    .list(versionFiles, { postId })
    .filter(({ kind }) => kind !== 'frame')
    .map(({ kind, number, fileId }) => {
      const name = kind === 'picture' ? `picture-${number}` : kind
      return [`${name}.${VIDEOS.includes(kind) ? 'mp4' : 'jpg'}`, files.pathOf(fileId)] as const
    })
  const postFolder = join(studio.config.postsFolder, postId)
  const checks = example.recipe.steps.findLast(({ kind }) => kind === 'check')
  const report = checks && join(postFolder, checks.writes)
  return {
    postId,
    version,
    files: new Map(named),
    report,
    troubles: await troublesOf(version, postFolder),
    tookMs,
  }
}

/** Puts all there is to look at of a Post into a folder of its own. */
export async function layOut({ version, files, report }: MadePost, folder: string): Promise<void> {
  await rm(folder, { recursive: true, force: true })
  await mkdir(folder, { recursive: true })
  for (const [name, file] of files) await copyFile(file, join(folder, name))
  if (report) await copyFile(report, join(folder, 'checks.json'))
  const captions = Object.entries(version.captions).map(([platform, text]) => `${platform}:\n${text}\n`)
  await writeFile(join(folder, 'captions.txt'), [`${version.words?.title}\n`, ...captions].join('\n'))
  const video = files.get('video.mp4')
  if (video && version.lengthSeconds)
    await drawSheet(video, version.lengthSeconds, join(folder, 'frames.jpg'))
}

async function troublesOf({ checks }: PostVersion, postFolder: string): Promise<readonly string[]> {
  const { steps, fixes = [] } = await readJournal(postFolder)
  return [
    ...(checks ?? []).flatMap(({ passed, notRun, reason }) =>
      passed || notRun ? [] : [`A Check failed: ${reason}`],
    ),
    ...fixes.map(fix => `It needed a fix: ${JSON.stringify(fix)}`),
    ...Object.entries(steps).flatMap(([id, { attempts }]) =>
      attempts > 1 ? [`"${id}" took ${attempts} tries.`] : [],
    ),
  ]
}

async function drawSheet(video: string, seconds: number, sheet: string): Promise<void> {
  const { columns, rows, tileWidth } = SHEET
  const filter = `fps=${(columns * rows) / seconds},scale=${tileWidth}:-2,${TO_JPEG_COLOURS},tile=${columns}x${rows}:padding=6:color=white`
  await promisify(execFile)('ffmpeg', [
    '-v',
    'error',
    '-i',
    video,
    '-vf',
    filter,
    '-frames:v',
    '1',
    '-q:v',
    '3',
    sheet,
  ])
}
