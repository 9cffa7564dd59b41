/*
 * Measures one sample blueprint and draws the result as three pictures: a timeline with a bar for
 * each stretch that a part shows, and the words of two single frames inside their boxes. The
 * pictures are made when the module loads, so a blueprint that can't be measured stops the import
 * with its problems.
 */
import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import { measureBlueprint } from '@vellora/records/blueprint/measure-blueprint.ts'
import type {
  BlueprintMeasures,
  MeasuredBlueprint,
  MeasuredPart,
  MeasuredWords,
} from '@vellora/records/blueprint/measured-blueprint.ts'
import { type LayoutPicture, type PictureBox, svgText } from '../layout-picture.ts'

/**
 * The names take the first 200 of the 1500 across, which leaves 1300 for the frames.
 */
const TIMELINE = { width: 1500, row: 90, names: 200 }
const WORDS_SIZE = 64

const SONG = 'Hold on to the little light, until the morning comes. שמרו על האור הקטן. 🌞'
/**
 * Stands for what real files would give. The keys repeat the links and the sound's id in
 * BLUEPRINT, so they must change together. Beats come every half second, from 0 to 11.5; words
 * start 0.7 s apart and last 0.6 s, so the last of the 15 ends at 10.4 s, within the song's 12.
 */
const MEASURES: BlueprintMeasures = {
  files: {
    'linked:video': [{ path: 'lake.mp4', seconds: 6 }],
    'linked:music': [{ path: 'song.mp3', seconds: 60 }],
  },
  sounds: {
    song: {
      seconds: 12,
      grid: { beats: Array.from({ length: 24 }, (_, beat) => beat / 2) },
      words: SONG.split(' ').map((word, index) => ({ word, start: index * 0.7, end: index * 0.7 + 0.6 })),
    },
  },
}

const BLUEPRINT: Blueprint = {
  blueprint: 1,
  size: [1080, 1920],
  fps: 30,
  length: 12,
  parts: [
    { id: 'lake', kind: 'footage', from: { linked: 'video' }, items: [{ from: 0 }, { from: 6 }] },
    {
      id: 'card',
      kind: 'scene',
      draws: 'card',
      items: [{ from: { beat: 3, of: 'song' }, to: { beat: 9, of: 'song' } }],
    },
    {
      id: 'title',
      kind: 'words',
      zone: 'top',
      items: [
        { text: 'One lake', from: 0, to: 4 },
        { text: 'אגם אחד גדול', from: 4 },
      ],
    },
    { id: 'captions', kind: 'words', zone: 'lower', items: { rule: 'captions', follow: 'song' } },
    { id: 'song', kind: 'sound', role: 'music', from: { linked: 'music' } },
  ],
}

export const pictures: readonly LayoutPicture[] = picturesOf(BLUEPRINT, MEASURES)

/** When everything shows, and where the words stand at two moments. */
function picturesOf(blueprint: Blueprint, measures: BlueprintMeasures): readonly LayoutPicture[] {
  const measured = measureBlueprint(blueprint, measures)
  if (!measured.ok) throw new Error(measured.problems.join('\n'))
  const { value } = measured
  // Rounded down to whole frames: of 360 frames, these are 72 and 288.
  return [timeline(value), ...[0.2, 0.8].map(share => frame(value, Math.floor(value.frames * share)))]
}

function timeline({ parts, frames }: MeasuredBlueprint): LayoutPicture {
  const { width, row, names } = TIMELINE
  // Of 360 frames, frame 0 lies at 200, frame 180 at 850 and frame 360 at 1500, the right edge.
  const xOf = (at: number) => names + (at * (width - names)) / frames
  // A part without items gets one bar from its own start and end, so its row isn't left empty.
  const bars = parts.flatMap((part, index) =>
    (part.items.length > 0 ? part.items : [part]).map(({ from, to }, place) => ({
      label: labelOf(part, place),
      box: { x: xOf(from), y: index * row + 8, width: xOf(to) - xOf(from), height: row - 16 },
    })),
  )
  // An empty label stays an empty string and adds nothing to the joined SVG.
  const labels = bars.map(({ label, box }) => label && textAt(label, box.x + 6, box.y + 46, 20))
  return {
    name: `The ${frames} frames`,
    width,
    height: parts.length * row,
    drawing: {
      svg: [...parts.map(({ id }, index) => textAt(id, 12, index * row + 54, 28)), ...labels].join(''),
    },
    boxes: bars.map(({ box }) => box),
  }
}

function labelOf(part: MeasuredPart, place: number): string {
  return part.kind === 'words' ? (part.items[place]?.text ?? '') : String(place + 1)
}

function frame({ size: [width, height], safe, parts }: MeasuredBlueprint, at: number): LayoutPicture {
  const words = parts.filter((part): part is MeasuredWords => part.kind === 'words')
  // An item shows from its first frame up to, but not including, its `to`. Where one ends on the
  // frame at which the next begins, only the next is drawn.
  const lines = words.flatMap(({ box, items }) =>
    items
      .filter(({ from, to }) => from <= at && at < to)
      .map(({ text, dir }) => {
        const middle = `x="${(box.left + box.right) / 2}" y="${(box.top + box.bottom) / 2}"`
        return `<text ${middle} direction="${dir}" text-anchor="middle" font-size="${WORDS_SIZE}" fill="#fff">${svgText(text)}</text>`
      }),
  )
  // The safe area and the box of each words part are outlined even when no text shows in them at
  // this frame.
  return {
    name: `Frame ${at}`,
    width,
    height,
    drawing: { svg: lines.join('') },
    boxes: [safe, ...words.map(({ box }) => box)].map(boxOf),
  }
}

function boxOf({ left, right, top, bottom }: MeasuredBlueprint['safe']): PictureBox {
  return { x: left, y: top, width: right - left, height: bottom - top }
}

/**
 * `y` is the baseline, not the top, which is why the callers add more to it than to the box's
 * edge.
 */
function textAt(text: string, x: number, y: number, size: number): string {
  return `<text x="${x}" y="${y}" font-size="${size}" fill="#fff">${svgText(text)}</text>`
}
