/*
 * Turns a Canva template into the Post's picture files through a chain of tool calls. `viaCanva`
 * makes a new design from the template, puts the words on its pages within one transaction,
 * exports those pages and downloads them. Every step needs the id or the addresses that the step
 * before it returned, so the order is fixed. Nothing here falls back: trouble goes out as an
 * error, and `whyNotCanva` later turns that error into the clause for the note. A
 * `PermanentStepFailure` is kept for a size the step itself got wrong.
 */
import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { closedToVelloraWords, TOOL_ACCOUNT_NAMES } from '@vellora/records/accounts/tool-accounts.ts'
import { readJpegSize } from '@vellora/records/compositions/pictures/jpeg-size.ts'
import {
  type MadePicture,
  PICTURES_MANIFEST_FILE,
} from '@vellora/records/compositions/pictures/made-pictures.ts'
import { pictureRatioOf } from '@vellora/records/compositions/pictures/post-pictures.ts'
import type { Fields } from '@vellora/records/core/parsed.ts'
import { sentence, sentenceBy } from '@vellora/records/core/sentence.ts'
import { tn } from '@vellora/records/core/words.ts'
import type { PictureWords } from '@vellora/records/steps/tools/canva-picture-words.ts'
import type { CanvaPictures } from '@vellora/records/steps/tools/canva-step.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { WordedError } from '../../base/worded-error.ts'
import { writeAndSync } from '../../files/write-atomically.ts'
import { DEFAULT_MAX_PICTURE_BYTES, download } from '../../runner/paid/paid-download.ts'
import type { StepContext } from '../../runner/run-types.ts'
import { writeJson } from '../../runner/step-io.ts'
import type { ToolAccountRecord } from '../../tool-accounts/accounts.ts'
import type { McpConnection } from '../../tool-accounts/mcp-client.ts'
import { isRetryable, wasRefusedByTool, wasSignInRefused } from '../../tool-accounts/mcp-errors.ts'
import { wasTurnedAway } from '../../tool-accounts/sign-in-errors.ts'
import { wasRenewalFailure } from '../../tool-accounts/sign-in-renewal.ts'
import {
  addressesIn,
  designIdIn,
  TEMPLATE_ID,
  type TextElement,
  templateIdIn,
  textElementsByPage,
  textUnder,
} from './canva-answers.ts'

type Ask = (tool: string, args: Fields) => Promise<unknown>
type Downloads = { readonly account: ToolAccountRecord; readonly downloadRetryMs: number }

/** Its message is a clause that says why Canva cannot be used for this Post. */
export class CanvaNotUsable extends WordedError {
  override name = 'CanvaNotUsable'
}

