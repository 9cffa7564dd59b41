import { join } from 'node:path'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { WordedError } from '../base/worded-error.ts'
import { isFile } from '../files/is-file.ts'
import { INSTALLER_TOOLS, type InstallerTool } from './installer-tool-pins.ts'
import { keptVariables, SYSTEM_VARIABLES } from './kept-variables.ts'
import { createLogOutlet } from './log-outlet.ts'
import { ProgramCouldNotStart } from './program-failures.ts'
import { endedWith, lastWords, type ProgramRun, type ProgramRunOptions } from './run-program.ts'
import { runUnlessStopped } from './run-to-end.ts'

/** The graphics card would not start for a tool that needs it. */
export class GraphicsCardNotAvailable extends PermanentStepFailure {}

export const { use: useInstallerToolsLog, log: logInstallerTool } = createLogOutlet()

let toolsFolder: string | undefined

export function useInstallerToolsFolder(folder: string | undefined): void {
  toolsFolder = folder
}

export function installerTool(id: string): InstallerTool {
  const tool = INSTALLER_TOOLS.find(each => each.id === id)
  if (!tool) throw new WordedError(sentence('There is no installer tool called {id}.', { id }))
  return tool
}

/** Runs a tool in its own folder, where it finds its models. The caller judges its exit code. */
export async function runInstallerTool(
  id: string,
  args: readonly string[],
  options: ProgramRunOptions,
): Promise<ProgramRun> {
  const tool = installerTool(id)
  const { program, folder } = installerProgram(tool)
  const what = `Vellora's built-in ${tool.name}`
  const env = keptVariables(process.env, name => SYSTEM_VARIABLES.includes(name))
  try {
    return await runUnlessStopped(what, program, args, { cwd: folder, env, ...options })
  } catch (cause) {
    if (!(cause instanceof ProgramCouldNotStart)) throw cause
    logInstallerTool(cause.message)
    throw new WordedError(
      sentence(
        "Vellora's built-in {name} could not be started on this computer: a security program may be blocking it. Make this step again; if it keeps failing, installing Vellora again puts its files back.",
        { name: asSentence(tool.name) },
      ),
      { cause },
    )
  }
}

/** Logs a run that ended badly, and returns the error to throw for it. */
export function toolFailure(id: string, doing: string, { code, signal, stderr }: ProgramRun): Error {
  const { name } = installerTool(id)
  logInstallerTool(`${doing}: the ${name} ended with ${endedWith(code, signal)}: ${lastWords(stderr)}`)
  if (/invalid gpu device/i.test(stderr)) {
    return new GraphicsCardNotAvailable(
      sentence(
        "Vellora's built-in {name} needs this computer's graphics card, and the card would not start for it. Updating the graphics card's driver (Intel, AMD and NVIDIA each offer one) usually fixes this.",
        { name: asSentence(name) },
      ),
    )
  }
  return new WordedError(
    sentence(
      "Vellora's built-in {name} stopped before it had finished. Making this step again usually fixes it.",
      { name: asSentence(name) },
    ),
  )
}

function installerProgram(tool: InstallerTool): { readonly program: string; readonly folder: string } {
  if (toolsFolder === undefined) {
    logInstallerTool(
      `The ${tool.name} (${tool.folder}) was asked for, and this process was not told where the installer's programs are.`,
    )
    throw missingTool(tool)
  }
  const folder = join(toolsFolder, tool.folder)
  const missing = tool.files.map(({ path }) => path).filter(path => !isFile(join(folder, path)))
  if (missing.length > 0) {
    logInstallerTool(`The ${tool.name} is missing ${missing.join(', ')} in ${folder}.`)
    throw missingTool(tool)
  }
  return { program: join(folder, tool.program), folder }
}

function missingTool({ name }: InstallerTool): PermanentStepFailure {
  return new PermanentStepFailure(
    sentence(
      "Vellora's built-in {name} is missing from this computer, so this step cannot be made. Installing Vellora again puts it back.",
      { name: asSentence(name) },
    ),
  )
}
