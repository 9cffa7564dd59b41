import type { PromoProps } from '@vellora/records/compositions/motion-promo/motion-promo-props.ts'
import { writtenDirection } from '@vellora/records/text-style/reading-direction.ts'
import { readableLetters } from '@vellora/records/text-style/text-look.ts'
import type { CaptionGroup } from '@vellora/records/timings/caption-groups.ts'
import type { Composition, Context2D } from './composition.ts'
import { between, easeOut, overshoot, shareDone } from './composition-easing.ts'
import { paintText } from './composition-words.ts'
import {
  BASELINE_EM,
  CLEAR,
  layScene,
  measuredRow,
  type Promo,
  paintPill,
  paintScene,
} from './promo-scene.ts'

const DESIGN_WIDTH = 1080
const QUIET_FONT = { family: 'Bricolage Grotesque', weight: 500 }
const NAME = { size: 40, barTop: 62, barHeight: 6, barGap: 8 }
/** They are read on a phone, and often in place of the voice. */
const CAPTION = { size: 70, height: 118, padding: 40, growFrames: 4 }
/** Without the circling shapes, words that hold are a still picture to Check 2. */
const SHAPES = {
  disc: 250,
  orbit: 70,
  arc: 210,
  arcWidth: 44,
  arcAngle: 1.4 * Math.PI,
  arcFoot: 0.99,
  turnSeconds: 4,
  arriveFrames: 12,
}
/** Where the disc stands in scene after scene, as shares of the frame from the reading edge. The arc stands opposite. */
const CORNERS = [
  [0.95, 0],
  [0.08, 0.96],
  [0.92, 0.96],
  [0.05, 0],
] as const

/** Big moving type on a flat colour, between the product's name and the narrator's words. */
export const promoComposition: Composition<PromoProps> = props => ({
  size: props,
  fonts: [props.font, QUIET_FONT],
  prepare(stage) {
    const dir = writtenDirection(props.scenes.map(({ headline }) => headline).join(' '))
    const promo: Promo = {
      ...props,
      stage,
      dir,
      onward: dir === 'rtl' ? -1 : 1,
      unit: props.width / DESIGN_WIDTH,
      quietFont: QUIET_FONT,
    }
    const scenes = props.scenes.map(scene => layScene(scene, promo))
    const captions = props.captions.flatMap(group => inRows(group, promo))
    return {
      paint(context, frame) {
        const place = scenes.findLastIndex(({ from }) => from <= frame)
        const scene = scenes[place]
        if (!scene) return
        context.fillStyle = props.palette.background
        context.fillRect(0, 0, props.width, props.height)
        context.direction = dir
        const arrived = place === 0 ? 1 : shareDone(frame - scene.from + 1, SHAPES.arriveFrames)
        paintShapes(context, place, frame, arrived, promo)
        paintName(context, place + (frame - scene.from) / scene.frames, promo)
        paintScene(context, scene, frame, promo)
        paintCaption(context, frame, { ...promo, captions })
      },
    }
  },
})

function paintShapes(context: Context2D, scene: number, frame: number, arrived: number, promo: Promo): void {
  const { width, height, unit, fps, palette, dir } = promo
  const { shapes: colour = palette.accent } = palette
  const [across, down] = CORNERS[scene % CORNERS.length] ?? CORNERS[0]
  const x = (dir === 'rtl' ? 1 - across : across) * width
  const turn = (2 * Math.PI * frame) / fps / SHAPES.turnSeconds
  const grown = unit * between(0.3, 1, overshoot(arrived))
  context.save()
  context.fillStyle = colour
  context.beginPath()
  context.arc(
    x + SHAPES.orbit * unit * Math.cos(turn),
    down * height + SHAPES.orbit * unit * Math.sin(turn),
    SHAPES.disc * grown,
    0,
    2 * Math.PI,
  )
  context.fill()
  context.globalAlpha = 0.3
  context.strokeStyle = colour
  context.lineWidth = SHAPES.arcWidth * unit
  context.lineCap = 'round'
  context.beginPath()
  context.arc(width - x, (SHAPES.arcFoot - down) * height, SHAPES.arc * grown, turn, turn + SHAPES.arcAngle)
  context.stroke()
  context.restore()
}

