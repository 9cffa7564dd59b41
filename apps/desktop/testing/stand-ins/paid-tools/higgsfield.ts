import { randomUUID } from 'node:crypto'
import { type Fields, fieldsOf, recordsIn } from '@vellora/records/core/parsed.ts'
import { Refusal, type Sale } from './books.ts'
import { plate, sizeOf } from './goods.ts'
import type { McpTools, Shop } from './shop.ts'

export const PLATE_CREDITS = 1.5

const SHORT_SIDE = 1080
const NO_CREDITS = 'Not enough credits.'

export function higgsfieldTools({ address, books, offer, addressOf, uploads }: Shop): McpTools {
  const confirmedMedia = new Set<unknown>()

  function order(index: unknown, params: Fields) {
    const references = recordsIn(params.medias).map(({ value }) => value)
    if (!references.every(id => confirmedMedia.has(id))) return { index, error: 'Unknown media.' }
    if (!books.canPay('higgsfield', PLATE_CREDITS)) return { index, error: NO_CREDITS }
    const [prompt, model, hasReference] = [String(params.prompt), String(params.model), references.length > 0]
    const { id } = books.sell({ tool: 'higgsfield', prompt, credits: PLATE_CREDITS, model, hasReference })
    offer(id, plate(prompt, sizeOf(params.aspect_ratio, SHORT_SIDE), hasReference))
    return { index, job_id: id }
  }

  function statusOf(sale: Sale): string {
    return books.hasEnded(sale) ? sale.outcome : 'in_progress'
  }

  function jobAsked({ index, job_id: id }: Fields) {
    const sale = books.find(id)
    if (!sale) throw new Refusal(`Job ${id} was not found.`)
    const status = statusOf(sale)
    return { index, job_id: id, status, ...(status === 'completed' && { result_url: addressOf(sale.id) }) }
  }

  return {
    balance: () => ({ credits: books.balances.higgsfield }),
    generate_image: ({ params }) =>
      fieldsOf(params).get_cost === true ? { cost: { credits: PLATE_CREDITS } } : order(0, fieldsOf(params)),
    generate_image_batch({ requests }) {
      if (!books.canPay('higgsfield', PLATE_CREDITS)) throw new Refusal(NO_CREDITS)
      return { jobs: recordsIn(requests).map(({ index, params }) => order(index, fieldsOf(params))) }
    },
    jobs_wait(args) {
      const jobs = recordsIn(args.jobs).map(jobAsked)
      return {
        all_terminal: jobs.every(({ status }) => status !== 'in_progress'),
        poll_after_seconds: 0,
        jobs,
      }
    },
    media_upload({ content_type }) {
      const id = randomUUID()
      return {
        uploads: [{ media_id: id, upload_url: `${address}/uploads/${id}`, method: 'PUT', content_type }],
      }
    },
    media_confirm({ media_id }) {
      const isThere = uploads.has(String(media_id))
      if (isThere) confirmedMedia.add(media_id)
      return { results: [{ media_id, status: isThere ? 'uploaded' : 'missing' }] }
    },
    show_generations: ({ size }) => ({
      generations: books.sales
        .filter(({ tool }) => tool === 'higgsfield')
        .reverse()
        .slice(0, Number(size ?? 20))
        .map(sale => ({
          id: sale.id,
          status: statusOf(sale),
          model: sale.model,
          params: { prompt: sale.prompt },
          created_at: sale.at,
        })),
    }),
  }
}
