/*
 * Puts together the question shown before a quit or a restart cuts off long work. The way of
 * leaving picks the message and the button that goes on, while each kind of work adds one line of
 * detail, in the order given. The tables hold untranslated text, and `t` is applied when the
 * question is built, so it follows the language of that moment.
 */
import { t } from '@vellora/records/core/words.ts'
import type { LongWorkKind } from './long-work.ts'

export type WayToLeave = 'quit' | 'restart'

const ASKS: Readonly<Record<WayToLeave, { readonly message: string; readonly go: string }>> = {
  quit: { message: 'Vellora is still working. Quit anyway?', go: 'Quit anyway' },
  restart: { message: 'Vellora is still working. Restart anyway?', go: 'Restart anyway' },
}

/**
 * Keyed by every `LongWorkKind`, so a new kind does not compile until it has its line here.
 */
const LINES: Readonly<Record<LongWorkKind, string>> = {
  'library-upload':
    'Files are still being added to the Library. Drop the same files again later and only what is missing is sent.',
  download: 'A Download is still being saved. It will be stopped before it is finished.',
  addon: 'An Add-on is still being installed, updated or removed. It will be stopped before it is finished.',
}

/** The translated question before long work is stopped, or `undefined` when none is running. */
export function stillWorkingQuestion(way: WayToLeave, kinds: readonly LongWorkKind[]) {
  if (kinds.length === 0) return undefined
  return {
    message: t(ASKS[way].message),
    detail: kinds.map(kind => t(LINES[kind])).join('\n'),
    go: t(ASKS[way].go),
    stay: t('Keep working'),
  }
}
