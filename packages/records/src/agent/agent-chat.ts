import type { AgentPick } from '../planning/agent-picks.ts'

/** The most characters of earlier messages that go with a message to the agent. */
export const AGENT_HISTORY_MAX = 40_000

/** Who speaks, as the agent reads a chat. */
export const SPEAKER = { person: 'Person', agent: 'Agent' } as const

/** What the Member looks at when they write to the agent. */
export type AgentContext = {
  /** The screen. */
  readonly section: string
  /** What is open on it, or empty. */
  readonly scope: string
  readonly pageId?: string
  readonly picked?: readonly AgentPick[]
  /** The Pipeline whose Build result they look at. */
  readonly build?: string
  /** The Pipeline that they want the agent to fix. */
  readonly fix?: string
}
