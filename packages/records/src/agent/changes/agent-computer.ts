import {
  type ComputerSettings,
  type ComputerSettingsChange,
  checkComputerSettingsChange,
  LANGUAGES,
  LIBRARY_LAYOUTS,
  LOOKS,
  withComputerSettingsChange,
} from '../../accounts/computer-settings.ts'
import type { PageComputer } from '../../accounts/computers.ts'
import { quoted } from '../../core/agent-quoted.ts'
import { ownValue } from '../../core/own-value.ts'
import {
  fieldsOf,
  firstRead,
  isBoolean,
  isTextUpTo,
  type ReadResult,
  trimmedText,
  unreadable,
} from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { sameJson } from '../../core/same-json.ts'
import { by, oneOf, orNull, readerOf } from '../../core/shape.ts'
import type { HandoffSetting } from '../../footage/clip/handoff.ts'
import {
  type ChangeEnd,
  type ChangeInputs,
  type ChangeRefusal,
  failedAnswer,
  isShownName,
  leftAnswer,
  notShown,
  type PreparedCard,
  pressedAnswer,
  type ReadAsked,
  type RecordedPhase,
  readCardFrame,
  type ShownChange,
  stoppedAnswer,
  undoableLine,
} from './agent-change-frame.ts'
import type { CardKind } from './card-kind.ts'
import { type ChangePutBack, readPutBack } from './change-put-back.ts'
import { type ClipsLine, type ComputerLine, linesForAgent } from './computer-lines.ts'

export const COMPUTER_CHANGES = ['change_computer_settings', 'set_making_here'] as const
export type ComputerChange = (typeof COMPUTER_CHANGES)[number]
export const isComputerChange = oneOf(COMPUTER_CHANGES)

export const COMPUTER_CHANGED_SINCE = 'This was changed again since, so Undo left it as it is.'

const LINES_MAX = 6
const FOLDER_MAX = 1024

/** What the agent calls the settings. */
const SETTINGS_GIVEN: Readonly<Record<string, keyof ComputerSettings>> = {
  look: 'look',
  language: 'language',
  library_layout: 'libraryLayout',
  start_with_windows: 'startWithWindows',
  keep_running_in_tray: 'keepRunningInTray',
}
const SETTINGS_FIRST = ['look', 'libraryLayout', 'startWithWindows', 'keepRunningInTray'] as const

const TAKES_SETTINGS =
  "The change change_computer_settings takes computer: an object with one or more of look (light, dark or system), language (en or he), library_layout (grid, list or details), start_with_windows and keep_running_in_tray (true or false), clip_pipeline (a Clip Pipeline's id from read_computer_settings, or null to stop taking Clips)."
const TAKES_MAKING =
  "The change set_making_here takes computer: an object with making_here, true to make the Page's Posts on this Computer or false to stop."

/** Where Clips go. */
const readClipsPlace = readerOf({
  folder: isFolder,
  pageId: isRecordId,
  pageName: isShownName,
  pipelineId: isRecordId,
  pipelineName: isShownName,
})

const readMakingLine = readerOf({
  setting: oneOf(['making']),
  from: isBoolean,
  to: isBoolean,
  pageId: isRecordId,
  pageName: isShownName,
})
const LINE_READERS: readonly ((value: unknown) => ComputerLine | undefined)[] = [
  lineReader(['look'], oneOf(LOOKS)),
  lineReader(['language'], oneOf(LANGUAGES)),
  lineReader(['libraryLayout'], oneOf(LIBRARY_LAYOUTS)),
  lineReader(['startWithWindows', 'keepRunningInTray'], isBoolean),
  lineReader(['clips'], orNull(by(readClipsPlace))),
  readMakingLine,
]

export type ClipsNow = {
  /** Null when no Clips are taken. */
  readonly setting: HandoffSetting | null
  readonly choices: readonly Omit<HandoffSetting, 'folder'>[]
}

