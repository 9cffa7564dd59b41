/*
 * Answers a step whose schema no other kind recognises, by walking that schema and building a
 * value that fits it. One script is chosen per answer, and its lines are handed out as the walk
 * meets text fields. The walk is recursive: objects and arrays call it again for their fields and
 * items, and the limits in the schema shape the leaves.
 */
import { type Fields, fieldsOf } from '@vellora/records/core/parsed.ts'
import { type AnswerKind, propertiesOf } from './answer-kind.ts'
import type { PostCopy } from './post-words.ts'

/** The lines of a drawn video. Any first few of them stand on their own. */
export const SCRIPTS: readonly (PostCopy & { readonly lines: readonly string[] })[] = [
  {
    lines: ['Mixed at dusk.', 'Risen by moonlight.', 'Yours by seven.', 'Still warm.'],
    suits: /night|morning|good bread/i,
    title: 'From dusk to your table',
    caption: 'One loaf, one whole night.',
    story:
      'Every loaf starts the evening before. It rises slowly while the street sleeps and meets the oven at dawn. By seven it is on the shelf, still warm.',
    tease: 'A night in the life of a loaf.',
    tags: 'sourdough slowbread freshbread bakery',
  },
  {
    lines: ['No shortcuts.', 'No long labels.', 'Just good bread.', 'Every morning.'],
    suits: /simple|honest|flour/i,
    title: 'Just good bread',
    caption: 'A short list and a long wait.',
    story:
      'Our list of ingredients fits on one line. Everything else is time and a hot oven. Come and taste how little it takes.',
    tease: 'Here is what we leave out.',
    tags: 'realbread simplefood bakery handmade',
  },
  {
    lines: ['Tear it open.', 'Pass it round.', 'Fight for the end.', 'Buy two next time.'],
    suits: /share|table|guest|weekend/i,
    title: 'How to serve a loaf',
    caption: 'No knife needed.',
    story:
      'The best way to serve bread is to put it in the middle and step back. Somebody always wants the end piece. A second loaf keeps the peace.',
    tease: 'The last step matters most.',
    tags: 'breakingbread familytable weekend bakery',
  },
  {
    lines: ['לשים בערב.', 'מתפיחים כל הלילה.', 'בשבע זה שלכם.', 'ועדיין חם.'],
    title: 'מהערב ועד השולחן',
    caption: 'כיכר אחת, לילה שלם.',
    story:
      'כל כיכר מתחילה בערב שלפני. היא תופחת לאט כשהרחוב ישן ונכנסת לתנור עם שחר. בשבע היא על המדף, עדיין חמה.',
    tease: 'לילה בחיים של כיכר.',
    tags: 'מחמצת לחם מאפייה בוקר',
  },
  {
    lines: ['בלי קיצורי דרך.', 'רק קמח, מים ומלח.', 'ככה אופים ב-Hollow.', 'כל בוקר.'],
    suits: /קמח|פשוט/,
    title: 'פשוט לחם טוב',
    caption: 'רשימה קצרה והמתנה ארוכה.',
    story: 'רשימת המרכיבים שלנו נכנסת בשורה אחת. כל השאר הוא זמן ותנור חם. בואו לטעום כמה מעט צריך.',
    tease: 'הנה מה שאנחנו לא שמים.',
    tags: 'לחם מאפייה עבודתיד מחמצת',
  },
]

/** A step that a Recipe made up for itself: its schema is filled with the lines of one script, in order. */
export const FRESH_LINES: AnswerKind = {
  name: 'fresh lines',
  fits: ({ schema }) => schema !== undefined,
  answer({ schema, choose }) {
    const { lines, title } = choose(SCRIPTS)
    // Counts across the whole walk, so two text fields get different lines until the script runs
    // out. After four lines the remainder starts again at the first. A field called `title` takes
    // the script's title and uses up no line.
    let taken = 0
    const text = (name: string) => (name === 'title' ? title : (lines[taken++ % lines.length] ?? ''))
    return filled(fieldsOf(schema), '', { text, items: lines.length })
  },
}

type Filling = { readonly text: (name: string) => string; readonly items: number }

function filled(schema: Fields, name: string, filling: Filling): unknown {
  const limit = (keyword: string, otherwise: number) => Number(schema[keyword] ?? otherwise)
  // A list of choices outranks the type, since no free text would fit it.
  if (Array.isArray(schema.enum)) return schema.enum[0]
  // A type may be a list: `["string", "null"]` is filled as a string.
  switch ([schema.type].flat()[0]) {
    case 'object':
      return Object.fromEntries(
        Object.entries(propertiesOf(schema)).map(([key, field]) => [
          key,
          filled(fieldsOf(field), key, filling),
        ]),
      )
    case 'array': {
      // Aims for one item per line within the limits: with four lines, `maxItems: 3` gives 3 and
      // `minItems: 6` gives 6. The upper limit is applied last, so it wins.
      const length = Math.min(Math.max(filling.items, limit('minItems', 0)), limit('maxItems', Infinity))
      // The items inherit the array's name, so an array called `title` would repeat the title.
      return Array.from({ length }, () => filled(fieldsOf(schema.items), name, filling))
    }
    case 'number':
    case 'integer':
      // Gives the minimum, or 1 without one, but no more than the maximum: `maximum: 0` alone
      // gives 0.
      return Math.min(limit('minimum', 1), limit('maximum', Infinity))
    case 'boolean':
      return true
    default:
      // Also takes a field without a type. "Still warm." has 11 characters, so `minLength: 13`
      // adds two full stops. Cutting comes after padding, which keeps `maxLength` binding.
      return filling.text(name).padEnd(limit('minLength', 0), '.').slice(0, limit('maxLength', Infinity))
  }
}
