import { randomUUID } from 'node:crypto'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { Refusal } from './books.ts'
import { type MadeFile, music, speech } from './goods.ts'
import type { McpTools, Shop } from './shop.ts'

const MUSIC_CREDITS = 900

/** A narration costs a credit a character. */
export function elevenlabsTools({ books, offer, addressOf }: Shop): McpTools {
  const musicNodes = new Map<unknown, { readonly prompt: string; readonly seconds: number }>()

  function priceOrSell(isPriceOnly: unknown, prompt: string, credits: number, file: MadeFile) {
    if (isPriceOnly === true) return { estimate: { credits, estimated_runtime_seconds: 1 } }
    if (!books.canPay('elevenlabs', credits)) {
      throw new Refusal(
        `This request exceeds your quota. You have ${books.balances.elevenlabs} credits remaining.`,
      )
    }
    const { id } = books.sell({ tool: 'elevenlabs', prompt, credits })
    offer(id, file)
    return { flow_id: id, session_ids: [id] }
  }

  return {
    creative_generate_speech({ prompt, estimate_only }) {
      const text = String(prompt)
      return priceOrSell(estimate_only, text, [...text].length, speech(text))
    },
    creative_add_flow_node({ prompt, model_parameters }) {
      const flow = randomUUID()
      musicNodes.set(flow, {
        prompt: String(prompt),
        seconds: Number(fieldsOf(model_parameters).duration_seconds),
      })
      return { flow_id: flow, node_ids: [randomUUID()] }
    },
    creative_run_flow_nodes({ flow_id, estimate_only }) {
      const node = musicNodes.get(flow_id)
      if (!node) throw new Refusal('There is no such flow.')
      return priceOrSell(estimate_only, node.prompt, MUSIC_CREDITS, music(node.prompt, node.seconds))
    },
    creative_get_flow_run_status({ flow_id }) {
      const sale = books.find(flow_id)
      if (!sale) throw new Refusal('There is no such flow.')
      if (!books.hasEnded(sale)) return { all_completed: false, has_failures: false, poll_after_seconds: 0 }
      return sale.outcome === 'completed'
        ? { all_completed: true, has_failures: false, generations: [{ content_url: addressOf(sale.id) }] }
        : {
            all_completed: false,
            has_failures: true,
            generations: [{ error_message: 'The model gave no sound' }],
          }
    },
  }
}
