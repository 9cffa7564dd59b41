/*
 * Takes requests to install, update or remove Add-ons, decides on each at once, and runs the
 * accepted ones in a row. A request waits for the look at the disk, enters its job in `jobs` and
 * hangs it on `chain`, a promise that starts with the self-checks. While a job runs and when it
 * ends, `publish` sends a snapshot of the shared state to the listeners. Failures and news are
 * kept as wordings and turned into text only when someone reads them. `looking` and `chain` are
 * separate, so that state and answers need not wait for checks or jobs.
 */
import { isAddonBase } from '@vellora/records/addons/addon-download.ts'
import { type AddonEntry, isAddonId } from '@vellora/records/addons/addon-entry.ts'
import type { AddonProgress } from '@vellora/records/addons/addons-page.ts'
import type { InstallLimits } from '@vellora/records/addons/install-limits.ts'
import type {
  AddonInstalls,
  InstallAnswer,
  InstalledAddon,
} from '@vellora/records/addons/install-standings.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { messageOf } from '../base/error-message.ts'
import { createListeners, type Remove } from '../base/listeners.ts'
import type { JsonFile } from '../files/json-file.ts'
import { kitIsReady, kitProblems } from '../first-use/kit-records.ts'
import { knownCause } from './check-notes.ts'
import type { JobNews } from './install-jobs.ts'
import { addonFolderOf } from './install-plan.ts'
import { createInstallRegistry } from './install-registry.ts'
import {
  type AcceptedJob,
  type Decision,
  decideInstall,
  decideRemove,
  decideUpdate,
  type RequestFacts,
} from './install-requests.ts'
import type { InstallStepsDeps } from './install-steps.ts'
import { PRIVATE_PYTHON, type PrivatePython } from './private-python.ts'
import { type AddonBases, type SharedPiece, sharedPieces } from './shared-pieces.ts'

export type AddonInstallerDeps = {
  readonly root: string
  /** From this Computer's copy of the catalogue; the online service is not asked. */
  readonly entries: () => Promise<readonly AddonEntry[]>
  readonly store: JsonFile
  readonly bases: AddonBases
  readonly log: (line: string) => void
  readonly python?: PrivatePython
  readonly checks?: InstallStepsDeps['checks']
  readonly download?: InstallStepsDeps['download']
  /** As "win32-x64"; this Computer's unless given. */
  readonly system?: string
  /** The ids of the built-in Add-ons that cannot run here. */
  readonly builtInsLacking?: () => Promise<readonly string[]>
  readonly onInstalledChanged?: () => void
  readonly now?: () => number
}

/** Installs, updates and removes the download Add-ons, one job at a time. A request answers before its job runs. */
export type AddonInstaller = {
  readonly state: () => Promise<AddonInstalls>
  readonly onChange: (listener: (state: AddonInstalls) => void) => Remove
  readonly install: (id: unknown) => Promise<InstallAnswer>
  readonly update: (id: unknown) => Promise<InstallAnswer>
  readonly remove: (id: unknown) => Promise<InstallAnswer>
  /** Whether it stopped an install or an update. What was fetched stays for the next try. */
  readonly cancel: (id: unknown) => boolean
  /** Resolves once the self-checks of this start have ended. */
  readonly checked: () => Promise<void>
  /** `undefined` while it is not known what is installed. */
  readonly installedForHeartbeat: () => readonly Pick<InstalledAddon, 'id' | 'version'>[] | undefined
  /** Resolves once no job runs or waits. */
  readonly settled: () => Promise<void>
  readonly stop: () => void
}

/**
 * Only `progress` changes during a job. Each job has its own controller, so cancelling one leaves
 * the others alone.
 */
type Job = AcceptedJob & { readonly stopping: AbortController; progress: Progress }
type Progress = Omit<AddonProgress, 'label'> & { readonly label: Wording }

const ADDONS_SYSTEM = 'win32-x64'
const HEARTBEAT_VERSION_LENGTH = 60
const LIST_UNREAD =
  'Vellora could not read its list of installed Add-ons on this computer. Try again in a moment. Nothing was changed.'

