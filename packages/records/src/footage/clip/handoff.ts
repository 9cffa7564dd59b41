/** A Pipeline that is made from Clips, on a Page where the person makes Posts. */
export type ClipPipeline = {
  readonly pageId: string
  readonly pageName: string
  readonly pipelineId: string
  readonly pipelineName: string
  /** Its Clips wait in their folder until it is turned on, or on again. */
  readonly isOff?: true
}

/** The folder in which Snipwell drops its Clips, and the Pipeline that they go to. */
export type HandoffSetting = ClipPipeline & { readonly folder: string }

/** Names are never taken from the window. */
export type HandoffChange = Pick<HandoffSetting, 'folder' | 'pageId' | 'pipelineId'>

export type HandoffView = { readonly setting: HandoffSetting | null; readonly folderThere: boolean }

export const HANDOFF_PROBLEMS = ['missing', 'pipeline_gone'] as const
export type HandoffProblem = (typeof HANDOFF_PROBLEMS)[number]
