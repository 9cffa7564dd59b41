import { WordedError } from './worded-error.ts'

/** A step of a Post failed, and trying it again cannot mend it. It says why in whole sentences for a person. */
export class PermanentStepFailure extends WordedError {}
