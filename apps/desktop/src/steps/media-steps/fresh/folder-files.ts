import { readdir, stat } from 'node:fs/promises'
import { join, relative, sep } from 'node:path'
import { toDecimals } from '@vellora/records/core/rounding.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../../programs/probe-media.ts'
import type { StepExecutor, StepPlace } from '../../../runner/run-types.ts'
import { byFileName, isVideoName } from './footage-files.ts'

const FOLDER_NAMES_MOST = 1000
const PROBES_AT_ONCE = 8

type Place = Omit<StepPlace, 'output'>

/** Adds the paths of the files that an AI step reads to its prompt. */
export function withFolderFiles(ai: StepExecutor, ffmpeg: FfmpegPrograms): StepExecutor {
  return async (step, context) => {
    const lines = await folderLines(context, ffmpeg)
    if (lines.length === 0) return ai(step, context)
    const prompt = [step.prompt ?? '', '', 'Open them with Read, by these paths:', ...lines].join('\n')
    return ai({ ...step, prompt }, context)
  }
}

/** One line for each of a step's inputs: a file's path, or the files in a folder. */
export async function folderLines(place: Place, ffmpeg: FfmpegPrograms): Promise<readonly string[]> {
  const lines: string[] = []
  for (const input of place.inputs) {
    const isFolder = (await stat(input)).isDirectory()
    lines.push(isFolder ? await folderLine(input, place, ffmpeg) : `The file ${pathInPost(input, place)}.`)
  }
  return lines
}

async function folderLine(folder: string, place: Place, ffmpeg: FfmpegPrograms): Promise<string> {
  const files = (await readdir(folder, { recursive: true, withFileTypes: true }))
    .filter(entry => entry.isFile())
    .map(({ parentPath, name }) => join(parentPath, name))
    .sort((one, other) => byFileName(pathInPost(one, place), pathInPost(other, place)))
  const named = files.slice(0, FOLDER_NAMES_MOST)
  const described: string[] = []
  for (let from = 0; from < named.length; from += PROBES_AT_ONCE) {
    const some = named.slice(from, from + PROBES_AT_ONCE)
    described.push(...(await Promise.all(some.map(file => describeFile(file, place, ffmpeg)))))
  }
  const more = files.length > named.length ? ', and more' : ''
  return `The folder ${pathInPost(folder, place)} holds ${files.length} files: ${described.join(', ')}${more}.`
}

async function describeFile(file: string, place: Place, ffmpeg: FfmpegPrograms): Promise<string> {
  const path = pathInPost(file, place)
  if (!isVideoName(file)) return path
  const probing = probeMedia(ffmpeg.ffprobe, file, { signal: place.signal })
  const video = (await probing.catch(() => undefined))?.video
  return video ? `${path} (${video.width}x${video.height} pixels, ${toDecimals(video.seconds, 1)} s)` : path
}

function pathInPost(file: string, { postFolder }: Place): string {
  return relative(postFolder, file).split(sep).join('/')
}
