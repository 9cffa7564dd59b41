/** A step's failure that trying again cannot mend. Its message is a whole sentence for the Member. */
export class PermanentStepFailure extends Error {
  override name = 'PermanentStepFailure'
}
