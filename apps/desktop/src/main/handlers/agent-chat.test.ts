import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { aiStandInLaunches } from '../../../testing/stand-ins/ai/ai-stand-in.ts'
import { setAiBehaviour } from '../../../testing/stand-ins/ai/behaviour.ts'
import { askClaude } from '../../agent-chat/claude-turn.ts'
import { testChat } from '../../agent-chat/fixtures/test-chat.ts'
import { AGENT_CHAT_CHANNELS } from '../../agent-chat/window-calls.ts'
import { cliPrograms } from '../../ai-accounts/cli-programs.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { agentChatHandlers } from './agent-chat.ts'

test('the window hears only that its message was taken, and a turn that hangs ends in its sentence', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-hang-'))
  onTestFinished(() => rm(folder, { recursive: true, maxRetries: 3 }))
  setAiBehaviour(folder, { fault: { is: 'hang' } })
  const programs = cliPrograms({ env: {}, launches: aiStandInLaunches({ folder }) })
  const { keeper } = await testChat({
    ask: { claude: askClaude({ workFolder: folder, programs, timeoutMs: 1000 }) },
  })
  const ask = askHandlers(agentChatHandlers(keeper, async () => {}))

  expect(await ask(AGENT_CHAT_CHANNELS.send, 'Hello')).toEqual({ ok: true })
  await expect
    .poll(async () => (await ask(AGENT_CHAT_CHANNELS.state)).current?.messages[1])
    .toMatchObject({
      problem: true,
      text: expect.stringMatching(/^Claude had not answered after .*, so Vellora stopped it\.$/),
    })
})
