import type { FreeStepsFinding } from '@vellora/records/builds/free-steps.ts'
import type { ChecksReport } from '@vellora/records/checks/checks.ts'
import { parseChecksReport } from '@vellora/records/checks/checks-report.ts'
import { fieldsOf, isOneOf, isText, recordsIn } from '@vellora/records/core/parsed.ts'
import { tryReadJson } from '../files/json-file.ts'

export type FreeFinding = Pick<FreeStepsFinding, 'from' | 'rule' | 'sentence'>

const FOUND_BY = ['drawing', 'measures', 'free_checks', 'self_check'] as const satisfies FreeFinding['from'][]

/** What a Check wrote, or `undefined` when that cannot be read. */
export async function readReport(file: string): Promise<ChecksReport | undefined> {
  const report = parseChecksReport(await tryReadJson(file))
  return report.ok ? report.value : undefined
}

/** What the free steps found; empty when their report cannot be read. */
export async function readFreeFindings(file: string): Promise<readonly FreeFinding[]> {
  return recordsIn(fieldsOf(await tryReadJson(file)).findings).flatMap(({ from, rule, sentence }) =>
    isOneOf(FOUND_BY, from) && isText(rule) && isText(sentence) ? [{ from, rule, sentence }] : [],
  )
}
