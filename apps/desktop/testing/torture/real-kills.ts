/** Posts of the Examples in the real application, whose making process or main process is killed again and again. */
import { execFile } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { readdir, readFile, stat, truncate } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { notifications } from '@vellora/online-service/domain/notifications.ts'
import { pages } from '@vellora/online-service/domain/pages.ts'
import { posts, postVersions, versionFiles } from '@vellora/online-service/domain/posts/posts.ts'
import { savedSteps } from '@vellora/online-service/domain/posts/step-results.ts'
import { JOURNAL_FILE, readJournal } from '../../src/runner/journal-file.ts'
import { setUpOf } from '../examples/all-set-ups.ts'
import { planPost } from '../examples/plan-post.ts'
import { launchVellora, type Vellora } from '../journeys/launcher/launch.ts'
import { until } from '../journeys/launcher/until.ts'
import { MOMENTS, type Moment } from './kill-moments.ts'
import { md5Of } from './made-files.ts'
import { descendantsOf, type ListedProcess, listProcesses, runningProcesses } from './process-list.ts'
import { type HARM, NO_FIGURES, type TortureFigures } from './torture-figures.ts'

export type RealKillsDeps = {
  /** One Post each. Six kill both processes at every moment. */
  readonly rounds: number
  readonly seed: number
  readonly log?: (line: string) => void
}

type Target = 'makingKills' | 'mainKills'

type Round = {
  readonly vellora: Vellora
  /** Stands in the environment of what the application starts. */
  readonly mark: string
  readonly postId: string
  readonly folder: string
  readonly figures: TortureFigures
  readonly harm: (name: keyof typeof HARM, what: string) => void
}

const ROUNDS: readonly { readonly example: string; readonly moments: readonly Moment[] }[] = [
  { example: 'story', moments: ['an AI step', "FFmpeg's render", "the Post's upload"] },
  { example: 'kinetic', moments: ['an AI step', 'our renderer', "a step's upload", 'the hand-in'] },
  {
    example: 'fresh',
    moments: ["the start of HyperFrames' browser", "HyperFrames' render", "the Post's upload"],
  },
]

const MARK = 'VELLORA_TORTURED_COMPUTER'
/** Only a failing round waits this long. */
const MAKING_MS = 300_000
/** How long a killed process's programs may take to end. */
const GRACE_MS = 15_000

export async function killRealProcesses({ rounds, seed, log }: RealKillsDeps): Promise<TortureFigures> {
  const figures = { ...NO_FIGURES }
  for (let round = 0; round < rounds; round += 1) {
    const { example = '', moments = [] } = ROUNDS[round % ROUNDS.length] ?? {}
    const id = randomUUID()
    const vellora = await launchVellora({ as: 'noa', audit: false, environment: { [MARK]: id } })
    try {
      const postId = await plan(vellora, example)
      const folder = join(vellora.dataFolder, 'Posts', postId)
      const harm: Round['harm'] = (name, what) => {
        figures[name] += 1
        log?.(`Round ${round + 1} (${example}): ${what}`)
      }
      await tortureRound(
        { vellora, mark: `${MARK}=${id}`, postId, folder, figures, harm },
        moments,
        seed + round,
      )
    } finally {
      await vellora.end()
    }
  }
  return figures
}

async function plan({ service }: Vellora, example: string): Promise<string> {
  const pipeline = await (await setUpOf(example)).pipeline({ language: 'en', short: true })
  const page = service.inside().store.find(pages, { name: 'Slow Garden' })
  if (!page) throw new Error('The demo has no Page for the tortured Posts.')
  const postId = planPost(service.inside(), page.id, page.createdBy, pipeline)
  service.inside().live.changed(page.id, 'posts')
  return postId
}

async function tortureRound(round: Round, moments: readonly Moment[], turn: number): Promise<void> {
  const { vellora, postId, figures, harm } = round
  const finished = new Map<string, string>()
  let begin: () => Promise<unknown> = () => pickUp(round)
  for (const [index, moment] of moments.entries()) {
    const target = (turn + index) % 2 === 0 ? 'makingKills' : 'mainKills'
    const doomed = await killAt(round, moment, target, begin)
    begin = vellora.restart
    if (!doomed) break
    figures[target] += 1
    for (const { line } of await survivors(round, target, doomed))
      harm('processesLeft', `${line.slice(0, 120)} outlived a kill (${target}) during ${moment}`)
    // A making process that died is started again only after minutes, or with the application.
    await (target === 'mainKills' ? vellora.ended() : vellora.quit())
    await compareSteps(round, finished)
  }
  // After a missed moment the Post may be handed in already: Vellora then has no need to mend its journal.
  if (!isOver(round)) await damageJournal(round, finished)
  await begin()
  await until('the hand-in', () => isOver(round), MAKING_MS).catch(() => {})
  const post = vellora.service.inside().store.find(posts, { id: postId })
  if (post?.state !== 'needs_approval')
    return harm('neverEnded', `the Post is ${post?.state}: ${JSON.stringify(post?.failure)}`)
  // The making still writes to its folder after the hand-in.
  await vellora.quit()
  await compareSteps(round, finished)
  await compareFiles(round)
}

