/** What some tests need and Windows lacks: `test.skipIf(NO_SIGNALS)(...)`. */
import { cp, symlink } from 'node:fs/promises'

const isWindows = process.platform === 'win32'

/** A text file is no program there, so a test cannot write a small one in the place of a real one. */
export const NO_SHELL_SCRIPTS = isWindows

/** The Add-on tests use the Python of Debian, with NumPy. */
export const NO_PYTHON = isWindows

/** eSpeak NG comes out of an installer there, as a kit. */
export const NO_SYSTEM_ESPEAK = isWindows

/** The renderer leaves emoji to the system's own font there. */
export const NO_EMOJI_OF_OURS = isWindows

/** The FFmpeg that script/on-windows builds reads these, but cannot write them. */
export const UNWRITTEN_FORMATS = isWindows ? ['webm', 'opus', 'webp', 'avif'] : []

/** A process can only be killed, neither asked to end nor stopped for a while. */
export const NO_SIGNALS = isWindows

/** There is no `ps` to show the arguments and the environment of running programs. */
export const NO_PROCESS_LIST = isWindows

/** Explorer itself shows a folder, and may hold the test's own until it is closed. */
export const NO_FOLDER_STAND_IN = isWindows

/** Vellora starts anew as another process, which its test could not end. */
export const NO_RESTART_IN_PLACE = isWindows

/** Whose a file is does not show in its mode. */
export const NO_FILE_MODES = isWindows

/** Each account has a temporary folder of its own. */
export const NO_SHARED_TEMPORARY_FOLDER = isWindows

/** Only an administrator may make links. */
export const NO_LINKS = isWindows

/** Without what no name has there. */
export function possibleName(name: string): string {
  return isWindows ? name.replaceAll(/["\\:]/g, '') : name
}

/** Has a folder at a second place too. */
export async function putFolderAt(path: string, folder: string): Promise<void> {
  if (NO_LINKS) await cp(folder, path, { recursive: true })
  else await symlink(folder, path)
}

/** Vellora ran on Windows only after its lock had changed. */
export const NO_FORMER_LOCK = isWindows
