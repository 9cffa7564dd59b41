import { bootstrap } from './setup/bootstrap.mjs'

bootstrap({ forTests: !process.argv.includes('--no-tests') })
