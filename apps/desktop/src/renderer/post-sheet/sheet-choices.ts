import { isCount, isString } from '@vellora/records/core/parsed.ts'
import { by, oneOf, optional, type Read, readerOf, wholeListOf } from '@vellora/records/core/shape.ts'
import { t } from '@vellora/records/core/words.ts'
import { trackTitle } from '@vellora/records/making/music-change-note.ts'
import { cleanRedoNote } from '@vellora/records/making/redo/redo-note.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { type PostMusic, SILENCED_BY_CHANGE } from '@vellora/records/posts/picture-post.ts'
import { useState } from 'react'
import { useTypedWords } from '../shared/frame/typed-words.ts'
import { turnedLines } from './talking/kept-edits.ts'

const readTalkingEdit = readerOf({ kind: oneOf(['put_back', 'cut_out']), from: isCount, to: isCount })

/** What a new Version is asked for, by the section of the sheet whose own button sends it. */
const readChosen = readerOf({
  /** The sentences of a Talking Post that are cut out or put back. */
  kept: optional(wholeListOf(readTalkingEdit)),
  track: optional(by(readerOf({ assetId: isString, name: isString }))),
  /** There while the box for it is open. */
  note: optional(isString),
})
type Chosen = Read<typeof readChosen>
export type ChoiceKind = keyof Chosen

/** Under which heading of the sheet it is chosen, and the button there that sends it. */
type ChoicePlace = Readonly<Record<'section' | 'button', string>>

/** A press that sends one waits for those above it. The others stay in sight, for the Version after. */
const CHOICES: Readonly<Record<ChoiceKind, ChoicePlace>> = {
  kept: { section: 'What Vellora kept', button: 'Make it again this way' },
  track: { section: 'Music', button: 'Use this track' },
  note: { section: 'Redo with notes', button: 'Redo' },
}
const KINDS = ['kept', 'track', 'note'] as const satisfies readonly ChoiceKind[]

export type SheetChoices = ReturnType<typeof useSheetChoices>

/** All that is chosen for a new Version and not sent yet. It outlives a crash. */
export function useSheetChoices(post: PostSheet) {
  const [chosen, setChosen] = useState<Chosen>({})
  const unsent = KINDS.filter(kind => isUnsent(kind, chosen, post))
  useTypedWords({
    place: `post/${post.id}/redo`,
    words: unsent.length > 0 ? chosen : undefined,
    // An earlier Vellora kept the note alone.
    giveBack: words => setChosen(isString(words) ? { note: words } : (readChosen(words) ?? {})),
  })
  return {
    chosen,
    /** The first of them is asked about before the sheet closes. */
    unsent: unsent[0],
    choose: <Kind extends ChoiceKind>(kind: Kind, value: Chosen[Kind]) =>
      setChosen(before => ({ ...before, [kind]: value })),
    /** Why a press that sends this choice, or none, would leave another one behind. */
    waitsFor(sent?: ChoiceKind): string | undefined {
      const others = sent ? KINDS.slice(0, KINDS.indexOf(sent)) : KINDS
      const left = post.state === 'needs_approval' && others.find(kind => unsent.includes(kind))
      return left ? t('First finish or cancel your change under "{section}".', choicePlace(left)) : undefined
    },
  }
}

export function choicePlace(kind: ChoiceKind): ChoicePlace {
  const { section, button } = CHOICES[kind]
  return { section: t(section), button: t(button) }
}

function isUnsent(kind: ChoiceKind, { kept, track, note }: Chosen, post: PostSheet): boolean {
  const { state, music, versions } = post
  if (kind === 'note') return !post.deleted && cleanRedoNote(note).ok
  if (state !== 'needs_approval') return false
  if (kind === 'kept') return turnedLines(versions.at(-1)?.talkingKept, kept).length > 0
  return track !== undefined && music?.canChange === true && !isPlaying(music, track.name)
}

/** A track that changed pictures silenced may be picked again, to have it back. */
function isPlaying({ track, channels }: PostMusic, name: string): boolean {
  const isSilenced = channels.some(({ text }) => text === SILENCED_BY_CHANGE)
  return track !== null && !isSilenced && trackTitle(track) === trackTitle(name)
}
