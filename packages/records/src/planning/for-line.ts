import {
  type Blueprint,
  type BlueprintPart,
  isCaptioned,
  isPaged,
  isPartRuleCall,
  linkedKindOf,
  PART_RULES,
} from '../blueprint/blueprint.ts'
import type { ExampleId } from '../recipes/examples.ts'
import { EXAMPLE_FIT } from './fit/example-fit.ts'

type PartTest = (part: BlueprintPart) => boolean

/** Something that a Post must have to be what its Example is for. */
type ForLineTest = {
  readonly holds: (blueprint: Blueprint) => boolean
  /** What the Post has lost when it does not hold. */
  readonly lost: string
}

/** What each Example's For line needs of a Post's Blueprint. */
export const FOR_LINE_HOLDS: Readonly<Record<ExampleId, readonly ForLineTest[]>> = {
  storybook: [
    { holds: has(part => isVoice(part) && isMade(part)), lost: "a narrator's voice Vellora makes" },
    { holds: has(part => isPicture(part) && isMade(part)), lost: 'pictures Vellora makes' },
  ],
  lyric_motion: [
    { holds: has(isSong), lost: "the Member's song" },
    { holds: hasCaptionsOf(isSong), lost: "words that follow the song's singing (its lyrics)" },
  ],
  footage_line: [
    {
      holds: has(part => isOwnFootage(part) && followsRule(part, PART_RULES.footage)),
      lost: "the Member's own videos cut on the beat",
    },
    {
      holds: has(part => part.kind === 'words' && !isPartRuleCall(part.items)),
      lost: 'a line written on top',
    },
  ],
  talking: [
    {
      holds: has(part => part.kind === 'footage' && linkedKindOf(part) !== 'music'),
      lost: "the Member's own video of them talking",
    },
    { holds: hasCaptionsOf(isVoice), lost: 'captions that follow each word they say' },
  ],
  swipe_pictures: [
    { holds: blueprint => pagesOf(blueprint) >= 2, lost: 'a carousel of more than one picture' },
    { holds: has(isPicture), lost: 'the pictures' },
    { holds: has(isWords), lost: 'words on each picture' },
  ],
  motion_promo: [
    { holds: has(({ kind }) => kind === 'scene'), lost: 'big moving words on flat colour' },
    { holds: has(isVoice), lost: 'a narrator' },
    { holds: hasNo(isOwnFootage), lost: "no video of the Member's as the picture" },
  ],
  kinetic: [
    { holds: has(isWords), lost: 'the line' },
    { holds: has(part => part.kind === 'sound' && part.role === 'music'), lost: 'the music it lands on' },
    {
      holds: hasNo(part => isVoice(part) || part.kind === 'footage' || part.kind === 'pictures'),
      lost: 'no voice, footage or pictures',
    },
  ],
  quote_picture: [
    { holds: blueprint => pagesOf(blueprint) === 1, lost: 'one picture' },
    { holds: has(isWords), lost: 'the quote' },
  ],
  story: [{ holds: has(isWords), lost: 'a line on it' }],
  launch_film: [
    { holds: ({ size: [width, height] }) => width > height, lost: 'a wide film' },
    { holds: has(part => part.kind === 'pictures' && isMade(part)), lost: "the product's own screens" },
  ],
}

/** What a Post has lost of what its Example is for, as one sentence; nothing while its For line holds. */
export function forLineProblems(example: ExampleId, blueprint: Blueprint): readonly string[] {
  const lost = FOR_LINE_HOLDS[example].filter(({ holds }) => !holds(blueprint)).map(test => test.lost)
  if (lost.length === 0) return []
  return [
    `The Post no longer is what its Example is for ("${EXAMPLE_FIT[example].for}"): it has lost ${lost.join(' and ')}. Keep it, or the request is not an adapted Example.`,
  ]
}

function has(test: PartTest) {
  return ({ parts }: Blueprint) => parts.some(test)
}

function hasNo(test: PartTest) {
  return ({ parts }: Blueprint) => !parts.some(test)
}

/** Whether words follow what is said or sung in such a sound. */
function hasCaptionsOf(test: PartTest) {
  return (blueprint: Blueprint) => blueprint.parts.some(part => test(part) && isCaptioned(blueprint, part.id))
}

function followsRule({ items }: BlueprintPart, rule: string): boolean {
  return isPartRuleCall(items) && items.rule === rule
}

function isMade(part: BlueprintPart): boolean {
  return linkedKindOf(part) === undefined
}

function isVoice(part: BlueprintPart): boolean {
  return part.kind === 'sound' && part.role === 'voice'
}

function isSong(part: BlueprintPart): boolean {
  return part.kind === 'sound' && linkedKindOf(part) === 'song'
}

function isOwnFootage(part: BlueprintPart): boolean {
  return part.kind === 'footage' && linkedKindOf(part) === 'videos'
}

function isPicture({ kind }: BlueprintPart): boolean {
  return kind === 'scene' || kind === 'pictures'
}

function isWords({ kind }: BlueprintPart): boolean {
  return kind === 'words'
}

function pagesOf(blueprint: Blueprint): number {
  return isPaged(blueprint) ? blueprint.length.pages : 0
}
