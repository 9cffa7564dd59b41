/*
 * Runs workers side by side, each with its own shop, online service and small disk, which take
 * rounds from one shared counter. A round plans one Post and starts its making process again and
 * again, tormented at first, until the Post waits for approval or the starts run out. Before each
 * start it does what the Post's Maker is asked for; after the last it compares the files and the
 * sales with what was handed in and journaled. Each round counts into figures of its own, which
 * are then added to the shared total, so that a harm can be logged with that round's story.
 */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { fieldsOf, parsedJson } from '@vellora/records/core/parsed.ts'
import { rounded } from '@vellora/records/core/rounding.ts'
import { COST_TOOLS, isCostTool } from '@vellora/records/costs/cost-tools.ts'
import type { MakingFailure } from '@vellora/records/making/making-failure.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import { spentOnTool } from '@vellora/records/making/paid/cost-approval.ts'
import { onlineMaking } from '../../src/making/sources/making-source.ts'
import { readJournal } from '../../src/runner/journal-file.ts'
import type { Sale } from '../stand-ins/paid-tools/books.ts'
import { type PaidTools, startPaidTools } from '../stand-ins/paid-tools/paid-tools.ts'
import { coverOf, md5Of } from './made-files.ts'
import { type OnlineConnection, onlineParts } from './online-parts.ts'
import { patiently } from './patiently.ts'
import { listProcesses } from './process-list.ts'
import { smallDisk } from './small-disk.ts'
import { startTorturedService } from './start-tortured-service.ts'
import {
  isOver,
  misbehave,
  type Random,
  randomFrom,
  type Surroundings,
  type Torment,
  torment,
} from './torments.ts'
import { HARM, NO_FIGURES, namesOf, type TortureFigures } from './torture-figures.ts'
import { bundlePrograms, type TorturePrograms } from './torture-programs.ts'
import type { TorturedMessage, TorturedOrder } from './tortured-making.ts'
import { TORTURED_PLATES, TORTURED_STEPS } from './tortured-recipe.ts'
import type { PostLook } from './tortured-service.ts'

export type TortureDeps = {
  /**
   * The sum over the workers, not a number for each: 5 rounds with `atOnce` 2 make five Posts.
   */
  readonly rounds: number
  /**
   * Fixes what is drawn at random, but not how the processes are timed, so the same seed may still
   * strike a making at another moment.
   */
  readonly seed: number
  /** How many Posts are made side by side. */
  readonly atOnce?: number
  /** After so many starts of a Post, nothing goes wrong any more. */
  readonly cruelStarts?: number
  /**
   * Gets the story of a round that did harm, a handed-in Post that changed later, and the online
   * service's faults. The tests take a single line as a failure.
   */
  readonly log?: (line: string) => void
  readonly onRoundEnd?: () => void
}

/** A Post that is tortured, and what it has come to. */
type Victim = Surroundings & {
  readonly programs: TorturePrograms
  /**
   * Also the Post's mark: it stands in the prompts of its orders and in the environment of its
   * processes, and both are searched for it.
   */
  readonly folder: string
  readonly random: Random
  /**
   * The round's own counts, changed in place by the functions that get this victim.
   */
  readonly figures: TortureFigures
  /** The credits of orders that ElevenLabs took, and that the Member had repeated for want of an answer. */
  readonly lost: number[]
  /** How each making went, for whoever looks into a harm. */
  readonly story: string[]
}

/**
 * Quiet starts must remain after the cruel ones: with 8 cruel starts there are 32. A Post that is
 * not handed in by then counts as never ended.
 */
const MOST_STARTS = 40
/** How long the programs of a making may take to end after it. */
const GRACE_MS = 2000
/** Names the Post in the environment of all that its making starts. */
const MARK = 'VELLORA_TORTURED_POST'
/** The larger one is sent in two parts. */
const VIDEO_BYTES = [256 * 1024, 8.5 * 1024 * 1024]

/** What the Checks find in each round: a fix makes the Post worse, and the next one right or worse again. */
const FAULTS = [
  [1, 2, 0],
  [1, 2, 3],
]

