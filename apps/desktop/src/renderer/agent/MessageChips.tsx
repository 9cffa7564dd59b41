/*
 * Draws the chips for what goes with a message: picks, files and videos. One set of chips serves
 * both a message being put together and a sent one; a callback for taking things out adds the
 * remove button. FilesChip and VideosChip turn their things into rows for ListChip, which unfolds
 * them on a press. PickChipsHold wraps removable picks and follows their height.
 */
import { t, tn } from '@vellora/records/core/words.ts'
import type { AgentPick } from '@vellora/records/planning/agent-picks.ts'
import type { ChatFile } from '@vellora/records/planning/chat-files.ts'
import type { DroppedVideo } from '@vellora/records/planning/reference/reference-video.ts'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { classNames } from '../kit/class-names.ts'
import { Icon } from '../kit/display/Icon.tsx'
import type { IconName } from '../kit/display/icons.ts'
import { Slides } from '../kit/display/Slides.tsx'
import { pickedWords } from '../logic/agent/agent.ts'
import { shownFolderName } from '../logic/library.ts'
import { pickKey } from '../shared/use-picks.ts'
import './MessageChips.css'

/**
 * The two are independent: sent drops the data-slide name from the chip, and onRemove adds the
 * remove button.
 */
type Removable = { readonly sent?: boolean; readonly onRemove?: () => void }

type ListChipProps = Removable & {
  readonly slide: string
  readonly icon: IconName
  readonly words: string
  readonly removeLabel: string
  /**
   * An id is the React key of its row, so ids must differ within one chip.
   */
  readonly rows: readonly { readonly id: string; readonly name: string; readonly note?: string }[]
}

/**
 * Added below the chips in the measured height, but only while there are chips to stand apart
 * from.
 */
const GAP_PX = 6

/**
 * onLeaveOut decides the whole form. With it each pick has a slide name and a remove button, and
 * the row sits in PickChipsHold; without it the chips are a plain row.
 */
export function PickChips({
  picks,
  onLeaveOut,
}: {
  readonly picks: readonly AgentPick[]
  readonly onLeaveOut?: (pick: AgentPick) => void
}) {
  const chips = picks.map(pick => {
    const what = pickedWords(pick)
    return (
      <span key={pickKey(pick)} className="pick-chip" data-slide={onLeaveOut && pickKey(pick)}>
        <span className="pick-chip-face" title={what}>
          <Icon name={pickIcon(pick)} size={14} />
          <span className="vl-truncate">{what}</span>
        </span>
        {onLeaveOut && (
          <RemoveButton
            label={t('Leave out: {what}', { what })}
            title={t('Leave out of the message')}
            onPress={() => onLeaveOut(pick)}
          />
        )}
      </span>
    )
  })
  return onLeaveOut ? <PickChipsHold>{chips}</PickChipsHold> : <div className="pick-chips">{chips}</div>
}

/**
 * One file is shown by its name and two as "2 files". The picture icon needs every file to be an
 * image; a single other type gives the folder.
 */
export function FilesChip({ files, ...chip }: Removable & { readonly files: readonly ChatFile[] }) {
  return (
    <ListChip
      {...chip}
      slide="files"
      icon={files.every(({ type }) => type === 'image') ? 'image' : 'folder'}
      words={onlyName(files) ?? tn(files.length, '1 file', '{count} files')}
      removeLabel={t('Remove these files')}
      rows={files.map(({ assetId, name, folderName }) => ({
        id: assetId,
        name,
        note: shownFolderName({ name: folderName }),
      }))}
    />
  )
}

/**
 * The videos serve as rows as they are, since they carry the id and name that a row needs.
 */
export function VideosChip({ videos, ...chip }: Removable & { readonly videos: readonly DroppedVideo[] }) {
  return (
    <ListChip
      {...chip}
      slide="videos"
      icon="sparkles"
      words={onlyName(videos) ?? tn(videos.length, '1 video', '{count} videos')}
      removeLabel={t('Remove this video')}
      rows={videos}
    />
  )
}

/** Follows the height of its chips, so that what stands under it moves smoothly. */
export function PickChipsHold({
  className,
  children,
}: {
  readonly className?: string
  readonly children: ReactNode
}) {
  const chips = useRef<HTMLElement>(null)
  // Undefined until the first measuring, which leaves the height to the browser.
  const [height, setHeight] = useState<number>()

  useLayoutEffect(() => {
    const element = chips.current
    if (!element) return
    // Chips 30 high give 36. A height of 0 stays 0 through the &&, so an empty row leaves no gap
    // behind. The inner element is measured and the outer one gets the height.
    const sizes = new ResizeObserver(() => setHeight(element.offsetHeight && element.offsetHeight + GAP_PX))
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [])

  return (
    <div className="pick-chips-hold" style={{ height }}>
      <Slides elementRef={chips} className={classNames('pick-chips', className)}>
        {children}
      </Slides>
    </div>
  )
}

function ListChip({ slide, icon, words, removeLabel, rows, sent, onRemove }: ListChipProps) {
  // Each chip remembers this for itself, and its rows are in the page only while it is open.
  const [isOpen, setOpen] = useState(false)
  return (
    <div className="pick-chip" data-slide={sent ? undefined : slide}>
      <button
        type="button"
        className="pick-chip-face"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <Icon name={icon} size={14} />
        <FadingWords className="vl-truncate" words={words} />
      </button>
      {onRemove && <RemoveButton label={removeLabel} title={removeLabel} onPress={onRemove} />}
      {isOpen && (
        <ul className="pick-chip-list">
          {rows.map(({ id, name, note }) => (
            <li key={id}>
              <bdi>{name}</bdi> {note && <small className="vl-muted">{note}</small>}
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}

/** Words that fade in when they change, but not when they first show. */
export function FadingWords({ words, className }: { readonly words: string; readonly className?: string }) {
  // Keeps the words of the first drawing, as useState ignores later values. The key makes a new
  // element at each change, which starts the fade again. Going from "1 file" to "2 files" fades,
  // but going back to "1 file" does not, as those are the first words.
  const [first] = useState(words)
  return (
    <bdi key={words} className={classNames(className, words !== first && 'words-in')}>
      {words}
    </bdi>
  )
}

/**
 * label is the name screen readers give the button and title its hover text, so a pick can be
 * named in full in the one and left out of the other.
 */
function RemoveButton({
  label,
  title,
  onPress,
}: {
  readonly label: string
  readonly title: string
  readonly onPress: () => void
}) {
  return (
    <button
      type="button"
      className="pick-chip-remove"
      data-removes=""
      aria-label={label}
      title={title}
      onClick={onPress}
    >
      <Icon name="x" size={12} />
    </button>
  )
}

function pickIcon(pick: AgentPick): IconName {
  if (pick.kind === 'post') return 'calendar'
  // One item that is not an image asset is enough for the folder icon.
  return pick.items.every(item => item.kind === 'asset' && item.type === 'image') ? 'image' : 'folder'
}

/**
 * Gives undefined for none or several, so that callers fall back to a count through ??.
 */
function onlyName(things: readonly { readonly name: string }[]): string | undefined {
  return things.length === 1 ? things[0]?.name : undefined
}
