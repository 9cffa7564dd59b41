/*
 * Checks the commands built for the add-on programs. The first test looks only at arguments and
 * environment and starts nothing; the second lets small shell scripts play Blender, so that the
 * choice of version and the wording of a failure are tested through a real run.
 */
import { mkdir } from 'node:fs/promises'
import { delimiter } from 'node:path'
import { expect, test } from 'vitest'
import { NO_SHELL_SCRIPTS } from '../../../testing/system-gaps.ts'
import { mediaFolder, signal } from '../../runner/fixtures/test-media.ts'
import { chatterboxVoiceCommand, lyricTimingCommand } from './addon-commands.ts'
import { blenderDrawing } from './blender-drawing.ts'
import { writeProgram } from './fixtures/test-addon.ts'

test('a zero is passed on, and FFmpeg comes first on the one search path of an environment without secrets', async () => {
  const { path } = await mediaFolder()
  const job = {
    root: path('r'),
    folder: path('f'),
    textFile: 't',
    out: 'o',
    environment: { Path: '/bin', KEY: 'k' },
  }
  const speech = await chatterboxVoiceCommand({ ...job, exaggeration: 0, listening: false, only: [3, 7] })
  // The four arguments left out end with `--weights` and its path, which depends on the test's
  // folder. No language was given, hence `he`.
  expect(speech.args.slice(4).join(' ')).toBe(
    '--text-file t --out o --language he --exaggeration 0 --only 3,7',
  )
  const { env } = await lyricTimingCommand({ ...job, song: 's', work: 'w', ffmpegFolder: '/ffmpeg' })
  // `Path` is found in spite of its case and comes back as `PATH`; `KEY` is dropped.
  expect(env).toEqual({
    PATH: `/ffmpeg${delimiter}/bin`,
    VELLORA_ADDON_SITE: path('f/site'),
    HF_HUB_OFFLINE: '1',
    TRANSFORMERS_OFFLINE: '1',
  })
})

test.skipIf(NO_SHELL_SCRIPTS)(
  'the newest Blender that has its program draws, and its failure is told in its own words',
  async () => {
    const { path } = await mediaFolder()
    const drawing = blenderDrawing({ root: path('.'), folders: { blender: path('3d') } })
    const draw = () => drawing.draw('m.gltf', 'm.png', 512, signal)
    expect(await drawing.installed()).toBe(false)
    await expect(draw()).rejects.toThrow("Blender is not in the 3D Add-on's folder.")

    for (const version of ['4.2.3', '4.10.0']) {
      // Seven arguments stand before the `--`, the script's path being the last, so `shift 7`
      // leaves `--` and the three for the render script.
      const program = `#!/bin/sh\nshift 7\necho ${version} "$@"\nexit 1\n`
      await writeProgram(path(`3d/blender/blender-${version}/blender.exe`), program)
    }
    // The highest version, but without a program, so the search has to pass it over and settle on
    // 4.10.0, which plain text order would put below 4.2.3.
    await mkdir(path('3d/blender/blender-5.0.0'))
    expect(await drawing.installed()).toBe(true)
    await expect(draw()).rejects.toThrow('Blender ended with code 1: 4.10.0 -- m.gltf m.png 512')
  },
)
