import type { StepProgress } from '@vellora/records/making/making-progress.ts'

/** Why a render failed, for the Member, and whether trying again is of no use. */
export type RenderRefusal = { readonly sentence: string; readonly permanent: boolean }

const LASTING = [
  {
    pattern: /chrome not found|browser not available|no (verified )?browser/i,
    sentence:
      'Vellora could not find a browser (Chrome or Edge) on this computer to draw the film in, so it cannot draw the film. Installing Chrome or Edge puts one there.',
  },
  {
    pattern:
      /correctness warning|script_failure|runtime-error|lint error|no composition|invalid composition|source_missing|API requires full/i,
    sentence:
      "The film's page could not be drawn: a script in it failed before its timeline started, or the page is not one HyperFrames can read. Make the Build step again.",
  },
]

export function readRenderProgress(line: string): StepProgress | undefined {
  const [, percent, rest = ''] = /(\d{1,3})%\s+(.*)/.exec(line) ?? []
  if (percent === undefined) return undefined
  const fill = Math.min(Number(percent), 100) / 100
  const [, done, total] = /frame (\d+)\/(\d+)/i.exec(rest) ?? []
  return done ? { fill, count: { unit: 'frames', done: Number(done), total: Number(total) } } : { fill }
}

export function renderRefusal(output: string): RenderRefusal {
  const lasting = LASTING.find(each => each.pattern.test(output))
  if (lasting) return { sentence: lasting.sentence, permanent: true }
  return { sentence: 'The film could not be drawn this time. Make the step again.', permanent: false }
}
