import { createLogOutlet } from '../../programs/log-outlet.ts'

/** No React hook: `useTranscriberLog` sets where this process writes the transcriber's lines. */
export const { use: useTranscriberLog, log: logTranscriber } = createLogOutlet()