export function createAddonInstaller(deps: AddonInstallerDeps): AddonInstaller {
  const { root, bases, log, python = PRIVATE_PYTHON, checks = {}, download = {}, now = Date.now } = deps
  const pieces = sharedPieces(root, python, bases)
  const registry = createInstallRegistry({ ...deps, onWritten: () => quietly(deps.onInstalledChanged) })
  const listeners = createListeners<[AddonInstalls]>()
  const quitting = new AbortController()
  // Holds a job from its acceptance to its end, whether it waits or runs. An id can therefore have
  // one job at a time.
  const jobs = new Map<string, Job>()
  // A failure stays until the next accepted request for the same id.
  const failed = new Map<string, Wording>()
  const cannotStart = new Map<string, string>()
  let limits = limitsOf(pieces, deps.system)
  let readyPieces: readonly SharedPiece['id'][] = []
  let news: (NonNullable<JobNews> & { readonly seq: number; readonly id: string }) | null = null
  let running: Job | undefined
  let isListRead = false
  // Begins at once, and stands below the variables above because it uses them.
  let looking = lookAtDisk()
  // The self-checks are the first link, so no job changes an Add-on's folder while it is being
  // checked.
  let chain = looking.then(checkInstalled)
  // Keeps the first link only; `chain` moves on with each job.
  const checked = chain

  async function lookAtDisk() {
    try {
      isListRead = await registry.load()
      await refreshShared()
      limits = { ...limits, builtIn: (await deps.builtInsLacking?.()) ?? [] }
    } catch (error) {
      // Logged and not thrown, because `state`, each request and the chain wait for this look. If
      // the list was what failed, `isListRead` stays false and the next request looks again.
      log(`Looking at the installed Add-ons failed: ${messageOf(error)}`)
    }
    publish()
  }

  /** A list that could not be read is not empty, and the next write would forget all that it names. */
  async function lookAgain() {
    if (isListRead) return
    await lookAtDisk()
    // The checks at the start had no list to go by, so they are queued once more. The job of the
    // request that led here comes after them.
    chain = chain.then(checkInstalled)
  }

  async function refreshShared() {
    // A kit whose state cannot be read counts as not ready.
    const areReady = await Promise.all(
      pieces.map(piece => kitIsReady(piece.root, piece.kit).catch(() => false)),
    )
    readyPieces = pieces.filter((_, index) => areReady[index]).map(({ id }) => id)
  }

  async function checkInstalled() {
    try {
      for (const addon of registry.records()) {
        const { id } = addon
        const check = ownValue(checks, id)
        const folder = addonFolderOf(root, addon)
        // An Add-on without a check is passed over. Quitting ends a check through the signal.
        const cause = check && (await knownCause({ id, folder, check, signal: quitting.signal, log }))
        if (cause) cannotStart.set(id, cause)
      }
    } catch (error) {
      log(`Checking the installed Add-ons failed: ${messageOf(error)}`)
    }
    publish()
  }

  /** Its texts are worded when they are read, in the language of who reads them. */
  function snapshot(): AddonInstalls {
    // Copied now, since `job.progress` is replaced while the job runs and the getters below may be
    // read later.
    const working = [...jobs].map(([id, job]) => ({
      id,
      ...job.progress,
      kind: job.kind,
      canStop: canStop(job),
    }))
    const failures = [...failed]
    // `news` may be replaced before this snapshot is read; the snapshot keeps its own.
    const told = news
    return {
      installed: registry.records(),
      get working() {
        return Object.fromEntries(
          working.map(({ id, label, fraction, kind, canStop }) => {
            const progress = { label: translated(label), fraction, ...(canStop && { canStop }) }
            return [id, kind === 'update' ? { ...progress, update: true as const } : progress] as const
          }),
        )
      },
      get failed() {
        return Object.fromEntries(failures.map(([id, wording]) => [id, translated(wording)]))
      },
      ...(cannotStart.size > 0 && { cannotStart: Object.fromEntries(cannotStart) }),
      pythonReady: readyPieces.includes('python'),
      basesReady: readyPieces.filter(isAddonBase),
      limits,
      get news() {
        return told && { ...told, title: translated(told.title), words: translated(told.words) }
      },
    }
  }

  function publish() {
    listeners.emit(snapshot())
  }

  async function listedEntry(id: string): Promise<AddonEntry | undefined> {
    try {
      return (await deps.entries()).find(entry => entry.id === id)
    } catch (error) {
      log(`The Add-ons list could not be read: ${messageOf(error)}`)
      // The request then goes on without an entry, as if the catalogue did not list the Add-on.
      return undefined
    }
  }

  async function request(id: unknown, decide: (facts: RequestFacts) => Decision): Promise<InstallAnswer> {
    if (!isAddonId(id)) return notBegun('That is not an Add-on Vellora knows.')
    // Chained, so that requests made together look one after another, and the later ones find the
    // list read.
    looking = looking.then(lookAgain)
    await looking
    if (!isListRead) return notBegun(LIST_UNREAD)
    // Removing needs no catalogue entry, so it also works when the catalogue cannot be read.
    const entry = decide === decideRemove ? undefined : await listedEntry(id)
    // Nothing is awaited from here on, so that of two presses only one is accepted.
    const decision = decide({ entry, installed: registry.find(id), isWorking: jobs.has(id), limits, bases })
    if ('refused' in decision) return notBegun(decision.refused)
    // The job named is the one that runs now, even if others wait in between: with Earshot
    // running, Blender shows "Waiting for Earshot".
    const label = running ? sentence('Waiting for {name}', { name: running.name }) : decision.label
    const job = { ...decision, stopping: new AbortController(), progress: { label, fraction: null } }
    failed.delete(id)
    jobs.set(id, job)
    publish()
    // Not awaited: the answer tells that the job was accepted, and its result comes through the
    // state.
    chain = chain.then(() => runJob(id, job))
    return { began: true }
  }

  // The jobs are compared, not just looked up by id. If Blender is cancelled while it waits and
  // then requested again, the map holds the second job, and the first link must not run in its
  // stead.
  async function runJob(id: string, job: Job) {
    // It was stopped before its turn came.
    if (jobs.get(id) !== job) return
    running = job
    // Without an outcome there is neither news nor a failure, as after a cancel.
    const outcome = await job.run({
      ...{ root, python, pieces, checks, download, registry, refreshShared, log, now },
      signal: AbortSignal.any([quitting.signal, job.stopping.signal]),
      // Read anew at each call, so a job also sees the needs of those accepted after it began. Its
      // own are among them, as it is still in the map.
      queuedNeeds: () => [...jobs.values()].map(({ needs }) => needs),
      show(label, fraction) {
        job.progress = { label, fraction }
        publish()
      },
    })
    await refreshShared()
    // The number grows with each outcome, so that two with the same words can be told apart.
    if (outcome) news = { seq: (news?.seq ?? 0) + 1, id, ...outcome }
    if (outcome?.kind === 'failed') failed.set(id, outcome.words)
    else if (outcome) cannotStart.delete(id)
    // Taken out before `publish`, so that the listeners' last snapshot of this job shows it as
    // ended.
    jobs.delete(id)
    running = undefined
    publish()
  }

  return {
    // Waits for the disk, so the first state does not show an empty list just because it was asked
    // for early.
    state: () => looking.then(snapshot),
    onChange: listener => listeners.add(state => quietly(() => listener(state))),
    install: id => request(id, decideInstall),
    update: id => request(id, decideUpdate),
    remove: id => request(id, decideRemove),
    cancel(id) {
      const job = isAddonId(id) ? jobs.get(id) : undefined
      if (!isAddonId(id) || !job || !canStop(job) || quitting.signal.aborted) return false
      job.stopping.abort()
      // A waiting job has nothing to clear up and goes at once. A running one stays in the map
      // until `runJob` has seen it end, which keeps a new request for the same id out until then.
      if (job !== running) jobs.delete(id)
      publish()
      return true
    },
    checked: () => checked,
    installedForHeartbeat: () =>
      isListRead
        ? registry
            .records()
            .map(({ id, version }) => ({ id, version: version.slice(0, HEARTBEAT_VERSION_LENGTH) }))
        : undefined,
    // The chain may grow while it is awaited. With one job running and another added meanwhile,
    // the first wait ends, `chain` is found to be a newer promise, and that one is awaited too.
    async settled() {
      for (let awaited: Promise<void> | undefined; awaited !== chain; await awaited) awaited = chain
    },
    // Ends the running job and the checks through their signals. From then on, `cancel` answers
    // false.
    stop: () => quitting.abort(),
  }
}

/**
 * A removal cannot be stopped halfway. A job that was already told to stop does not count either,
 * so a second cancel answers false.
 */
function canStop({ kind, stopping }: Job): boolean {
  return kind !== 'remove' && !stopping.signal.aborted
}

/**
 * A getter, so that the refusal too is worded in the language of the moment it is read.
 */
function notBegun(words: Wording): InstallAnswer {
  return {
    began: false,
    get words() {
      return translated(words)
    },
  }
}

function limitsOf(
  pieces: readonly SharedPiece[],
  system = `${process.platform}-${process.arch}`,
): InstallLimits {
  // `builtIn` stays empty until `lookAtDisk` has asked which built-in Add-ons cannot run here.
  return {
    otherSystem: system !== ADDONS_SYSTEM,
    unpinned: pieces.filter(({ kit }) => kitProblems(kit).length > 0).map(({ id }) => id),
    builtIn: [],
  }
}

function quietly(listener: (() => void) | undefined): void {
  try {
    listener?.()
  } catch {
    // A listener's fault must not end a job.
  }
}
