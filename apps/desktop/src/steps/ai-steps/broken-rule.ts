import type { Finding } from '@vellora/records/checks/checks.ts'
import { inBoth, type Wording } from '@vellora/records/core/sentence.ts'

/** A rule that an AI's answer breaks. What to write instead is told to the AI alone, in English. */
export function brokenRule({ problem, fix, he }: Finding): Wording {
  return inBoth(`${problem} ${fix}`, he?.problem)
}
