import { PICTURES_MANIFEST_FILE } from '../compositions/pictures/made-pictures.ts'
import { isRecord, isWholeBetween, type ReadResult, unreadable } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { isUploadableVideo, UPLOADABLE_VIDEO_EXTENSIONS } from '../footage/uploaded/uploaded-video.ts'
import { isInFolder, isPostFolderPath } from '../recipes/post-folder-paths.ts'
import type { Step } from '../recipes/recipe.ts'

const MEGABYTE = 1024 * 1024

export const MOST_STEP_FILES = 200
export const STEP_FILE_PATH_MAX = 200
export const STEP_FILE_MAX_BYTES = 500 * MEGABYTE
export const STEP_FILES_MAX_BYTES = 1024 * MEGABYTE
/** How many files one round of uploads sends. */
export const STEP_FILES_AT_ONCE = 25

const COVER_PICTURE = /(?:^|[/\-_.])cover\.jpg$/i
const WORKING_FILE = /\.(?:partial|part|tmp)(?:\.[^.]+)?$/i

/** A file that a step left, by its path in the Post's folder. */
export type StepFile = { readonly path: string; readonly size: number }

type StepPaths = Pick<Step, 'id' | 'kind' | 'reads' | 'writes'>

/** Reads the files that a step keeps online, and sorts them by path. With its id, they must be the step's own. */
export function readStepFiles(value: unknown, stepId?: string): ReadResult<readonly StepFile[]> {
  if (!Array.isArray(value)) return unreadable(t('The files are not a list.'))
  const problems: string[] = []
  const files: StepFile[] = []
  if (value.length > MOST_STEP_FILES) {
    problems.push(t('A step keeps at most {most} files.', { most: MOST_STEP_FILES }))
  }
  for (const [index, entry] of value.entries()) {
    const read = readFile(entry, t('File {number}', { number: index + 1 }))
    if (read.ok) files.push(read.value)
    else for (const problem of read.problems) problems.push(problem)
  }
  for (const problem of clashesIn(files)) problems.push(problem)
  for (const { path } of files) {
    if (stepId === undefined || (isInFolder(path, stepId) && !isHidden(path))) continue
    problems.push(t('The file {path} is not one that the step {stepId} may leave.', { path, stepId }))
  }
  if (files.reduce((sum, { size }) => sum + size, 0) > STEP_FILES_MAX_BYTES) {
    problems.push(t('A step keeps at most {megabytes} MB.', { megabytes: STEP_FILES_MAX_BYTES / MEGABYTE }))
  }
  if (problems.length > 0) return { ok: false, problems }
  return { ok: true, value: files.toSorted((one, other) => (one.path < other.path ? -1 : 1)) }
}

/** Reads whether a request sends the Version's video, which goes alone. */
export function readAsVersionVideo(
  value: unknown,
  files: readonly Pick<StepFile, 'path'>[],
): ReadResult<boolean> {
  if (value === undefined || value === false) return { ok: true, value: false }
  if (value !== true) return unreadable(t('asVersionVideo is not true or false.'))
  const [file, ...others] = files
  if (!file) return unreadable(t("There is no video file to send as the Version's video."))
  if (others.length > 0) {
    return unreadable(t('The Version has one video, so a request that sends it names that one file.'))
  }
  const { path } = file
  if (isUploadableVideo(path)) return { ok: true, value: true }
  return unreadable(
    t("{path} is not a video file ({extensions}), so it cannot be the Version's video.", {
      path,
      extensions: UPLOADABLE_VIDEO_EXTENSIONS.join(', '),
    }),
  )
}

/** The paths that hold what a step made and later steps read: single files, or a folder that one of them reads. */
export function stepOutputPaths(steps: readonly StepPaths[], place: number): readonly string[] {
  const step = steps[place]
  if (!step) return []
  let paths: readonly string[] = [step.writes]
  for (const read of steps.slice(place + 1).flatMap(({ reads }) => reads.map(withItsPictures))) {
    if (!isInFolder(read, step.id) || paths.some(path => isInFolder(read, path))) continue
    paths = [...paths.filter(path => !isInFolder(path, read)), read]
  }
  return paths
}

