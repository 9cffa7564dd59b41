/** A gouache landscape with the story's figures in it, painted from the words of a storybook plate's prompt. */
import type { SKRSContext2D } from '@napi-rs/canvas'
import { hollowfernFiles } from '@vellora/examples/storybook/sample-files.ts'
import type { FigureProps } from '@vellora/records/compositions/reel/reel-props.ts'
import { postRandom } from '@vellora/records/core/post-random.ts'
import { paintFigures } from '../../../src/steps/drawing/compositions/reel/reel-figure.ts'
import { CHIMNEY, FLAME, LAKE, type Scene, sceneOf, type Thing } from './storybook-scene.ts'

/**
 * Levels run from 0 to 255, but sums may leave that range or become fractions on the way; css
 * rounds and clamps them at the end.
 */
type Rgb = readonly number[]
type Box = readonly [x: number, y: number, w: number, h: number]
type Easel = ReturnType<typeof createEasel>
type Cast = Record<'POSE' | 'ACCENT', Record<string, string>> & { COLOURS: Record<string, Rgb> }

/**
 * The painters work in this frame whatever the canvas size, since paintStorybook scales the pen to
 * it.
 */
const [W, H] = [1080, 1920]
/**
 * The share of the height where figures stand: 0.85 of 1920 is 1632. The bench's feet rest at the
 * same height.
 */
const FEET = 0.85

/** The sky from top to horizon, and how much of the top's colour lies over the land. */
const LIGHTS: Readonly<Record<Scene['hour'], { sky: readonly [Rgb, Rgb, Rgb]; gloom: number }>> = {
  dawn: {
    sky: [
      [66, 84, 126],
      [136, 116, 146],
      [248, 204, 158],
    ],
    gloom: 0.22,
  },
  morning: {
    sky: [
      [48, 102, 146],
      [84, 138, 172],
      [232, 228, 200],
    ],
    gloom: 0.04,
  },
  dusk: {
    sky: [
      [62, 58, 104],
      [150, 96, 118],
      [244, 170, 98],
    ],
    gloom: 0.34,
  },
  night: {
    sky: [
      [16, 24, 52],
      [34, 52, 92],
      [82, 104, 138],
    ],
    gloom: 0.58,
  },
}
const LANDS: Readonly<Record<Scene['season'], { ground: Rgb; leaves: Rgb }>> = {
  autumn: { ground: [160, 132, 66], leaves: [206, 132, 52] },
  winter: { ground: [226, 232, 240], leaves: [238, 242, 248] },
  spring: { ground: [128, 158, 90], leaves: [240, 200, 204] },
  summer: { ground: [112, 138, 70], leaves: [72, 116, 68] },
}
const WOOD = [84, 60, 46]
const LAMPLIGHT = 'rgb(255,214,128)'

/**
 * The order here is the order of painting, so a later thing covers an earlier one where they meet.
 * A painter finds the origin at the spot where its thing touches the ground, and negative y goes
 * up.
 */
const THINGS: Readonly<Record<Thing, (easel: Easel) => void>> = {
  cottage,
  tree: easel => tree(easel, 1),
  sapling: easel => tree(easel, 0.36),
  lantern,
}

export function isStorybookPrompt(prompt: string): boolean {
  return prompt.includes('storybook painting')
}

/**
 * Paints from back to front: sky, land, things, benches, figures, grass. The steps share one
 * random source made from the prompt, so an extra draw in an early step also changes the strokes
 * of the later ones.
 */
