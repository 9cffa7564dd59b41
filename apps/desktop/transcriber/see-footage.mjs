import { runFootageSeer } from '../src/runner/pictures/see-footage.ts'

await runFootageSeer(process.argv.slice(2))
