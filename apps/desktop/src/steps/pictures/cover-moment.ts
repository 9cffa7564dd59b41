import { fieldsOf, isNotNegative } from '@vellora/records/core/parsed.ts'
import { milliseconds } from '@vellora/records/core/rounding.ts'
import { coverMomentName } from '@vellora/records/making/step-files.ts'
import { tryReadJson } from '../../files/json-file.ts'
import { writeWhole } from '../../files/write-atomically.ts'

/** Notes beside a cover which second of its video it shows. */
export async function writeCoverMoment(cover: string, seconds: number): Promise<void> {
  await writeWhole(coverMomentName(cover), `${JSON.stringify({ seconds: milliseconds(seconds) })}\n`)
}

/** The moment that a cover shows, in milliseconds, if it is known. */
export async function readCoverMoment(cover: string): Promise<number | undefined> {
  const { seconds } = fieldsOf(await tryReadJson(coverMomentName(cover)))
  return isNotNegative(seconds) ? Math.round(seconds * 1000) : undefined
}
