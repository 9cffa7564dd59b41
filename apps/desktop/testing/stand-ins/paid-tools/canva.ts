import { randomBytes, randomUUID } from 'node:crypto'
import { type Fields, fieldsOf, recordsIn } from '@vellora/records/core/parsed.ts'
import { Refusal } from './books.ts'
import { templatePage } from './goods.ts'
import type { McpTools, Shop } from './shop.ts'

/** Each page holds its texts by their locators. */
type Pages = readonly Map<unknown, string>[]

const TEMPLATES = [
  { id: 'BTMcarousel', title: 'Carousel', pages: 10 },
  { id: 'BTMquote', title: 'Quote', pages: 1 },
]
const PLACEHOLDERS = ['Your headline', 'A line under it', 'yoursite.example']

export function canvaTools({ offer }: Shop): McpTools {
  const designs = new Map<unknown, Pages>()
  /** Edits go to a copy, and count only once they are committed. */
  const transactions = new Map<unknown, { readonly designId: unknown; readonly pages: Pages }>()

  return {
    'get-logged-in-account-details': () => ({ account: { plan: 'Canva Pro' } }),
    'search-brand-templates': ({ query }) => ({
      items: TEMPLATES.filter(({ title }) => title.toLowerCase().includes(String(query).toLowerCase())),
    }),
    'create-design-from-brand-template'({ brand_template_id: templateId }) {
      const template = found(TEMPLATES.find(({ id }) => id === templateId))
      const id = `D${randomBytes(5).toString('hex')}`
      const page = (number: number) =>
        new Map(PLACEHOLDERS.map((text, place) => [`p${number}-${place}`, text]))
      designs.set(
        id,
        Array.from({ length: template.pages }, (_, number) => page(number)),
      )
      return { design: { id } }
    },
    'read-design'({ design_id: designId, open_transaction: opens }) {
      const pages = structuredClone(found(designs.get(designId)))
      const transaction_id = opens === true ? randomUUID() : undefined
      if (transaction_id) transactions.set(transaction_id, { designId, pages })
      const elementsOf = (page: Pages[number]) =>
        [...page].map(([locator_id, text]) => ({ locator_id, text }))
      return {
        transaction_id,
        design_content: { pages: pages.map(page => ({ elements: elementsOf(page) })) },
      }
    },
    'edit-design'({ transaction_id: id, page_index: number, operations, finalize }) {
      const { designId, pages } = found(transactions.get(id))
      for (const operation of recordsIn(operations)) edit(found(pages[Number(number) - 1]), operation)
      if (finalize !== 'commit') return { status: 'open' }
      designs.set(designId, pages)
      transactions.delete(id)
      return { status: 'committed' }
    },
    'export-design'({ design_id: designId, format }) {
      const { width, height, pages: numbers } = fieldsOf(format)
      const pages = found(designs.get(designId))
      const size = { width: Number(width), height: Number(height) }
      const urls = (Array.isArray(numbers) ? numbers : []).map(number =>
        offer(randomUUID(), templatePage([...found(pages[number - 1]).values()], size)),
      )
      return { job: { status: 'success', urls } }
    },
  }
}

function edit(page: Pages[number], { type, locator_id: locator, text }: Fields): void {
  found(page.get(locator))
  if (type === 'replace_text') page.set(locator, String(text))
  else page.delete(locator)
}

function found<Thing>(thing: Thing | undefined): Thing {
  if (thing === undefined) throw new Refusal('That was not found.')
  return thing
}
