/*
 * Runs the setup, with what tests need unless `--no-tests` is given.
 */
import { bootstrap } from './setup/bootstrap.mjs'

await bootstrap({ forTests: !process.argv.includes('--no-tests') })