export function paintStorybook(
  pen: SKRSContext2D,
  size: { width: number; height: number },
  prompt: string,
): void {
  // The rest of the prompt speaks of roofs and trees in general.
  const scene = sceneOf(prompt.split('The whole frame is')[0] ?? '')
  const easel = createEasel(pen, scene, postRandom(prompt))
  // From here on coordinates are those of the 1080 by 1920 frame; a canvas of 540 by 960 gets a
  // scale of 0.5 both ways. Another aspect ratio stretches the picture.
  pen.scale(size.width / W, size.height / H)
  sky(easel)
  land(easel)
  for (const [thing, paint] of Object.entries(THINGS)) {
    // The scene holds just the things its words place, and the rest are skipped. A cottage on the
    // left has the spot 0.23, 0.69, so its origin moves to 248.4, 1324.8.
    const spot = new Map(Object.entries(scene.things)).get(thing)
    if (!spot) continue
    // Restoring afterwards takes back the move to the spot, and also the scaling that tree does by
    // itself.
    pen.save()
    pen.translate(spot.x * W, spot.y * H)
    paint(easel)
    pen.restore()
  }
  const figures = figuresOf(prompt)
  // Seated figures, apart from those on the ground, have a y above FEET, and that alone decides
  // who gets a bench. It comes before the figures so that they sit in front of it.
  for (const { x } of figures.filter(({ y }) => y < FEET)) bench(easel, x * W)
  paintFigures(pen, { figures, frames: 1 }, { width: W, height: H, fps: 30 }, 0)
  grass(easel)
}

/**
 * Binds the pen, the light and the random source into the helpers that the painters take apart.
 * The season's ground and leaves are handed over unlit, so a painter passes them through lit
 * itself.
 */
function createEasel(pen: SKRSContext2D, scene: Scene, random: () => number) {
  const light = LIGHTS[scene.hour]
  const between = (from: number, to: number) => from + (to - from) * random()
  // Draws a colour towards the top of the sky. Summer ground [112, 138, 70] at dusk, with a gloom
  // of 0.34, becomes about [95, 111, 82].
  const lit = (colour: Rgb) => mixed(colour, light.sky[0], light.gloom)

  // The last two numbers are radii, not widths, and x and y are the centre. A small random tilt
  // keeps neighbouring strokes from lining up.
  function dab(colour: Rgb, opacity: number, x: number, y: number, across: number, down: number): void {
    pen.fillStyle = css(colour, opacity)
    pen.beginPath()
    pen.ellipse(x, y, across, down, between(-0.12, 0.12), 0, 2 * Math.PI)
    pen.fill()
  }

  /** Fills a shape and works it over with lighter and darker strokes. */
  function brushed(colour: Rgb, corners: readonly (readonly [number, number])[]): void {
    const [xs, ys] = [corners.map(([x]) => x), corners.map(([, y]) => y)]
    const [x, y] = [Math.min(...xs), Math.min(...ys)]
    pen.save()
    pen.beginPath()
    // On an empty path the first lineTo acts as a moveTo, and fill and clip close the shape, so
    // the corners need neither a start nor a repeated end.
    for (const corner of corners) pen.lineTo(...corner)
    pen.fillStyle = css(colour)
    pen.fill()
    pen.clip()
    // The strokes are scattered over the shape's bounding box, and the clip cuts off what falls
    // outside its outline. Without the restore after it, that clip would also cut whatever is
    // painted next.
    strokes(() => colour, [x, y, Math.max(...xs) - x, Math.max(...ys) - y], 16)
    pen.restore()
  }

  function strokes(colourAt: (y: number) => Rgb, [left, top, w, h]: Box, variation: number): void {
    // One stroke for every 900 square units, with a remainder rounded up: 280 by 140 gives 43.6,
    // and so 44 strokes. An empty box gets none.
    for (let count = (w * h) / 900; count > 0; count--) {
      // One shade is added to all three levels, which makes a stroke lighter or darker with little
      // change of hue.
      const [y, shade] = [between(top, top + h), between(-variation, variation)]
      const colour = colourAt(y).map(level => level + shade)
      dab(colour, 0.4, between(left, left + w), y, between(24, 90), between(3, 11))
    }
  }

  return { pen, scene, light, between, lit, dab, brushed, strokes, ...LANDS[scene.season] }
}