/** Makes one Post a round, with everything going wrong, and starts it again until it is handed in. */
export async function torture({
  rounds,
  seed,
  atOnce = 1,
  cruelStarts = 8,
  log,
  onRoundEnd,
}: TortureDeps): Promise<TortureFigures> {
  const figures = { ...NO_FIGURES }
  // Shared by the workers. Nothing is awaited between the check against `rounds` and the
  // increment, so two workers cannot take the same round.
  let next = 1
  const programs = await bundlePrograms()

  async function work() {
    const folder = mkdtempSync(join(tmpdir(), 'vellora-torture-'))
    const dataFolder = mkdtempSync(join(tmpdir(), 'vellora-torture-online-'))
    const disk = smallDisk(folder)
    const [shop, online] = await Promise.all([
      startPaidTools({ filler: true }),
      startTorturedService(programs.service, dataFolder),
    ])
    for (const tool of COST_TOOLS) shop.setBalance(tool, 1_000_000)
    const handedIn: PostLook[] = []
    try {
      while (next <= rounds) {
        const round = next
        next += 1
        const found = { ...NO_FIGURES }
        // Keeps the rounds of neighbouring seeds apart: seed 9, round 1 gives 900028, and seed 10,
        // round 1 gives 1000031.
        const random = randomFrom(seed * 100_003 + round)
        const story: string[] = []
        const place = { programs, disk, shop, online, folder: join(folder, `post-${round}`) }
        const look = await torturePost({ ...place, random, figures: found, lost: [], story }, cruelStarts)
        onRoundEnd?.()
        if (look) handedIn.push(look)
        for (const name of namesOf(figures)) figures[name] += found[name]
        // Looks at this round's figures, not the total, or the harm of an earlier round would be
        // logged again with the wrong story.
        const harm = namesOf(HARM).filter(name => found[name] > 0)
        if (harm.length === 0) continue
        log?.([`Round ${round}: ${harm.map(name => HARM[name]).join(', ')}`, ...story].join('\n'))
      }
      // Asked again only after this worker's last round, because the service was killed and its
      // disk filled in between. A change in state, versions, title or files counts as a loss, and
      // goes straight to the total.
      for (const look of handedIn) {
        const now = await online.ask({ do: 'look', postId: look.postId })
        if (JSON.stringify(now) === JSON.stringify(look)) continue
        figures.lostOnline += 1
        log?.(`What was handed in is not there any more: ${JSON.stringify([look, now])}`)
      }
      for (const fault of online.faults()) log?.(fault)
    } finally {
      await shop.stop()
      await online.stop()
      disk.remove()
      for (const path of [folder, dataFolder]) rmSync(path, { recursive: true, force: true })
    }
  }
  await Promise.all(Array.from({ length: atOnce }, work)).finally(programs.remove)
  return figures
}

