import type { FreshTail } from '@vellora/records/builds/fresh-tail.ts'
import { FRESH_VIDEO_SECONDS } from '@vellora/records/drawing/blueprint-checks.ts'
import { type PipelineAbout, type SampleFileReader, sampleFields } from '../example-project.ts'
import { freshTextPrompt, uploadedTextSchema } from './words-prompts.ts'

/** What ends a Recipe that was built without an Example. */
export function freshTail(
  files: SampleFileReader,
  { about }: { readonly about: Pick<PipelineAbout, 'name'> },
): FreshTail {
  // A Member may ask for a Reel as short as the platforms take; its test Post has shown them the length.
  const { min, max } = FRESH_VIDEO_SECONDS
  return {
    words: { prompt: freshTextPrompt({ about }), schema: uploadedTextSchema() },
    numbers: { ...sampleFields(files, 'publisher/measured-checks.json'), MIN_SECONDS: min, MAX_SECONDS: max },
  }
}
