import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { parsedJson } from '@vellora/records/core/parsed.ts'
import { useContext, useEffect, useEffectEvent, useState } from 'react'
import { forgetWithPerson } from '../person-stores.ts'
import { SignedInUserContext } from './frame-context.ts'
import { UnsavedGuardContext } from './unsaved-edits.ts'

/** Words typed in the last moment before a crash are lost. */
const KEEP_EVERY_MS = 400

type Typed = {
  /** The editor, and the Post, Pipeline or Page that it belongs to. Only one is open at a time. */
  readonly place: string
  /** What is typed and not saved, as JSON can hold it. Never a password or a key. */
  readonly words: unknown
  /** Gets what was typed here when the window or Vellora crashed. */
  readonly giveBack: (words: unknown) => void
  /** The editor closes without a question, and has its words again when it opens the next time. */
  readonly outliveIt?: boolean
}

/**
 * Keeps what is typed in an editor outside the window, until it is saved or discarded or the editor closes. After a
 * crash the editor gets it back.
 */
export function useTypedWords({ place, words, giveBack, outliveIt = false }: Typed): void {
  const userId = useContext(SignedInUserContext)?.id
  const { onceClosed } = useContext(UnsavedGuardContext)
  /** The place whose words from before were given back. */
  const [open, setOpen] = useState<string>()
  const text = words === undefined ? undefined : JSON.stringify(words)
  const begin = useEffectEvent((before: string | undefined) => {
    if (before !== undefined && text === undefined) giveBack(parsedJson(before))
    setOpen(place)
  })

  useEffect(() => {
    let isGone = false
    void keptWords(userId).then(kept => isGone || begin(kept.get(place)))
    return () => {
      isGone = true
    }
  }, [userId, place])

  useEffect(() => {
    if (open === place) keep(userId, place, text)
  }, [userId, place, open, text])

  useEffect(() => {
    if (open === place && !outliveIt) return () => onceClosed(() => keep(userId, place, undefined))
  }, [userId, place, open, outliveIt, onceClosed])
}

/** Opens an editor again that was open, with words in it, when the window or Vellora crashed. */
export function useReopening(place: string | undefined, open: () => void): void {
  const userId = useContext(SignedInUserContext)?.id
  const reopen = useEffectEvent(open)
  useEffect(() => {
    let isGone = false
    void keptWords(userId).then(kept => {
      if (!isGone && place !== undefined && kept.has(place)) reopen()
    })
    return () => {
      isGone = true
    }
  }, [userId, place])
}

/** The places that have words from before this window, and not from long ago. */
export async function placesFromBefore(userId: string): Promise<readonly string[]> {
  const now = Date.now()
  const all = await window.vellora.typedWords.read(userId).catch(() => [])
  return all.filter(({ at }) => now - Date.parse(at) < DAY_MS).map(({ place }) => place)
}

/** Names each place whose words were saved or discarded. */
export function onWordsGone(listener: (place: string) => void): () => void {
  goneListeners.add(listener)
  return () => void goneListeners.delete(listener)
}

/** Resolves once the disk has all that was kept and forgotten. */
export function typedWordsWritten(): Promise<unknown> {
  return send()
}

type KeptWords = Map<string, string>

const read = new Map<string, Promise<KeptWords>>()
const unsent = new Map<string, () => Promise<void>>()
const goneListeners = new Set<(place: string) => void>()
let sent: Promise<unknown> = Promise.resolve()
let timer: ReturnType<typeof setTimeout> | undefined

forgetWithPerson(() => read.clear())

/** Read once for each person; from then on the window knows what is kept. */
function keptWords(userId: string | undefined): Promise<KeptWords> {
  if (userId === undefined) return Promise.resolve(new Map())
  const known = read.get(userId)
  if (known) return known
  const reading = window.vellora.typedWords.read(userId).then(
    all => new Map(all.map(({ place, words }) => [place, words])),
    () => new Map(),
  )
  read.set(userId, reading)
  return reading
}

function keep(userId: string | undefined, place: string, words: string | undefined): void {
  if (userId === undefined) return
  void keptWords(userId).then(kept => {
    if (words === undefined) {
      if (kept.delete(place)) for (const listener of goneListeners) listener(place)
    } else if (kept.get(place) === words) return
    else kept.set(place, words)
    unsent.set(`${userId} ${place}`, () =>
      window.vellora.typedWords.keep(userId, place, words ?? null).catch(() => {}),
    )
    if (words === undefined) void send()
    else timer ??= setTimeout(send, KEEP_EVERY_MS)
  })
}

function send(): Promise<unknown> {
  clearTimeout(timer)
  timer = undefined
  const calls = [...unsent.values()]
  unsent.clear()
  sent = Promise.all([sent, ...calls.map(call => call())])
  return sent
}
