// Started by script/real-ai-tools only, which takes away the network, the home folder and the environment.
import assert from 'node:assert/strict'
import { globSync } from 'node:fs'
import { mkdir, readFile, symlink, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { AI_ACCOUNTS, type AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { askClaude } from '../../src/agent-chat/claude-turn.ts'
import { agentToolAnswers } from '../../src/agent-tools/reads.ts'
import { agentToolServer } from '../../src/agent-tools/tool-server.ts'
import { cliPrograms } from '../../src/ai-accounts/cli-programs.ts'
import { detectAiAccount } from '../../src/ai-accounts/detect-ai-account.ts'
import { messageOf } from '../../src/base/error-message.ts'
import { PermanentStepFailure } from '../../src/base/permanent-step-failure.ts'
import { callerOf } from '../../src/main/window-calls/handlers-of.ts'
import { READ_RUNS } from '../../src/main/wiring/agent-read-calls.ts'
import type { CliLaunch } from '../../src/programs/ai-cli-places.ts'
import type { StepContext } from '../../src/runner/run-types.ts'
import { AiUsageWait } from '../../src/runner/step-failures.ts'
import { aiAccountStep } from '../../src/steps/ai-steps/ai-account-step.ts'
import { bareContext, TITLE_STEP } from '../../src/steps/ai-steps/fixtures/title-step.ts'
import { writeMadeUpSignIns } from './made-up-sign-ins.ts'
import { startScriptedModel } from './scripted-model.ts'

const [tools = '', run = ''] = process.argv.slice(2)
const home = join(run, 'home')
// The trials write sign-ins into this home, so the run stops here unless it is the one that the
// programs will use.
assert(run !== '' && process.env.HOME === home, 'Start this with script/real-ai-tools.')

const ANSWER = { title: 'Hi' }
/**
 * Takes the first match. A program that is not installed ends the run with the pattern as the
 * message.
 */
const installed = (pattern: string) =>
  globSync(join(tools, 'node_modules', pattern))[0] ?? assert.fail(pattern)
const PROGRAMS = {
  claude: installed('@anthropic-ai/claude-code-linux-*/claude'),
  codex: installed('@openai/codex-linux-*/vendor/*/bin/codex'),
}
/**
 * Started before the launches are put together, because its port becomes part of their arguments.
 */
const model = await startScriptedModel()
const codexAddress = [
  `openai_base_url="${model.address}/v1"`,
  `chatgpt_base_url="${model.address}/backend-api"`,
]
/**
 * How each tool is started so that it asks the scripted model. Codex gets its two settings as
 * `-c`, setting, `-c`, setting.
 */
const LAUNCHES: Readonly<Record<AiAccount, CliLaunch>> = {
  // Vellora drops this variable, so the launch sets it.
  claude: { command: '/usr/bin/env', args: [`ANTHROPIC_BASE_URL=${model.address}`, PROGRAMS.claude] },
  codex: { command: PROGRAMS.codex, args: codexAddress.flatMap(setting => ['-c', setting]) },
}

// Has to come first: it needs a home without sign-ins, and leaves behind the ones that the later
// trials use.
await tryStatuses()
for (const account of AI_ACCOUNTS) await trySteps(account)
await tryClaudeAlone()
await tryChat()
await tryCodexAlone()
// A server that still listens would keep this process from ending.
model.stop()

async function tryStatuses() {
  // First on the PATH, so that the search can find no other copy.
  for (const account of AI_ACCOUNTS) await symlink(PROGRAMS[account], join(run, 'bin', account))
  // With no launches given, the programs have to be found on the PATH. The made-up key must not
  // pass for a sign-in, as the first round still expects "signed_out".
  const programs = cliPrograms({ env: { ...process.env, ANTHROPIC_API_KEY: 'made-up' }, launches: {} })
  // The order matters, since the sign-ins are written between the two rounds and not taken away
  // again.
  for (const state of ['signed_out', 'connected']) {
    if (state === 'connected') await writeMadeUpSignIns(home)
    for (const account of AI_ACCOUNTS) {
      await trial(`${account} is found on the PATH and is ${state}`, async () => {
        // Expects the path of the link in `bin`, not of the program that it points to.
        assert.deepEqual(await programs.locate(account), {
          ok: true,
          file: join(run, 'bin', account),
          args: [],
        })
        assert.partialDeepStrictEqual(await detectAiAccount(account, programs), { state })
      })
    }
  }
}

async function trySteps(account: AiAccount) {
  await trial(`${account} answers a step, and its tokens are counted`, async () => {
    model.play({ answer: ANSWER })
    const counted: number[] = []
    const recordAiUse: StepContext['recordAiUse'] = async ({ tokens }) => void counted.push(tokens.output)
    assert.deepEqual(await runStep(account, { recordAiUse }), ANSWER)
    // One entry of 50: the scripted model's output tokens, recorded a single time for the step.
    assert.deepEqual(counted, [50])
  })
  await trial(`${account} waits out a limit, then carries on in the same session`, async () => {
    // A whole minute, 90 to 91 minutes ahead, so that nothing is lost when the model rounds it to
    // seconds. At 10:00:20 this gives 11:31:00, and the step should resume at 11:32:00.
    const limitUntil = Math.ceil(Date.now() / 60_000 + 90) * 60_000
    model.play({ limitUntil })
    // Turns the failure into a value. If the step answered after all, `wait` would be that answer,
    // and the next line would fail.
    const wait = await runStep(account).catch(error => error)
    assert(wait instanceof AiUsageWait, messageOf(wait))
    assert.equal(Date.parse(wait.resumesAt), limitUntil + 60_000)
    model.play({ answer: ANSWER })
    assert.deepEqual(await runStep(account, { resume: wait.session }), ANSWER)
    // `play` has emptied `asked`, so the first prompt can be here only because the resumed session
    // brought it along. The `s` flag lets the dot cross line breaks.
    assert.match(model.asked(), /Write a title\..*Your usage ran out/s)
  })
  await trial(`${account} starts afresh when the session is gone`, async () => {
    model.play({ answer: ANSWER })
    // No session has this fresh id, so the step can answer only by starting a new one.
    assert.deepEqual(await runStep(account, { resume: { account, id: crypto.randomUUID() } }), ANSWER)
  })
}

async function tryClaudeAlone() {
  // Claude Code has a command of this name. Had it handled the prompt itself, the model's scripted
  // answer would not come back.
  await trial('claude gives a step and a question that begin with "/usage" to the model', async () => {
    model.play({ answer: ANSWER })
    assert.deepEqual(await runStep('claude', {}, { prompt: '/usage' }), ANSWER)
    model.play({ answer: 'From the model.' })
    // Here the launches are given, so that the chat's questions go to the scripted model as well.
    const programs = cliPrograms({ env: process.env, launches: LAUNCHES })
    const ask = askClaude({ workFolder: join(run, 'agent-work'), programs })
    const outcome = await ask({ prompt: '/usage', system: 'Be brief.', signal: new AbortController().signal })
    assert.deepEqual(outcome, { kind: 'reply', text: 'From the model.' })
  })
  await trial('claude attaches no file that a prompt names outside the folder of its Post', async () => {
    model.play({ answer: ANSWER })
    // Lies in `run`, outside the `post` folder that the step is given. The prompt names it by its
    // full path and by a relative one.
    await writeFile(join(run, 'private.txt'), 'A private line.')
    await runStep('claude', {}, { prompt: `A title for @${join(run, 'private.txt')} and @../private.txt` })
    // An attached file would be part of the request's body. The step has answered by now, so the
    // model was really asked.
    assert.doesNotMatch(model.asked(), /A private line/)
  })
  // The two refusals call for different advice, and the error has to carry the one for its status.
  for (const [status, advice] of [
    [404, /change the step's Model/],
    [401, /Sign in to Claude Code again/],
  ] as const) {
    await trial(`claude fails for good on a ${status}`, async () => {
      model.play({ status })
      await assert.rejects(
        runStep('claude'),
        error => error instanceof PermanentStepFailure && advice.test(error.message),
      )
    })
  }
}

async function tryChat() {
  // The single Page that the tools can read. Its name is looked for in the requests below.
  const pages = [{ id: 'p1', name: 'Hollow Bakery', access: 'manager' }]
  const answer = agentToolAnswers({
    call: callerOf(new Map([['library:pages', () => ({ ok: true, value: pages })]])),
    reads: READ_RUNS,
    language: 'en',
    // In place of a card: waits through several progress notices, as for the Member's press.
    async answerChange(_, { waitForMember }) {
      // Two seconds, with a notice due every 300 ms, leave room for about six. `waitForMember()`
      // is called as the wait begins, and the function that it returns runs when the wait is over.
      await sleep(2000).finally(waitForMember())
      return { text: 'The Member pressed the button.', isError: false }
    },
  })
  const tools = agentToolServer({ answer, folder: join(run, 'agent-tools'), progressEveryMs: 300 })
  await trial('claude reads with a tool, waits on a change, and streams its reply in a chat', async () => {
    // The calls are made one a request: a read, a change that has to wait, and a help text. The
    // reply follows once three results are in.
    model.play({
      calls: [
        { name: 'mcp__vellora__library', input: { read: 'list_pages' } },
        { name: 'mcp__vellora__ask_to_do', input: { action: 'delete_asset', asset: 'a1' } },
        { name: 'mcp__vellora__help', input: { read: 'help:test-post' } },
      ],
      answer: 'It is gone.',
    })
    const programs = cliPrograms({ env: process.env, launches: LAUNCHES })
    const streamed: string[] = []
    const outcome = await askClaude({ workFolder: join(run, 'agent-work'), programs, tools })({
      prompt: '/delete it',
      pageId: 'p1',
      memberMessage: 'm1',
      signal: AbortSignal.timeout(120_000),
      onText: text => streamed.push(text),
    })
    assert.partialDeepStrictEqual(outcome, {
      text: 'It is gone.',
      notes: { shown: [{ kind: 'help_source' }] },
    })
    // Whatever came before it, the last text handed over must be the whole reply.
    assert.equal(streamed.at(-1), 'It is gone.')
    // Checks the order too: the prompt as it was typed, then the Page's name between its brackets,
    // then the result of the change.
    assert.match(model.asked(), /\/delete it.*⟦Hollow Bakery⟧.*The Member pressed the button\./s)
  })
  // Reached after a failure too, because `trial` does not throw.
  await tools.close()
}

async function tryCodexAlone() {
  await trial("codex passes its sandbox proofs when it is started by npm's script", async () => {
    model.play({ answer: ANSWER })
    // Replaces only the command. The arguments stay, so this Codex also asks the scripted model.
    const launch = { ...LAUNCHES.codex, command: installed('.bin/codex') }
    assert.deepEqual(await runStep('codex', {}, { launch }), ANSWER)
  })
}

/**
 * Runs the title step with one account, and takes the answer from the output file, since the
 * step's own result is not used.
 */
async function runStep(
  account: AiAccount,
  more: Partial<StepContext> = {},
  { prompt = TITLE_STEP.prompt, launch = LAUNCHES[account] } = {},
): Promise<unknown> {
  // `more` is spread last, so a trial's own fields win over the bare context.
  const context = { ...bareContext(join(run, 'post')), ...more }
  await mkdir(context.postFolder, { recursive: true })
  const options = { launch, timeoutMs: 120_000 }
  // Both tools get the same options; `account` decides which of them is used.
  await aiAccountStep({ account, claude: options, codex: options })({ ...TITLE_STEP, prompt }, context)
  return JSON.parse(await readFile(context.output, 'utf8'))
}

/**
 * Reports a failure without throwing it, so the trials after it still run.
 */
async function trial(name: string, work: () => Promise<void>) {
  const startedAt = performance.now()
  try {
    await work()
    console.log(`ok      ${name} (${((performance.now() - startedAt) / 1000).toFixed(1)} s)`)
  } catch (error) {
    console.log(`FAILED  ${name}\n${messageOf(error)}`)
    // Set instead of exiting at once: the run goes on, and still ends as failed.
    process.exitCode = 1
  }
}
