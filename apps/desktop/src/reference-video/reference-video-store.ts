import { randomUUID } from 'node:crypto'
import { copyFile, readdir, stat } from 'node:fs/promises'
import { basename, extname, join } from 'node:path'
import type { DroppedVideoAnswer } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { fieldsOf, isText, matchesPattern } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { t } from '@vellora/records/core/words.ts'
import {
  type DroppedVideo,
  isVideoFileName,
  type ReferenceVideo,
  readDroppedVideos,
} from '@vellora/records/planning/reference/reference-video.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { isFileOnDisk } from '../files/is-file.ts'
import { tryReadJson } from '../files/json-file.ts'
import { remove } from '../files/move-and-remove.ts'
import { writeWhole } from '../files/write-atomically.ts'
import { checkDroppedFiles } from '../library/dropped-files.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { movieSeconds } from './movie-seconds.ts'

const META = 'video.json'
const COPY_NAME = /^video\.[A-Za-z0-9]{1,8}$/

/** `source` is the Member's own file, which is never moved or changed. */
type Meta = DroppedVideo & { readonly source: string; readonly copy?: string; readonly pipelineId?: string }

type StoredEntry = Pick<Meta, 'id' | 'droppedAt' | 'pipelineId'>

type ReferenceVideoStoreDeps = {
  readonly folder: string
  /** A file inside one of these is refused. */
  readonly appFolders: readonly string[]
  readonly logger?: WarningLog
}

export type ReferenceVideoStore = ReturnType<typeof createReferenceVideoStore>

/** The videos dropped into planning chats: a record of each, and a copy of those that Posts are to look like. */
export function createReferenceVideoStore({ folder, appFolders, logger }: ReferenceVideoStoreDeps) {
  const { warn } = createWarnings(logger)
  const write = ({ id, ...meta }: Meta) => writeWhole(join(folder, id, META), JSON.stringify(meta))

  async function read(id: string): Promise<Meta | undefined> {
    if (!isRecordId(id)) return undefined
    const { name, durationSec, droppedAt, source, copy, pipelineId } = fieldsOf(
      await tryReadJson(join(folder, id, META)),
    )
    const [video] = readDroppedVideos([{ id, name, durationSec, droppedAt }])
    if (!video || !isText(source)) return undefined
    return {
      ...video,
      source,
      ...(matchesPattern(COPY_NAME, copy) && { copy }),
      ...(isRecordId(pipelineId) && { pipelineId }),
    }
  }

  async function referenceOf({
    id,
    copy,
    durationSec,
    droppedAt,
    pipelineId,
  }: Meta): Promise<ReferenceVideo | undefined> {
    const path = copy && join(folder, id, copy)
    if (!path || durationSec === null || !(await isFileOnDisk(path))) return undefined
    return { pipelineDraftId: id, ...(pipelineId && { pipelineId }), path, durationSec, droppedAt }
  }

  /** Records a dropped video, and leaves its file where it lies. A refusal's `problem` is a key of the word tables. */
  async function hold(path: string): Promise<DroppedVideoAnswer> {
    const refused = (problem: string) => ({ ok: false, problem }) as const
    const name = basename(path)
    if (!isVideoFileName(name)) return refused('That is not a video file.')
    const dropped = await checkDroppedFiles([path], appFolders)
    if (!dropped.ok) return dropped
    const [source, ...more] = dropped.paths
    if (!source || more.length > 0 || dropped.folders.size > 0)
      return refused('Drop a video file, not a folder.')
    if ((await stat(source)).size === 0) return emptyVideo(name)
    const durationSec = (await movieSeconds(source)) ?? null
    const [video] = readDroppedVideos([
      { id: randomUUID(), name, durationSec, droppedAt: new Date().toISOString() },
    ])
    if (!video) return refused('Vellora could not take that video: its name is not one it can keep.')
    try {
      await write({ ...video, source })
      return { ok: true, video }
    } catch (error) {
      warn(`Could not keep a dropped video's record: ${describeFailure(error)}`)
      return refused('Vellora could not take that video. The folder it keeps them in could not be written.')
    }
  }

  /** The dropped video of this id, while its record is there. */
  async function held(id: string): Promise<DroppedVideo | undefined> {
    const meta = await read(id)
    return meta && { id, name: meta.name, durationSec: meta.durationSec, droppedAt: meta.droppedAt }
  }

  /** The Member's own file, while it is where it was dropped from. */
  async function sourceOf(id: string): Promise<string | undefined> {
    const source = (await read(id))?.source
    return source && (await isFileOnDisk(source)) ? source : undefined
  }

  /** Copies the video, so that its reading and its Build don't depend on where the Member's file goes. */
  async function keep(id: string): Promise<ReferenceVideo | undefined> {
    const meta = await read(id)
    if (!meta || meta.durationSec === null) return undefined
    const kept = await referenceOf(meta)
    if (kept) return kept
    if (!(await isFileOnDisk(meta.source))) return undefined
    const named = `video${extname(meta.source)
      .toLowerCase()
      .replace(/[^.a-z0-9]/g, '')
      .slice(0, 9)}`
    // A link may lead to a file with any ending, also the record's own.
    const copy = COPY_NAME.test(named) && named !== META ? named : 'video.mp4'
    await copyFile(meta.source, join(folder, id, copy))
    await write({ ...meta, copy })
    return referenceOf({ ...meta, copy })
  }

  async function bind(id: string, pipelineId: string): Promise<ReferenceVideo | undefined> {
    const meta = await read(id)
    if (!meta || !isRecordId(pipelineId) || (meta.pipelineId ?? pipelineId) !== pipelineId) return undefined
    await write({ ...meta, pipelineId }).catch(error =>
      warn(`Could not note which Pipeline a Reference video is for: ${describeFailure(error)}`),
    )
    return referenceOf({ ...meta, pipelineId })
  }

  /** A folder without a readable record counts too, by its own time, so that it is swept. */
  async function all(): Promise<readonly StoredEntry[]> {
    const entries = (await readdir(folder).catch(() => [])).filter(isRecordId).map(async id => {
      const meta = await read(id)
      if (meta) return [meta]
      const found = await stat(join(folder, id)).catch(() => undefined)
      return found?.isDirectory() ? [{ id, droppedAt: found.mtime.toISOString() }] : []
    })
    return (await Promise.all(entries)).flat()
  }

  async function discard(id: string): Promise<void> {
    if (isRecordId(id)) await remove(join(folder, id))
  }

  async function discardForPipeline(pipelineId: string): Promise<void> {
    for (const entry of await all()) if (entry.pipelineId === pipelineId) await discard(entry.id)
  }

  return {
    hold,
    held,
    sourceOf,
    keep,
    bind,
    all,
    discard,
    discardForPipeline,
  }
}

function emptyVideo(name: string) {
  return {
    ok: false,
    get problem() {
      return t('{name} is empty, so it was left out of your message.', { name })
    },
  } as const
}
