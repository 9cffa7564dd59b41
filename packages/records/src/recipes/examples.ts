import { t } from '../core/words.ts'

/** The worked Recipes that a Recipe may start from. The names are for `t`. */
export const EXAMPLES = [
  { id: 'storybook', name: 'Raradevir' },
  { id: 'lyric_motion', name: 'Lyric motion over performance video' },
  { id: 'motion_promo', name: 'Motion design product promo' },
  { id: 'quote_picture', name: 'Quote picture' },
  { id: 'swipe_pictures', name: 'Swipe pictures' },
  { id: 'story', name: 'Story' },
  { id: 'kinetic', name: 'Kinetic text' },
  { id: 'launch_film', name: 'Product launch film' },
  { id: 'talking', name: 'Talking to camera' },
  { id: 'footage_line', name: 'Own line over footage and a song' },
] as const
export type ExampleId = (typeof EXAMPLES)[number]['id']

export function isExampleId(value: unknown): value is ExampleId {
  return EXAMPLES.some(({ id }) => id === value)
}

/** An Example's name; an id that this app does not know stands for itself. */
export function exampleName(id: string): string {
  const example = EXAMPLES.find(known => known.id === id)
  return example ? t(example.name) : id
}
