/*
 * Finds out by a trial run whether the graphics card can run the upscaler, and keeps the answer in
 * a variable and, when one is set, a JSON file. `vulkanWorks` takes the first answer there is: the
 * variable, the file, then a small picture scaled in a scratch folder. `useVulkanAnswerFile` has
 * to come before the first question for the file to count. `orElseTheFreeWay` turns a yes into a
 * no when the card fails in real work.
 */
import { stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { messageOf } from '../base/error-message.ts'
import { jsonFile } from '../files/json-file.ts'
import { inScratchFolder } from '../files/work-folders.ts'
import {
  GraphicsCardNotAvailable,
  installerTool,
  logInstallerTool,
  runInstallerTool,
} from './installer-tools.ts'
import { ProgramTimedOut } from './program-failures.ts'
import { realesrganArguments } from './realesrgan.ts'
import { endedWith, lastWords } from './run-program.ts'

/** A PNG of 16 by 16 pixels. */
const CHECK_PICTURE =
  'iVBORw0KGgoAAAANSUhEUgAAABAAAAAQCAIAAACQkWg2AAAACXBIWXMAAAABAAAAAQBPJcTWAAAAHElEQVR4nGNkYGgQYGAgHrGACFLAqIZRDUNHAwAeCgKet2iFOwAAAABJRU5ErkJggg=='
const VULKAN_CHECK_TIMEOUT_MS = 60_000
const UPSCALER = 'realesrgan'

let answerFile: string | undefined
let answer: boolean | undefined

export function useVulkanAnswerFile(file: string | undefined): void {
  answerFile = file
  // Forgetting the old answer makes the next question read the new file.
  answer = undefined
}

/** Whether the graphics card runs the installer's tools. It is tried once for each version of the upscaler. */
export async function vulkanWorks(
  signal: AbortSignal,
  timeoutMs = VULKAN_CHECK_TIMEOUT_MS,
): Promise<boolean> {
  // Only `undefined` leads to the file, so a known no is kept like a yes and does not start
  // another check.
  answer ??= await storedAnswer()
  if (answer !== undefined) return answer
  const works = await askUpscaler(signal, timeoutMs)
  // A busy computer or an old driver may have been slow this once, so the next making process asks again.
  if (works === 'too-slow') answer = false
  else if (works !== undefined) await rememberVulkan(works)
  // A check that said nothing counts as no for this call, but `answer` stays unset, so the next
  // call tries again.
  return works === true
}

export async function rememberVulkan(works: boolean): Promise<void> {
  // The variable is set before the file is written, so the answer holds in this process even when
  // the write fails, which is only logged.
  answer = works
  if (answerFile === undefined) return
  await jsonFile(answerFile)
    .write({ vulkan: works, checkedWith: installerTool(UPSCALER).version })
    .catch(error => logInstallerTool(`The Vulkan answer could not be kept: ${messageOf(error)}`))
}

export async function pickSlowMotionTool(signal: AbortSignal): Promise<'rife' | 'ffmpeg'> {
  return (await vulkanWorks(signal)) ? 'rife' : 'ffmpeg'
}

export async function orElseTheFreeWay<Made>(
  withTheCard: () => Promise<Made>,
  theFreeWay: () => Promise<Made>,
): Promise<Made> {
  try {
    return await withTheCard()
  } catch (error) {
    // Any other failure, a stop included, goes on to the caller, as making the step another way
    // would hide it.
    if (!(error instanceof GraphicsCardNotAvailable)) throw error
    logInstallerTool(
      "The graphics card said it would not start although the Vulkan check had said it works, so this computer's answer is now no and the step is made the free way.",
    )
    // This comes before the free way, so that later steps skip the card even if the free way fails
    // too. The no also replaces the yes in the file.
    await rememberVulkan(false)
    return theFreeWay()
  }
}

async function storedAnswer(): Promise<boolean | undefined> {
  if (answerFile === undefined) return undefined
  const stored = await jsonFile(answerFile)
    .read()
    .catch(error => logInstallerTool(`The Vulkan answer could not be read: ${messageOf(error)}`))
  const { vulkan, checkedWith } = fieldsOf(stored)
  // A stored answer counts only for the very version that gave it, so another version of the
  // upscaler leads to a new check.
  return typeof vulkan === 'boolean' && checkedWith === installerTool(UPSCALER).version ? vulkan : undefined
}

/** Returns `undefined` when the run says nothing about the card. */
async function askUpscaler(
  signal: AbortSignal,
  timeoutMs: number,
): Promise<boolean | 'too-slow' | undefined> {
  try {
    return await inScratchFolder('vellora-vulkan-', folder => upscalesIn(folder, signal, timeoutMs))
  } catch (error) {
    // A stop is looked at first, since otherwise it would be logged as a check that said nothing
    // and the caller would carry on.
    if (signal.aborted) throw error
    if (error instanceof ProgramTimedOut) {
      logInstallerTool(
        `The Vulkan check: the Real-ESRGAN program had not finished on a 16 by 16 picture after ${Math.round(timeoutMs / 1000)} seconds, so the graphics card is left out until it is asked again.`,
      )
      return 'too-slow'
    }
    logInstallerTool(
      `The Vulkan check could not ask the Real-ESRGAN program, so it says nothing of the graphics card: ${messageOf(error)}`,
    )
    return undefined
  }
}

/**
 * Gives an answer for every way the program ends by itself; a failure thrown on the way is sorted
 * by `askUpscaler`.
 */
async function upscalesIn(folder: string, signal: AbortSignal, timeoutMs: number): Promise<boolean> {
  const input = join(folder, 'check.png')
  const output = join(folder, 'checked.png')
  await writeFile(input, CHECK_PICTURE, 'base64')
  const args = realesrganArguments(input, output, 'animevideov3', 2)
  const run = await runInstallerTool(UPSCALER, args, { signal, timeoutMs })
  const written = await stat(output).catch(() => undefined)
  // Exit code 0 alone is not enough: code 0 with a missing or empty output file still makes the
  // answer no.
  const hasPicture = written?.isFile() === true && written.size > 0
  const works = run.code === 0 && hasPicture
  logInstallerTool(
    works
      ? 'The Vulkan check: the Real-ESRGAN program made the picture, so the graphics card works.'
      : `The Vulkan check: the Real-ESRGAN program ended with ${endedWith(run.code, run.signal)} and wrote ${hasPicture ? 'the' : 'no'} picture, so the graphics card does not work for it: ${lastWords(run.stderr)}`,
  )
  return works
}