function sky({ pen, scene, light, between, dab, strokes }: Easel): void {
  const [top, middle, horizon] = light.sky
  // Blends top to middle down to 780, then middle to horizon over the next 340; at 950 it is
  // halfway through the second blend. The cap at 1 holds the horizon's colour below 1120 instead
  // of running past it.
  const colourAt = (y: number) =>
    y < 780 ? mixed(top, middle, y / 780) : mixed(middle, horizon, Math.min(1, (y - 780) / 340))
  // Bands are 9 high but 8 apart, and the overlap keeps seams from showing once the pen is scaled.
  for (let y = 0; y < H; y += 8) {
    pen.fillStyle = css(colourAt(y))
    pen.fillRect(0, y, W, 9)
  }
  strokes(colourAt, [0, 0, W, 1200], 7)
  const isNight = scene.hour === 'night'
  if (isNight)
    for (let star = 0; star < 70; star++)
      dab([250, 244, 220], between(0.2, 0.8), between(0, W), between(0, 900), 2.4, 2.4)
  // At night and in the morning the disc hangs high. At dawn and dusk it sits at 1010, where the
  // land painted afterwards can cover its lower part.
  const [x, y] = [between(160, 920), isNight || scene.hour === 'morning' ? between(150, 230) : 1010]
  // The faint discs overlap, so the glow gathers towards the middle, where the four together cover
  // about a quarter.
  for (const reach of [190, 150, 115, 85]) dab([255, 238, 196], 0.07, x, y, reach, reach)
  dab([255, 244, 212], 1, x, y, 56, 56)
}

/**
 * Ridges go from far to near, and each is filled down to the bottom of the frame, so a nearer one
 * must come later to cover the one behind. The share of haze falls from 0.62 to none on the way,
 * which gives the depth.
 */
function land({ pen, scene, light, ground, between, lit, brushed }: Easel): void {
  const haze = mixed(light.sky[1], light.sky[2], 0.12)
  const ridge = (y: number, swell: number, waves: number, colour: Rgb) => {
    const [phase, other] = [between(0, 7), between(0, 7)]
    // The two waves together reach at most 1.35 times the swell from y, so the far ridge's crest
    // stays between about 1040 and 1110.
    const heightAt = (x: number) =>
      y + swell * (Math.sin((x / W) * waves + phase) + 0.35 * Math.sin((x / W) * waves * 2.7 + other))
    const crest = Array.from({ length: 55 }, (_, at) => [at * 20, heightAt(at * 20)] as const)
    brushed(colour, [...crest, [W, H], [0, H]])
    return heightAt
  }
  if (scene.hasMountains) ridge(1000, 62, 11, mixed(haze, [230, 226, 232], 0.18))
  const farAt = ridge(1075, 26, 5, mixed(lit(ground), haze, 0.62))
  const firs = mixed(lit([44, 78, 66]), haze, 0.42)
  // Thirteen firs stand in one row along the far ridge. Their feet go 14 below its crest, so that
  // none floats where the ground slopes.
  for (let x = between(0, 700), left = 13; left > 0; left--, x += between(14, 34)) {
    const [foot, tall] = [farAt(x) + 14, between(44, 88)]
    brushed(firs, [
      [x - 16, foot],
      [x, foot - tall],
      [x + 16, foot],
    ])
  }
  if (scene.hasLake) {
    // The water starts at about 1115, just below the far ridge's lowest crest, and is filled to
    // the bottom; the ridge at 1296 then forms the near bank. That crest rises no higher than
    // about 1277, which leaves the LAKE box, ending at 1267, uncovered.
    const shore = LAKE.y * H - 8
    brushed(mixed(light.sky[2], light.sky[0], 0.42), [
      [0, shore],
      [W, shore],
      [W, H],
      [0, H],
    ])
  } else ridge(1180, 36, 4, mixed(lit(ground), haze, 0.34))
  ridge(1296, 14, 4, mixed(lit(ground), haze, 0.12))
  ridge(1440, 34, 3, lit(ground))
  if (scene.hasPath) {
    const bend = between(-130, 130)
    // One side of the path, from far to near. Half its width grows from 8 to 338, and the factor 1
    // - near takes the bend away again, so the path ends in the middle of the frame's lower edge.
    const edge = (side: number) =>
      Array.from({ length: 21 }, (_, at) => {
        const near = at / 20
        return [
          W / 2 + bend * Math.sin(near * 5.5) * (1 - near) + side * (8 + 330 * near ** 1.3),
          1312 + 610 * near,
        ] as const
      })
    // The second edge is reversed so that the outline goes down one side and back up the other;
    // otherwise it would cross itself.
    brushed(lit(mixed(ground, [206, 182, 150], 0.75)), [...edge(-1), ...edge(1).reverse()])
  }
  const shade = pen.createLinearGradient(0, 1640, 0, H)
  for (const stop of [0, 1]) shade.addColorStop(stop, css([24, 28, 34], 0.3 * stop))
  pen.fillStyle = shade
  pen.fillRect(0, 1640, W, H)
}

