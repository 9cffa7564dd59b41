import { ownValue } from '@vellora/records/core/own-value.ts'
import { fieldsOf, isRecord, isString, isText } from '@vellora/records/core/parsed.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import type { JsonFile } from '../files/json-file.ts'
import { describeFailure } from '../session/describe-failure.ts'

/** Names of Clips: `taken` are those that a Pipeline was given, `told` those that were reported to it as unreadable. */
export type HandledClips = { readonly taken: readonly string[]; readonly told: readonly string[] }

export type HandoffLocal = {
  readonly pipelines: Readonly<Record<string, HandledClips>>
  /** The Handoff folder that the online service was told is not there. */
  readonly missing: string | null
  /** The id of the Pipeline that the online service was told is gone. */
  readonly gone: string | null
}

/** What this Computer remembers of the Handoff folder. Neither operation rejects. */
export type HandoffMemory = {
  readonly read: () => Promise<HandoffLocal>
  readonly keep: (change: (before: HandoffLocal) => HandoffLocal) => Promise<void>
}

/** Reads its file once; when a write fails, the process still remembers. */
export function createHandoffMemory(store: JsonFile, warn: (line: string) => void): HandoffMemory {
  const inTurn = createSerialQueue()
  let cached: Promise<HandoffLocal> | undefined

  function read() {
    cached ??= store
      .read(warn)
      .catch((error: unknown) => {
        warn(
          `What this computer remembers of the Handoff folder could not be read, so it starts again: ${describeFailure(error)}`,
        )
      })
      .then(parseHandoffLocal)
    return cached
  }

  return {
    read,
    keep(change) {
      const next = read().then(change)
      cached = next
      return inTurn(async () => store.write(await next)).catch((error: unknown) =>
        warn(
          `What this computer remembers of the Handoff folder could not be kept: ${describeFailure(error)}`,
        ),
      )
    },
  }
}

export function parseHandoffLocal(stored: unknown): HandoffLocal {
  const { pipelines, missing, gone } = fieldsOf(stored)
  const entries = Object.entries(fieldsOf(pipelines)).flatMap(([id, entry]) =>
    isRecord(entry) ? [[id, { taken: textsIn(entry.taken), told: textsIn(entry.told) }] as const] : [],
  )
  return {
    pipelines: Object.fromEntries(entries),
    missing: isText(missing) ? missing : null,
    gone: isText(gone) ? gone : null,
  }
}

export function handledClips({ pipelines }: HandoffLocal, pipelineId: string): HandledClips {
  return ownValue(pipelines, pipelineId) ?? { taken: [], told: [] }
}

export function withHandled(
  local: HandoffLocal,
  pipelineId: string,
  list: keyof HandledClips,
  names: readonly string[],
): HandoffLocal {
  const before = handledClips(local, pipelineId)
  const entry = { ...before, [list]: [...before[list], ...names] }
  return { ...local, pipelines: { ...local.pipelines, [pipelineId]: entry } }
}

function textsIn(list: unknown): readonly string[] {
  return Array.isArray(list) ? list.filter(isString) : []
}
