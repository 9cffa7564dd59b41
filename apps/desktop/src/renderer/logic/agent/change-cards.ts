import { entryWords } from '@vellora/records/actions/action-list.ts'
import type { ComputerShown } from '@vellora/records/agent/changes/agent-computer.ts'
import type { PageShown } from '@vellora/records/agent/changes/agent-page-look.ts'
import type { PostsPutBack } from '@vellora/records/agent/changes/change-live.ts'
import type { ComputerLine } from '@vellora/records/agent/changes/computer-lines.ts'
import { t } from '@vellora/records/core/words.ts'
import { PAGE_COLOURS, samePageColour } from '@vellora/records/people/page-settings.ts'
import { computerSettingLabel, computerSettingValue } from '../computer-settings.ts'
import { makingSwitchWords } from '../members.ts'
import type { SectionId } from '../sections.ts'

/** A value before and after. Without a label it is one plain line. */
export type ChangeCardRow = {
  readonly label?: string
  readonly from?: string
  readonly to: string
  /** Swatches for the two values. */
  readonly colours?: { readonly from?: string; readonly to: string }
}

export type ChangeCardCost = {
  readonly tool: string
  readonly what?: string
  readonly amount: string
  readonly under?: string
}

/** Every text of one of the agent's change cards. */
export type ChangeCardWords = {
  /** Makes it a card that needs an OK. */
  readonly badge?: string
  readonly title: string
  readonly sub?: string
  readonly intro?: string
  /** The places that a Post goes out to, and when that is another time than the Post's. */
  readonly goesTo?: readonly { readonly place: string; readonly when?: string }[]
  readonly rows?: readonly ChangeCardRow[]
  readonly costs?: readonly ChangeCardCost[]
  readonly facts?: readonly string[]
  /** What is taken away with the change. */
  readonly goingHead?: string
  readonly going?: readonly string[]
  readonly button: string
  readonly danger?: boolean
  readonly leave: string
  readonly note?: string

  readonly doing: string
  /** Only for a change that can be stopped while it runs. */
  readonly cancel?: string
  readonly cancelNote?: string

  readonly doneTitle: string
  readonly doneSub?: string
  readonly doneNote?: string
  /** The button to the screen where the change lives. */
  readonly open?: string
  readonly screen?: SectionId

  /** Only for a change that can be put back. */
  readonly undo?: string
  readonly undoing?: string
  readonly undoneTitle?: string
  readonly undoneSub?: string
  readonly undonePosts?: (posts: PostsPutBack) => string
  readonly undoFailed?: string
  /** In place of Undo, once it is too late for it. */
  readonly ended?: string

  readonly left: string
  /** In place of `left` after a failure, where somebody else may have done it. */
  readonly untouched?: string
  readonly cancelled?: string
  readonly failed: string
  /** After a failure that came when some of the steps were done. */
  readonly partial?: (done: number, total: number) => string
}

/** What the cards of changes that can be put back say, unless they have words of their own. */
export function commonCardWords() {
  return {
    leave: t('Not now'),
    doing: t('Saving…'),
    left: t('Nothing was changed.'),
    ...undoWords(),
  }
}

export function undoWords() {
  return {
    undo: t('Undo'),
    undoing: t('Putting it back…'),
    undoFailed: t('It could not be put back.'),
    ended: t("This was more than a week ago, so it can't be undone from here."),
  }
}

export function computerSettingsCardWords(
  { action, lines }: ComputerShown,
  platform: string,
): ChangeCardWords {
  const { question, button, leave } = entryWords(action)
  const isMaking = action === 'set_making_here'
  const rows = lines.map(line => ({
    label: computerSettingLabel(line, platform),
    from: computerSettingValue(line, 'from'),
    to: computerSettingValue(line, 'to'),
  }))
  const summary = (side: 'from' | 'to') => rows.map(row => `${row.label}: ${row[side]}`).join(' · ')
  return {
    ...commonCardWords(),
    title: question,
    sub: lines.map(line => (line.setting === 'making' ? line.pageName : '')).join(''),
    rows,
    button,
    leave,
    note: lines.some(({ setting }) => setting === 'language')
      ? t('Vellora starts again to switch language. You can undo it afterwards.')
      : t('Only this computer changes. You can undo it afterwards.'),
    ...(onlyLineDone(lines) ?? { doneTitle: t('Settings changed'), doneSub: summary('to') }),
    open: isMaking ? t('Open Members') : t('Open Settings'),
    screen: isMaking ? 'members' : 'settings',
    undoneTitle: t('Put back', { sense: 'card' }),
    undoneSub: summary('from'),
    failed: isMaking ? t('The switch did not change') : t("This computer's settings could not be changed."),
    partial: (done, total) => t('{done} of {total} were changed. Undo puts them back.', { done, total }),
  }
}

export function pageLookCardWords(card: PageShown): ChangeCardWords {
  const { from, to } = card
  const nameRow = to.name !== undefined && { label: t('Name'), from: from.name, to: to.name }
  const colourRow = to.colour !== undefined && {
    label: t('Colour'),
    from: from.colour && colourWords(from.colour),
    to: colourWords(to.colour),
    colours: { from: from.colour, to: to.colour },
  }
  return {
    ...commonCardWords(),
    ...pageLookChange(card),
    rows: [nameRow, colourRow].filter(row => row !== false),
    note: t('Every Member sees it. You can undo it afterwards.'),
    open: t('Open Page settings'),
    screen: 'page_settings',
    failed: t('The Page could not be changed.'),
  }
}

function onlyLineDone([line, ...others]: readonly ComputerLine[]) {
  if (others.length > 0) return undefined
  if (line?.setting === 'making') {
    const doneTitle = line.to ? t('Making is on') : t('Making is off')
    return { doneTitle, doneSub: makingSwitchWords(line.pageName, line.to) }
  }
  if (line?.setting !== 'clips') return undefined
  return line.to
    ? {
        doneTitle: t('Clips from Snipwell is set'),
        doneSub: t('Vellora takes Clips from {folder} for {pipeline}.', {
          folder: line.to.folder,
          pipeline: line.to.pipelineName,
        }),
      }
    : {
        doneTitle: t('Clips from Snipwell is off'),
        doneSub: t('Vellora no longer takes Clips from a folder on this computer.'),
      }
}

function pageLookChange({ pageName, from, to: { name, colour } }: PageShown) {
  if (name === undefined) {
    return {
      title: t("Change the Page's colour?"),
      button: t('Change colour'),
      doneTitle: t('Colour changed'),
      doneSub: t('Colour changed for everyone on {name}.', { name: pageName }),
      undoneTitle: t('Colour put back'),
      undoneSub: t('{name} has its colour back.', { name: pageName }),
    }
  }
  const isBoth = colour !== undefined
  return {
    title: isBoth ? t("Change the Page's name and colour?") : t('Rename the Page?'),
    button: isBoth ? t('Change both') : t('Rename'),
    doneTitle: t('Page renamed'),
    doneSub: isBoth
      ? t('Renamed to {name}, in its new colour. Every Member sees it.', { name })
      : t('Renamed to {name}. Every Member sees the new name.', { name }),
    undoneTitle: t('Name put back'),
    undoneSub: t('The Page is called {name} again.', { name: from.name ?? pageName }),
  }
}

function colourWords(colour: string): string {
  const named = PAGE_COLOURS.find(known => samePageColour(known.colour, colour))
  return named ? t(named.name) : colour
}