export type ComputerShown = ShownChange<ComputerChange> & { readonly lines: readonly ComputerLine[] }
export type ComputerStep = { readonly line: ComputerLine }

export type ComputerSettingsAsked = {
  readonly action: 'change_computer_settings'
  readonly change: ComputerSettingsChange
  /** The Clip Pipeline to send Clips to; null stops taking them. */
  readonly clips?: string | null
}
export type MakingAsked = { readonly action: 'set_making_here'; readonly making: boolean }

/** The one save that a line makes. */
export type ComputerCall =
  | { readonly kind: 'settings'; readonly change: ComputerSettingsChange }
  | { readonly kind: 'making'; readonly pageId: string; readonly making: boolean }
  | {
      readonly kind: 'clips'
      readonly clips: Pick<HandoffSetting, 'folder' | 'pageId' | 'pipelineId'> | null
    }

type PreparedComputerChange = PreparedCard<ComputerShown, { readonly steps: readonly ComputerStep[] }>

export const COMPUTER_CARDS: CardKind<ComputerShown, ComputerSettingsAsked | MakingAsked> = {
  readAsked: readComputerAsked,
  readShown: readComputerShown,
  answer: computerChangeAgentAnswer,
  line: (card, { phase, moved }, undoneAt) => computerChangeLine(card, phase, moved, undoneAt),
  readPutBack: readComputerPutBack,
}

export function readComputerAsked(
  name: string,
  given: ChangeInputs,
): ReadAsked<ComputerSettingsAsked | MakingAsked> {
  if (!isComputerChange(name)) return undefined
  const computer = fieldsOf(given.computer)
  if (name === 'change_computer_settings') return readSettingsAsked(computer)
  const { making_here: making, ...others } = computer
  return typeof making === 'boolean' && Object.keys(others).length === 0
    ? { ok: true, value: { action: name, making } }
    : unreadable(TAKES_MAKING)
}

/** `clips` is missing when it was asked about and could not be read. */
export function prepareComputerSettings(
  { action, change, clips: asked }: ComputerSettingsAsked,
  now: ComputerSettings,
  clips: ClipsNow | undefined,
  pageId: string,
): PreparedComputerChange {
  const after = withComputerSettingsChange(now, change)
  const changed = (settings: readonly (keyof ComputerSettings)[]) =>
    settings
      .filter(setting => after[setting] !== now[setting])
      .flatMap(setting => readComputerLine({ setting, from: now[setting], to: after[setting] }) ?? [])
  const clipsChange = asked === undefined ? undefined : clipsLine(asked, clips)
  if (typeof clipsChange === 'string') return notShown(clipsChange, clips ? 'shown' : 'shown or changed')
  const lines = [
    ...changed(SETTINGS_FIRST),
    ...(clipsChange ? [clipsChange] : []),
    // Saving the language starts Vellora again.
    ...changed(['language']),
  ]
  return lines.length > 0
    ? cardOf(action, pageId, lines)
    : notShown('This Computer is set that way already: there is nothing to change.', 'shown')
}

export function prepareMaking(
  { action, making }: MakingAsked,
  computers: readonly Pick<PageComputer, 'isThis' | 'making'>[],
  page: { readonly id: string; readonly name: string },
): PreparedComputerChange {
  const here = computers.find(({ isThis }) => isThis)
  if (!here) {
    return notShown(
      "This Computer is not one of the Page's Computers yet, so there is no switch to change.",
      'shown',
    )
  }
  if (here.making === making) {
    const state = making ? 'on' : 'off'
    return notShown(
      `The switch Make Posts on this computer is already ${state} for the Page ${quoted(page.name)}.`,
      'shown',
    )
  }
  const line = {
    setting: 'making',
    from: here.making,
    to: making,
    pageId: page.id,
    pageName: page.name,
  } as const
  return cardOf(action, page.id, [line])
}