function pickUp({ vellora, postId }: Round): Promise<boolean> {
  return until('the pick-up', () =>
    vellora.page.evaluate(async id => (await window.vellora.making.pickUp(id)).ok, postId),
  )
}

function isOver({ vellora, postId }: Round): boolean {
  return vellora.service.inside().store.find(posts, { id: postId })?.state !== 'creating'
}

/** Returns the processes that belonged to the killed one; `undefined` when the moment passed unnoticed. */
async function killAt(round: Round, moment: Moment, target: Target, begin: () => Promise<unknown>) {
  const { vellora, figures } = round
  let doomed: readonly ListedProcess[] | undefined
  let hasBegun = false
  const endWatch = MOMENTS[moment](vellora, () => {
    if (doomed || (target === 'mainKills' && !hasBegun)) return
    const all = runningProcesses()
    const making = descendantsOf(vellora.pid, all).find(({ line }) => line.startsWith('Vellora making'))
    const pid = target === 'mainKills' ? vellora.pid : making?.pid
    if (pid === undefined) return
    doomed = descendantsOf(pid, all)
    // Held up, a short render stands for a long one: it cannot end by itself.
    for (const program of doomed) if (/^\S*ffmpeg /.test(program.line)) signal(program.pid, 'SIGSTOP')
    signal(pid, 'SIGKILL')
  })
  try {
    await begin()
    hasBegun = true
    await until(moment, () => doomed || isOver(round), MAKING_MS)
  } finally {
    endWatch()
  }
  if (!doomed) figures.momentsMissed += 1
  return doomed
}

/** Also finds what was started in the very moment of the kill. It ends them, since they would spoil what follows. */
async function survivors({ mark, folder }: Round, target: Target, doomed: readonly ListedProcess[]) {
  const pids = new Set(doomed.map(({ pid }) => pid))
  const sign = target === 'mainKills' ? mark : folder
  // The online service runs in this process, and has to go on answering.
  const left = async () =>
    (await listProcesses()).filter(({ pid, line }) => pids.has(pid) || line.includes(sign))
  await until('its programs to end', async () => (await left()).length === 0, GRACE_MS).catch(() => {})
  const found = await left()
  for (const { pid } of found) signal(pid, 'SIGKILL')
  return found
}

/** A step that the journal once had as done has to stay as it was. */
async function compareSteps({ folder, harm }: Round, finished: Map<string, string>): Promise<void> {
  const journal = await readJournal(folder).catch(error => harm('journalsUnreadable', String(error)))
  for (const [id, step] of Object.entries(journal?.steps ?? {})) {
    const now = JSON.stringify([step.state, step.attempts, step.activeMs])
    if (finished.has(id) && finished.get(id) !== now) harm('madeTwice', `"${id}" was made again`)
    if (step.state === 'done') finished.set(id, now)
  }
}

/** Cuts the journal in half. What the online service knows to be done must not be made again. */
async function damageJournal({ vellora, postId, folder, figures }: Round, finished: Map<string, string>) {
  const journal = join(folder, JOURNAL_FILE)
  const { size } = await stat(journal)
  await truncate(journal, Math.floor(size / 2))
  figures.journalsDamaged += 1
  const known = savedSteps(vellora.service.inside().store, postId, 1).filter(({ state }) => state === 'done')
  for (const id of finished.keys()) if (!known.some(({ step }) => step === id)) finished.delete(id)
}

async function compareFiles({ vellora, postId, folder, harm }: Round): Promise<void> {
  const { store, files } = vellora.service.inside()
  const notices = store.list(notifications, { about: postId, event: 'post_needs_approval' })
  if (store.count(postVersions, { postId }) > 1 || notices.length > 1)
    harm('handedInTwice', 'handed in twice')
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const paths = entries.filter(entry => entry.isFile()).map(({ parentPath, name }) => join(parentPath, name))
  const made = await Promise.all(paths.map(async path => md5Of(await readFile(path))))
  for (const { kind, fileId } of store.list(versionFiles, { postId })) {
    if (kind === 'frame') continue
    const path = files.pathOf(fileId)
    const isMade = made.includes(md5Of(await readFile(path)))
    if (!isMade || !(await decodes(path))) harm('handedInWrong', `its ${kind} is not the made one, whole`)
  }
}

function decodes(file: string): Promise<boolean> {
  return promisify(execFile)('ffmpeg', ['-v', 'error', '-i', file, '-f', 'null', '-']).then(
    ({ stderr }) => stderr === '',
    () => false,
  )
}

function signal(pid: number, name: NodeJS.Signals): void {
  try {
    process.kill(pid, name)
  } catch {
    // It has ended since it was listed.
  }
}
