import { oneOf } from '../core/shape.ts'
import { POST_FONT_WIDTHS } from './post-font-widths.ts'

/** The kinds of face, in the order in which they are offered. */
export const POST_FONT_CATEGORIES = [
  { id: 'bold', name: 'Bold' },
  { id: 'condensed', name: 'Condensed' },
  { id: 'serif', name: 'Serif' },
  { id: 'script', name: 'Script' },
  { id: 'hand', name: 'Hand drawn' },
  { id: 'fun', name: 'Fun' },
] as const
export type PostFontCategory = (typeof POST_FONT_CATEGORIES)[number]['id']

/** What a face is measured for; Hebrew letters in lyrics have a factor of their own. */
export type PostFontUse = 'capitals' | 'lyric' | 'promo' | 'lyricCaps' | 'promoCaps'

/** A face that the words of a Post may be drawn in. */
export type PostFont = {
  readonly id: string
  readonly name: string
  readonly note: string
  readonly category: PostFontCategory
  readonly family: string
  readonly weight: number
  /** How much wider than its estimate a line is drawn, for each use. */
  readonly widths: Readonly<Record<PostFontUse | 'lyricHebrew', number>>
  /** Whether the face has Hebrew letters. */
  readonly hebrew?: true
}

/** A face as a drawing takes it. Without a Hebrew width, Hebrew letters are measured like the others. */
export type DrawnFont = {
  readonly family: string
  readonly weight: number
  readonly width: number
  readonly hebrewWidth?: number
}

type Face = Omit<PostFont, 'name' | 'widths'>

/** The first face of each kind is what a reading of that kind chooses. */
const LATIN_FACES = [
  { id: 'bricolage', family: 'Bricolage Grotesque', note: 'Bold and modern', category: 'bold', weight: 800 },
  { id: 'montserrat', family: 'Montserrat', note: 'Wide and confident', category: 'bold', weight: 800 },
  { id: 'poppins', family: 'Poppins', note: 'Round and friendly', category: 'bold', weight: 800 },
  { id: 'archivo-black', family: 'Archivo Black', note: 'Heavy headlines', category: 'bold', weight: 400 },
  { id: 'rubik', family: 'Rubik', note: 'Soft corners', category: 'bold', weight: 800, hebrew: true },
  { id: 'space-grotesk', family: 'Space Grotesk', note: 'Techy and clean', category: 'bold', weight: 700 },
  { id: 'syne', family: 'Syne', note: 'Arty and wide', category: 'bold', weight: 800 },
  { id: 'outfit', family: 'Outfit', note: 'Smooth and geometric', category: 'bold', weight: 800 },
  { id: 'sora', family: 'Sora', note: 'Modern and open', category: 'bold', weight: 800 },
  { id: 'lexend', family: 'Lexend', note: 'Easy to read', category: 'bold', weight: 800 },
  { id: 'work-sans', family: 'Work Sans', note: 'Plain and strong', category: 'bold', weight: 800 },
  { id: 'dm-sans', family: 'DM Sans', note: 'Simple and neat', category: 'bold', weight: 800 },
  { id: 'archivo', family: 'Archivo Narrow', note: 'Tall and tight', category: 'condensed', weight: 700 },
  { id: 'anton', family: 'Anton', note: 'Tall headlines', category: 'condensed', weight: 400 },
  { id: 'bebas', family: 'Bebas Neue', note: 'All capitals', category: 'condensed', weight: 400 },
  { id: 'oswald', family: 'Oswald', note: 'Newspaper headlines', category: 'condensed', weight: 700 },
  {
    id: 'barlow-condensed',
    family: 'Barlow Condensed',
    note: 'Road signs',
    category: 'condensed',
    weight: 800,
  },
  { id: 'league-gothic', family: 'League Gothic', note: 'Old poster', category: 'condensed', weight: 400 },
  { id: 'fjalla-one', family: 'Fjalla One', note: 'Sturdy and narrow', category: 'condensed', weight: 400 },
  {
    id: 'big-shoulders',
    family: 'Big Shoulders Display',
    note: 'Big city posters',
    category: 'condensed',
    weight: 900,
  },
  { id: 'teko', family: 'Teko', note: 'Square and sporty', category: 'condensed', weight: 700 },
  { id: 'playfair', family: 'Playfair Display', note: 'Elegant serif', category: 'serif', weight: 800 },
  { id: 'dmserif', family: 'DM Serif Display', note: 'Magazine headlines', category: 'serif', weight: 400 },
  { id: 'abril-fatface', family: 'Abril Fatface', note: 'Heavy contrast', category: 'serif', weight: 400 },
  { id: 'fraunces', family: 'Fraunces', note: 'Soft and old-style', category: 'serif', weight: 900 },
  {
    id: 'libre-baskerville',
    family: 'Libre Baskerville',
    note: 'Classic books',
    category: 'serif',
    weight: 700,
  },
  {
    id: 'cormorant',
    family: 'Cormorant Garamond',
    note: 'Fine and graceful',
    category: 'serif',
    weight: 700,
  },
  { id: 'bodoni-moda', family: 'Bodoni Moda', note: 'Fashion magazine', category: 'serif', weight: 800 },
  { id: 'young-serif', family: 'Young Serif', note: 'Warm and heavy', category: 'serif', weight: 400 },
  { id: 'pacifico', family: 'Pacifico', note: 'Surf script', category: 'script', weight: 400 },
  { id: 'lobster', family: 'Lobster', note: 'Bold sign script', category: 'script', weight: 400 },
  {
    id: 'dancing-script',
    family: 'Dancing Script',
    note: 'Lively handwriting',
    category: 'script',
    weight: 700,
  },
  { id: 'great-vibes', family: 'Great Vibes', note: 'Wedding invitation', category: 'script', weight: 400 },
  { id: 'satisfy', family: 'Satisfy', note: 'Brush script', category: 'script', weight: 400 },
  { id: 'yellowtail', family: 'Yellowtail', note: 'Retro diner', category: 'script', weight: 400 },
  { id: 'marker', family: 'Permanent Marker', note: 'Marker pen', category: 'hand', weight: 400 },
  { id: 'caveat', family: 'Caveat', note: 'Quick handwriting', category: 'hand', weight: 700 },
  {
    id: 'shadows-into-light',
    family: 'Shadows Into Light',
    note: 'Neat handwriting',
    category: 'hand',
    weight: 400,
  },
  { id: 'gochi-hand', family: 'Gochi Hand', note: 'School notebook', category: 'hand', weight: 400 },
  { id: 'rock-salt', family: 'Rock Salt', note: 'Rough scrawl', category: 'hand', weight: 400 },
  { id: 'kalam', family: 'Kalam', note: 'Felt-tip pen', category: 'hand', weight: 700 },
  { id: 'bungee', family: 'Bungee', note: 'Signage', category: 'fun', weight: 400 },
  { id: 'rubik-mono-one', family: 'Rubik Mono One', note: 'Blocky', category: 'fun', weight: 400 },
  { id: 'luckiest-guy', family: 'Luckiest Guy', note: 'Comic book', category: 'fun', weight: 400 },
  { id: 'righteous', family: 'Righteous', note: 'Art deco', category: 'fun', weight: 400 },
  { id: 'bowlby-one', family: 'Bowlby One', note: 'Chunky poster', category: 'fun', weight: 400 },
  { id: 'fredoka', family: 'Fredoka', note: 'Bubbly', category: 'fun', weight: 700, hebrew: true },
  { id: 'baloo', family: 'Baloo 2', note: 'Chubby and cheerful', category: 'fun', weight: 800 },
  { id: 'chewy', family: 'Chewy', note: 'Soft cartoon', category: 'fun', weight: 400 },
] as const satisfies readonly Face[]

