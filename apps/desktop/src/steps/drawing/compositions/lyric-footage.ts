import type { LyricProps } from '@vellora/records/compositions/lyric/lyric-props.ts'
import { seededRandom } from '@vellora/records/core/post-random.ts'
import { BURN_COLOURS, burnLight, type Stops } from '@vellora/records/drawing/general/general-drawing-burn.ts'
import type { Context2D, FootageFrame, Picture, Stage } from './composition.ts'
import { between } from './composition-easing.ts'

const GRAIN = { tile: 96, pixels: 3, opacity: 0.35 }

export function lyricFootageAt({ shots, footage, footageFrom }: LyricProps, frame: number): FootageFrame {
  const shot = shots?.findLast(({ from }) => from <= frame)
  if (!shot) return { file: footage, frame: footageFrom + frame }
  const into = frame - shot.from
  return shot.file
    ? { file: shot.file, frame: into }
    : { file: footage, frame: shot.footageFrom + Math.floor(into * (shot.rate ?? 1)) }
}

/** Paints what lies under the words: the shot in its framing, and the light burn over a cut. */
export function footagePainter(props: LyricProps, stage: Stage) {
  const { width, height, frames, shots = [] } = props
  const grain = grainTile(stage)
  return (context: Context2D, frame: number, footage: Picture | undefined) => {
    const place = shots.findLastIndex(({ from }) => from <= frame)
    const { from = 0, framing } = shots[place] ?? {}
    const share = (frame - from) / ((shots[place + 1]?.from ?? frames) - from)
    const zoom = framing ? between(...framing.zoom, share) : 1
    const [x, y] = [framing?.x ?? 50, framing?.y ?? 50]
    if (footage)
      context.drawImage(
        footage,
        ((1 - zoom) * width * x) / 100,
        ((1 - zoom) * height * y) / 100,
        width * zoom,
        height * zoom,
      )
    for (const [item, shot] of shots.entries()) {
      const light = shot.burn && item > 0 && burnLight(frame - shot.from, item - 1)
      if (light) paintBurn(context, light, item - 1, grain, props)
    }
  }
}

function paintBurn(
  context: Context2D,
  light: NonNullable<ReturnType<typeof burnLight>>,
  seed: number,
  grain: Picture,
  { width, height }: LyricProps,
) {
  // In a frame of one by one, the glow's ellipse and the leak's side need no pixels.
  const sides = [
    [0, 0, 1, 0],
    [1, 0, 0, 0],
    [0, 0, 0, 1],
    [0, 1, 0, 0],
  ] as const
  const [x, y] = [light.x / 100, light.y / 100]
  const [fromX, fromY, toX, toY] = sides[seed % sides.length] ?? sides[0]
  const layers = [
    [light.glow, withStops(context.createLinearGradient(fromX, fromY, toX, toY), BURN_COLOURS.leak)],
    [light.glow, withStops(context.createRadialGradient(x, y, 0, x, y, 0.68), BURN_COLOURS.glow)],
    [light.wash, withStops(context.createLinearGradient(0.3, 0, 0.7, 1), BURN_COLOURS.wash)],
  ] as const
  context.save()
  context.scale(width, height)
  context.globalCompositeOperation = 'screen'
  for (const [opacity, gradient] of layers.filter(([opacity]) => opacity > 0)) {
    context.globalAlpha = opacity
    context.fillStyle = gradient
    context.fillRect(0, 0, 1, 1)
  }
  context.restore()

  const side = GRAIN.tile * GRAIN.pixels
  context.save()
  context.globalCompositeOperation = 'overlay'
  context.globalAlpha = GRAIN.opacity * light.glow
  for (let left = -(light.noise % side); left < width; left += side) {
    for (let top = -((7 * light.noise) % side); top < height; top += side)
      context.drawImage(grain, left, top, side, side)
  }
  context.restore()
}

function grainTile(stage: Stage): Picture {
  const random = seededRandom(1)
  return stage.sprite(GRAIN.tile, GRAIN.tile, context => {
    for (let dot = 0; dot < GRAIN.tile ** 2; dot++) {
      context.fillStyle = `hsl(0, 0%, ${Math.round(30 + 40 * random())}%)`
      context.fillRect(dot % GRAIN.tile, Math.floor(dot / GRAIN.tile), 1, 1)
    }
  })
}

/** A canvas blends towards "transparent" through black, so that stop takes its neighbour's colour. */
function withStops(gradient: CanvasGradient, stops: Stops): CanvasGradient {
  let last = 'rgba(0, 0, 0, 1)'
  for (const [colour, percent] of stops) {
    last = colour === 'transparent' ? last.replace(/[\d.]+\)$/, '0)') : colour
    gradient.addColorStop(percent / 100, last)
  }
  return gradient
}
