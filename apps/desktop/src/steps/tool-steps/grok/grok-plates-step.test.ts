/*
 * Takes the Grok plates step through its life with a fake Grok and a fake klein: send, pick up,
 * fill the gaps, repaint. `waitingPost` makes the first run, so each test starts with a request
 * already sent. A test then puts files into `left` to act as Grok, and queues klein's replies in
 * `answers`. What klein was sent collects in `asked`, where the tests check prompts and seeds.
 * State lasts between runs in the same Post's folder, which lets later runs show what is reused.
 */
import { readFile } from 'node:fs/promises'
import { grokPlateKey } from '@vellora/records/steps/tools/grok-plates.ts'
import type { GrokSent } from '@vellora/records/steps/tools/grok-plates-step.ts'
import { expect, test } from 'vitest'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { ffmpeg, mediaFolder, moving } from '../../../runner/fixtures/test-media.ts'
import { testStep } from '../../../runner/fixtures/test-recipe.ts'
import type { StepContext } from '../../../runner/run-types.ts'
import { FreeAllowanceUsed, GrokWait } from '../../../runner/step-failures.ts'
import { LibraryCacheError } from '../../../session/library-cache-error.ts'
import { readGrokReport, readPaintersByShot } from '../plates-folder.ts'
import { grokPickUp } from './grok-pick-up.ts'
import { grokPlatesStep } from './grok-plates-step.ts'
import type { KleinDeps } from './klein-gaps.ts'
import { kleinRepaint } from './klein-repaint.ts'

const STEP = testStep('plates', 'tool', {
  tool: 'grok',
  settings: {
    action: 'plates',
    via: 'team/plates',
    reference: 'hero.png',
    fallback: 'klein',
    grok: { SUFFIX: 'Gouache.', SUFFIX_IN: 'With him.', REFERENCE: 'hero.png' },
  },
  reads: ['list.json'],
  writes: 'plates',
})
/**
 * No plate has a seed of its own, so the seeds follow from the place in the list: 2000, 2001 and
 * 2002. Shot 3 alone has the character, and so alone needs the reference picture.
 */
const PLATES = [1, 2, 3].map(n => ({
  name: `p${n}`,
  prompt: `Prompt ${n}`,
  place: `Place ${n}`,
  character: n === 3,
}))
/**
 * Must come to the same key that the request gave the plate, or the pick-up will not find the
 * file. For shot 1 the seed is 1999 + 1 = 2000.
 */
const fileOf = (shot: number) => `${grokPlateKey(1999 + shot, `Prompt ${shot}`)}.png`

/** A Post whose request has gone to Grok. klein answers as `answers` says, and paints once they are used up. */
async function waitingPost() {
  const media = await mediaFolder()
  await media.write('list.json', { plates: PLATES })
  const picture = await readFile(await media.make('painting.png', moving(1, '1080x1920')))
  const left = new Map<string, Uint8Array>()
  const asked: Parameters<KleinDeps['klein']>[0][] = []
  const answers: ('painted' | 'stopped' | 'refused' | Error)[] = []
  const deps: KleinDeps = {
    ffmpeg,
    post: { postId: '0123abcd-post' },
    async klein(request) {
      asked.push(request)
      // Replies are used in order, one for each request, including a second request for the same
      // shot.
      const kind = answers.shift() ?? 'painted'
      if (kind instanceof Error) throw kind
      return kind === 'painted'
        ? { kind, bytes: picture, over: request.over ? 1 : null }
        : { kind, over: { of: 4 } }
    },
  }
  const step = grokPlatesStep({
    post: { ...deps.post, slotDay: '2026-10-28' },
    send: async ({ request, via }) => ({
      request,
      via,
      commit: 'abcdef0',
      sentAt: '2026-10-27T20:00:00Z',
      outcome: 'created',
      again: false,
    }),
    pickUp: grokPickUp({
      ...deps,
      async files({ file }) {
        const bytes = left.get(file)
        return bytes ? { found: true, bytes } : { found: false }
      },
    }),
    repaint: kleinRepaint(deps),
  })
  let earlierGrok: GrokSent | undefined
  // Keeps what the step recorded, and `run` hands it back as `earlierGrok`. That is what turns the
  // next run into a pick-up.
  const recordGrok = async (sent: GrokSent) => {
    earlierGrok = sent
  }
  const run = (more: Partial<StepContext> = {}) => media.run(step, STEP, { earlierGrok, recordGrok, ...more })
  // Sending ends in `GrokWait` and not in a result, so this rejection is the sign that the request
  // went out.
  await expect(run()).rejects.toThrow(GrokWait)
  const painters = async () => [...((await readPaintersByShot(media.path('plates'))) ?? []).values()]
  return { media, picture, left, asked, answers, run, painters }
}

