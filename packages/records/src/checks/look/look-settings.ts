import {
  fieldsOf,
  isNotBlank,
  isRecord,
  isText,
  isTextList,
  isWholePositive,
  jsonText,
} from '../../core/parsed.ts'
import { t } from '../../core/words.ts'

/** The points about the Pipeline's own look, voice and captions. */
export const LOOK_POINT_IDS = { look: 'L1', voice: 'L2', captions: 'L3' } as const

/** The points about the Lessons that the look holds a Post to. */
export const LESSON_POINT_IDS = ['K1', 'K2', 'K3'] as const

/** What the look holds a Post to, by the points' ids; judged in this order. */
export type LookPoints = ReadonlyMap<string, string>

export type JudgedPoints = {
  readonly picture: LookPoints
  /** About the words and the story. */
  readonly script: LookPoints
  /** The script's points that the narration is mended for. */
  readonly narration: readonly string[]
}

/** A Pipeline's own look and voice, as its Members wrote them. */
export type PipelineLook = {
  readonly captions: string
  readonly colours: readonly string[]
  readonly voice: string
}

type Size = { readonly width: number; readonly height: number }

/** How the sheets of frames are laid out that the AI is shown. */
export type LookSheets = {
  readonly tile: Size
  readonly shotsPerSheet: number
  /** A frame of the strip that shows every second. */
  readonly strip: Size
  readonly stripColumns: number
  /** Only for a video whose script names figures. */
  readonly closeUp?: Size
}

/** What the AI is asked about a video's frames. */
export type FrameLook = JudgedPoints & { readonly prompt: string; readonly sheets: LookSheets }

/** How a kind of Post words the points about the Pipeline's own look. */
export type OwnLookWords = { readonly look: string; readonly voice: string }

const VIDEO_WORDS: OwnLookWords = {
  look: 'The frames keep to it.',
  voice: 'The narration is written to be said that way.',
}

/** Reads the look out of a Checks step. What is wrong joins the step's problems. */
export function readLookStep(
  { prompt, settings }: { readonly prompt?: unknown; readonly settings: Readonly<Record<string, unknown>> },
  problems: string[],
): FrameLook | undefined {
  const isPrompt = isNotBlank(prompt)
  if (!isPrompt) {
    problems.push(t("needs a prompt: the publisher's prompt, which Check 5 sends to the AI with the sheets."))
  }
  const picture = readChecks(settings.picture_checks, 'picture_checks', problems)
  const script = readChecks(settings.script_checks, 'script_checks', problems)
  const shared = [...(picture?.keys() ?? [])].find(id => script?.has(id))
  if (shared !== undefined) {
    problems.push(t('has the id {shared} in both picture_checks and script_checks.', { shared }))
  }
  const narration = readNarration(settings.narration_checks, script, problems)
  const sheets = readSheets(settings.contact_sheets, problems)
  return isPrompt && picture && script && shared === undefined && narration && sheets
    ? { prompt, picture, script, narration, sheets }
    : undefined
}

/** Reads the points of one setting. */
export function readChecks(value: unknown, name: string, problems: string[]): LookPoints | undefined {
  const points = new Map<string, string>()
  for (const [id, text] of Object.entries(fieldsOf(value))) {
    if (!isText(text)) {
      problems.push(t('has {name}.{key} that is not text.', { name, key: id }))
      return undefined
    }
    points.set(id, text)
  }
  if (points.size > 0) return points
  problems.push(
    `needs ${name} in its settings: the points the AI judges by, as { "id": "what the point holds the Post to" }.`,
  )
  return undefined
}

/** Adds the points about the Pipeline's own look and voice to a video's. */
export function withPipelineLook<Look extends JudgedPoints>(look: Look, own: PipelineLook): Look {
  const { picture, script } = withOwnLook(look, own, VIDEO_WORDS)
  const hasVoice = own.voice !== '' && !look.narration.includes(LOOK_POINT_IDS.voice)
  const narration = hasVoice ? [...look.narration, LOOK_POINT_IDS.voice] : look.narration
  return { ...look, picture, script, narration }
}

/** Adds the Pipeline's own points as a kind of Post words them; they take the place of any with their ids. */
export function withOwnLook<Look extends JudgedPoints>(
  look: Look,
  { captions, colours, voice }: PipelineLook,
  words: OwnLookWords,
): Look {
  const { picture, script } = look
  const voiced = withPoint(
    script,
    LOOK_POINT_IDS.voice,
    voice !== '' && `The Pipeline's own voice, set by the people who run this page: ${voice}. ${words.voice}`,
  )
  return {
    ...look,
    picture: withPoint(
      picture,
      LOOK_POINT_IDS.look,
      colours.length > 0 &&
        `The Pipeline's own look, set by the people who run this page: the colours are ${colours.join(', ')}. ${words.look}`,
    ),
    script: withPoint(
      voiced,
      LOOK_POINT_IDS.captions,
      captions !== '' &&
        `How the captions that go with the Post read, set by the people who run this page: ${captions}. They keep to it.`,
    ),
  }
}

function withPoint(points: LookPoints, id: string, text: string | false): LookPoints {
  return text === false ? points : new Map([...points, [id, text]])
}

function readNarration(
  value: unknown,
  script: LookPoints | undefined,
  problems: string[],
): readonly string[] | undefined {
  if (!isTextList(value)) {
    problems.push(
      t(
        "needs narration_checks in its settings: the ids of the script checks that are the narration's, as a list.",
      ),
    )
    return undefined
  }
  const unknown = script && value.find(id => !script.has(id))
  if (unknown === undefined) return value
  problems.push(
    t('has narration_checks {given}, which is not one of its script_checks.', { given: jsonText(unknown) }),
  )
  return undefined
}

function readSheets(value: unknown, problems: string[]): LookSheets | undefined {
  if (!isRecord(value)) {
    problems.push(
      t(
        "needs contact_sheets in its settings: the sizes of the sheets Check 5 shows the AI (the Example's publisher/contact-sheets.json).",
      ),
    )
    return undefined
  }
  const { SHOTS_PER_SHEET: shotsPerSheet, STRIP_COLS: stripColumns } = value
  const [tile, strip] = [readSize(value.TILE), readSize(value.STRIP)]
  if (tile && strip && isWholePositive(shotsPerSheet) && isWholePositive(stripColumns)) {
    return { tile, shotsPerSheet, strip, stripColumns }
  }
  problems.push(
    'has contact_sheets that are not { TILE: [w, h], SHOTS_PER_SHEET, STRIP: [w, h], STRIP_COLS }, all whole numbers above 0.',
  )
  return undefined
}

function readSize(value: unknown): Size | undefined {
  if (!Array.isArray(value) || value.length !== 2) return undefined
  const [width, height]: readonly unknown[] = value
  return isWholePositive(width) && isWholePositive(height) ? { width, height } : undefined
}
