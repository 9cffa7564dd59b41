import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { type Store, table } from '../../base/database.ts'
import type { Service } from '../../base/service-context.ts'
import { postStamp } from './post-stamp.ts'
import { latestVersion, posts } from './posts.ts'

/** A card of the agent's may wait so long for its press. */
const KEPT_MS = 7 * DAY_MS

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
  }
  return answer
}

/** The stamp that a person saw, with what they have changed themselves since. */
export function withOwnChanges(
  { store }: Service,
  { postId, personId, seen, now }: Readonly<Record<'postId' | 'personId' | 'seen' | 'now', string>>,
): string {
  const after = hashesOf(now)
  const changes = changesOf(store, postId, personId)
  return hashesOf(seen)
    .map((hash, at) =>
      hash === after[at]
        ? hash
        : changes.reduce(
            (last, change) => (last === change.before[at] ? (change.after[at] ?? last) : last),
            hash,
          ),
    )
    .join('')
}

/** Changes only with what others change: a screen that compares it says nothing of what its person does elsewhere. */
export function withoutOwnChanges(store: Store, postId: string, personId: string, now: string): string {
  const changes = changesOf(store, postId, personId)
  return hashesOf(now)
    .map((hash, at) =>
      changes.reduceRight(
        (last, { before, after }) => (last === after[at] ? (before[at] ?? last) : last),
        hash,
      ),
    )
    .join('')
}

/** All of the person's at once: the Phone page asks for each of its Posts. */
function changesOf(store: Store, postId: string, personId: string) {
  return store
    .list(ownChanges, { personId }, 'rowid')
    .filter(change => change.postId === postId)
    .map(({ before, after }) => ({ before: hashesOf(before), after: hashesOf(after) }))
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
