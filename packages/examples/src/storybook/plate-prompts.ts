import { ownValue } from '@vellora/records/core/own-value.ts'
import { formatLikePython } from '../prompt-filling.ts'
import type { VisualFigure } from './visual-figure.ts'

type Words = Readonly<Record<string, string>>

/** The words in which the painter is told the figures. */
export type PaintedCast = {
  readonly hero: string
  readonly others: string
  /** What a figure in a pose is doing. */
  readonly poses: Words
  /** What each kind of accent is, with its article. */
  readonly accents: Words
  /** Red, green and blue, each up to 255, by the colour's name. */
  readonly colours: Readonly<Record<string, readonly number[]>>
}

/** What a plate is painted from. Without a cast no figures are painted in. */
export type PlateRules = { readonly prompt: string; readonly style: string; readonly cast?: PaintedCast }

type PaintedShot = {
  readonly place: string
  readonly figures: readonly VisualFigure[]
  /** What happens in it. */
  readonly why: string
}

const ONE_PAINTING =
  'The whole frame is one single painting without a seam. Whatever rises into the sky, such as a roof, a tower, a ' +
  'hill or a tree, ends in its own top, drawn against that sky; nothing is cut off by a straight line, and the sky ' +
  'is never a band laid over the picture. Indoors the walls, the floor and the ceiling are one room seen from one ' +
  'place: furniture stands on the floor, windows and doorways sit framed in the walls, and the outdoors shows only ' +
  'through them'

const COUNTS = ['no figures', 'one figure', 'two figures', 'three figures', 'four figures']
/** "The hero's mother" is somebody else. */
const HERO = /\bhero\b(?!['’]s)/i

export function plateName(shot: number): string {
  return `plate_${String(shot).padStart(2, '0')}`
}

/** A plate's prompt: the prompt of all plates with the painted place in it. */
export function platePrompt(place: string, { prompt, style }: PlateRules): string {
  return formatLikePython(prompt, { place: withoutEnd(place).replaceAll('"', "'"), style })
}

/** Everything that a shot's painting shows. */
export function paintedPlace(shot: PaintedShot, cast: PaintedCast | undefined): string {
  const figures = cast ? figuresText(shot, cast) : ''
  return [withoutEnd(shot.place), ONE_PAINTING, figures].filter(text => text !== '').join('. ')
}

function figuresText({ figures, why }: PaintedShot, cast: PaintedCast): string {
  if (figures.length === 0) return ''
  const hero = figures.find(({ role }) => HERO.test(role))
  const people = hero ? [hero, ...figures.filter(figure => figure !== hero)] : figures
  const happens = withoutEnd(why)
  return [
    `Painted into the scene, small and low in the picture, every head below the middle of the picture (the top half stays open sky or plain wall): ${people.map(figure => who(figure, figure === hero, cast)).join('; ')}`,
    ...(happens === '' ? [] : [`What happens: ${happens}`]),
    "They really stand on the ground and sit on the seats, lit by the scene's own light with soft shadows, and furniture in front of them hides the parts behind it",
    `Exactly ${COUNTS[figures.length] ?? `${figures.length} figures`} in the picture, each there only once`,
    ...(hero ? ['Only the first one wears red'] : []),
    'Every face is blank apart from its two dot eyes',
    'Every figure is whole and well inside the picture, with exactly two arms and two legs, and small simple hands',
    'Nobody else is there',
  ].join('. ')
}

function who(figure: VisualFigure, isHero: boolean, cast: PaintedCast): string {
  const { role, child } = figure
  const asChild = child && !/child/i.test(role) ? ' as a small child' : ''
  const does = doing(figure, cast)
  if (isHero) return `our hero${asChild}, ${cast.hero}, ${does}`
  return `a cartoon figure ${cast.others}, playing ${role || 'someone'}${asChild}${wearing(figure, cast)}, ${does}`
}

function doing({ pose, to, walk_to: walk }: VisualFigure, { poses }: PaintedCast): string {
  if (pose === 'walk' || walk) return 'walking'
  return ownValue(poses, to) || ownValue(poses, pose) || 'standing'
}

function wearing({ accents }: VisualFigure, cast: PaintedCast): string {
  const worn = accents.flatMap(({ kind, color }) => {
    const colour = color === undefined ? '' : colourName(color, cast.colours)
    if (kind === 'top') return [`a plain ${colour || 'coloured'} sweater`]
    const words = ownValue(cast.accents, kind)
    if (!words) return []
    return [colour === '' ? words : words.replace(/\ban? /, () => `a ${colour} `)]
  })
  return worn.length === 0
    ? ', wearing nothing else'
    : `, wearing only ${worn.join(' and ')} (no trousers or shoes: plain cream legs like the hero)`
}

/** The name of the nearest colour of the cast; the first of several that are as near. */
function colourName(hex: string, colours: PaintedCast['colours']): string {
  const wanted = [1, 3, 5].map(start => Number.parseInt(hex.slice(start, start + 2), 16))
  const ranked = Object.entries(colours).map(([name, levels]) => ({
    name,
    distance: wanted.reduce((sum, level, place) => sum + (level - (levels[place] ?? 0)) ** 2, 0),
  }))
  return ranked.sort((one, other) => one.distance - other.distance)[0]?.name ?? ''
}

function withoutEnd(text: string): string {
  return text.trim().replace(/\.+$/, '').trim()
}
