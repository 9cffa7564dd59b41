import type { GuideRecord } from '@vellora/records/help/guides/guide-record.ts'

export type GuideStore = {
  readonly read: () => Promise<GuideRecord | undefined>
  readonly keep: (record: GuideRecord) => Promise<void>
}
export type GuideRecordChange = (record: GuideRecord) => GuideRecord
export type GuideRecordState = { readonly phase: 'reading' | 'ready'; readonly record: GuideRecord }

export const NO_GUIDE_RECORD: GuideRecord = { seen: [], showOnNewScreens: true }

/** Nothing is kept before one read has succeeded: it would overwrite what could not be read. */
export function keepGuideRecord(store: GuideStore, publish: (state: GuideRecordState) => void) {
  let record = NO_GUIDE_RECORD
  let stored: 'reading' | 'unread' | 'read' = 'reading'
  let queued: GuideRecordChange[] = []

  async function read() {
    const kept = await store.read().then(
      found => found ?? NO_GUIDE_RECORD,
      () => undefined,
    )
    stored = kept ? 'read' : 'unread'
    record = queued.reduce((before, change) => change(before), kept ?? NO_GUIDE_RECORD)
    publish({ phase: 'ready', record })
    if (!kept || queued.length === 0) return
    queued = []
    keep()
  }

  function keep() {
    store.keep(record).catch(() => {})
  }

  function change(how: GuideRecordChange) {
    if (stored !== 'read') {
      queued.push(how)
      if (stored === 'reading') return
      stored = 'reading'
      return void read()
    }
    const next = how(record)
    if (next === record) return
    record = next
    publish({ phase: 'ready', record })
    keep()
  }

  return { read, change }
}
