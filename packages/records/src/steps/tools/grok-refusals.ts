/*
 * Turns a refused request about Grok plates into a known reason, and that reason into a sentence
 * to show. Sending and collecting each have a list of codes, a table of sentences and two
 * functions: one narrows an unknown body with readRefusal, the other looks up the sentence and
 * passes it through t.
 */
import { t } from '../../core/words.ts'
import { type Refusal, readRefusal } from '../../posts/post-refusal.ts'

export const GROK_SEND_REFUSALS = ['not_making', 'not_maker', 'no_maker'] as const
/**
 * Collecting can be refused for each reason that sending can, so a code added to the first list
 * lands here too, and both tables then fail to compile until they have a sentence for it.
 */
export const GROK_PICKUP_REFUSALS = [...GROK_SEND_REFUSALS, 'other_request'] as const

type SendRefusal = (typeof GROK_SEND_REFUSALS)[number]
type PickUpRefusal = (typeof GROK_PICKUP_REFUSALS)[number]

const SEND_TEXTS: Readonly<Record<SendRefusal, string>> = {
  not_making: 'This Post is not being made any more, so its plates are not sent to Grok.',
  not_maker: "Only this Post's Maker's computer can send its plates to Grok.",
  no_maker: "This Post's Maker is not on this Page any more, so nobody can send its plates to Grok.",
}

const PICK_UP_TEXTS: Readonly<Record<PickUpRefusal, string>> = {
  not_making: "This Post is not being made any more, so Grok's plates are not collected.",
  not_maker: "Only this Post's Maker's computer can collect its plates from Grok.",
  no_maker: "This Post's Maker is not on this Page any more, so nobody can collect its plates from Grok.",
  other_request: "This Post waits for other plates by now, so these plates of Grok's are not collected.",
}

export function readGrokSendRefused(body: unknown): Refusal<SendRefusal> | null {
  return readRefusal(body, GROK_SEND_REFUSALS)
}

export function grokSendRefusalText(refusal: SendRefusal): string {
  return t(SEND_TEXTS[refusal])
}

export function readGrokPickUpRefused(body: unknown): PickUpRefusal | undefined {
  // Hands on the bare code, and undefined when the body holds no such refusal; the send reader
  // gives the whole Refusal or null.
  return readRefusal(body, GROK_PICKUP_REFUSALS)?.refusal
}

export function grokPickUpRefusalText(refusal: PickUpRefusal): string {
  return t(PICK_UP_TEXTS[refusal])
}
