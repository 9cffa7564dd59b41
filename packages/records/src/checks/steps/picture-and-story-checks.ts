import type { MadePicture, MadePictures } from '../../compositions/pictures/made-pictures.ts'
import {
  PICTURE_SIZES,
  type PictureBox,
  type PictureSize,
  pictureCanvas,
  pictureRatioOf,
} from '../../compositions/pictures/post-pictures.ts'
import { BYTES_IN_A_MEGABYTE } from '../../core/file-size.ts'
import { t, tn } from '../../core/words.ts'
import { AGENT_CAPTION_PLATFORMS } from '../../posts/captions/agent-captions.ts'
import { type CheckOutcome, checkOutcome, type Finding, type FixIn } from '../checks.ts'
import { checkPipelineRules, type PostText, type PostTextRules } from '../pipeline-rules.ts'
import { megabytes, places } from '../words/shown-values.ts'
import type { VersionWords } from '../words/version-words.ts'
import { worded } from '../words/worded.ts'
import type { PictureCheckRules } from './picture-checks-step.ts'
import { STORY_VIDEO_CHECKS } from './story-video-checks.ts'

/** The Checks of a Post of pictures. A Check's number is its place, from 1; both texts are for `t`. */
export const PICTURE_CHECKS = [
  { name: 'Pictures and sources', title: 'Every picture is there, as it was made' },
  { name: 'The pictures', title: "Right shape and size, a JPEG under the platforms' limit" },
  { name: 'Words on the pictures', title: 'Words inside the safe area and big enough to read' },
  {
    name: 'Rules',
    title:
      "The Pipeline's rules hold for the words on the pictures and the caption (words to avoid, quote memory)",
  },
  {
    name: 'Agent review',
    title: 'The agent looked at every picture against the brief, and at the order of a carousel',
  },
] as const
export const PICTURE_CHECK_TITLES = PICTURE_CHECKS.map(({ title }) => title)

export type FileFacts = { readonly there: false } | { readonly there: true; readonly bytes: number }

/** What is found of a picture's file; its size is null when it is no JPEG that can be read. */
export type PictureFileFacts =
  | { readonly there: false }
  | { readonly there: true; readonly bytes: number; readonly jpeg: PictureSize | null }

/** Check 1: whether every file is there, as it was made. */
export function checkPictureSources(
  { pictures, video }: Pick<MadePictures, 'pictures' | 'video'>,
  files: readonly FileFacts[],
  videoFile: FileFacts = { there: false },
): readonly Finding[] {
  const missing: string[] = []
  const changed: string[] = []
  for (const [index, { file, bytes }] of pictures.entries()) {
    const found = files[index] ?? { there: false }
    const picture = `${pictureAt(index)} (${file})`
    if (!found.there) missing.push(picture)
    else if (found.bytes !== bytes) {
      changed.push(`${picture} is ${found.bytes} bytes, not the ${bytes} it was made as`)
    }
  }
  const fix = 'Make the pictures again.'
  return [
    ...listed(
      missing,
      "{count} picture is not in the pictures' folder.",
      "{count} pictures are not in the pictures' folder.",
      { fix },
    ),
    ...listed(
      changed,
      '{count} picture is not the file that was made.',
      '{count} pictures are not the file that was made.',
      { fix },
    ),
    ...(video ? videoFindings(video, videoFile) : []),
  ]
}

/** Check 2: whether every picture that is there has the right shape, size and kind. */
export function checkPictureFacts(
  files: readonly PictureFileFacts[],
  { ratio, maxMegabytes }: Pick<PictureCheckRules, 'ratio' | 'maxMegabytes'>,
): readonly Finding[] {
  const { width, height } = PICTURE_SIZES[ratio]
  const size = `${width}×${height}`
  const wrong: Record<'kind' | 'shape' | 'size' | 'bytes', string[]> = {
    kind: [],
    shape: [],
    size: [],
    bytes: [],
  }
  for (const [index, file] of files.entries()) {
    if (!file.there) continue
    const { jpeg, bytes } = file
    const picture = pictureAt(index)
    if (!jpeg) wrong.kind.push(picture)
    else {
      const sized = `${picture} is ${jpeg.width}×${jpeg.height}`
      if (pictureRatioOf(jpeg.width, jpeg.height) !== ratio) wrong.shape.push(sized)
      else if (jpeg.width !== width || jpeg.height !== height) wrong.size.push(sized)
    }
    if (bytes > maxMegabytes * BYTES_IN_A_MEGABYTE) {
      wrong.bytes.push(`${picture} is ${megabytes(bytes, maxMegabytes)}`)
    }
  }
  return [
    ...listed(wrong.kind, '{count} picture is not a JPEG.', '{count} pictures are not a JPEG.', {
      fix: 'Save every picture as a JPEG: Instagram takes no other kind.',
    }),
    ...listed(wrong.shape, '{count} picture is not {ratio}.', '{count} pictures are not {ratio}.', {
      values: { ratio },
      fix: `Make every picture ${ratio}, ${size} pixels.`,
    }),
    ...listed(
      wrong.size,
      '{count} picture is not {size} pixels.',
      '{count} pictures are not {size} pixels.',
      {
        values: { size },
        fix: `Make every picture ${size} pixels.`,
      },
    ),
    ...listed(
      wrong.bytes,
      '{count} picture is over {most} MB, the most the platforms take.',
      '{count} pictures are over {most} MB, the most the platforms take.',
      {
        values: { most: maxMegabytes },
        fix: `Save the pictures with less detail or a lower JPEG quality, so that every file stays under ${maxMegabytes} MB.`,
      },
    ),
  ]
}

