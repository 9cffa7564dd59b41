import { join } from 'node:path'
import { RECORDED_PHASES } from '@vellora/records/agent/changes/agent-change-frame.ts'
import {
  type AgentChangeRecord,
  agentChangesKept,
  readAgentChangeRecords,
  withAgentChange,
} from '@vellora/records/agent/changes/agent-change-record.ts'
import type { AnyShownChange } from '@vellora/records/agent/changes/agent-changes.ts'
import { isOneOf } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { jsonFile } from '../files/json-file.ts'
import { codeOf } from '../keepers/per-user-keeper.ts'
import type { SessionKeeper } from '../session/session-keeper.ts'
import type { ChangeSettled } from './change-keeper.ts'

const RECORD_FILE = 'changes.record'

/** What the agent's cards changed for each Member of this Computer, and how to put it back. */
export type ChangeRecord = {
  readonly asked: (card: AnyShownChange, pageName: string) => void
  /** Writes in the background. */
  readonly settled: (settled: ChangeSettled) => void
  /** Resolves when every write so far has ended; it never rejects. */
  readonly written: () => Promise<void>
  /** The signed-in Member's records, the newest first; it never rejects. */
  readonly read: () => Promise<readonly AgentChangeRecord[]>
}

type ChangeRecordDeps = {
  readonly root: string
  readonly session: Pick<SessionKeeper, 'state'>
  readonly logger?: WarningLog
  readonly now?: () => number
}

type KnownCard = Pick<AgentChangeRecord, 'card' | 'pageName'> & {
  readonly userId: string
  /** How it first settled, which an Undo does not change. */
  readonly first?: Pick<AgentChangeRecord, 'at' | 'moved' | 'stopped'>
}

export function createChangeRecord({
  root,
  session,
  logger,
  now = Date.now,
}: ChangeRecordDeps): ChangeRecord {
  const { warn } = createWarnings(logger)
  const inTurn = createSerialQueue()
  const known = new Map<string, KnownCard>()
  const fileOf = (userId: string) => jsonFile(join(root, userId, RECORD_FILE))
  const recordsOf = async (userId: string) => readAgentChangeRecords(await fileOf(userId).read(warn))

  function signedIn(): string | undefined {
    const state = session.state()
    return state.phase === 'signed_in' && isRecordId(state.user.id) ? state.user.id : undefined
  }

  async function write(userId: string, record: AgentChangeRecord) {
    try {
      await fileOf(userId).write({ changes: withAgentChange(await recordsOf(userId), record, now()) })
    } catch (error) {
      warn(`A change of the agent's could not be kept in its record${codeOf(error)}.`)
    }
  }

  return {
    asked({ outcome: _outcome, done: _done, ...card }, pageName) {
      const userId = signedIn()
      if (userId !== undefined) known.set(card.id, { userId, card, pageName })
    },

    settled(settled) {
      const card = known.get(settled.id)
      const after = card && recordAfter(card, settled, new Date(now()).toISOString())
      if (!after) return
      known.set(settled.id, { ...card, first: after.first })
      void inTurn(() => write(card.userId, after.record))
    },

    written: () => inTurn(async () => {}),

    async read() {
      const userId = signedIn()
      if (userId === undefined) return []
      try {
        const kept = agentChangesKept(await inTurn(() => recordsOf(userId)), now())
        for (const { id, card, pageName, at, moved, stopped } of kept) {
          if (!known.has(id)) known.set(id, { userId, card, pageName, first: { at, moved, stopped } })
        }
        return kept
      } catch (error) {
        warn(`The record of the agent's changes could not be read${codeOf(error)}.`)
        return []
      }
    },
  }
}

/** Returns `undefined` for an end that changed nothing. */
function recordAfter({ card, pageName, first: earlier }: KnownCard, settled: ChangeSettled, at: string) {
  const { id, phase, done, problem, stoppedAt, undoSteps } = settled
  if (!isOneOf(RECORDED_PHASES, phase)) return undefined
  if (!earlier && phase === 'failed' && done === 0) return undefined
  const stopped = phase === 'failed' && problem ? { reason: problem, at: stoppedAt } : undefined
  const first = earlier ?? { at, moved: done, stopped }
  const putBack = undoSteps ? { action: card.action, pageId: card.pageId, steps: undoSteps } : null
  const undone = phase === 'undone' && { undoneAt: at }
  const record: AgentChangeRecord = { id, pageName, card, ...first, phase, putBack, ...undone }
  return { first, record }
}
