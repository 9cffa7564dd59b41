import { table } from '../../base/database.ts'

/** What Members wanted and did not get. It is for Vellora's team, so it names no person and no Page. */
export const unmetRequests = table('unmetRequests', {
  id: 'text',
  at: 'text',
  /** `help`, `fell_back`, `closest`, `left_out` or `out_of_tries`. */
  kind: 'text',
  /** A Help question, or the agent's summary of a request. */
  summary: 'text',
  wanted: 'text?',
  topic: 'text?',
  start: 'text?',
  example: 'text?',
})

export const buildOutcomes = table('buildOutcomes', {
  id: 'text',
  at: 'text',
  pipelineId: 'text',
  wanted: 'text',
  start: 'text',
  goodFirstTime: 'yes',
})

export const TEAM_LIST_TABLES = `
  CREATE TABLE unmetRequests (
    id TEXT PRIMARY KEY,
    at TEXT NOT NULL,
    kind TEXT NOT NULL,
    summary TEXT NOT NULL,
    wanted TEXT,
    topic TEXT,
    start TEXT,
    example TEXT
  ) STRICT;
  CREATE TABLE buildOutcomes (
    id TEXT PRIMARY KEY,
    at TEXT NOT NULL,
    pipelineId TEXT NOT NULL,
    wanted TEXT NOT NULL,
    start TEXT NOT NULL,
    goodFirstTime INTEGER NOT NULL
  ) STRICT;
`
