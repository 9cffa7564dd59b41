/*
 * Checks which environment addresses may replace the tools' real ones: local ones, and only in a
 * run from source.
 */
import { expect, test } from 'vitest'
import { HEYGEN_API_URL, HIGGSFIELD, higgsfieldAccount, toolAccountMap } from './accounts.ts'

// The host must match exactly after URL parsing, which also lowers its case and adds the missing
// slash.
test.each([
  ['http://localhost:8080/mcp', 'http://localhost:8080/mcp'],
  ['HTTP://LOCALHOST:8080', 'http://localhost:8080/'],
  ['http://[::1]:9/mcp', 'http://[::1]:9/mcp'],
  ['http://127.0.0.2/mcp', HIGGSFIELD.mcpUrl],
  ['https://localhost.example/mcp', HIGGSFIELD.mcpUrl],
  ['ftp://localhost/mcp', HIGGSFIELD.mcpUrl],
  ['not an address', HIGGSFIELD.mcpUrl],
])('a run from source that is given %s reaches Higgsfield at %s', (given, used) => {
  expect(higgsfieldAccount({ isPackaged: false, env: { VELLORA_HIGGSFIELD_MCP_URL: given } }).mcpUrl).toBe(
    used,
  )
})

test('an installed copy cannot be pointed at a stand-in', () => {
  const env = {
    VELLORA_PAID_TOOLS_URL: 'http://127.0.0.1:9',
    VELLORA_HIGGSFIELD_MCP_URL: 'http://127.0.0.1:9',
  }
  // In a run from source, the same variables would give Canva an `http:` address, so its protocol
  // shows that they were ignored.
  const { higgsfield, canva, heygen } = toolAccountMap({ isPackaged: true, env })
  expect([higgsfield, new URL(canva.mcpUrl).protocol, heygen.apiUrl]).toEqual([
    HIGGSFIELD,
    'https:',
    HEYGEN_API_URL,
  ])
})
