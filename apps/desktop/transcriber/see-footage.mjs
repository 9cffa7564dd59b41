/*
 * Runs the footage seer with the command line's arguments, without Node's and the script's own
 * paths.
 */
import { runFootageSeer } from '../src/steps/pictures/see-footage.ts'

await runFootageSeer(process.argv.slice(2))