/** Returns the Post as it was handed in. */
async function torturePost(victim: Victim, cruelStarts: number): Promise<PostLook | undefined> {
  const { programs, folder, shop, online, random, figures, story } = victim
  const { postId } = await online.ask({ do: 'plan a Post' })
  // With 0, one Post in four has no Higgsfield credits agreed to beforehand, which brings the wait
  // for cost approval into play; 80 is as much as the making's credit cap.
  const approved = random(4) === 0 ? 0 : 80
  const videoBytes = VIDEO_BYTES[random(4) === 0 ? 1 : 0] ?? 0
  const faults = FAULTS[random(FAULTS.length)] ?? []
  // Drawn anew at each call, so `nextJob` and the making of one start may get different
  // connections. A cruel one times out after 500 ms half of the time, and loses no calls, one in
  // 30 or one in 10.
  const connection = (isCruel: boolean): OnlineConnection => ({
    address: online.address,
    token: online.token,
    timeoutMs: isCruel && random(2) === 0 ? 500 : 5000,
    losesOneIn: isCruel ? ([0, 30, 10][random(3)] ?? 0) : 0,
  })
  let look: PostLook | undefined
  for (let start = 1; start <= MOST_STARTS && look?.state !== 'needs_approval'; start += 1) {
    const isCruel = start <= cruelStarts
    const post = await nextJob(victim, postId, connection(isCruel))
    // This start is used up without a making; the next one asks for the Post's state afresh.
    if (!post) continue
    if (isCruel) figures.faults += misbehave(shop, random)
    const making = await startMaking(
      programs.making,
      {
        folder,
        post,
        shop: shop.address,
        secrets: [...shop.secrets()],
        timeoutMs: random(2) === 0 ? 1000 : 5000,
        online: connection(isCruel),
        seed: random(1_000_000),
        videoBytes,
        faults,
        approved,
        isAiScarce: isCruel,
      },
      figures,
    )
    const struck: string[] = []
    const count = (name: Torment) => {
      figures[name] += 1
      struck.push(name)
    }
    const torments = isCruel ? torment(making, victim, random, count) : []
    const word = await making.ended
    // The torments must have settled before the journal is read and the service asked, or a late
    // strike would fall into the checks or the next start.
    await Promise.all(torments)
    figures.starts += 1
    figures.processesLeft += await processesLeft(folder)
    if (!(await isReadable(folder))) figures.journalsUnreadable += 1
    look = await online.ask({ do: 'look', postId })
    story.push(`  ${[...struck, JSON.stringify(word), look.state, look.isMixedUp].join(' · ')}`)
    // Set rather than added, since a mixed-up Post may stay so over several starts and is to count
    // once.
    if (look.isMixedUp) figures.mixedUp = 1
    // The last word is undefined when the making was killed before it could report, and holds an
    // error when it threw. Only a reported success obliges the service to have the Post at
    // needs_approval.
    const isReportedMade = typeof word === 'object' && 'result' in word && word.result.ok
    if (look.state === 'gone' || (isReportedMade && look.state !== 'needs_approval')) figures.lostOnline += 1
  }
  const isHandedIn = look?.state === 'needs_approval'
  if (!isHandedIn) figures.neverEnded += 1
  if (look && isHandedIn) await compareFiles(victim, look)
  // Done for a Post that never ended too, and before the folder goes, because the journal lies in
  // it.
  await compareBooks(victim)
  rmSync(folder, { recursive: true, force: true })
  return isHandedIn ? look : undefined
}

/** What this Computer is to make of the Post now, once its Maker has done what it waits for. */
async function nextJob(
  victim: Victim,
  postId: string,
  connection: OnlineConnection,
): Promise<MakingPost | undefined> {
  const { online, random, figures } = victim
  // These calls get lost like those of the making itself, hence `patiently` around them.
  const making = onlineMaking(onlineParts(connection, random, () => (figures.callsLost += 1)))
  const look = await online.ask({ do: 'look', postId })
  if (look.state === 'unclaimed') await patiently(() => making.pickUp(online.pageId, postId))
  else if (look.state !== 'creating' && look.state !== 'waiting_for_ai_usage') {
    // A Post in creating or waiting_for_ai_usage does not get here: the making carries on with it
    // by itself.
    figures.helped += 1
    const orderAgain = look.failure ? await stepToOrderAgain(victim, look.failure) : undefined
    await online.ask({ do: 'help', postId, orderAgain })
  }
  // Listed only after the pick-up or the help, so that the job carries the new retries, agreed
  // credits and step to order again.
  const { posts } = await patiently(making.list)
  return posts.find(post => post.postId === postId)
}

/** The Member looks at the tool first. Retry step collects what is known, finds what Higgsfield shows, and asks HeyGen for the same order. */
async function stepToOrderAgain(
  { shop, folder, lost }: Victim,
  { kind, tool, step }: MakingFailure,
): Promise<string | undefined> {
  // Undefined leaves it at a plain retry, without the Member's word that an order may be repeated.
  if (kind !== 'may_have_charged' || tool === 'heygen') return undefined
  const missing = await creditsMissing(shop, folder, tool)
  const isUnanswered = (await readJournal(folder)).steps[step.id]?.ordering !== undefined
  if (!isUnanswered || (tool === 'higgsfield' && missing > 0)) return undefined
  const forgotten = lost.reduce((sum, credits) => sum + credits, 0)
  // Adds only what is newly missing: with 5 credits noted and 12 missing, 7 are pushed. If still 5
  // are missing, the repeated order was not sold and nothing is added.
  if (missing > forgotten) lost.push(missing - forgotten)
  return step.id
}

