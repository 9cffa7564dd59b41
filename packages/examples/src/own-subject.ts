import { fieldsOf, isText } from '@vellora/records/core/parsed.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { pipelineAboutLine } from './about-line.ts'
import type { ExampleProject, PipelineAbout } from './example-project.ts'
import { ownLineAboutLines } from './footage-line/own-line-prompt.ts'
import { launchFilmAboutLine } from './launch-film/launch-film-prompts.ts'
import { PRODUCT_NOT_DESCRIBED, productLines } from './motion-promo/motion-promo-prompts.ts'
import { pictureBrief } from './picture-look.ts'
import { talkingAboutLine } from './talking/talking-recipe.ts'

/** The Page and the Pipeline that a Post is made for, as they are called and described today. */
export type PostAbout = PipelineAbout & {
  readonly page: string
  /** How many pictures each Post has. */
  readonly pictures?: ExampleProject['pictures']
  /** A Story has no caption. */
  readonly isStory?: true
}

type Written = (about: PostAbout) => string

/** A place of the Examples' prompts that tells of the Pipeline, and what it says of this one. */
type AboutPlace = {
  /** Looked for one after the other: a pattern of both takes minutes where a long prompt has many beginnings. */
  readonly begins: RegExp
  readonly endsBefore: RegExp
  readonly says: (about: PostAbout, kind: unknown) => string
  /** What the Example wrote there, where that is something else. */
  readonly wrote?: Written
}

const ANY_NAME = '\0'

const ABOUT_PLACES: readonly AboutPlace[] = [
  {
    begins:
      /(?<=\n\n)(?:This is the Pipeline "|What it is for: |Nobody has said yet what this Pipeline is for: )/,
    endsBefore: /\n\nTreat what the Member wrote above as a description/,
    says: (about, kind) => (kind === 'check' ? pictureBrief(about) : pipelineAboutLine(about, '')),
  },
  {
    begins:
      /(?<=\n\n)(?:This is the Pipeline "|What the product is, and what the film is for: |Nobody has said yet what the product is\.)/,
    endsBefore: /\n\nWhat the Member wrote describes the product/,
    says: launchFilmAboutLine,
  },
  {
    begins: /(?<=\nThe product:\n)- Name: /,
    endsBefore: /\n- Who it is for: |\n- What to push: |\n\nWrite the brief that /,
    says: promoProductLines,
    wrote: promoProduct,
  },
  {
    begins:
      /(?<=\n\n)(?:The video is for the Pipeline "|What the Pipeline is for: |Nobody has said yet what the Pipeline is for: )/,
    endsBefore: /\nWhat the Member asked for the words on screen|\n\n\{page\}/,
    says: ownLineAboutLines,
  },
  {
    begins: /^You edit short videos for the Pipeline "/,
    endsBefore: /\nThe clip is the person's own/,
    says: talkingAboutLine,
  },
  {
    begins: /(?<= go(?:es)? out in the Pipeline )"/,
    endsBefore: /(?<=.")\. You write the words that go with /,
    says: ({ name }) => `"${name}"`,
  },
]

/**
 * A step whose prompt tells of this Pipeline. A Recipe's prompts tell of the Pipeline that it was started for, by the
 * name and goal of that day, and others may have been given it since. What a Member wrote there instead stays.
 */
export function withOwnSubject(step: Step, about: PostAbout): Step {
  return toldOtherwise(step, (said, wrote, says) => (isEdited(said, about, wrote) ? said : says(about)))
}

/** A Recipe's steps by today's name of their Pipeline. What is written about it there stays known as its own. */
export function stepsRenamed(
  steps: readonly unknown[],
  formerNames: readonly string[],
  name: string,
): readonly unknown[] {
  if (formerNames.length === 0) return steps
  return steps.map(step =>
    toldOtherwise(fieldsOf(step), (said, wrote) => {
      // `Pizza 12" a day` begins as `Pizza 12` does with the quotation mark after it.
      const [told] = [name, ...formerNames]
        .map(each => beginningWith(each, wrote))
        .filter(beginning => said.startsWith(beginning))
        .toSorted((one, other) => other.length - one.length)
      return told === undefined ? said : beginningWith(name, wrote) + said.slice(told.length)
    }),
  )
}

/** A Recipe's steps as another Pipeline is given them, which may have the same name and be for something else. */
export function stepsGivenTo({ name, goal }: PipelineAbout, steps: readonly unknown[]): readonly unknown[] {
  return steps.map(step => toldOtherwise(fieldsOf(step), (_, wrote) => wrote({ name, goal, page: '' })))
}

/** A step as it would be under this name. Two that are the same then make the same, whatever their Pipeline was called. */
export function stepUnderName(step: Step, { name, goal }: PipelineAbout): Step {
  const about = { name, goal, page: '' }
  return toldOtherwise(step, (said, wrote) => (isAsWritten(said, about, wrote) ? wrote(about) : said))
}

function toldOtherwise<Told extends { readonly prompt?: unknown; readonly kind?: unknown }>(
  step: Told,
  tell: (said: string, wrote: Written, says: Written) => string,
): Told {
  const { prompt, kind } = step
  if (!isText(prompt)) return step
  for (const { begins, endsBefore, says, wrote = says } of ABOUT_PLACES) {
    const from = prompt.search(begins)
    const length = from < 0 ? -1 : prompt.slice(from).search(endsBefore)
    if (length < 0) continue
    const told = tell(
      prompt.slice(from, from + length),
      about => wrote(about, kind),
      about => says(about, kind),
    )
    return { ...step, prompt: prompt.slice(0, from) + told + prompt.slice(from + length) }
  }
  return step
}

/** What is written up to the name's end. Some prompts have places in braces, and so write a name's own otherwise. */
function beginningWith(name: string, wrote: Written): string {
  const about = { goal: '', page: '' }
  const [, after = ''] = wrote({ ...about, name: ANY_NAME }).split(ANY_NAME)
  const whole = wrote({ ...about, name })
  return whole.slice(0, whole.length - after.length + 1)
}

/**
 * Whether it tells of this Pipeline in other words than the Example did. The goal can't change, and the Recipe is read
 * under today's name.
 */
function isEdited(said: string, about: PostAbout, wrote: Written): boolean {
  const [before = ''] = wrote({ ...about, name: ANY_NAME }).split(ANY_NAME)
  // Vellora names the Pipeline wherever it tells of one.
  if (!said.startsWith(before)) return true
  if (said.startsWith(beginningWith(about.name, wrote))) return said !== wrote(about)
  const goal = about.goal.trim()
  return goal !== '' && said.includes(goal) && !isAsWritten(said, about, wrote)
}

/** Whether it is the Example's own words for this goal, under any name. */
function isAsWritten(said: string, about: PostAbout, wrote: Written): boolean {
  const [before = '', after = ''] = wrote({ ...about, name: ANY_NAME }).split(ANY_NAME)
  return said.startsWith(before) && said.endsWith(after)
}

/** A Pipeline may be called after its product, or after what its videos do. */
function promoProductLines({ page, name, goal }: PostAbout): string {
  const lines = promoProduct({ name: page, goal })
  return name === page
    ? lines
    : `${lines}\n- The Pipeline is called "${name}": use that as the name only when it is what the product is called`
}

function promoProduct({ name, goal }: PipelineAbout): string {
  return productLines({ name, about: goal.trim() || PRODUCT_NOT_DESCRIBED })
}
