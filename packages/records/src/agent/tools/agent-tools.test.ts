/*
 * Checks the finished tool list as the agent would get it: that it matches the table of reads,
 * stays within size limits, and is configured with the right address and token.
 */
import { expect, test } from 'vitest'
import { AGENT_READS, AGENT_TOOLS, agentToolConfig } from './agent-tools.ts'

test('every offered read is in one tool, with just the inputs that the tool takes', () => {
  // The help tool's `read` has no enum and `ask_to_do` has no `read`, so both add nothing here.
  // Comparing sorted lists without removing repeats also catches a read offered by two tools.
  const reads = AGENT_TOOLS.flatMap(({ inputSchema }) => inputSchema.properties.read?.enum ?? [])
  expect(reads.toSorted()).toEqual([...AGENT_READS.keys()].toSorted())
  const stats = AGENT_TOOLS.find(({ name }) => name === 'stats')
  expect(Object.keys(stats?.inputSchema.properties ?? {})).toEqual(['read', 'page', 'days'])
  expect(stats?.description).not.toContain('ask_to_do')
})

test('no tool is larger than the coding agent takes', () => {
  for (const { name, description, inputSchema } of AGENT_TOOLS) {
    expect(description.length, name).toBeLessThan(4096)
    // Counts bytes of the JSON, not characters, so letters outside ASCII weigh more.
    expect(Buffer.byteLength(JSON.stringify(inputSchema)), name).toBeLessThan(5000)
  }
})

test('the tool server is named with its token', () => {
  expect(agentToolConfig({ url: 'http://127.0.0.1:4000/mcp', token: 'abc' })).toBe(
    '{"mcpServers":{"vellora":{"type":"http","url":"http://127.0.0.1:4000/mcp","headers":{"Authorization":"Bearer abc"}}}}',
  )
})
