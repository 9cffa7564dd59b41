import { type Fields, fieldsOf, isRecord, isText, parsedJson } from '@vellora/records/core/parsed.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import { propertiesOf } from './answers/answer-kind.ts'

/** What a note may be about, by the words that name it; all else is what the Post says and shows. */
const SUBJECTS: readonly { readonly named: RegExp; readonly fields: readonly string[] }[] = [
  { named: /colou?r|צבע/i, fields: ['palette', 'look'] },
  { named: /title|כותרת/i, fields: ['title'] },
  {
    named: /caption|hashtag|כיתוב|האשטאג/i,
    fields: ['caption', 'captions', 'hashtags', 'youtube_description'],
  },
]
/** The looks of pictures, which their prompts only name. */
const LOOKS = [
  { look: 'forest', named: /green|ירוק/i },
  { look: 'midnight', named: /blue|כחול/i },
  { look: 'clay', named: /red|אדום/i },
  { look: 'dusk', named: /purple|סגול/i },
  { look: 'paper', named: /white|לבן/i },
]
/** The answer that a prompt shows again, and what it asks for after that. */
export const LAST_ANSWER = /You have made this step before[^\n]*\n"""\n([\s\S]*?)\n"""([\s\S]*)/
/** Ends a person's note, to the step that it is about and to the later ones. */
const ASKED = /keep (everything else|your work) as it is\./

/**
 * Keeps what a note is not about, as an AI does that is shown its last answer. One that is not shown it can only write
 * all of it anew, which is `fresh`.
 */
export function keepLast(prompt: string, fresh: unknown, schema: StepSchema | undefined): unknown {
  const [, written = '', note = ''] = LAST_ANSWER.exec(prompt) ?? []
  const last = parsedJson(written)
  if (!isRecord(last) || !isRecord(fresh)) return fresh
  const named = SUBJECTS.filter(subject => subject.named.test(note)).flatMap(({ fields }) => fields)
  const isAboutThese = named.length > 0 && ASKED.test(note)
  const apart = SUBJECTS.flatMap(({ fields }) => fields)
  const kept = Object.entries(last).filter(
    ([field]) => !named.includes(field) && (isAboutThese || apart.includes(field)),
  )
  const { palette, look } = named.includes('palette') ? coloursNamed(prompt, note, schema) : {}
  return { ...fresh, ...Object.fromEntries(kept), ...(palette && { palette }), ...(look && { look }) }
}

function coloursNamed(prompt: string, note: string, schema: StepSchema | undefined) {
  const look = 'look' in propertiesOf(schema) && LOOKS.find(({ named }) => named.test(note))?.look
  return { palette: paletteNamed(prompt, note, schema), look }
}

/** The choice of colours that the prompt describes with a word of the note: "mint (deep green and mint)". */
function paletteNamed(prompt: string, note: string, schema: StepSchema | undefined): string | undefined {
  const { enum: choices }: Fields = fieldsOf(propertiesOf(schema).palette)
  const words = note.toLowerCase().match(/\p{L}{3,}/gu) ?? []
  return [choices].flat().find((choice): choice is string => {
    const described = isText(choice) ? new RegExp(`${choice} \\(([^)]*)\\)`).exec(prompt)?.[1] : undefined
    return (
      described !== undefined && words.some(word => word !== 'and' && described.split(' ').includes(word))
    )
  })
}
