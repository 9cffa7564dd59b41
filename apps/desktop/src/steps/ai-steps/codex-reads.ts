import { cp, lstat, mkdir } from 'node:fs/promises'
import { dirname, isAbsolute, join, relative } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'

/** Copies what a step reads into the AI's own folder. Links are left out, since one could lead anywhere. */
export async function copyReads(
  postFolder: string,
  inputs: readonly string[],
  folder: string,
): Promise<void> {
  for (const input of inputs) {
    const path = relative(postFolder, input)
    if (path === '' || path.startsWith('..') || isAbsolute(path)) {
      throw new PermanentStepFailure(
        sentence("Vellora will not give Codex {input}, which is not in the Post's folder.", { input }),
      )
    }
    const copy = join(folder, path)
    await mkdir(dirname(copy), { recursive: true })
    await cp(input, copy, { recursive: true, filter: async file => !(await lstat(file)).isSymbolicLink() })
  }
}
