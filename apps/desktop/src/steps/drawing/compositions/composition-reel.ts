import type { FrameBox, ReelProps, ShotProps } from '@vellora/records/compositions/reel/reel-props.ts'
import type { Context2D, Film, FilmSize, Painter, Picture, Stage } from './composition.ts'
import { CAPTION_FONT, captionPainter } from './reel/reel-captions.ts'
import { paintFigures } from './reel/reel-figure.ts'
import { lifePainter } from './reel/reel-life.ts'
import { createPuffs } from './reel/reel-puffs.ts'

/** The frame is scaled about `FOCUS`, then shifted sideways. */
type View = { readonly scale: number; readonly shift: number }

const FOCUS = { x: 0.5, y: 0.6 }
const PUSH = 0.07
const DRIFT = { scale: 1.06, pixels: 56 }
const STILL: View = { scale: 1, shift: 0 }

/** Each takes the share of the shot that has passed. A camera that drifts left moves the painting right. */
const CAMERAS = new Map<string, (share: number) => View>([
  ['push', share => ({ scale: 1 + PUSH * share, shift: 0 })],
  ['drift_left', share => ({ scale: DRIFT.scale, shift: DRIFT.pixels * (share - 0.5) })],
  ['drift_right', share => ({ scale: DRIFT.scale, shift: DRIFT.pixels * (0.5 - share) })],
])

const DUSK = ['#4f4a72', '#b8746a', '#e9b271', '#6a4a3c']
const VEIL = { feather: 120, blur: 22, shrink: 4 }

/** Painted shots that breathe: a slow camera, small living details, and figures where none are painted in. */
export function reelComposition(props: ReelProps): Film {
  const { width, height, fps, frames, shots } = props
  return {
    size: { width, height, fps, frames },
    fonts: props.show_captions ? [CAPTION_FONT] : [],
    pictures: shots.flatMap(({ plate }) => plate ?? []),
    prepare: stage => prepareReel(props, stage),
  }
}

function prepareReel(props: ReelProps, stage: Stage): Painter {
  const { width, height, fps, shots } = props
  const puffs = createPuffs(stage)
  const paintCaptions = props.show_captions ? captionPainter(props.captions, stage, puffs) : undefined
  // Only one shot's backdrop is cached: twenty of them in each thread would take most of a gigabyte.
  let cached: { shot: ShotProps; backdrop: Picture; paintLife: ReturnType<typeof lifePainter> } | undefined

  return {
    paint(context, frame) {
      const shot = shots.findLast(({ from }) => from <= frame)
      if (!shot) return
      if (cached?.shot !== shot) {
        cached = {
          shot,
          backdrop: backdropOf(shot, props, stage),
          paintLife: lifePainter(shot, props, puffs),
        }
      }
      const into = frame - shot.from
      const { scale, shift } = CAMERAS.get(shot.camera)?.(into / Math.max(1, shot.frames - 1)) ?? STILL
      context.save()
      context.translate(width * FOCUS.x + shift, height * FOCUS.y)
      context.scale(scale, scale)
      context.translate(-width * FOCUS.x, -height * FOCUS.y)
      context.drawImage(cached.backdrop, 0, 0, width, height)
      paintFigures(context, shot, props, into)
      // On the film's clock, so that two shots of one plate join without a jump.
      cached.paintLife(context, frame / fps)
      context.restore()
      paintCaptions?.(context, frame)
    },
  }
}

/** The plate cut to the frame, with its veil; as large as the camera ever shows it. */
function backdropOf({ plate, calm, veil = 0 }: ShotProps, size: FilmSize, stage: Stage): Picture {
  const { width, height } = size
  const [across, down] = [Math.round(width * (1 + PUSH)), Math.round(height * (1 + PUSH))]
  return stage.sprite(across, down, context => {
    context.scale(across / width, down / height)
    if (plate === null) return paintDusk(context, size)
    const painting = stage.picture(plate)
    paintCovering(context, painting, size)
    if (!calm || veil <= 0) return
    context.globalAlpha = veil
    context.drawImage(veilOf(painting, calm, size, stage), 0, 0, width, height)
  })
}

function paintDusk(context: Context2D, { width, height }: FilmSize): void {
  const sky = context.createLinearGradient(0, 0, 0, height)
  for (const [at, colour] of DUSK.entries()) sky.addColorStop(at / (DUSK.length - 1), colour)
  context.fillStyle = sky
  context.fillRect(0, 0, width, height)
}

function paintCovering(context: Context2D, painting: Picture, { width, height }: FilmSize): void {
  const scale = Math.max(width / painting.width, height / painting.height)
  const [across, down] = [painting.width * scale, painting.height * scale]
  context.drawImage(painting, (width - across) / 2, (height - down) / 2, across, down)
}

/** A small blurred copy of the painting that is whole inside the box and fades out around it. */
function veilOf(painting: Picture, { x, y, w, h }: FrameBox, size: FilmSize, stage: Stage): Picture {
  const { feather, blur, shrink } = VEIL
  const small = (paint: (context: Context2D) => void) =>
    stage.sprite(Math.ceil(size.width / shrink), Math.ceil(size.height / shrink), context => {
      context.scale(1 / shrink, 1 / shrink)
      paint(context)
    })
  const mask = small(context => {
    context.filter = `blur(${feather / 4 / shrink}px)`
    context.fillRect(x - feather / 2, y - feather / 2, w + feather, h + feather)
  })
  return small(context => {
    context.filter = `blur(${blur / shrink}px)`
    paintCovering(context, painting, size)
    context.filter = 'none'
    context.globalCompositeOperation = 'destination-in'
    context.drawImage(mask, 0, 0, size.width, size.height)
  })
}
