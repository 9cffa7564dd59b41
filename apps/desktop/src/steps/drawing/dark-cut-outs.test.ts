/*
 * Draws small pictures with FFmpeg and checks which of them `withDarkCutOutsOnWhite` marks with
 * `isOnWhite`. The same pictures are then put beside a card, a light logo and a dark logo, because
 * what else is on screen decides as much as the picture itself.
 */
import { join } from 'node:path'
import type { MeasuredBlueprint, MeasuredPart } from '@vellora/records/blueprint/measured-blueprint.ts'
import { expect, test } from 'vitest'
import { argv } from '../../programs/argv.ts'
import { findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { withDarkCutOutsOnWhite } from './dark-cut-outs.ts'
import { NEVER, runFfmpeg, testFolder } from './fixtures/test-drawing.ts'

const COLOURS = { dark: '#181a22', red: '#c83228', light: '#fafaf5' }
const CARD: MeasuredPart = { id: 'card', kind: 'scene', draws: 'card', from: 0, to: 9, items: [shown(0, 9)] }

function shown(from: number, to: number, file?: string, data = {}) {
  return { from, to, ...(file !== undefined && { file: `${file}.png` }), data }
}

/** Pictures that show one after the other. */
function pictures(...files: readonly string[]): MeasuredPart {
  const items = files.map((file, place) => shown(place, place + 1, file))
  return { id: 'pictures', kind: 'pictures', from: 0, to: files.length, items }
}

function logo(file: string): MeasuredPart {
  return { id: 'logo', kind: 'pictures', from: 0, to: 9, items: [shown(0, 9, file, { isLogo: true })] }
}

test('a cut-out that black would hide stands on white, and nothing else changes', async () => {
  const post = await testFolder()
  for (const [name, colour] of Object.entries(COLOURS)) {
    // A 40 px square in the middle of an 80 px picture that is transparent around it, so the
    // square's edges are all there is to see.
    const cutOut = `color=${colour}:s=40x40,format=rgba,pad=80:80:20:20:black@0`
    await runFfmpeg(argv`-f lavfi -i ${cutOut} -frames:v 1 ${join(post, `${name}.png`)}`)
  }
  // Nothing here is transparent and the colour is flat, so there are no edges on either ground:
  // the share is 0 / 0, and NaN does not count as hidden.
  await runFfmpeg(argv`-f lavfi -i color=${COLOURS.dark}:s=80x80 -frames:v 1 ${join(post, 'photo.png')}`)
  // White would hide the name beside its dark sign.
  const sign = `color=${COLOURS.dark}:s=80x40,format=rgba,pad=80:80:0:0:black@0[sign]`
  const name = `${sign};color=white:s=60x10[name];[sign][name]overlay=10:60:format=auto`
  await runFfmpeg(argv`-f lavfi -i ${name} -frames:v 1 ${join(post, 'white name.png')}`)

  const onWhite = async (parts: readonly MeasuredPart[], edition?: 2) => {
    const safe = { left: 0, right: 1080, top: 0, bottom: 1350 }
    const blueprint: MeasuredBlueprint = { size: [1080, 1350], fps: 1, frames: 9, safe, parts, edition }
    const set = await withDarkCutOutsOnWhite(blueprint, { ffmpeg: findFfmpeg(), post, signal: NEVER })
    // Lists the files of the marked items, so an empty list means that nothing was put on white.
    return set.parts.flatMap(part =>
      part.kind === 'pictures'
        ? part.items.flatMap(({ file, data }) => (data.isOnWhite === true && file) || [])
        : [],
    )
  }
  const all = pictures('dark', 'red', 'light', 'photo', 'white name')
  const dark = pictures('dark')
  // The dark square's light is about 26 of 255, so its edges are 26 on black against 229 on white,
  // a share of 0.11. Red comes to roughly 94 / 161, or 0.58, which is above the limit of 0.5.
  expect(await onWhite([all], 2)).toEqual(['dark.png'])
  expect(await onWhite([all])).toEqual([])
  // The card is shown during the same time and fills the frame, so the cut-out does not stand
  // alone.
  expect(await onWhite([CARD, dark], 2)).toEqual([])
  expect(await onWhite([dark, logo('light')], 2)).toEqual([])
  // A dark logo does not need the black, so the cut-out below it is marked. The logo itself is
  // not, since the cut-out is no logo and counts as its ground; hence one name and not two.
  expect(await onWhite([dark, logo('dark')], 2)).toEqual(['dark.png'])
})
