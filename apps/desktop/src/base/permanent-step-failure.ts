/** A step of a Post failed, and trying it again cannot mend it. The message is a whole sentence for a person. */
export class PermanentStepFailure extends Error {}
