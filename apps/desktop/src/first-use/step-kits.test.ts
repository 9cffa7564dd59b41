/*
 * Runs getReady against a local file site and a temporary folder, and checks what a person sees,
 * what is logged and which kind of error comes out. setUp puts the folder, the log and the status
 * listener into settings shared by the whole module, so they are taken back after each test.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, onTestFinished, test } from 'vitest'
import { pinOf, startFileSite } from '../../testing/stand-ins/file-site.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { useStepStatus } from '../programs/step-status.ts'
import { getReady, useFirstUse } from './step-kits.ts'

/**
 * 2,000,000 bytes, which the status lines give as "2 MB".
 */
const CONTENT = Buffer.alloc(2_000_000, 'voice')

async function setUp() {
  const root = await mkdtemp(join(tmpdir(), 'step-kits-'))
  const site = await startFileSite(CONTENT)
  onTestFinished(async () => {
    await site.stop()
    await rm(root, { recursive: true, force: true })
  })
  const log: string[] = []
  const lines: (string | null)[] = []
  useFirstUse({ root, log: line => log.push(line) })
  useStepStatus(line => lines.push(line))
  const stop = new AbortController()
  const kit = { id: 'voice', version: '1', files: [pinOf(CONTENT, site.url)] }
  return { root, site, log, lines, stop, ready: () => getReady('the voice', [kit], stop.signal) }
}

afterEach(() => {
  useFirstUse({})
  useStepStatus(undefined)
})

test('a step sees its download grow in steps, and nothing once the kit is there', async () => {
  const { root, lines, log, ready } = await setUp()
  expect(await ready()).toEqual([join(root, 'voice-1')])
  // The first line has no percentage and the last is null, so both are cut off before the numbers
  // are read.
  const percents = lines
    .slice(1, -1)
    .map(line => Number(/^Getting the voice ready \(2 MB\): (\d+)%$/.exec(line ?? '')?.[1]))
  expect([lines[0], lines.at(-1), percents.at(-1)]).toEqual(['Getting the voice ready (2 MB)', null, 100])
  // The last number is left out because 100 is shown even when it comes less than ten points after
  // the one before, as with 95 and then 100.
  expect(percents.slice(0, -1).every((percent, index) => percent >= (percents[index - 1] ?? 0) + 10)).toBe(
    true,
  )

  // Emptied so that the second call shows whether it adds a line of its own.
  lines.length = 0
  expect([await ready(), lines, log]).toEqual([[join(root, 'voice-1')], [], []])
})

test('a failure says whether the step is worth another try', async () => {
  const { site, lines, log, stop, ready } = await setUp()
  const failing = () =>
    ready().then(
      () => undefined,
      (error: Error) => error,
    )
  // One for each of the three calls below, in this order: a passing fault, a missing file and a
  // stop.
  site.oddly.push(
    (_, response) => response.writeHead(503).end(),
    (_, response) => response.writeHead(404).end(),
    () => stop.abort(),
  )
  const [busy, gone, stopped] = [await failing(), await failing(), await failing()]
  expect(busy).not.toBeInstanceOf(PermanentStepFailure)
  expect(busy?.message).toMatch(/^The site the voice comes from had a problem/)
  expect(gone).toBeInstanceOf(PermanentStepFailure)
  expect(stopped?.message).toBe('Making was stopped.')
  expect(lines.at(-1)).toBe(null)
  expect(log.filter(line => line.startsWith('Getting the voice ready failed (')).length).toBe(3)

  // Without a root, getReady fails before it tries to download.
  useFirstUse({})
  expect(await failing()).toBeInstanceOf(PermanentStepFailure)
})
