import { t } from '@vellora/records/core/words.ts'
import type { ClipPipeline, HandoffSetting, HandoffView } from '@vellora/records/footage/clip/handoff.ts'
import { isolated } from '../logic/members.ts'

/** `pipeline` is a Clip Pipeline's key. */
export type HandoffEdit = { readonly folder: string | null; readonly pipeline: string | null }

export function clipPipelineKey({ pageId, pipelineId }: ClipPipeline): string {
  return `${pageId}/${pipelineId}`
}

export function handoffEditOf(saved: HandoffSetting | null): HandoffEdit {
  return { folder: saved?.folder ?? null, pipeline: saved && clipPipelineKey(saved) }
}

/** What the save bar says; `undefined` while nothing is changed. */
export function handoffEditWords(
  saved: HandoffSetting | null,
  { folder, pipeline }: HandoffEdit,
  choices: readonly ClipPipeline[],
): { readonly text: string; readonly canSave: boolean } | undefined {
  const before = handoffEditOf(saved)
  if (folder === before.folder && pipeline === before.pipeline) return undefined
  if (folder === null && pipeline === null) {
    return { text: t('Vellora will stop taking Clips from Snipwell.'), canSave: true }
  }
  if (folder === null) return { text: t('Choose the Handoff folder.'), canSave: false }
  const chosen = choices.find(choice => clipPipelineKey(choice) === pipeline)
  return chosen
    ? { text: t('Clips in this folder will go to {pipeline} on {page}.', namesOf(chosen)), canSave: true }
    : { text: t('Choose the Clip Pipeline these Clips go to.'), canSave: false }
}

/** Nothing is known to be gone while the Clip Pipelines are not read. */
export function savedPipelineIsGone(
  saved: HandoffSetting,
  choices: readonly ClipPipeline[] | undefined,
): boolean {
  return choices !== undefined && !listed(saved, choices)
}

export function handoffRowWords(
  { setting, folderThere }: HandoffView,
  choices: readonly ClipPipeline[] | undefined,
): { readonly line: string; readonly isProblem: boolean } {
  if (!setting) return { line: t('No Clips are taken on this computer.'), isProblem: false }
  if (!folderThere) return { line: t('The folder is not there'), isProblem: true }
  if (savedPipelineIsGone(setting, choices)) {
    return { line: t('Its Clip Pipeline is gone. Choose another.'), isProblem: true }
  }
  return { line: takingLine(listed(setting, choices) ?? setting), isProblem: false }
}

export function handoffSavedWords({ setting }: HandoffView): {
  readonly title: string
  readonly text: string
} {
  return {
    title: t('Saved'),
    text: setting
      ? `${takingLine(setting)} ${t('New ones are looked for every 15 minutes.')}`
      : t('No Clips are taken on this computer.'),
  }
}

function listed(saved: ClipPipeline, choices: readonly ClipPipeline[] = []): ClipPipeline | undefined {
  return choices.find(choice => clipPipelineKey(choice) === clipPipelineKey(saved))
}

function takingLine(pipeline: ClipPipeline): string {
  return pipeline.isOff
    ? t('{pipeline} on {page} is not on. Its Clips wait in their folder.', namesOf(pipeline))
    : t('Clips go to {pipeline} on {page}.', namesOf(pipeline))
}

function namesOf({ pipelineName, pageName }: ClipPipeline) {
  return { pipeline: isolated(pipelineName), page: isolated(pageName) }
}
