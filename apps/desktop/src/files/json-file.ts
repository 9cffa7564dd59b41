import { readFileSync, renameSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { basename } from 'node:path'
import { parsedJson } from '@vellora/records/core/parsed.ts'
import { hasCode } from '../base/error-code.ts'
import { writeWhole } from './write-atomically.ts'

/** A small file that is read and written whole. */
export type JsonFile = {
  /**
   * The parsed value, or `undefined` for a missing or damaged file. A damaged one is renamed, so that no write
   * replaces it, and `log` gets a line and its new place. Any other failure is thrown.
   */
  readonly read: (log?: DamageLog) => Promise<unknown>
  /** Writes of one file must not overlap. */
  readonly write: (value: unknown) => Promise<void>
}

type DamageLog = (line: string, aside?: string) => void

export function jsonFile(file: string): JsonFile {
  return {
    async read(log) {
      const text = await readFile(file, 'utf8').catch(nothingWhenMissing)
      if (text === undefined) return undefined
      const read = parseJson(text)
      if (!read.ok) setAside(file, text, log)
      return read.ok ? read.value : undefined
    },
    write: value => writeWhole(file, `${JSON.stringify(value, null, 2)}\n`),
  }
}

/** Reads synchronously, for use before the application is ready. Returns `undefined` on any failure. */
export function readJsonFileNow(file: string): unknown {
  try {
    return JSON.parse(withoutBom(readFileSync(file, 'utf8')))
  } catch {
    return undefined
  }
}

/** For files that are safe to lose, such as caches: returns `undefined` on any failure. */
export async function tryReadJson(file: string): Promise<unknown> {
  const text = await readFile(file, 'utf8').catch(() => '')
  return parsedJson(withoutBom(text))
}

/** A text without the byte order mark that some editors put first. */
export function withoutBom(text: string): string {
  return text.startsWith('\uFEFF') ? text.slice(1) : text
}

type Parsed = { readonly ok: true; readonly value: unknown } | { readonly ok: false }

function parseJson(text: string): Parsed {
  try {
    return { ok: true, value: JSON.parse(withoutBom(text)) }
  } catch {
    return { ok: false }
  }
}

/** Synchronous, so that a good file written since the read is not moved away by mistake. */
export function setAside(file: string, damaged: string, log?: DamageLog): void {
  const aside = `${file}.${Date.now()}.damaged`
  try {
    if (readFileSync(file, 'utf8') !== damaged) return
    renameSync(file, aside)
    log?.(`"${basename(file)}" is damaged. It was set aside as "${basename(aside)}".`, aside)
  } catch (error) {
    if (!hasCode(error, 'ENOENT')) log?.(`"${basename(file)}" is damaged and could not be set aside.`)
  }
}

function nothingWhenMissing(error: unknown): undefined {
  if (hasCode(error, 'ENOENT')) return undefined
  throw error
}