test("Grok's plates are collected, klein paints the gaps, and a repaint takes a new seed", async () => {
  const { media, picture, left, asked, answers, run, painters } = await waitingPost()
  // Shot 1 is a real picture, shot 2 is not there, and shot 3 is there but is no picture, so both
  // kinds of gap occur.
  left
    .set(fileOf(1), picture)
    .set(fileOf(3), Buffer.from('no picture'))
    .set('done.md', Buffer.from('Done.\n'))
  // Shot 2 is painted and shot 3 is stopped. The queue is then empty, so the second request for
  // shot 3, now with `over`, is painted and counts as one past the limit.
  answers.push('painted', 'stopped')
  expect((await run()).note).toBe(
    "Grok painted 1 of 3 plates. Shot 2 has no picture from Grok. Shot 3 has a picture from Grok that could not be read. klein painted shots 2 and 3. One plate went past today's free limit, at about a third of a cent each.",
  )
  expect(asked.at(-1)).toMatchObject({ prompt: 'Prompt 3', seed: 2002, over: true, reference: 'hero.png' })
  expect([await painters(), await readGrokReport(media.path('plates'))]).toEqual([
    ['grok', 'klein', 'klein'],
    'Done.',
  ])
  expect((await media.probe('plates/plate_03.png')).video).toMatchObject({ width: 1080, height: 1920 })

  const repaint = ['plate_01']
  const problem = { check: 5, step: 'plates', problem: 'The lake ends.', fix: 'A soft shore', repaint }
  const fix = { from: 'plates', notes: {}, problems: [problem], repaint }
  // In a repaint one stop is enough to fail: klein is not asked again with `over`, as it was for
  // the gaps.
  answers.push('stopped')
  await expect(run({ repaint })).rejects.toThrow(FreeAllowanceUsed)
  // Both fixes name plate 1, and its seed is expected to move from 2000 by 2 * 7919, to 17838. The
  // advice they share shows up once in the prompt.
  expect((await run({ repaint, fixes: [fix, fix] })).note).toBe(
    'klein painted shot 1 again, with a new seed.',
  )
  expect(asked.at(-1)).toMatchObject({ prompt: 'Prompt 1 Above all: A soft shore.', seed: 2000 + 2 * 7919 })
  expect(await painters()).toEqual(['klein', 'klein', 'klein'])
})

test('what klein painted before it stopped is not asked for again', async () => {
  const { asked, answers, run } = await waitingPost()
  // Shot 1 is painted, shot 2 is stopped, and stopped again when asked with `over`. That ends the
  // run with shots 2 and 3 still open.
  answers.push('painted', 'stopped', 'stopped')
  await expect(run()).rejects.toThrow(/^Shots 2 and 3 are not painted: .* has used its 4 extra plates/)
  asked.length = 0
  expect((await run()).note).toBe('Grok left no plates: all 3 are gaps. klein painted shots 1, 2 and 3.')
  // Seed 2000 is absent because shot 1 comes from the picture kept by the first run. The note
  // still names it, since Grok left it as a gap.
  expect(asked.map(({ seed }) => seed)).toEqual([2001, 2002])
})

test('a refusal, or a plate list that changed since the request, fails the step for good', async () => {
  const { media, answers, run } = await waitingPost()
  // The refusal ends the first run before anything is kept, so the second run asks for shot 1
  // again and meets the queued error.
  answers.push('refused', new LibraryCacheError('The Post is gone.', false))
  await expect(run()).rejects.toThrow("klein's safety check refused shot 1")
  await expect(run()).rejects.toThrow(PermanentStepFailure)
  // Seed 2000 is what shot 1 already had by its place, so its key still fits. Shot 2 had 2001 and
  // is the first to differ.
  await media.write('list.json', { plates: PLATES.map(plate => ({ ...plate, seed: 2000 })) })
  await expect(run()).rejects.toThrow('(shot 2 is not the same)')
})