const HEBREW_FACES = [
  { id: 'alef', family: 'Alef', note: 'Clean and plain', category: 'bold', weight: 700 },
  { id: 'amatic-sc', family: 'Amatic SC', note: 'Thin hand capitals', category: 'hand', weight: 700 },
  { id: 'arimo', family: 'Arimo', note: 'Office plain', category: 'bold', weight: 700 },
  { id: 'assistant', family: 'Assistant', note: 'Light and clear', category: 'bold', weight: 800 },
  { id: 'bellefair', family: 'Bellefair', note: 'Slim and elegant', category: 'serif', weight: 400 },
  { id: 'bona-nova', family: 'Bona Nova', note: 'Bookish', category: 'serif', weight: 700 },
  { id: 'david-libre', family: 'David Libre', note: 'Hebrew classic', category: 'serif', weight: 700 },
  {
    id: 'frank-ruhl-libre',
    family: 'Frank Ruhl Libre',
    note: 'Hebrew newspaper',
    category: 'serif',
    weight: 800,
  },
  { id: 'gveret-levin', family: 'Gveret Levin', note: 'Everyday handwriting', category: 'hand', weight: 400 },
  { id: 'handjet', family: 'Handjet', note: 'Dot matrix', category: 'fun', weight: 700 },
  { id: 'heebo', family: 'Heebo', note: 'Clear and modern', category: 'bold', weight: 800 },
  {
    id: 'ibm-plex-hebrew',
    family: 'IBM Plex Sans Hebrew',
    note: 'Precise and technical',
    category: 'bold',
    weight: 700,
  },
  { id: 'karantina', family: 'Karantina', note: 'Loud and narrow', category: 'condensed', weight: 700 },
  { id: 'miriam-libre', family: 'Miriam Libre', note: 'Even and wide', category: 'bold', weight: 700 },
  {
    id: 'noto-rashi-hebrew',
    family: 'Noto Rashi Hebrew',
    note: 'Rashi letters',
    category: 'serif',
    weight: 700,
  },
  { id: 'noto-sans-hebrew', family: 'Noto Sans Hebrew', note: 'Neutral', category: 'bold', weight: 800 },
  {
    id: 'noto-serif-hebrew',
    family: 'Noto Serif Hebrew',
    note: 'Neutral serif',
    category: 'serif',
    weight: 800,
  },
  { id: 'open-sans', family: 'Open Sans', note: 'Friendly and neutral', category: 'bold', weight: 800 },
  {
    id: 'playpen-hebrew',
    family: 'Playpen Sans Hebrew',
    note: 'Playful handwriting',
    category: 'hand',
    weight: 800,
  },
  { id: 'secular-one', family: 'Secular One', note: 'Solid and simple', category: 'bold', weight: 400 },
  { id: 'solitreo', family: 'Solitreo', note: 'Flowing Hebrew script', category: 'script', weight: 400 },
  { id: 'suez-one', family: 'Suez One', note: 'Heavy and warm', category: 'serif', weight: 400 },
  { id: 'tinos', family: 'Tinos', note: 'Typed letter', category: 'serif', weight: 700 },
  { id: 'varela-round', family: 'Varela Round', note: 'Rounded', category: 'fun', weight: 400 },
] as const satisfies readonly Omit<Face, 'hebrew'>[]

