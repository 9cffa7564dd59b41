/*
 * Joins four small keepers to their window channels, one function for each. There are no checks or
 * changes of state here: a call goes straight to the keeper's own function and its answer goes
 * back.
 */
import type { createGuidesKeeper, createPageChoiceKeeper } from '../../home/person-records.ts'
import type { TypedWordsKeeper } from '../../home/typed-words-keeper.ts'
import {
  GUIDES_CHANNELS,
  PAGE_CHOICE_CHANNELS,
  TIPS_CHANNELS,
  TYPED_WORDS_CHANNELS,
} from '../../home/window-calls.ts'
import type { NotNowKeeper } from '../../keepers/not-now-keeper.ts'
import { handlersOf } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

// What this Computer remembers for the signed-in person. The keepers validate the arguments.

export function servePageChoice(link: WindowLink, keeper: ReturnType<typeof createPageChoiceKeeper>): void {
  // The keeper itself is the handler table, so its function names have to match the channel names.
  // Renaming one means renaming the other.
  link.handleWindowCalls(handlersOf(PAGE_CHOICE_CHANNELS, keeper))
}

export function serveGuides(link: WindowLink, keeper: ReturnType<typeof createGuidesKeeper>): void {
  link.handleWindowCalls(handlersOf(GUIDES_CHANNELS, keeper))
}

export function serveTypedWords(link: WindowLink, keeper: TypedWordsKeeper): void {
  link.handleWindowCalls(handlersOf(TYPED_WORDS_CHANNELS, keeper))
}

export function serveTips(link: WindowLink, keeper: NotNowKeeper): void {
  // This keeper's names differ from the channels', so they are matched by hand: `read` serves
  // `answered` and `say` serves `answer`.
  link.handleWindowCalls(handlersOf(TIPS_CHANNELS, { answered: keeper.read, answer: keeper.say }))
}
