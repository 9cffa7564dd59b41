import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { type Store, table } from '../../base/database.ts'
import type { Service } from '../../base/service-context.ts'
import { postStamp } from './post-stamp.ts'
import { latestVersion, posts } from './posts.ts'

/** A card of the agent's may wait so long for its press. */
const KEPT_MS = 7 * DAY_MS

/** Of one Post: each look at its card reads them all. What is older counts as somebody else's, and is shown again. */
const KEPT_ROWS = 200

/** A Post's stamp before and after a press: what people changed themselves is nothing new to them, on any screen. */
const ownChanges = table('ownChanges', {
  postId: 'text',
  personId: 'text',
  before: 'text',
  after: 'text',
  at: 'text',
})

export const OWN_CHANGE_TABLES = `
  CREATE TABLE ownChanges (
    postId TEXT NOT NULL REFERENCES posts (id) ON DELETE CASCADE,
    personId TEXT NOT NULL REFERENCES people (id) ON DELETE CASCADE,
    before TEXT NOT NULL,
    after TEXT NOT NULL,
    at TEXT NOT NULL
  ) STRICT;
  CREATE INDEX ownChangesOfPost ON ownChanges (postId, personId);
`

const TOO_MANY_GO = `DELETE FROM ownChanges WHERE postId = ? AND rowid NOT IN (
  SELECT rowid FROM ownChanges WHERE postId = ? ORDER BY rowid DESC LIMIT ?
)`

/** Does what a person pressed, and keeps what it changed of the Post. */
export function asOwnChange<Answer>(
  service: Service,
  postId: string,
  personId: string,
  press: () => Answer,
): Answer {
  const before = stampNow(service, postId)
  const answer = press()
  const after = stampNow(service, postId)
  if (before !== undefined && after !== undefined && before !== after) {
    const { store, now } = service
    store.run('DELETE FROM ownChanges WHERE at < ?', new Date(now() - KEPT_MS).toISOString())
    store.insert(ownChanges, { postId, personId, before, after, at: new Date(now()).toISOString() })
    store.run(TOO_MANY_GO, postId, postId, KEPT_ROWS)
  }
  return answer
}

type Asked = Readonly<Record<'postId' | 'personId' | 'now', string>>

/** The stamp that a person saw, with what they have changed themselves since. */
export function withOwnChanges(
  { store }: Service,
  { seen, ...asked }: Asked & { readonly seen: string },
): string {
  const since = sinceOthers(store, asked)
  return hashesOf(seen)
    .map((hash, at) => (since[at]?.hashes.includes(hash) ? (since[at].hashes[0] ?? hash) : hash))
    .join('')
}

/** Changes only with what others change: a screen that compares it says nothing of what its person does elsewhere. */
export function withoutOwnChanges(store: Store, asked: Asked): string {
  return sinceOthers(store, asked)
    .map(({ hashes, endedBy }) => `${hashes.at(-1)}${endedBy ? `@${endedBy.at}` : ''}`)
    .join('')
}

/**
 * What each part of the stamp has been since anybody else changed it, the newest first. Somebody may have set it back to
 * what it was before: that is a change, too.
 */
function sinceOthers(store: Store, { postId, personId, now }: Asked) {
  const changes = store
    .list(ownChanges, { postId }, 'rowid DESC')
    .map(change => ({ ...change, before: hashesOf(change.before), after: hashesOf(change.after) }))
  return hashesOf(now).map((hash, at) => {
    const hashes = [hash]
    const ofPart = hash === '' ? [] : changes.filter(({ before, after }) => before[at] !== after[at])
    const endedBy = ofPart.find(change => {
      if (change.personId !== personId || change.after[at] !== hashes.at(-1)) return true
      hashes.push(change.before[at] ?? '')
      return false
    })
    return { hashes, endedBy }
  })
}

function stampNow(service: Service, postId: string): string | undefined {
  const post = service.store.find(posts, { id: postId })
  const version = post && latestVersion(service.store, postId)
  return version && postStamp(service, post, version)
}

/** And what stands between them. */
function hashesOf(stamp: string): readonly string[] {
  return stamp.split(/([.-])/)
}