function cottage({ pen, scene, lit, dab, brushed }: Easel): void {
  // The chimney's top comes from the shared scene constant, at 81, -284 from the cottage's spot.
  // Its shaft ends at -150, behind the roof that is painted over it.
  const [x, y] = [CHIMNEY.x * W, CHIMNEY.y * H]
  dab([20, 20, 30], 0.2, 0, 2, 190, 16)
  brushed(lit([150, 120, 104]), [
    [x - 17, y],
    [x + 17, y],
    [x + 17, -150],
    [x - 17, -150],
  ])
  brushed(lit([232, 216, 186]), [
    [-140, 0],
    [-140, -140],
    [140, -140],
    [140, 0],
  ])
  brushed(lit(scene.season === 'winter' ? [250, 250, 252] : [92, 84, 96]), [
    [-168, -130],
    [-104, -248],
    [104, -248],
    [168, -130],
  ])
  brushed(lit([62, 92, 104]), [
    [-26, 0],
    [-26, -98],
    [26, -98],
    [26, 0],
  ])
  for (const left of [-112, 60]) {
    // Panes are filled without lit, so lamplight keeps its full strength in a dark scene. Panes 0
    // to 3 make two columns and two rows of 24 with gaps of 4.
    pen.fillStyle = scene.hour === 'morning' ? css([96, 122, 140]) : LAMPLIGHT
    for (const pane of [0, 1, 2, 3]) pen.fillRect(left + 28 * (pane % 2), -100 + 28 * (pane >> 1), 24, 24)
  }
}

function tree({ pen, scene, leaves, between, lit, dab, brushed }: Easel, scale: number): void {
  pen.scale(scale, scale)
  dab([20, 20, 30], 0.2, 0, 0, 170, 20)
  // Every branch grows from the same trunk, and outer tips hang lower: a reach of 10 ends at -413,
  // one of 135 at -325.5.
  for (const reach of [-130, -60, 10, 75, 135]) {
    const tip = [reach, -420 + Math.abs(reach) * 0.7] as const
    brushed(lit(WOOD), [[-26, 0], [-14, -190], tip, [14, -180], [26, 0]])
  }
  for (let left = scene.season === 'winter' ? 0 : 520; left > 0; left--) {
    // The square root spreads the leaves evenly over the crown; a plain random distance would
    // crowd them at its centre.
    const [angle, far] = [between(0, 7), Math.sqrt(between(0, 1))]
    const [x, y] = [Math.cos(angle) * far * 205, Math.sin(angle) * far * 125]
    // Negative y is up, so leaves at the top gain up to 27.5 levels and those at the bottom lose
    // as much, as if lit from above.
    const shade = between(-20, 20) - y * 0.22
    dab(lit(leaves.map(level => level + shade)), 0.85, x, y - 365, between(14, 30), between(9, 18))
  }
}

function lantern({ scene, lit, dab, brushed }: Easel): void {
  const y = FLAME.y * H
  const iron = lit([44, 42, 50])
  // The glow lies flat on the ground around the post's foot, which is why its discs are 4.5 times
  // as wide as they are high.
  if (scene.hour !== 'morning')
    for (const reach of [260, 190, 120]) dab([255, 206, 128], 0.09, 0, 0, reach, reach / 4.5)
  brushed(iron, [
    [-11, 0],
    [-5, y],
    [5, y],
    [11, 0],
  ])
  // The glass skips lit, unlike the iron around it, and so stays bright at night.
  brushed(
    [255, 218, 138],
    [
      [-18, y + 32],
      [-28, y - 28],
      [28, y - 28],
      [18, y + 32],
    ],
  )
  brushed(iron, [
    [-38, y - 26],
    [0, y - 58],
    [38, y - 26],
  ])
}

