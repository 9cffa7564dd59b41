import { createHash } from 'node:crypto'
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { roundTo2 } from '@vellora/records/core/rounding.ts'
import { LAUNCH_FILM_CAPTURE } from '@vellora/records/launch-film/launch-film-capture.ts'
import type { CaptureBox, CapturedFeature, ScreenPicture } from '@vellora/records/launch-film/screens.ts'
import { type OpenProduct, PAGE_SIZE } from './capture-browser.ts'
import { contentOf } from './capture-page.ts'
import { CaptureProblem } from './capture-problem.ts'

const SHOT_MS = 20_000
const RESCALE_MS = 120
const PNG = { signature: 0x89504e47, widthAt: 16, heightAt: 20, headerBytes: 24 }

export type ScreenKeeper = ReturnType<typeof screenKeeper>

/** Takes screens into `folder`, each content once, and returns their paths under `listed`. */
export function screenKeeper({ page, protocol }: OpenProduct, folder: string, listed: string) {
  const byContent = new Map<string, ScreenPicture>()
  const measured = new Map<string, readonly CaptureBox[]>()

  async function save(name: string, png: Buffer): Promise<string> {
    const hash = createHash('sha256').update(png).digest('hex')
    const known = byContent.get(hash)
    if (known) return known.file
    const picture = { file: `${listed}/${name}.png`, ...sizeOf(png) }
    await writeFile(join(folder, `${name}.png`), png)
    byContent.set(hash, picture)
    return picture.file
  }

  async function screen(name: string): Promise<string> {
    const content = await contentOf(page)
    const png = await page.screenshot({
      type: 'png',
      animations: 'disabled',
      caret: 'hide',
      timeout: SHOT_MS,
    })
    const file = await save(name, png)
    if (content) measured.set(file, [...(measured.get(file) ?? []), content])
    return file
  }

  async function closeUp(name: string, clip: CaptureBox): Promise<string> {
    const { scale, closeScale, zoom } = LAUNCH_FILM_CAPTURE
    const scaleTo = (pixels: number) =>
      protocol.send('Emulation.setDeviceMetricsOverride', {
        ...PAGE_SIZE,
        deviceScaleFactor: pixels * zoom,
        mobile: false,
      })
    try {
      await scaleTo(closeScale)
      await page.waitForTimeout(RESCALE_MS)
      // The protocol's clip counts from the top of the document, ours from the top of the frame.
      const { pageX, pageY } = (await protocol.send('Page.getLayoutMetrics')).cssVisualViewport
      const { data } = await protocol.send('Page.captureScreenshot', {
        format: 'png',
        clip: {
          x: clip.x / zoom + pageX,
          y: clip.y / zoom + pageY,
          width: clip.width / zoom,
          height: clip.height / zoom,
          scale: 1,
        },
        captureBeyondViewport: false,
      })
      return await save(name, Buffer.from(data, 'base64'))
    } finally {
      await scaleTo(scale)
    }
  }

  /** All screens of features that share one get the same content box, so that the camera does not jump between them. */
  function pictures(features: readonly CapturedFeature[]): readonly ScreenPicture[] {
    const groups = screenGroups(features)
    return [...byContent.values()].map(picture => {
      const group = groups.find(files => files.includes(picture.file)) ?? []
      const boxes = group.flatMap(file => measured.get(file) ?? [])
      return boxes.length > 0 ? { ...picture, content: boxAround(boxes) } : picture
    })
  }

  return { screen, closeUp, pictures }
}

function screenGroups(features: readonly CapturedFeature[]): readonly (readonly string[])[] {
  let groups: readonly (readonly string[])[] = []
  for (const { start, presses } of features) {
    const files = [start, ...presses.flatMap(({ before, after }) => [before, after])]
    const sharing = groups.filter(group => group.some(file => files.includes(file)))
    groups = [...groups.filter(group => !sharing.includes(group)), [...sharing.flat(), ...files]]
  }
  return groups
}

function boxAround(boxes: readonly CaptureBox[]): CaptureBox {
  const x = Math.min(...boxes.map(box => box.x))
  const y = Math.min(...boxes.map(box => box.y))
  const right = Math.max(...boxes.map(box => box.x + box.width))
  const bottom = Math.max(...boxes.map(box => box.y + box.height))
  return { x, y, width: roundTo2(right - x), height: roundTo2(bottom - y) }
}

function sizeOf(png: Buffer): Pick<ScreenPicture, 'width' | 'height'> {
  if (png.length < PNG.headerBytes || png.readUInt32BE(0) !== PNG.signature) {
    throw new CaptureProblem("Vellora's browser gave a screen that is not a picture.")
  }
  return { width: png.readUInt32BE(PNG.widthAt), height: png.readUInt32BE(PNG.heightAt) }
}
