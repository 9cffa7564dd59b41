/*
 * Runs one HTTP server on the loopback interface for all chat turns and tells the turns apart by a
 * random token. `open` starts the server if needed, writes the address and token to a config file
 * in a folder of the run's own, and registers the run under its token. `answerMcpRequest` gets
 * `runOf` to find the run again from a request's token. Ending a run takes away its token, its
 * calls and its folder; closing does this for all runs and stops the server.
 */
import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { chmod, mkdir, mkdtemp, writeFile } from 'node:fs/promises'
import { createServer, type Server } from 'node:http'
import { join } from 'node:path'
import { AGENT_TOOLS, agentToolConfig } from '@vellora/records/agent/tools/agent-tools.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { TurnToolRun } from '../agent-chat/claude-turn.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { discard } from '../files/move-and-remove.ts'
import { answerMcpRequest, MCP_PATH, type McpSettings } from './mcp-requests.ts'
import { createToolRun, type RunAbout, type ToolRun } from './tool-run.ts'

const LOOPBACK = '127.0.0.1'
const TOKEN_BYTES = 32

export type AgentToolServerDeps = Pick<McpSettings, 'answer'> &
  Partial<Pick<McpSettings, 'tools' | 'version' | 'progressEveryMs'>> & {
    /** Holds one private folder for each run. Closing the server removes it. */
    readonly folder: string
    readonly logger?: WarningLog
    /**
     * Left out, it becomes 0 and the system picks a free port, so `open` reads the real one from
     * the listening server.
     */
    readonly port?: number
  }

export type AgentToolRun = TurnToolRun

export type AgentToolServer = {
  /** Opens one chat turn's run, with a token of its own. The first one starts the server. */
  readonly open: (about?: RunAbout) => Promise<AgentToolRun>
  readonly close: () => Promise<void>
}

/** Serves the agent its only tools, over MCP on the loopback interface. */
export function agentToolServer(deps: AgentToolServerDeps): AgentToolServer {
  const { answer, folder, port = 0, tools = AGENT_TOOLS, version = '0', progressEveryMs = 60_000 } = deps
  const { warn } = createWarnings(deps.logger)
  const runs = new Map<string, ToolRun>()
  // `runOf` looks in the map at the time of each request, so a token stops working as soon as it
  // is deleted.
  const settings: McpSettings = { answer, tools, version, progressEveryMs, runOf: token => runs.get(token) }
  // Holds the promise and not the server, so that runs opened at the same moment share one start.
  let listening: Promise<Server> | undefined

  async function listen(): Promise<Server> {
    const server = createServer((request, response) => void answerMcpRequest(settings, request, response))
    // An `error` event without a listener would be thrown. A failure while starting, such as a
    // port in use, is logged here and also rejects the `once` below.
    server.on('error', error =>
      warn(`Vellora's tool server for the agent: ${fieldsOf(error).code ?? 'an error with no code'}`),
    )
    await once(server.listen(port, LOOPBACK), 'listening')
    return server
  }

  async function open(about: RunAbout = {}): Promise<AgentToolRun> {
    listening ??= listen().catch((error: unknown) => {
      // Forgetting the failed start lets the next `open` try again.
      listening = undefined
      throw error
    })
    const url = `http://${LOOPBACK}:${fieldsOf((await listening).address()).port}${MCP_PATH}`
    const token = randomBytes(TOKEN_BYTES).toString('base64url')
    const runFolder = await makeRunFolder(folder)
    const configFile = join(runFolder, 'mcp.json')
    // The file holds the token, so only its owner may read it, and `wx` refuses to write over a
    // file that is already there.
    await writeFile(configFile, agentToolConfig({ url, token }), { mode: 0o600, flag: 'wx' })
    const run = createToolRun(about)
    runs.set(token, run)
    return {
      configFile,
      onWaiting: run.onWaiting,
      onShown: run.onShown,
      notes: run.notes,
      async end() {
        // The token goes first, so that no new request can join the run while its calls are being
        // aborted.
        runs.delete(token)
        run.end()
        await discard(runFolder)
      },
    }
  }

  async function close(): Promise<void> {
    for (const run of runs.values()) run.end()
    runs.clear()
    const starting = listening
    listening = undefined
    const server = await starting?.catch(() => undefined)
    if (server) {
      const closed = once(server.close(), 'close')
      // `close` is emitted only when no connection is left, and a kept-alive one could hold that
      // up for long.
      server.closeAllConnections()
      await closed
    }
    await discard(folder)
  }

  return { open, close }
}

async function makeRunFolder(parent: string): Promise<string> {
  await mkdir(parent, { recursive: true, mode: 0o700 })
  // `mkdir` leaves the mode of an existing folder as it was, so it is set again here.
  await chmod(parent, 0o700)
  return mkdtemp(join(parent, 'run-'))
}
