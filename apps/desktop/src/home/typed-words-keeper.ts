import { isText, typedText } from '@vellora/records/core/parsed.ts'
import { parseRecordsByUser, withUserRecord } from '@vellora/records/people/records-by-user.ts'
import {
  parseTypedWords,
  TYPED_WORDS_MAX,
  type TypedWords,
  withTypedWords,
} from '@vellora/records/people/typed-words.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import { createPerUserKeeper } from '../keepers/per-user-keeper.ts'
import type { PersonRecordDeps } from './person-records.ts'

export type TypedWordsKeeper = ReturnType<typeof createTypedWordsKeeper>

/**
 * What the window's editors hold unsaved. The window says whose words it speaks of: it may do so a moment after
 * somebody else has signed in, who neither gets them nor loses their own.
 */
export function createTypedWordsKeeper(deps: PersonRecordDeps) {
  const keeper = createPerUserKeeper<TypedWords>({
    ...deps,
    what: 'What was typed and not saved',
    parseAll: stored => parseRecordsByUser(stored, parseTypedWords),
    withKept: withUserRecord,
  })
  const inTurn = createSerialQueue()

  function isSignedIn(userId: unknown): boolean {
    const state = deps.session.state()
    return state.phase === 'signed_in' && state.user.id === userId
  }

  return {
    read: (userId: unknown): Promise<TypedWords> =>
      inTurn(async () => (isSignedIn(userId) && (await keeper.read())) || []),
    /** Null forgets the place's words. Words that are too long are not kept. */
    keep: (userId: unknown, place: unknown, given: unknown): Promise<void> =>
      inTurn(async () => {
        if (!isSignedIn(userId) || !isText(place)) return
        const words = typedText(given)
        const isKept = given !== null && words.length <= TYPED_WORDS_MAX
        const before = (await keeper.read()) ?? []
        if (!isKept && !before.some(entry => entry.place === place)) return
        const after = withTypedWords(before, { place, words: isKept ? words : null }, Date.now())
        if (isSignedIn(userId)) await keeper.keep(after)
      }),
  }
}
