/*
 * Builds the props of the composition in two passes, because the light behind a caption can be
 * measured only once its place is known. The first pass answers with a middle light and records
 * the boxes it is asked about. The plates are then read and measured, and the second pass looks
 * the results up by shot and box. Both passes therefore have to ask about the same boxes, or the
 * second falls back to the middle light.
 */
import { join } from 'node:path'
import type { ReelCaptionBox } from '@vellora/records/compositions/reel/reel-captions.ts'
import {
  buildReelProps,
  type ReelParts,
  type ReelProps,
  wordCloudZone,
} from '@vellora/records/compositions/reel/reel-props.ts'
import type { StorybookRenderSettings } from '@vellora/records/compositions/reel/storybook-render.ts'
import { clamp } from '@vellora/records/core/clamp.ts'
import {
  busyTop,
  cropGrey,
  type GreyPicture,
  greyOf,
  resizeGrey,
} from '@vellora/records/drawing/grey-pictures.ts'
import { mapInParallel } from '../../../base/map-in-parallel.ts'
import { failingForGood } from '../../../runner/step-io.ts'
import { captionFontWidth } from '../caption-font-width.ts'
import { type Plates, readRgb } from './storybook-plates.ts'
import type { ReelSources } from './word-cloud.ts'

/** The light behind a caption over no plate. */
const MIDDLE_LIGHT = 0.5
/** How far around a caption its plate's light is measured, in pixels. */
const AROUND = { x: 30, y: 20 }

/** The props of "Reel", with the light behind each caption and the veil of each shot measured on its plate. */
export async function reelProps(
  { render: settings, layout, words }: ReelSources,
  plates: Plates,
): Promise<ReelProps> {
  // Both passes share the settings, layout and words, so they differ in the measures alone.
  const build = (measures: Pick<ReelParts, 'plateLight' | 'plateBusy'>) =>
    failingForGood(() => buildReelProps({ settings, layout, words, width: captionFontWidth, ...measures }))
  const plateOf = (shot: number) => layout.shots[shot]?.plate ?? null

  // A first pass, only to learn where the captions stand.
  const asked: { readonly shot: number; readonly box: ReelCaptionBox }[] = []
  // The props of this pass are thrown away; what counts is the list filled along the way.
  build({
    plateLight(shot, box) {
      asked.push({ shot, box })
      return MIDDLE_LIGHT
    },
  })

  const isCloud = settings.captionStyle === 'word_cloud'
  // Keyed by the content of shot and box, since a Map would tell two equal box objects apart.
  const lights = new Map<string, number>()
  const veils = new Map<string | null, number>()
  // Goes through the distinct plates, so one shown in several shots is decoded once.
  await mapInParallel(new Set(layout.shots.map(shot => shot.plate)), async plate => {
    const captions = asked.filter(({ shot }) => plateOf(shot) === plate)
    // A word cloud needs the veil of each plate, even one with no recorded caption. In other
    // styles such a plate has nothing to measure.
    if (plate === null || (captions.length === 0 && !isCloud)) return
    const painting = await greyPainting(plate, settings, plates)
    for (const { shot, box } of captions)
      lights.set(JSON.stringify([shot, box]), plateBrightness(painting, box))
    if (isCloud)
      veils.set(plate, busyTop(painting, { ...settings, ...settings.veil, zone: wordCloudZone(settings) }))
  })
  return build({
    plateLight: (shot, box) => lights.get(JSON.stringify([shot, box])) ?? MIDDLE_LIGHT,
    plateBusy: shot => veils.get(plateOf(shot)) ?? 0,
  })
}

/** The part of a plate that fills the frame, as the composition cuts it. */
async function greyPainting(
  name: string,
  frame: StorybookRenderSettings,
  { plates, ffmpeg, signal }: Plates,
): Promise<GreyPicture> {
  const { rgb, width, height } = await readRgb(ffmpeg, join(plates, name), signal)
  // The larger ratio makes the plate cover the whole frame. For a 400x400 plate in a 1080x1920
  // frame it is 4.8, so a part of 225x400 is shown, cut from 87 pixels in.
  const scale = Math.max(frame.width / width, frame.height / height)
  // Rounds to the nearest whole pixel, with an exact half going down: 121.5 gives 121.
  const [w, h] = [Math.ceil(frame.width / scale - 0.5), Math.ceil(frame.height / scale - 0.5)]
  const shown = cropGrey(greyOf(rgb, width, height), (width - w) >> 1, (height - h) >> 1, w, h)
  // Caption boxes are in pixels of the frame, so the painting has to be of that size before they
  // are laid on it.
  return w === frame.width && h === frame.height ? shown : resizeGrey(shown, frame.width, frame.height)
}

/** From 0 to 1. */
function plateBrightness(painting: GreyPicture, { x, top, w, h }: ReelCaptionBox): number {
  // Keeps the edges inside the painting: a box at x = 10 would start at -20 and starts at 0, so
  // less is measured at a border.
  const across = (at: number) => clamp(Math.round(at), 0, painting.width)
  const down = (at: number) => clamp(Math.round(at), 0, painting.height)
  const [left, upper] = [across(x - AROUND.x), down(top - AROUND.y)]
  const behind = cropGrey(
    painting,
    left,
    upper,
    across(x + w + AROUND.x) - left,
    down(top + h + AROUND.y) - upper,
  )
  // Shrinking to one pixel with the box filter averages the whole area; a level of 128 gives about
  // 0.5.
  return (resizeGrey(behind, 1, 1, 'box').pixels[0] ?? 0) / 255
}