/** The save that puts a line's old value back. */
export function lineBack(line: ComputerLine): ComputerCall {
  return callOf(line, 'from')
}

/** The save that sets a line's new value. */
export function lineForward(line: ComputerLine): ComputerCall {
  return callOf(line, 'to')
}

/** Whether a setting that was read again still is what the line made it. */
export function lineStillAsLeft(line: ComputerLine, now: ComputerLine['to'] | undefined): boolean {
  if (line.setting !== 'clips') return line.to === now
  return typeof now === 'object' && sameClips(line.to, now)
}

export function readComputerLine(value: unknown): ComputerLine | undefined {
  return firstRead(LINE_READERS, value)
}

export function readComputerShown(value: unknown): ComputerShown | undefined {
  const { action, pageId, lines: stored } = fieldsOf(value)
  const lines = readLines(stored, action, pageId)
  const frame = readCardFrame(value, COMPUTER_CHANGES, lines?.length)
  return frame && lines && { ...frame, lines }
}

export function readComputerPutBack(
  value: unknown,
  card: ComputerShown,
  stepsDone: number,
): ChangePutBack<ComputerStep> | undefined {
  return readPutBack(value, card, stepsDone, (step, place) => {
    const line = readComputerLine(fieldsOf(step).line)
    return line && sameJson(line, card.lines[place]) ? { line } : undefined
  })
}

export function computerChangeAgentAnswer(
  { lines }: ComputerShown,
  { outcome, done, problem }: ChangeEnd,
): string {
  if (outcome === 'stopped') return stoppedAnswer('nothing was changed')
  if (outcome === 'done') {
    const restarts = done === lines.length && lines.some(({ setting }) => setting === 'language')
    const restart = restarts
      ? ' Vellora starts again now to switch the language, so this chat closes in a moment: write only a few words.'
      : ''
    return pressedAnswer(
      `Vellora ${linesForAgent(lines)}. Vellora's card shows it in the chat with Undo: say it in one short line at most, without the values again.${restart}`,
    )
  }
  if (outcome !== 'failed') return leftAnswer('nothing was changed')
  return done > 0
    ? failedAnswer(
        `Vellora changed ${done} of ${lines.length} of the settings and then could not change this Computer`,
        problem,
        'The card has Undo for those changed, and the card says so.',
      )
    : failedAnswer('Vellora could not change this Computer', problem)
}

/** The card's line in the record of changes, without the time. `undoneAt` is a clock time. */
export function computerChangeLine(
  card: ComputerShown,
  phase: RecordedPhase,
  stepsDone: number,
  undoneAt?: string,
): string {
  const lines = card.lines.slice(0, stepsDone)
  const did = linesForAgent(lines)
  if (phase === 'failed') {
    return `${did}, then it stopped, and the rest were not changed. Undo on its card puts back those changed, and only those.`
  }
  if (phase === 'undo_failed') {
    const all = lines.length > 1 ? 'all of them' : 'it'
    return `${did}. Undo could not put ${all} back, so some of it still stands.`
  }
  return undoableLine(did, phase, undoneAt, lines.length > 1 ? 'them' : 'it')
}

function readSettingsAsked(computer: Readonly<Record<string, unknown>>): ReadResult<ComputerSettingsAsked> {
  const { clip_pipeline: given, ...others } = computer
  const settings = Object.entries(others).map(
    ([name, value]) => [ownValue(SETTINGS_GIVEN, name), value] as const,
  )
  const checked = checkComputerSettingsChange(Object.fromEntries(settings))
  const clips = given === null ? null : trimmedText(given)
  const isClips = given === undefined || clips === null || isRecordId(clips)
  const isKnown = settings.every(([name]) => name !== undefined)
  const isSettings = settings.length === 0 ? given !== undefined : checked.ok
  if (!isKnown || !isClips || !isSettings) return unreadable(TAKES_SETTINGS)
  return {
    ok: true,
    value: {
      action: 'change_computer_settings',
      change: checked.ok ? checked.value : {},
      ...(given !== undefined && { clips }),
    },
  }
}

