import type { FreshTail } from '@vellora/records/builds/fresh-tail.ts'
import { type PipelineAbout, type SampleFileReader, sampleFields } from '../example-project.ts'
import { freshTextPrompt, uploadedTextSchema } from './words-prompts.ts'

/** A Member may ask for a Reel as short as the platforms take; its test Post has shown them the length. */
const MIN_SECONDS = 3

/** What ends a Recipe that was built without an Example. */
export function freshTail(
  files: SampleFileReader,
  { about }: { readonly about: Pick<PipelineAbout, 'name'> },
): FreshTail {
  return {
    words: { prompt: freshTextPrompt({ about }), schema: uploadedTextSchema() },
    numbers: { ...sampleFields(files, 'publisher/measured-checks.json'), MIN_SECONDS },
  }
}