/** Compares what the online service has with what lies in the Post's folder. */
async function compareFiles({ folder, figures, story }: Victim, look: PostLook): Promise<void> {
  const made = (path: string) => readFile(join(folder, ...path.split('/')))
  const [video, cover] = [await made('video/video.mp4'), await made('video/cover.jpg')]
  const { title } = fieldsOf(parsedJson((await made('script/script.json')).toString()))
  const differences = [
    look.files.video !== md5Of(video) && 'the video is another one',
    look.files.cover !== md5Of(cover) && 'the cover is another one',
    !cover.equals(coverOf(video)) && "the cover is another video's",
    look.title !== title && 'the title is another one',
  ].filter(Boolean)
  // One for the Post, however many differences there are; the story names them.
  if (differences.length > 0) figures.handedInWrong += 1
  story.push(`  ${differences.join(', ')}`)
  if (look.versions > 1 || look.announced > 1) figures.handedInTwice += 1
}

/** Compares what was sold to a Post with what its journal says. */
async function compareBooks({ shop, folder, lost, figures }: Victim): Promise<void> {
  figures.repeatedByMember += lost.length
  for (const tool of COST_TOOLS) {
    const forgiven = tool === 'elevenlabs' ? lost : []
    const sold = soldTo(shop, folder, tool)
    figures.sales += sold.length
    const needed = tool === 'higgsfield' ? TORTURED_PLATES.length : 1
    // Ten plates are ten orders, so 11 Higgsfield sales give 1. Two ElevenLabs sales with one
    // forgiven give 0, and a Post that stopped before buying is held at 0 rather than going
    // negative.
    figures.paidTwice += Math.max(0, sold.length - needed - forgiven.length)
    const missing = await creditsMissing(shop, folder, tool)
    // Must match exactly: a journal that says more than was sold makes `missing` negative, and
    // counts as well.
    if (missing !== forgiven.reduce((sum, credits) => sum + credits, 0)) figures.creditsMissing += 1
  }
}

/**
 * Positive when the journal knows of less than was sold. Rounding removes the remainders of
 * floating-point sums, which the exact comparison in `compareBooks` would take for a difference.
 */
async function creditsMissing(shop: PaidTools, folder: string, tool: string | null): Promise<number> {
  const paid = soldTo(shop, folder, tool).reduce((sum, { credits }) => sum + credits, 0)
  return isCostTool(tool) ? rounded(paid - spentOnTool(await readJournal(folder), tool)) : 0
}

function soldTo(shop: PaidTools, folder: string, tool: unknown): readonly Sale[] {
  // The space after the folder keeps post-1 from matching post-10. It is there because the writing
  // steps put the folder, a space and a random id into the texts that prompts are made of.
  return shop.sales().filter(sale => sale.tool === tool && sale.prompt.includes(`${folder} `))
}

async function startMaking(program: string, order: TorturedOrder, figures: TortureFigures) {
  // Read before the fork, so that `done` holds just the steps that earlier starts finished.
  const { steps } = await readJournal(order.folder)
  const done = Object.values(steps).filter(({ state }) => state === 'done').length
  const making = fork(program, [JSON.stringify(order)], {
    stdio: 'inherit',
    env: { ...process.env, [MARK]: order.folder },
  })
  let begun = 0
  let last: TorturedMessage | undefined
  making.on('message', (word: TorturedMessage) => {
    if (word === 'lost a call') figures.callsLost += 1
    else if (word === 'a step begins') begun += 1
    else last = word
  })
  // Listened for without an await after the fork, so even a making that ends at once is noticed.
  const ended = once(making, 'exit').then(() => last)
  return {
    process: making,
    ended,
    stepsLeft: Math.max(1, TORTURED_STEPS.length - done),
    async stepBegins(butSoMany: number) {
      // Resolves once more than `butSoMany` steps began in this start: 0 waits for the first, 2
      // for the third. Other messages wake it too, hence the loop, and without `ended` in the race
      // it would wait forever for a making that is over.
      while (begun <= butSoMany && !isOver(making)) await Promise.race([once(making, 'message'), ended])
    },
  }
}

async function isReadable(folder: string): Promise<boolean> {
  return readJournal(folder).then(
    () => true,
    () => false,
  )
}

/** The programs of a making that is over, once they had the time to end. */
async function processesLeft(folder: string): Promise<number> {
  const until = Date.now() + GRACE_MS
  for (;;) {
    // The space ends the folder's name here too, so that the processes of post-10 are not counted
    // for post-1.
    const { length } = (await listProcesses()).filter(({ line }) => line.includes(`${MARK}=${folder} `))
    if (length === 0 || Date.now() > until) return length
    await wait(50)
  }
}