/** Who reads the list of a Post's pictures also takes the pictures, which lie beside it. */
function withItsPictures(path: string): string {
  return path.endsWith(`/${PICTURES_MANIFEST_FILE}`) ? path.slice(0, path.lastIndexOf('/')) : path
}

/** The paths whose files are kept online. What an AI step writes is kept as its text. */
export function stepFileRoots(steps: readonly StepPaths[], place: number): readonly string[] {
  const paths = stepOutputPaths(steps, place)
  const step = steps[place]
  return step?.kind === 'ai' ? paths.filter(path => !isInFolder(step.writes, path)) : paths
}

/** The files that say from which moment the kept cover pictures are, where no kept folder holds them. */
export function stepSidecarPaths(steps: readonly StepPaths[], place: number): readonly string[] {
  const roots = stepFileRoots(steps, place)
  return roots
    .filter(root => COVER_PICTURE.test(root))
    .map(coverMomentName)
    .filter(path => !roots.some(root => isInFolder(path, root)))
}

/**
 * Those of the files kept for a step that are its output. Any Editor can leave others online, by paths that are other
 * steps', Vellora's own or an AI tool's settings.
 */
export function ownStepFiles(
  steps: readonly StepPaths[],
  place: number,
  files: readonly StepFile[],
): readonly StepFile[] {
  const own = [...stepFileRoots(steps, place), ...stepSidecarPaths(steps, place)]
  return files.filter(({ path }) => !isHidden(path) && own.some(root => isInFolder(path, root)))
}

/** Whether a path has a name with a dot in front, as other programs give their settings. */
export function isHidden(path: string): boolean {
  return /(?:^|\/)\./.test(path)
}

export function coverMomentName(cover: string): string {
  return cover.replace(/\.[^./]*$/, '.json')
}

export function filesCoverRoots(roots: readonly string[], files: readonly StepFile[]): boolean {
  return roots.every(root => files.some(({ path }) => isInFolder(path, root)))
}

/** Whether a file was still being written, and so is never kept. */
export function isWorkingFileName(name: string): boolean {
  return WORKING_FILE.test(name)
}

function readFile(value: unknown, where: string): ReadResult<StepFile> {
  if (!isRecord(value)) return unreadable(t('{where} is not an object.', { where }))
  const { path, size } = value
  if (typeof path !== 'string' || path.length > STEP_FILE_PATH_MAX || !isPostFolderPath(path)) {
    return unreadable(t('{where} has no path in the Post folder.', { where }))
  }
  if (isWholeBetween(size, 1, STEP_FILE_MAX_BYTES)) return { ok: true, value: { path, size } }
  return unreadable(
    t('{where} ({path}) is not from 1 byte to {megabytes} MB.', {
      where,
      path,
      megabytes: STEP_FILE_MAX_BYTES / MEGABYTE,
    }),
  )
}

/** Files that some computers could not hold side by side. */
function clashesIn(files: readonly StepFile[]): readonly string[] {
  const listed = new Set<string>()
  const folders = new Set<string>()
  const twice: string[] = []
  for (const { path } of files) {
    const name = path.toLowerCase()
    if (listed.has(name)) twice.push(t('The file {path} is listed twice.', { path }))
    listed.add(name)
    for (let end = name.indexOf('/'); end !== -1; end = name.indexOf('/', end + 1)) {
      folders.add(name.slice(0, end))
    }
  }
  const asFolder = files.filter(({ path }) => folders.has(path.toLowerCase()))
  return [
    ...twice,
    ...asFolder.map(({ path }) => t('{path} is a file and also a folder of other files.', { path })),
  ]
}
