/*
 * Makes one launch film with a fault planned in its page, then reads what the making left behind:
 * the report of the self-check, the order of the AI calls and the captured screens. At the end it
 * gathers the log, the events and the files of three folders as text and looks for the sign-in
 * password in them.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { removeSecrets } from '@vellora/records/launch-film/remove-secrets.ts'
import { expect, onTestFinished, test } from 'vitest'
import { readIfThere } from '../../src/files/read-if-there.ts'
import { filesIn } from '../../src/steps/drawing/drawing-probe.ts'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { aiCalls } from '../stand-ins/ai/calls.ts'
import { withoutEffect } from './controls.ts'
import { setUp } from './set-ups/launch-film.ts'
import { makeShaped } from './shaped-post.ts'
import { openStudio } from './studio.ts'

/**
 * Thirty minutes.
 */
const MAKING_MS = 1_800_000

test(
  'a launch film is captured behind a sign-in, a fault of its page is fixed, and the password is written nowhere',
  async () => {
    const studio = await openStudio()
    onTestFinished(studio.end)
    // Has to be set before the making starts. The fault is why 'fix' and a second 'review' stand
    // in the expected calls below.
    setAiBehaviour(studio.aiFolder, { fault: { is: 'failed_check', kind: 'film page' } })
    const example = await setUp.pipeline({ language: 'en', short: true })

    const { made: film, shaped } = await makeShaped(studio, example)
    const { postId, version, troubles } = film

    expect([studio.post(postId)?.state, troubles]).toEqual(['needs_approval', []])
    expect(await withoutEffect('launch_film', shaped)).toEqual([])
    expect(version.captions.youtube_description).toContain('\nloaflist.example\n')
    // Reads JSON by its path inside the Post's folder; a missing file fails the test.
    const made = async (path: string) =>
      JSON.parse(await readFile(join(studio.config.postsFolder, postId, path), 'utf8'))
    expect(await made('self_check/report.json')).toMatchObject({ looks: 2, fixed: 3, notMeasured: [] })
    // With the prefix gone, 'film page' reads 'page'. The list is compared in order, so an extra
    // call fails as well.
    expect(aiCalls(studio.aiFolder).map(({ kind }) => kind.replace('film ', ''))).toEqual(
      'brief tour plan page review fix review'.split(' '),
    )

    const [first, second] = (await made('screens/screens.json')).features
    expect(second.start).toBe(first.start)
    expect(first.presses[1]).toMatchObject({ kind: 'type', field: { size: 24 }, closeUp: { scale: 6 } })

    const { postsFolder } = studio.config
    const written = [JSON.stringify([studio.log, studio.events])]
    // Latin-1 gives one character for each byte, so videos and pictures can be searched like text.
    // A file that is gone by the time it is read counts as empty.
    for (const folder of [postsFolder, studio.aiFolder, studio.service.dataFolder]) {
      // The online service is still running, and may delete one meanwhile.
      for (const file of (await filesIn(folder)).values())
        written.push((await readIfThere(file))?.toString('latin1') ?? '')
    }
    const password = example.product?.signIn.password ?? ''
    // An example without a product would give an empty password, and the search below would then
    // prove nothing.
    expect(password).not.toBe('')
    // A text that removeSecrets changes is one in which it found the password.
    expect(written.filter(text => removeSecrets(text, [password]) !== text)).toHaveLength(0)
  },
  MAKING_MS,
)
