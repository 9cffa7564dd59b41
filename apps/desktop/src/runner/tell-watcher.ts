/** Calls somebody who only watches, and waits for them. Their failures are their own. */
export async function tellWatcher<Told>(
  listener: ((told: Told) => unknown) | undefined,
  told: Told,
): Promise<void> {
  try {
    await listener?.(told)
  } catch {
    // The run goes on.
  }
}
