import type { Context2D, Picture, Stage } from '../composition.ts'

/** Paints a soft oval of a colour ("r,g,b") about a point. Its opacity is the context's. */
export type Puffs = (
  context: Context2D,
  colour: string,
  x: number,
  y: number,
  across: number,
  down?: number,
) => void

const RADIUS = 64
const STOPS = 8

/** One prepared sprite a colour stands in for every blur. */
export function createPuffs(stage: Stage): Puffs {
  const sprites = new Map<string, Picture>()
  return (context, colour, x, y, across, down = across) => {
    const sprite = sprites.get(colour) ?? stage.sprite(2 * RADIUS, 2 * RADIUS, pen => paintPuff(pen, colour))
    sprites.set(colour, sprite)
    context.drawImage(sprite, x - across, y - down, 2 * across, 2 * down)
  }
}

function paintPuff(context: Context2D, colour: string): void {
  const fade = context.createRadialGradient(RADIUS, RADIUS, 0, RADIUS, RADIUS, RADIUS)
  for (let stop = 0; stop <= STOPS; stop++) {
    const opacity = (1 + Math.cos((Math.PI * stop) / STOPS)) / 2
    fade.addColorStop(stop / STOPS, `rgba(${colour},${opacity.toFixed(3)})`)
  }
  context.fillStyle = fade
  context.fillRect(0, 0, 2 * RADIUS, 2 * RADIUS)
}
