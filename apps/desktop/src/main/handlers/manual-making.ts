/*
 * Connects the window to the keeper that runs the making of a Post by hand. Arguments arrive as
 * unknown values, so each one that is used is checked or narrowed here before the keeper is
 * called, and a bad one is answered with a refusal in words. State flows the other way: the
 * keeper's changes are pushed to every window, and its files are served from a media host.
 * Uploading takes two calls in order, choosing a video and then uploading it, joined by a path
 * held between them.
 */
import { areStrings, isNotNegative, isOneOf, isRecord, isString } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { UPLOADABLE_VIDEO_EXTENSIONS } from '@vellora/records/footage/uploaded/uploaded-video.ts'
import type { ManualEdits, ManualResult } from '@vellora/records/making/manual/manual-making-state.ts'
import { AGENT_CAPTION_PLATFORMS, readAgentCaptions } from '@vellora/records/posts/captions/agent-captions.ts'
import { MANUAL_MEDIA_HOST } from '@vellora/records/window/manual-media.ts'
import type { ManualMakingKeeper } from '../../manual-making/manual-making-keeper.ts'
import { DONE, refused } from '../../manual-making/open-post.ts'
import { MANUAL_MAKING_CHANNELS, type TypedChoice } from '../../manual-making/window-calls.ts'
import type { DesktopRuntime } from '../../runtime/runtime.ts'
import { manualMediaHandler } from '../media/local-media.ts'
import type { MediaScheme } from '../media/media-scheme.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'
import { DIALOG_WORDS, said } from '../window-calls/window-words.ts'

export function serveManualMaking(
  link: WindowLink,
  { dialogs, windows }: Pick<DesktopRuntime, 'dialogs' | 'windows'>,
  media: MediaScheme,
  keeper: ManualMakingKeeper,
): void {
  // Dismissing the dialog without a file leaves `source` undefined, which `chooseVideo` reports as
  // nothing chosen rather than as a failure.
  async function askForVideo() {
    const [source] = await dialogs.chooseToOpen({
      parent: windows.focused(),
      title: said(DIALOG_WORDS.finishedVideo),
      kinds: [{ name: said(DIALOG_WORDS.video), extensions: UPLOADABLE_VIDEO_EXTENSIONS }],
      choose: 'file',
    })
    return source
  }
  link.handleWindowCalls(manualMakingHandlers(keeper, askForVideo))
  keeper.onChange(state => link.tellEveryWindow(MANUAL_MAKING_CHANNELS.changed, state))
  media.serveMediaHost(
    MANUAL_MEDIA_HOST,
    manualMediaHandler(keeper.mediaFile, keeper.stepPictureFile, keeper.stepPlayedFile),
  )
}

/**
 * The type leaves out the keeper's members that no handler here uses, so a test can pass a small
 * plain object. The dialog comes in as a function for the same reason.
 */
export function manualMakingHandlers(
  keeper: Omit<
    ManualMakingKeeper,
    | 'onChange'
    | 'hold'
    | 'held'
    | 'whenIdle'
    | 'whenIdleOrQueued'
    | 'mediaFile'
    | 'stepPictureFile'
    | 'stepPlayedFile'
  >,
  askForVideo: () => Promise<string | undefined>,
): WindowHandlers {
  /** Stays in the main process, so that the window can never name a file to take in. */
  let chosen: string | undefined

  return handlersOf(MANUAL_MAKING_CHANNELS, {
    state: keeper.state,
    held: keeper.heldForWindow,
    // Answers `DONE` itself once the keeper has opened the Post. Only a literal true counts as
    // `pickUp`; anything else opens without it.
    async open(pageId, postId, pickUp) {
      if (!isRecordId(pageId) || !isRecordId(postId)) return refused("That is not a Post of Vellora's.")
      await keeper.open(pageId, postId, pickUp === true)
      return DONE
    },
    // The arrow drops whatever arguments the window sent, so none of them reaches the keeper.
    close: () => keeper.close(),
    looksGood: ofStep(keeper.looksGood),
    edit: ofStep((stepId, edits) =>
      areEdits(edits) ? keeper.edit(stepId, edits) : refused('That is not text.'),
    ),
    change: ofStep((stepId, note) =>
      isString(note) ? keeper.change(stepId, note) : refused('Write what should change.'),
    ),
    tryAgain: () => keeper.tryAgain(),
    stop: keeper.stop,
    pick: typed => (isChoice(typed) ? keeper.pick(typed) : refused('That is not a Model or effort.')),
    makePaid: ofStep((stepId, amount) =>
      isNotNegative(amount) ? keeper.makePaid(stepId, amount) : refused('That is not a price.'),
    ),
    runChecks: ofStep(keeper.runChecks),
    // The window must send back what it saw as a string; until it has one, the answer asks for a
    // moment's patience.
    finish: saw => (isString(saw) ? keeper.finish(saw) : refused("Reading the Post's Channels, one moment.")),
    recheck: () => keeper.recheck(),
    labelAiMade: on => keeper.labelAiMade(on === true),
    async chooseVideo() {
      // Forgotten before anything else, so a refused, dismissed or failed dialog cannot leave an
      // earlier video ready to upload.
      chosen = undefined
      const may = keeper.canUpload()
      if (!may.ok) return may
      try {
        chosen = await askForVideo()
        // Tells the window only whether a file was chosen, not its path.
        return { ok: true, chosen: chosen !== undefined }
      } catch {
        return refused('Vellora could not open the window to choose a video. Try again.')
      }
    },
    uploadVideo() {
      // Taken and cleared with no await in between, so two quick presses cannot both upload the
      // same video. After a failed upload, a video has to be chosen again.
      const source = chosen
      chosen = undefined
      return source === undefined ? refused('Choose a video first.') : keeper.uploadVideo(source)
    },
    makeStepsInstead: () => keeper.makeStepsInstead(),
  })
}

/**
 * Wraps a keeper action so that the step id is known to be a string. The second value is passed on
 * unchecked, and actions that use it check it in their own callback.
 */
function ofStep(press: (stepId: string, value: unknown) => ManualResult | Promise<ManualResult>) {
  return (stepId: unknown, value: unknown) =>
    isString(stepId) ? press(stepId, value) : refused('That is not a step of this Post.')
}

/**
 * Each value has to be text, a list of texts or captions by platform. One bad value refuses the
 * whole edit, and an empty record passes because there is nothing to fail.
 */
function areEdits(edits: unknown): edits is ManualEdits {
  return (
    isRecord(edits) &&
    Object.values(edits).every(value => isString(value) || areStrings(value) || areCaptions(value))
  )
}

function areCaptions(value: unknown): boolean {
  // Unknown platform names are refused first; `readAgentCaptions` then judges the contents only
  // when every key is known.
  const arePlatforms =
    isRecord(value) && Object.keys(value).every(key => isOneOf(AGENT_CAPTION_PLATFORMS, key))
  return arePlatforms && readAgentCaptions(value).ok
}

/**
 * Either field may be left out, so an empty record passes, while `{ model: 1 }` fails because 1 is
 * neither missing nor text.
 */
function isChoice(typed: unknown): typed is TypedChoice {
  return isRecord(typed) && [typed.model, typed.effort].every(value => value === undefined || isString(value))
}
