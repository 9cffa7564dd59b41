import { readFileSync } from 'node:fs'
import { fieldsOf, isRecord, parsedJson } from '@vellora/records/core/parsed.ts'
import { normalizeEmail } from '@vellora/records/people/user.ts'

/** What whoever runs the service may choose, in `settings.json` of its data folder. */
export type Settings = {
  /** Whether people may sign up without an Invitation. */
  readonly signUpOpen: boolean
  /** The confirmed address of the person who may invite people to Vellora. */
  readonly operatorEmail: string | undefined
  /** The name of the one Page that Grok and klein paint for; without it they paint for all. */
  readonly platesPage?: string | undefined
}

const DEFAULTS: Settings = { signUpOpen: true, operatorEmail: undefined }

/**
 * Reads the file at each question, so that a change counts at once. A file that cannot be read opens nothing, and the
 * terminal says so once.
 */
export function settingsIn(path: string): () => Settings {
  let toldOf: string | undefined
  return () => {
    const file = readIfThere(path)
    if (file === undefined) return DEFAULTS
    const settings = parsedJson(file)
    if (!isRecord(settings) && toldOf !== file) {
      toldOf = file
      console.error(
        `${path} is damaged: until it is put right, nobody signs up without an Invitation, and nobody counts as the person who runs this service. Without that file, everybody may sign up.`,
      )
    }
    const { signUpOpen, operatorEmail, platesPage } = fieldsOf(settings)
    return {
      signUpOpen: signUpOpen === true,
      operatorEmail: typeof operatorEmail === 'string' ? normalizeEmail(operatorEmail) : undefined,
      platesPage: typeof platesPage === 'string' ? platesPage : undefined,
    }
  }
}

function readIfThere(path: string): string | undefined {
  try {
    return readFileSync(path, 'utf8')
  } catch (error) {
    if (isRecord(error) && error.code === 'ENOENT') return undefined
    throw error
  }
}
