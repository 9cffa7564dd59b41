import { createLogOutlet } from '../../programs/log-outlet.ts'

export const { use: useTranscriberLog, log: logTranscriber } = createLogOutlet()
