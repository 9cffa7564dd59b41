import type { Span } from '../blueprint/measured-blueprint.ts'
import { readingStyleLines } from '../checks/reference/reading-hold.ts'
import type { EarlierLook } from './look-judgement.ts'
import type { LookShown, ShownPart } from './look-shown.ts'

const POSITION = [
  'You look at a draft of a short video Post, from still frames, and judge it against what was asked.',
  'You did not make the draft and are not told how it was made. Judge only what is shown.',
]

const ALREADY_MEASURED = [
  'Code has already measured these, so never judge them: the length, black or frozen pictures, loudness, silence and clipping, the safe area, things drawn over each other, cuts on the beat, and blur.',
  'Do not judge sound or timing either: you cannot hear, and stills do not show time.',
]

const EARLIER_RULES = [
  'Check that each earlier fail is really fixed.',
  'Fail nothing that an earlier look passed, unless a fix has changed its Part since.',
]

const POINTS = [
  'A draft may fail on these five points only:',
  '- "request": it is not what was asked; a part of the request is missing or wrong.',
  '- "words": words on screen are wrong, garbled, cut off, unreadable or over a face, or a fact or quote is wrong in a way that changes its meaning. A quote worded as it is commonly quoted is not wrong.',
  '- "likeness": the main person or product reads as someone else beside its reference picture (a wrong size, stick limbs, a different version in a close-up). A small change, such as a small mouth on a hero drawn without one, is not a fail.',
  '- "story": a shot does not show what its line says.',
  '- "broken": a picture is blank or broken (two heads, merged figures).',
]

const WORD_CLOUDS = [
  'Word-cloud captions (many words of the line gathered in a cloud, with the word being said lit) are a caption style of their own, not a fault of readability.',
  'Do not fail them because their words are many, piled up or overlapping. Fail them only when the cloud runs off the frame or hides the subject.',
]

const HOW_TO_ANSWER = [
  'How to answer:',
  '- Give one finding for each fail: its "point", its "part" (left out for the whole Post), the "seconds" at which it shows, what is wrong ("problem") and what to change ("fix").',
  '- For "request", "likeness" and "story", name the exact second at which the fail shows, and say what is wrong at that moment. Such a fail without a second fails nothing.',
  '- Anything else you notice (taste, small polish) is a finding with the point "none". The Member is told of it as worth knowing, and it fails nothing.',
  '- A draft with nothing wrong has no findings.',
]

const MADE_OF = [
  'When your fix would change what the Post is made of, and not only how it is made, name that in "madeOf":',
  '- "drop_part": a Part left out.',
  '- "add_part": a Part added.',
  `- "swap_footage", "swap_song" or "swap_voice": the Member's own footage, song or voice replaced by one that is not theirs. Other moments or clips of their own footage are no swap.`,
  `- "brand": the Brand's colours, fonts or logo.`,
  '- "language": another language.',
  '- "length": longer or shorter than asked.',
  `Leave "madeOf" out when the change is to wording, sizes or places, the cut or its timing, which of the Member's clips is used, loudness, or a picture painted again.`,
]

/** `folder` holds the stills. */
export function theLookPrompt(shown: LookShown, folder: string): string {
  const sections = [
    POSITION,
    ['What the Member asked for, in their own words, and what Vellora answered:', shown.request],
    shown.style ? readingStyleLines(shown.style) : [],
    planLines(shown),
    wordsLines(shown),
    stillsLines(shown, folder),
    ALREADY_MEASURED,
    measuredLines(shown),
    earlierLines(shown),
    POINTS,
    WORD_CLOUDS,
    HOW_TO_ANSWER,
    MADE_OF,
  ]
  const written = sections.filter(lines => lines.length > 0).map(lines => lines.join('\n'))
  return `${written.join('\n\n')}\n`
}

function planLines({ size: [width, height], seconds, pictures, parts }: LookShown): readonly string[] {
  const long =
    pictures === undefined
      ? `${seconds} s long`
      : `no video but ${pictures === 1 ? '1 still picture' : `${pictures} still pictures that people swipe through`}, each of which stands for one second here`
  return [
    `The plan: ${width} by ${height} pixels, ${long}. Its Parts, from the back of the picture to the front:`,
    ...parts.flatMap(partLines),
  ]
}

function partLines(part: ShownPart): readonly string[] {
  const { id, kind, role, items } = part
  const itemLines = items.map(
    (item, index) => `  ${index + 1}. ${during(item)}${item.shows ? `: ${item.shows}` : ''}`,
  )
  return [
    `- "${id}": ${kind}${role ? ` (${role})` : ''}, ${during(part)}`,
    ...(kind === 'words' ? [] : itemLines),
  ]
}

function wordsLines({ words }: LookShown): readonly string[] {
  if (words.length === 0) return ['No words are meant to be on screen.']
  return [
    'The words meant to be on screen, exactly:',
    ...words.map(line => `- "${line.part}", ${during(line)}: ${JSON.stringify(line.text)}`),
  ]
}

function stillsLines({ stills }: LookShown, folder: string): readonly string[] {
  const inFolder = folder.replace(/[\\/]+$/, '') + (folder.includes('\\') ? '\\' : '/')
  return [
    "The stills, one picture each, at the start and the middle of each Part (a sound Part's stills show what is on screen while it plays). Look at every one:",
    ...stills.map(
      ({ file, part, at, second }) => `- ${inFolder}${file}: Part "${part}", ${at}, at ${second} s`,
    ),
  ]
}

function measuredLines({ measured }: LookShown): readonly string[] {
  if (measured.length === 0) return ['Code found nothing wrong.']
  return [
    'Code found these, so do not raise them again:',
    ...measured.map(({ kind, part, seconds, sentence }) => {
      const weight = kind === 'must-fix' ? 'must-fix' : 'worth knowing'
      return `- ${weight}, ${placeOf(part)}${seconds === undefined ? '' : `, at ${seconds} s`}: ${sentence}`
    }),
  ]
}

function earlierLines({ earlier }: LookShown): readonly string[] {
  if (earlier.length === 0) return []
  return ['Earlier looks at this Post:', ...earlier.flatMap(lookLines), ...EARLIER_RULES]
}

function lookLines({ failed, fixed }: EarlierLook, index: number): readonly string[] {
  const fails = failed.map(({ point, part }) => `"${point}" on ${placeOf(part)}`).join(', ')
  const verdict = `${index + 1}. It failed ${fails || 'nothing'}, and passed everything else.`
  if (!fixed) return [verdict]
  return [
    verdict,
    `   The fix after it changed ${fixed.parts.map(placeOf).join(', ') || 'no Part'}: ${fixed.what}`,
  ]
}

function placeOf(part: string | undefined): string {
  return part === undefined ? 'the whole Post' : `Part "${part}"`
}

function during({ from, to }: Span): string {
  return `from ${from} s to ${to} s`
}
