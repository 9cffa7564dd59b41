import { fieldsOf, parsedJson } from '@vellora/records/core/parsed.ts'
import type { StoryKind } from '@vellora/records/posts/pipeline-format.ts'

/** What a Pipeline is called and for. */
export type PipelineAbout = { readonly name: string; readonly goal: string }

/** The Pipeline that an Example's Recipe is made for. */
export type ExampleProject = PipelineAbout & {
  /** How many pictures its Posts have. */
  readonly pictures?: { readonly from: number; readonly to: number }
  readonly storyKind?: StoryKind
  /** What the Member asked for in the planning chat. */
  readonly brief?: string
  /** How long its Posts are to be, where their words don't say so. */
  readonly seconds?: number
  readonly colours?: readonly string[]
}

/** Returns the text of a sample file; throws when there is none. */
export type SampleFileReader = (path: string) => string

/** The fields of a sample file that holds a JSON object. */
export function sampleFields(files: SampleFileReader, path: string): Readonly<Record<string, unknown>> {
  return fieldsOf(parsedJson(files(path)))
}