function bench({ lit, brushed }: Easel, middle: number): void {
  // The seat's top is 50 above FEET, the same 50 by which figuresOf raises a seated figure. The
  // two must change together.
  const [top, foot] = [FEET * H - 50, FEET * H]
  const plank = (x: number, y: number, w: number, h: number) =>
    brushed(lit(WOOD), [
      [x, y],
      [x + w, y],
      [x + w, y + h],
      [x, y + h],
    ])
  for (const leg of [-95, 40]) plank(middle + leg, top, 14, foot - top)
  plank(middle - 115, top, 190, 16)
}

function grass({ pen, ground, between, lit }: Easel): void {
  pen.lineCap = 'round'
  for (let left = 240; left > 0; left--) {
    const side = between(0, 1) < 0.5 ? -1 : 1
    // Blades root 300 to 560 from the centre on either side, which keeps the middle clear for the
    // figures, and below the line of their feet.
    const [x, y, shade] = [W / 2 + side * between(300, 560), between(1640, H + 30), between(-60, 10)]
    pen.strokeStyle = css(lit(ground.map(level => level + shade)), 0.8)
    pen.lineWidth = between(3, 6)
    pen.beginPath()
    pen.moveTo(x, y)
    pen.quadraticCurveTo(x, y - 30, x + between(-22, 22), y - between(36, 76))
    pen.stroke()
  }
}

/** Reads the figures back from the words that the Example's cast gives them. */
function figuresOf(prompt: string): readonly FigureProps[] {
  const cast: Cast = JSON.parse(hollowfernFiles('plates/cast.json'))
  // The people stand between "plain wall): " and the next full stop with a space, parted by
  // semicolons. A prompt without that passage gives a picture without figures.
  const people = /plain wall\): (.*?)\. /.exec(prompt)?.[1]?.split('; ') ?? []
  return people.map((words, index) => {
    // A pose is known by the words that end the description. The first match in the cast's order
    // wins, and without one the figure stands.
    const pose = Object.keys(cast.POSE).find(name => words.endsWith(cast.POSE[name] ?? '')) ?? 'stand'
    const color = css(
      Object.entries(cast.COLOURS).find(([name]) => words.includes(`a ${name} `))?.[1] ?? WOOD,
    )
    // The article is dropped before the search, so "a hat" in the cast is looked for as "hat".
    const worn = Object.entries(cast.ACCENT).filter(([, said]) => words.includes(said.replace(/^an? /, '')))
    const child = words.includes('child')
    return {
      role: words,
      pose,
      to: pose,
      at: 0,
      x: people.length === 1 ? 0.5 : 0.39 + 0.23 * index,
      y: /^sit(?!_ground)/.test(pose) ? FEET - 50 / H : FEET,
      height: child ? 0.13 : 0.19,
      facing: index === 0 ? 1 : -1,
      child,
      accents: words.startsWith('our hero')
        ? [{ kind: 'scarf', color: '#b5452b' }]
        : worn.map(([kind]) => ({ kind, color })),
    }
  })
}

/**
 * A share of 0 gives the first colour and 1 the second; shares are not clamped here.
 */
function mixed(one: Rgb, other: Rgb, share: number): Rgb {
  return one.map((level, at) => level + ((other[at] ?? 0) - level) * share)
}

/**
 * Clamping matters because strokes add their shade to colours near the limit: 250 + 16 is written
 * as 255.
 */
function css(colour: Rgb, opacity = 1): string {
  return `rgba(${colour.map(level => Math.max(0, Math.min(255, Math.round(level))))},${opacity.toFixed(3)})`
}
