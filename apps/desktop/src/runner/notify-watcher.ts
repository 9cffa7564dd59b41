/** Calls a listener that only follows the run, and waits for it. Its failure is ignored. */
export async function notifyWatcher<Payload>(
  listener: ((payload: Payload) => unknown) | undefined,
  payload: Payload,
): Promise<void> {
  try {
    await listener?.(payload)
  } catch {
    // A listener cannot stop the run.
  }
}
