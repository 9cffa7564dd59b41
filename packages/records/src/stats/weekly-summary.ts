import { t, tn } from '../core/words.ts'

const BETWEEN = ' · '
const NOTHING_PUBLISHED = 'Nothing published'

/** The line that sums up a week, as the online service writes it, in the language in force. */
export function weekLineWords(line: string): string {
  if (line === NOTHING_PUBLISHED) return t(NOTHING_PUBLISHED)
  return line.split(BETWEEN).map(pieceWords).join(BETWEEN)
}

function pieceWords(piece: string): string {
  const [, count = '', what] =
    /^(\d[\d.,]*[KMB]?) (Posts? published|views?|Expired|Failed)$/.exec(piece) ?? []
  if (what?.startsWith('view')) return tn(count === '1' ? 1 : 2, '{count} view', '{count} views', { count })
  if (!/^\d+$/.test(count)) return t(piece)
  if (what === 'Expired') return t('{expired} Expired', { expired: count })
  if (what === 'Failed') return t('{failed} Failed', { failed: count })
  return tn(Number(count), '{count} Post published', '{count} Posts published')
}