const RUBIK_DISPLAY_FACES = [
  { id: 'rubik-80s-fade', family: 'Rubik 80s Fade', note: 'Eighties stripes' },
  { id: 'rubik-beastly', family: 'Rubik Beastly', note: 'Furry monster' },
  { id: 'rubik-broken-fax', family: 'Rubik Broken Fax', note: 'Broken fax' },
  { id: 'rubik-bubbles', family: 'Rubik Bubbles', note: 'Bubbles' },
  { id: 'rubik-burned', family: 'Rubik Burned', note: 'Burned edges' },
  { id: 'rubik-dirt', family: 'Rubik Dirt', note: 'Gritty' },
  { id: 'rubik-distressed', family: 'Rubik Distressed', note: 'Worn print' },
  { id: 'rubik-doodle-shadow', family: 'Rubik Doodle Shadow', note: 'Doodled shadow' },
  { id: 'rubik-doodle-triangles', family: 'Rubik Doodle Triangles', note: 'Doodled triangles' },
  { id: 'rubik-gemstones', family: 'Rubik Gemstones', note: 'Cut gems' },
  { id: 'rubik-glitch', family: 'Rubik Glitch', note: 'Glitch' },
  { id: 'rubik-glitch-pop', family: 'Rubik Glitch Pop', note: 'Glitch with outlines' },
  { id: 'rubik-iso', family: 'Rubik Iso', note: 'Blocks in 3D' },
  { id: 'rubik-marker-hatch', family: 'Rubik Marker Hatch', note: 'Marker strokes' },
  { id: 'rubik-maze', family: 'Rubik Maze', note: 'Maze' },
  { id: 'rubik-microbe', family: 'Rubik Microbe', note: 'Tiny creatures' },
  { id: 'rubik-moonrocks', family: 'Rubik Moonrocks', note: 'Moon craters' },
  { id: 'rubik-pixels', family: 'Rubik Pixels', note: 'Pixels' },
  { id: 'rubik-puddles', family: 'Rubik Puddles', note: 'Puddles' },
  { id: 'rubik-scribble', family: 'Rubik Scribble', note: 'Scribble' },
  { id: 'rubik-spray-paint', family: 'Rubik Spray Paint', note: 'Spray paint' },
  { id: 'rubik-storm', family: 'Rubik Storm', note: 'Storm' },
  { id: 'rubik-vinyl', family: 'Rubik Vinyl', note: 'Record grooves' },
  { id: 'rubik-wet-paint', family: 'Rubik Wet Paint', note: 'Dripping paint' },
] as const satisfies readonly Pick<Face, 'id' | 'family' | 'note'>[]

const FACES = [
  ...LATIN_FACES,
  ...[
    ...HEBREW_FACES.map(face => ({ ...face, hebrew: true }) as const),
    ...RUBIK_DISPLAY_FACES.map(face => ({ ...face, category: 'fun', weight: 400, hebrew: true }) as const),
  ].toSorted((one, other) => (one.id < other.id ? -1 : 1)),
]

export const POST_FONTS: readonly PostFont[] = FACES.map(face => {
  const [capitals, lyric, promo, lyricCaps, promoCaps, lyricHebrew] = POST_FONT_WIDTHS[face.id]
  const widths = { capitals, lyric, promo, lyricCaps, promoCaps, lyricHebrew }
  return { ...face, name: face.family, widths }
})

/** The values that a stored Pipeline's font can have. */
export const POST_FONT_IDS: readonly string[] = POST_FONTS.map(({ id }) => id)
export const isPostFontId = oneOf(POST_FONT_IDS)

const FONT_OF_ID = new Map(POST_FONTS.map(font => [font.id, font]))

/** The Post font of an id that `isPostFontId` accepts. */
export function postFont(id: string): PostFont {
  const font = FONT_OF_ID.get(id)
  if (!font) throw new RangeError(`There is no Post font "${id}".`)
  return font
}

export function postFontHasHebrew(id: string): boolean {
  return postFont(id).hebrew === true
}

export function drawnFont(id: string, use: PostFontUse): DrawnFont {
  const { family, weight, widths } = postFont(id)
  const font = { family, weight, width: widths[use] }
  return use === 'lyric' || use === 'lyricCaps' ? { ...font, hebrewWidth: widths.lyricHebrew } : font
}