/** `done` counts scenes, the one that is on by its share. */
function paintName(context: Context2D, done: number, promo: Promo): void {
  const { safe, unit, onward, palette, scenes, font } = promo
  const across = safe.right - safe.left
  const edge = onward > 0 ? safe.left : safe.right
  const { width, size } = fitted([promo.product], { font, size: NAME.size * unit }, across, promo)
  promo.stage.setFont(context, font, size)
  paintText(
    context,
    { text: promo.product, x: edge + (onward * width) / 2, y: safe.top + NAME.size * unit, size },
    { ink: palette.ink, shadows: [] },
  )

  const pitch = (across + NAME.barGap * unit) / scenes.length
  context.save()
  context.fillStyle = palette.ink
  for (const place of scenes.keys()) {
    for (const [opacity, share] of [
      [0.2, 1],
      [1, shareDone(done - place, 1)],
    ] as const) {
      context.globalAlpha = opacity
      context.fillRect(
        edge + onward * place * pitch,
        safe.top + NAME.barTop * unit,
        onward * share * (pitch - NAME.barGap * unit),
        NAME.barHeight * unit,
      )
    }
  }
  context.restore()
}

/** Words that are too wide for one row at their size are shown a part at a time. */
function inRows(group: CaptionGroup, promo: Promo): readonly CaptionGroup[] {
  const { words } = group
  const size = CAPTION.size * promo.unit
  const fits = (part: CaptionGroup['words']) =>
    measuredRow(
      part.map(({ text }) => text),
      promo.quietFont,
      size,
      promo,
    ).width <= captionRoom(promo)
  for (let parts = 1; parts <= words.length; parts++) {
    const starts = Array.from({ length: parts }, (_, part) => Math.round((part * words.length) / parts))
    const rows = starts.map((start, part) => words.slice(start, starts[part + 1]))
    if (parts < words.length && !rows.every(fits)) continue
    const fromOf = (part: number) =>
      part === 0 ? group.from : (rows[part]?.[0]?.from ?? group.from + group.frames)
    return rows.map((row, part) => ({
      from: fromOf(part),
      frames: fromOf(part + 1) - fromOf(part),
      words: row,
    }))
  }
  return [group]
}

function captionRoom({ safe, unit }: Promo): number {
  return safe.right - safe.left - 2 * CAPTION.padding * unit
}

/** The words come as they are said, on a pill that grows with them. */
function paintCaption(context: Context2D, frame: number, promo: Promo): void {
  const { safe, unit, onward, palette, quietFont } = promo
  const group = promo.captions.find(({ from, frames }) => from <= frame && frame < from + frames)
  if (!group) return
  const [padding, height] = [CAPTION.padding * unit, CAPTION.height * unit]
  const row = fitted(
    group.words.map(({ text }) => text),
    { font: quietFont, size: CAPTION.size * unit },
    captionRoom(promo),
    promo,
  )
  const now = Math.max(
    0,
    group.words.findLastIndex(({ from }) => from <= frame),
  )
  const spoken = row.words.filter(({ place }) => place <= now)
  const reach = (upTo: number) =>
    Math.max(
      0,
      ...spoken
        .filter(({ place }) => place <= upTo)
        .map(word => row.width / 2 + onward * word.x + word.width / 2),
    )
  const grown =
    now === 0 ? 1 : easeOut(shareDone(frame - (group.words[now]?.from ?? 0) + 2, CAPTION.growFrames))
  const width = between(reach(now - 1), reach(now), grown) + 2 * padding

  const middle = promo.captionsOnTop ? safe.top + CLEAR.name * unit + height / 2 : safe.bottom - height / 2
  context.save()
  context.translate((onward > 0 ? safe.left : safe.right) + (onward * width) / 2, middle)
  context.globalAlpha = 0.1
  paintPill(context, width, height, height / 2, palette.ink)
  context.globalAlpha = 1
  promo.stage.setFont(context, quietFont, row.size)
  const accent = readableLetters(palette.accent, palette.background, palette.ink)
  for (const { text, x, place } of spoken) {
    const at = {
      text,
      x: x + onward * (padding + (row.width - width) / 2),
      y: BASELINE_EM * row.size,
      size: row.size,
    }
    paintText(context, at, { ink: place === now ? accent : palette.ink, shadows: [] })
  }
  context.restore()
}

/** One row, made smaller when it is too wide. */
function fitted(
  words: readonly string[],
  { font, size: wanted }: { readonly font: Promo['quietFont']; readonly size: number },
  room: number,
  promo: Promo,
) {
  const size = wanted * Math.min(1, room / measuredRow(words, font, wanted, promo).width)
  return { ...measuredRow(words, font, size, promo), size }
}
