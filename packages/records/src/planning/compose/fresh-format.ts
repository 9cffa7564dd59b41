import { type Blueprint, isPaged, linkedKindOf } from '../../blueprint/blueprint.ts'
import { PICTURE_SIZES, type PictureSize } from '../../compositions/pictures/post-pictures.ts'
import { FILM_FRAME, FORMAT_NAMES, type FormatSettings, PICTURES } from '../../posts/pipeline-format.ts'
import type { CardWishes } from '../card-wishes.ts'

/** What the Posts of a Recipe have to be that is built fresh. */
export type FreshFormat = Pick<FormatSettings, 'format' | 'storyKind' | 'picturesTo'> &
  Pick<CardWishes, 'noMusic'>

type FreshFrame = PictureSize & {
  /** The most pages; a video has none. */
  readonly pages?: number
}

/** Tells the AI what the Blueprint of a Post has to be like that is no upright video. */
export function freshFormatLines(made: FreshFormat): readonly string[] {
  const { width, height, pages } = freshFrame(made)
  const name = FORMAT_NAMES[made.format]
  const size = `"size": [${width}, ${height}]`
  if (pages === undefined) {
    return width < height
      ? []
      : [`Each Post is a ${name}, a wide video: its Blueprint has ${size}, and Cut footage makes wide clips.`]
  }
  const count =
    pages === 1
      ? '{ "pages": 1 }'
      : `{ "pages": n }, a page for each picture that the request asks for (${made.picturesTo} when it does not say)`
  return [
    `Each Post is a ${name} made of still pictures: its Blueprint is that of a carousel, also for one picture, with ${size}, "length": ${count}.`,
    ...(made.format === 'picture' && !made.noMusic
      ? ['Music for them is no Part and is never missing: Vellora lays it under them afterwards.']
      : []),
  ]
}

/** What keeps a Blueprint from being one of the Format. */
export function freshFormatProblems(blueprint: Blueprint, made: FreshFormat): readonly string[] {
  const { width, height, pages } = freshFrame(made)
  const name = FORMAT_NAMES[made.format]
  const [ownWidth, ownHeight] = blueprint.size
  const isRightSize = ownWidth === width && ownHeight === height
  return [
    ...(isRightSize
      ? []
      : [
          `The Blueprint's size is [${ownWidth}, ${ownHeight}]; that of this ${name} is [${width}, ${height}].`,
        ]),
    ...lengthProblem(blueprint, name, pages),
    ...(made.noMusic
      ? blueprint.parts
          .filter(part => linkedKindOf(part) === 'music')
          .map(({ id }) => `The Member wants no music: leave Part "${id}" out.`)
      : []),
  ]
}

function lengthProblem(blueprint: Blueprint, name: string, most: number | undefined): readonly string[] {
  if (!isPaged(blueprint)) {
    return most === undefined
      ? []
      : [
          `The Blueprint is a video, and this ${name} is made of still pictures: its length is { "pages": how many }, without fps.`,
        ]
  }
  const { pages } = blueprint.length
  if (most === undefined) {
    return [
      `The Blueprint counts pages, and this ${name} is a video: its length is seconds or { "of": a sound Part }, with fps.`,
    ]
  }
  return pages <= most ? [] : [`The Blueprint has ${pages} pages; this ${name} has at most ${most}.`]
}

function freshFrame({ format, storyKind }: FreshFormat): FreshFrame {
  if (format === 'film') return FILM_FRAME
  if (format === 'picture') return { ...PICTURE_SIZES['4:5'], pages: PICTURES.max }
  return { ...PICTURE_SIZES['9:16'], ...(format === 'story' && storyKind === 'picture' && { pages: 1 }) }
}
