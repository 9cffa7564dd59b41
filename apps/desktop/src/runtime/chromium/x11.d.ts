/** The part of the package that the runtime uses; it brings no types of its own. */
declare module 'x11' {
  // The value can be used only when the error is null.
  type Answer<Value> = (error: Error | null, value: Value) => void
  export type TestInput = {
    readonly KeyPress: number
    readonly KeyRelease: number
    FakeInput: (kind: number, key: number, time: number, window: number, x: number, y: number) => void
  }
  export type Client = {
    /**
     * Holds the atoms that X11 predefines, such as WM_CLASS; the number of another name has to be
     * asked for with InternAtom.
     */
    readonly atoms: Readonly<Record<string, number>>
    /**
     * With onlyIfThere false, the server creates a name that it does not know yet.
     */
    InternAtom: (onlyIfThere: boolean, name: string, answer: Answer<number>) => void
    /**
     * The offset and length count units of four bytes, so a length of 4096 reads 16384 bytes at
     * most.
     */
    GetProperty: (
      remove: number,
      window: number,
      name: number,
      type: number,
      offset: number,
      length: number,
      answer: Answer<{ readonly data: Buffer }>,
    ) => void
    /**
     * The bits give the size of one item: 8, 16 or 32. A window id takes 32.
     */
    ChangeProperty: (
      mode: number,
      window: number,
      name: number,
      type: number,
      bits: number,
      data: readonly number[],
    ) => void
    GetImage: (
      format: number,
      drawable: number,
      x: number,
      y: number,
      width: number,
      height: number,
      planes: number,
      answer: Answer<{ readonly data: Buffer }>,
    ) => void
    require: (extension: 'xtest', answer: Answer<TestInput>) => void
    MapWindow: (window: number) => void
    UnmapWindow: (window: number) => void
    /**
     * An X11 event is 32 bytes long, whatever its kind.
     */
    SendEvent: (window: number, propagate: boolean, mask: number, event: Buffer) => void
    /** Closes once all that was asked has been done. */
    close: (answer: (error?: Error) => void) => void
    on: (event: 'error', listener: (error: Error) => void) => void
  }
  export type Display = { readonly client: Client; readonly screen: readonly [{ readonly root: number }] }
  export function createClient(answer: Answer<Display>): Client
}
