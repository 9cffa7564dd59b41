import { START_HIDDEN_ARG } from '../shell/login-item.ts'

/** On the command line of a start that an update made. */
export const UPDATED_ARG = '--updated'

/** The arguments of a start that opens its window, made from those of this run. */
export function relaunchArgs([, ...args]: readonly string[]): readonly string[] {
  return args.filter(argument => argument !== START_HIDDEN_ARG && argument !== UPDATED_ARG)
}