/** The line for the Clips, `undefined` when they go there already, or why it cannot be. */
function clipsLine(asked: string | null, clips: ClipsNow | undefined): ClipsLine | string | undefined {
  if (!clips) return 'Vellora could not read the Clips setting just now.'
  const { setting: from, choices } = clips
  if (asked === null) {
    return from
      ? { setting: 'clips', from: clipsOf(from), to: null }
      : 'Vellora is not taking Clips from any folder, so there is nothing to stop.'
  }
  if (!from) {
    return "No Handoff folder is chosen on this Computer yet. A folder is picked with this Computer's own folder picker, which only the Member can use: it is in Settings, This computer, Clips from Snipwell."
  }
  const choice = choices.find(({ pipelineId }) => pipelineId === asked)
  if (!choice) {
    return 'That is not a Clip Pipeline the Member can send Clips to: read_computer_settings lists them.'
  }
  const to = clipsOf({ ...choice, folder: from.folder })
  return sameClips(from, to) ? undefined : { setting: 'clips', from: clipsOf(from), to }
}

/** A Handoff with nothing but its own fields, so that it is stored and compared as the readers give it. */
function clipsOf({ folder, pageId, pageName, pipelineId, pipelineName }: HandoffSetting): HandoffSetting {
  return { folder, pageId, pageName, pipelineId, pipelineName }
}

function sameClips(one: HandoffSetting | null, other: HandoffSetting | null): boolean {
  return (
    one?.folder === other?.folder && one?.pageId === other?.pageId && one?.pipelineId === other?.pipelineId
  )
}

function cardOf(
  action: ComputerChange,
  pageId: string,
  lines: readonly ComputerLine[],
): Exclude<PreparedComputerChange, ChangeRefusal> {
  return { ok: true, card: { action, pageId, lines }, steps: lines.map(line => ({ line })) }
}

function callOf(line: ComputerLine, way: 'from' | 'to'): ComputerCall {
  switch (line.setting) {
    case 'making':
      return { kind: 'making', pageId: line.pageId, making: line[way] }
    case 'clips': {
      const clips = line[way]
      if (!clips) return { kind: 'clips', clips }
      const { folder, pageId, pipelineId } = clips
      return { kind: 'clips', clips: { folder, pageId, pipelineId } }
    }
    case 'look':
      return { kind: 'settings', change: { look: line[way] } }
    case 'language':
      return { kind: 'settings', change: { language: line[way] } }
    case 'libraryLayout':
      return { kind: 'settings', change: { libraryLayout: line[way] } }
    case 'startWithWindows':
      return { kind: 'settings', change: { startWithWindows: line[way] } }
    case 'keepRunningInTray':
      return { kind: 'settings', change: { keepRunningInTray: line[way] } }
  }
}

function lineReader<const Setting extends string, Value>(
  settings: readonly Setting[],
  value: Parameters<typeof orNull<Value>>[0],
) {
  return readerOf({ setting: oneOf(settings), from: value, to: value })
}

/** Reads the lines of a card of an action; one wrong line spoils them. */
function readLines(value: unknown, action: unknown, pageId: unknown): readonly ComputerLine[] | undefined {
  if (!Array.isArray(value) || value.length === 0 || value.length > LINES_MAX) return undefined
  const lines = Array.from(value, readComputerLine).filter(line => line !== undefined)
  const settings = new Set(lines.map(({ setting }) => setting))
  if (lines.length < value.length || settings.size < lines.length) return undefined
  const [first] = lines
  const isCards =
    action === 'set_making_here'
      ? lines.length === 1 && first?.setting === 'making' && first.pageId === pageId
      : !settings.has('making')
  return isCards ? lines : undefined
}

function isFolder(value: unknown): value is string {
  return isTextUpTo(value, FOLDER_MAX) && !value.includes('\0')
}
