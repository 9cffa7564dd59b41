import { closeSync, existsSync, openSync, readdirSync, readSync, statSync } from 'node:fs'
import type { DataFolder } from './data-folder.ts'

/** How SQLite's write-ahead log begins; the last bit says in which order its checksums take their bytes. */
const LOG_MAGIC = 0x377f0682
const LOG_HEADER_BYTES = 32

/** What says that a service ran on this data before, and that there has to be a database. */
export function usedBefore({ files, port }: DataFolder) {
  return { hasFiles: readdirSync(files).length > 0, wasServed: existsSync(port) }
}

export function lastWrittenAt({ database }: DataFolder): number {
  const times = [database, `${database}-wal`].map(file => statSync(file, { throwIfNoEntry: false })?.mtimeMs)
  return Math.max(0, ...times.map(time => time ?? 0))
}

/** SQLite passes over a log with a damaged start without a word, and then deletes it with the newest changes in it. */
export function hasDamagedLog(database: string): boolean {
  const header = headerOf(`${database}-wal`)
  // After a power cut a new log may hold nothing yet.
  if (header.every(byte => byte === 0)) return false
  if (header.length < LOG_HEADER_BYTES) return true
  const magic = header.readUInt32BE(0)
  if (magic !== LOG_MAGIC && magic !== LOG_MAGIC + 1) return true
  const word = (at: number) => (magic === LOG_MAGIC ? header.readUInt32LE(at) : header.readUInt32BE(at))
  let [one, two] = [0, 0]
  for (const at of [0, 8, 16]) {
    one = (one + word(at) + two) >>> 0
    two = (two + word(at + 4) + one) >>> 0
  }
  return one !== header.readUInt32BE(24) || two !== header.readUInt32BE(28)
}

function headerOf(log: string): Buffer {
  const header = Buffer.alloc(LOG_HEADER_BYTES)
  if (!existsSync(log)) return header
  const file = openSync(log, 'r')
  try {
    return header.subarray(0, readSync(file, header))
  } finally {
    closeSync(file)
  }
}
