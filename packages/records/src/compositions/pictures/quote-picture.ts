import {
  checkedValue,
  fieldsOf,
  filledText,
  isAbsent,
  isString,
  jsonText,
  type ReadResult,
  trimmedText,
} from '../../core/parsed.ts'
import { by, needs, optional, type Read, resultReaderFor } from '../../core/shape.ts'
import { inputProblem } from '../../recipes/step-inputs.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'
import {
  isLook,
  type MainType,
  type PictureLooks,
  type PictureSettings,
  readMainType,
  readPictureSettings,
  readSmallerType,
  type SmallerType,
} from './picture-settings.ts'
import { layoutWords, type WordsLayout } from './words-layout.ts'

export const QUOTE_PICTURE_ACTION = 'quote_picture'

const SETTINGS = ['inputs', 'width', 'height', 'safe', 'quote', 'author', 'looks']

export type QuotePictureRender = PictureSettings & {
  /** The path of the file that the AI step wrote. */
  readonly inputs: { readonly quote: string }
  readonly quote: MainType
  readonly author: SmallerType
}

/** Reads the file that the AI step wrote. */
export const readQuoteAnswer = resultReaderFor(
  (looks: PictureLooks) => ({
    quote: needs(by(filledText), "The quote's file has no quote as text."),
    /** Empty when nobody is named. */
    author: needs(by(readAuthor), "The quote's author is not text."),
    /** The name of one of the step's looks. */
    look: needs(
      by(look => (isLook(look, looks) ? look : undefined)),
      look => `The quote's look is ${jsonText(look)}, which is not one of ${Object.keys(looks).join(', ')}.`,
    ),
    title: optional(isString),
    caption: optional(isString),
  }),
  "The quote's file is not an object.",
)
export type QuoteAnswer = Read<typeof readQuoteAnswer>

export function parseQuotePictureRender({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<QuotePictureRender> {
  const settings = fieldsOf(written)
  const { action } = settings
  const input = fieldsOf(settings.inputs).quote
  const pictureProblems: string[] = []
  const picture = readPictureSettings(settings, pictureProblems)
  const quote = readMainType(settings.quote)
  const author = readSmallerType(settings.author)
  return checkedValue(
    typeof input === 'string' && picture && quote && author
      ? { inputs: { quote: input }, ...picture, quote, author }
      : undefined,
    [
      action !== QUOTE_PICTURE_ACTION &&
        `needs settings.action "quote_picture" to draw the quote picture (it has ${jsonText(action)}).`,
      ...otherSettings(settings, ['action', 'place', ...SETTINGS]).map(
        name =>
          `has the setting "${name}", which the quote picture does not have (only ${SETTINGS.join(', ')}).`,
      ),
      inputProblem('quote', input, reads, 'the path of the file the AI step wrote'),
      ...pictureProblems,
      !quote &&
        'needs quote type sizes: maxSize and minSize in pixels (the smallest not over the biggest) and a lineHeight from 1 to 2.',
      !author &&
        "needs author type: a ratio of the quote's size over 0 and up to 1, and a minSize in pixels.",
    ],
  )
}

/** A name and a price alone don't tell the Post's language: its title and caption do. */
export function layoutQuote(
  { quote, author, title = '', caption = '' }: Omit<QuoteAnswer, 'look'>,
  render: Pick<QuotePictureRender, 'safe' | 'place' | 'quote' | 'author'>,
): ReadResult<WordsLayout> {
  return layoutWords(
    { text: quote, secondary: author === '' ? '' : `— ${author}` },
    { safe: render.safe, place: render.place, main: render.quote, smaller: render.author },
    { post: [quote, author, title, caption].join(' ') },
  )
}

function readAuthor(value: unknown): string | undefined {
  return isAbsent(value) || isString(value) ? trimmedText(value) : undefined
}
