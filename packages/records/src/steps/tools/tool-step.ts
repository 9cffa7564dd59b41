/*
 * Hands a written Tool step to the parser of the tool it names. The table is keyed by the tool
 * names of the ToolCall union, so a call for a new tool does not compile until it has a parser
 * here. A missing tool and an unknown one get different problems, and both list the table's keys.
 */
import { fieldsOf, jsonText, type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import type { WrittenStep } from '../../recipes/step-settings.ts'
import { type CanvaPictures, parseCanvaPicturesStep } from './canva-step.ts'
import {
  COMPOSE_MUSIC_ACTION,
  type MusicStep,
  parseMusicStep,
  parseSpeechStep,
  type SpeechStep,
} from './elevenlabs-steps.ts'
import { type GrokPlates, parseGrokPlatesStep } from './grok-plates-step.ts'
import { type HeygenVideo, parseHeygenVideoStep } from './heygen-step.ts'
import { type HiggsfieldPlate, type HiggsfieldPlates, parseHiggsfieldStep } from './higgsfield-step.ts'

/** What a Tool step asks of its tool. */
export type ToolCall =
  SpeechStep | MusicStep | HiggsfieldPlate | HiggsfieldPlates | CanvaPictures | HeygenVideo | GrokPlates

/** The tools that Vellora has calls for. */
const TOOLS: Readonly<Record<ToolCall['tool'], (step: WrittenStep) => ReadResult<ToolCall>>> = {
  // Only the music action goes to the music parser. A missing or misspelt action goes to the
  // speech parser, which then words the problem.
  elevenlabs: step =>
    fieldsOf(step.settings).action === COMPOSE_MUSIC_ACTION ? parseMusicStep(step) : parseSpeechStep(step),
  higgsfield: parseHiggsfieldStep,
  canva: parseCanvaPicturesStep,
  heygen: parseHeygenVideoStep,
  grok: parseGrokPlatesStep,
}

/** Reads a Tool step with the reader of its tool. */
export function parseToolStep(step: WrittenStep & { readonly tool?: unknown }): ReadResult<ToolCall> {
  const { tool } = step
  const tools = Object.keys(TOOLS).join(', ')
  // Only a tool that is left out counts as missing. A tool of null goes on to the last problem,
  // which shows what was given.
  if (tool === undefined) {
    return unreadable(t('needs a tool, the Tool Account it calls ({known}).', { known: tools }))
  }
  if (isTool(tool)) return TOOLS[tool](step)
  return unreadable(
    t('has tool {given}, which Vellora has no calls for (it knows {known}).', {
      given: jsonText(tool),
      known: tools,
    }),
  )
}

function isTool(value: unknown): value is ToolCall['tool'] {
  // Own keys only: a name such as "constructor" is inherited by the table object, and a plain "in"
  // test would take it for a tool and call it.
  return typeof value === 'string' && Object.hasOwn(TOOLS, value)
}