const INTENT = "Make a Post's pictures from the Member's own Canva template"
const SEARCH_LIMIT = 10
const EXPORT_QUALITY = 90
const PICTURE_FILE = { what: 'picture', file: { accepts: /^image\//i, is: 'a picture' } }

/**
 * Tried from the top, and the first test that fits gives the clause, so an error that fits two of
 * them is worded by the higher one. The order is therefore part of the meaning.
 */
const REASONS: readonly (readonly [(error: unknown) => boolean, () => string])[] = [
  [wasTurnedAway, () => closedToVelloraWords(TOOL_ACCOUNT_NAMES.canva)],
  [wasRenewalFailure, () => 'Vellora could not renew its Canva sign-in just now'],
  [wasSignInRefused, () => "Canva did not accept Vellora's sign-in"],
  [wasRefusedByTool, () => 'Canva said it could not do it'],
  [isRetryable, () => 'Canva did not answer'],
]

/** Fills a design made from the template with the Post's words, and writes its pages with their manifest. */
export async function viaCanva(
  call: CanvaPictures,
  words: readonly PictureWords[],
  connection: McpConnection,
  context: StepContext,
  downloads: Downloads,
): Promise<void> {
  // The intent is spread in last, so it goes with every call and no argument can replace it.
  const ask: Ask = (tool, args) => connection.callTool(tool, { ...args, user_intent: INTENT })
  const design_id = await newDesign(ask, call.template)
  await putWords(ask, design_id, words)
  const { width, height } = call
  // Three pictures ask for pages 1, 2 and 3. Further pages of the template were never given words
  // and are left out of the export.
  const format = {
    type: 'jpg',
    quality: EXPORT_QUALITY,
    width,
    height,
    pages: words.map((_, index) => index + 1),
  }
  const addresses = addressesIn(await ask('export-design', { design_id, format }))
  // Checked before any download, so a short answer costs no files. Addresses beyond the count are
  // ignored.
  if (addresses.length < words.length) {
    throw new CanvaNotUsable(
      sentence('Canva gave {given} of the {count} pictures', {
        given: addresses.length,
        count: words.length,
      }),
    )
  }
  await keepPictures(call, words, addresses, context, downloads)
}

/**
 * A `CanvaNotUsable` already carries its clause. Other errors go through `REASONS`, and one that
 * fits nothing there gets the general clause at the end.
 */
export function whyNotCanva(error: unknown): string {
  if (error instanceof CanvaNotUsable) return error.message
  const [, words] = REASONS.find(([fits]) => fits(error)) ?? []
  return words?.() ?? 'Canva did not answer the way Vellora expected'
}

async function newDesign(ask: Ask, template: string): Promise<string> {
  // A value with the shape of an id is used as it stands and saves a search; anything else is
  // looked up as a name. A name that happens to look like an id is taken for one.
  const templateId = TEMPLATE_ID.test(template)
    ? template
    : templateIdIn(await ask('search-brand-templates', { query: template, limit: SEARCH_LIMIT }), template)
  if (templateId === undefined)
    throw new CanvaNotUsable(sentence('Canva has no template called {template}', { template }))
  const designId = designIdIn(
    await ask('create-design-from-brand-template', { brand_template_id: templateId }),
  )
  if (designId === undefined)
    throw new CanvaNotUsable('Canva did not give the design it made from the template')
  return designId
}

async function putWords(ask: Ask, design_id: string, words: readonly PictureWords[]): Promise<void> {
  // One call does two jobs: it opens the transaction that the edits need, and returns the text
  // elements they will change.
  const design = await ask('read-design', {
    design_id,
    open_transaction: true,
    filter: { fields: ['design_content'] },
  })
  // Either spelling of the field is accepted.
  const transaction_id = textUnder(design, ['transaction_id', 'transactionId'])
  if (transaction_id === undefined) throw new CanvaNotUsable('Canva did not open the design for the words')
  const pages = textElementsByPage(design)
  // Comes before the first edit. A template with more pages than pictures is fine, one with fewer
  // is not: 1 page for 3 pictures ends here.
  if (pages.length < words.length) {
    const has = sentenceBy(() => tn(pages.length, '{count} page', '{count} pages'))
    throw new CanvaNotUsable(
      sentence('the template has {has} and the Post has {count} pictures', { has, count: words.length }),
    )
  }
  for (const [index, picture] of words.entries()) {
    // Canva counts pages from 1, the `pages` array from 0.
    const page_index = index + 1
    const operations = operationsFor(pages[index] ?? [], picture)
    // A page without text elements would come out with none of the Post's words on it, so the
    // whole attempt is given up.
    if (operations.length === 0)
      throw new CanvaNotUsable(
        sentence('page {page} of the template has no words to change', { page: page_index }),
      )
    await ask('edit-design', { transaction_id, page_index, finalize: 'keep_open', operations })
  }
  // Sent once, after the last page. The edits above keep the transaction open, so an error halfway
  // leaves the design uncommitted, and an export without this call would not show the new words.
  await ask('edit-design', { transaction_id, finalize: 'commit' })
}

/** An element that gets no words is deleted, so that none of the template's own stay. */
function operationsFor(elements: readonly TextElement[], { text, detail }: PictureWords): readonly Fields[] {
  // With a text, a detail and three elements, the first takes the text, the second the detail, and
  // the third is deleted. With an empty detail the second is deleted too, as there is just one
  // text to place.
  const texts = detail === '' ? [text] : [text, detail]
  return elements.map(({ locator: locator_id }, place) =>
    place < texts.length
      ? { type: 'replace_text', locator_id, text: texts[place] }
      : { type: 'delete_element', locator_id },
  )
}

async function keepPictures(
  { width, height, safe }: CanvaPictures,
  words: readonly PictureWords[],
  addresses: readonly string[],
  { output, signal: stop, recordSize, reportProgress }: StepContext,
  { account, downloadRetryMs: retryMs }: Downloads,
): Promise<void> {
  await recordSize({ unit: 'plates', count: words.length })
  await mkdir(output, { recursive: true })
  const size = `${width}x${height}`
  const ratio = pictureRatioOf(width, height)
  // The size comes from the step's settings, not from Canva, so this fails the step instead of
  // sending it to the free way.
  if (!ratio)
    throw new PermanentStepFailure(
      sentence('The pictures of this step are {size}, which is neither 4:5 nor 9:16.', { size }),
    )
  const limits = { stop, retryMs, maxBytes: DEFAULT_MAX_PICTURE_BYTES }
  const pictures: MadePicture[] = []
  for (const [index, { text, detail }] of words.entries()) {
    const number = index + 1
    // `viaCanva` has made sure that there are at least as many addresses as pictures, in the order
    // of the pages asked for.
    const bytes = await download(PICTURE_FILE, account, addresses[index] ?? '', limits)
    const found = readJpegSize(bytes)
    // Serves for the comparison and for the message. A file that is no JPEG gets words that can
    // never equal a size such as `1080x1350`, so one check covers both faults.
    const cameOut = found ? `${found.width}x${found.height}` : 'as something other than a JPEG'
    if (cameOut !== size)
      throw new CanvaNotUsable(
        sentence('Picture {number} came out {made} and not {size}', { number, made: cameOut, size }),
      )
    const file = `picture-${number}.jpg`
    await writeAndSync(join(output, file), bytes)
    // An empty detail is dropped before joining, so that no stray space is left at the end.
    const says = [text, detail].filter(part => part !== '').join(' ')
    pictures.push({ file, width, height, bytes: bytes.length, ratio, text: [], says })
    reportProgress({ count: { unit: 'plates', done: number, total: words.length } })
  }
  // Written last, so a manifest made by this run stands for pictures that are all in the folder.
  await writeJson(join(output, PICTURES_MANIFEST_FILE), { pictures, safe })
}