/** Check 3: whether every line of words lies in the safe area and is large enough. */
export function checkPictureText(
  { pictures, safe }: Pick<MadePictures, 'pictures' | 'safe'>,
  { ratio, minText, edge }: Pick<PictureCheckRules, 'ratio' | 'minText' | 'edge'>,
): readonly Finding[] {
  const lines = pictures.flatMap(({ text }, index) =>
    text.map((box, line) => ({ at: `${pictureAt(index)}, line ${line + 1}`, box })),
  )
  const outside = lines.filter(({ box }) => !isInside(box, safe))
  const small = lines.filter(({ box }) => box.height < minText)
  const { x, x2, y, y2 } = bounds(safe)
  const canvas = pictureCanvas(ratio)
  const inner = { x: edge, y: edge, width: canvas.width - 2 * edge, height: canvas.height - 2 * edge }
  return [
    ...(isInside(safe, inner)
      ? []
      : [
          {
            owner: 'director',
            ...worded(() =>
              t(
                'The safe area (x {left} to {right}, y {top} to {bottom}) comes closer than {edge} pixels to an edge of the picture, where a platform crops or covers it.',
                { left: x, right: x2, top: y, bottom: y2, edge },
              ),
            ),
            fix: `Keep the safe area at least ${edge} pixels from every edge.`,
          } as const,
        ]),
    ...listed(
      outside.map(({ at, box }) => {
        const line = bounds(box)
        return `${at} (x ${line.x} to ${line.x2}, y ${line.y} to ${line.y2})`
      }),
      '{count} line of words is outside the safe area (x {left} to {right}, y {top} to {bottom}).',
      '{count} lines of words are outside the safe area (x {left} to {right}, y {top} to {bottom}).',
      {
        values: { left: x, right: x2, top: y, bottom: y2 },
        fix: 'Set every line of words inside the safe area.',
      },
    ),
    ...listed(
      small.map(({ at, box }) => `${at} is ${box.height} pixels`),
      '{count} line of words is set smaller than {most} pixels, too small to read on a phone.',
      '{count} lines of words are set smaller than {most} pixels, too small to read on a phone.',
      {
        owner: 'script',
        values: { most: minText },
        fix: `Use fewer words on the pictures, so that every line can be set at ${minText} pixels or more.`,
      },
    ),
  ]
}

/** Check 4: whether the words on the pictures and under them keep to the Pipeline's rules. */
export function checkPictureRules(
  made: Pick<MadePictures, 'pictures'>,
  words: VersionWords,
  rules: PostTextRules,
): readonly Finding[] {
  return checkPipelineRules(pictureText(made, words), rules, [])
}

/** What the pictures say counts as the Post's quote. */
export function pictureText(
  { pictures }: { readonly pictures: readonly Pick<MadePicture, 'says'>[] },
  { title, caption, hashtags, captions }: VersionWords,
): PostText {
  const platforms = AGENT_CAPTION_PLATFORMS.flatMap(platform => {
    const own = captions?.[platform]
    return own ? [{ platform, ...own }] : []
  })
  return {
    quote: pictures
      .map(({ says = '' }) => says.trim())
      .filter(says => says !== '')
      .join(' '),
    narration: '',
    title,
    caption,
    hashtags,
    ...(platforms.length > 0 && { platforms }),
  }
}

export function pictureOutcome(
  check: number,
  findings: readonly Finding[],
  fixIn: FixIn,
  isVideoStory = false,
): CheckOutcome {
  return checkOutcome(check, findings, fixIn, isVideoStory ? STORY_VIDEO_CHECKS : PICTURE_CHECKS)
}

function videoFindings(
  { file, bytes }: NonNullable<MadePictures['video']>,
  found: FileFacts,
): readonly Finding[] {
  const fix = 'Make the Story again.'
  if (!found.there) {
    const words = worded(
      () => t("The video is not in the Story's folder."),
      () => file,
    )
    return [{ owner: 'director', ...words, fix }]
  }
  if (found.bytes === bytes) return []
  const where = () => `${file} is ${found.bytes} bytes, not the ${bytes} it was made as`
  const words = worded(() => t('The video is not the file that was made.'), where)
  return [{ owner: 'director', ...words, fix }]
}

/** One finding for a list of places; none for an empty list. */
function listed(
  where: readonly string[],
  one: string,
  other: string,
  {
    owner = 'director',
    values,
    fix,
  }: Pick<Finding, 'fix'> &
    Partial<Pick<Finding, 'owner'>> & {
      readonly values?: Readonly<Record<string, string | number>>
    },
): readonly Finding[] {
  if (where.length === 0) return []
  const words = worded(
    () => tn(where.length, one, other, values),
    () => places(where),
  )
  return [{ owner, ...words, fix }]
}

function pictureAt(index: number): string {
  return `picture ${index + 1}`
}

function isInside(box: PictureBox, area: PictureBox): boolean {
  const [inner, outer] = [bounds(box), bounds(area)]
  return inner.x >= outer.x && inner.y >= outer.y && inner.x2 <= outer.x2 && inner.y2 <= outer.y2
}

function bounds({ x, y, width, height }: PictureBox) {
  return { x, y, x2: x + width, y2: y + height }
}
