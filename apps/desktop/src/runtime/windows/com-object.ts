import koffi from 'koffi'

/** An object of Windows' own. Its methods are known by their place in a table, which Microsoft's headers give. */
export type ComObject = {
  /** Throws when the method fails. `types` are those of its arguments. */
  readonly call: (place: number, types: readonly string[], ...args: readonly unknown[]) => void
  /** Works with the same object by another of its interfaces. */
  readonly withInterface: <Result>(interfaceId: string, work: (object: ComObject) => Result) => Result
}

const SINGLE_THREADED = 2
const IN_PROCESS = 1
const QUERY_INTERFACE = 0
const RELEASE = 2
const POINTER_SIZE = koffi.sizeof('void *')

const ole = koffi.load('ole32.dll')
const initialize = ole.func('int32_t __stdcall CoInitializeEx(void *reserved, uint32_t kind)')
const uninitialize = ole.func('void __stdcall CoUninitialize()')
const createInstance = ole.func(
  'int32_t __stdcall CoCreateInstance(void *id, void *outer, uint32_t context, void *interfaceId, _Out_ void **made)',
)

/** Makes an object for some work, and releases it afterwards. */
export function withComObject<Result>(
  classId: string,
  interfaceId: string,
  work: (made: ComObject) => Result,
): Result {
  check(initialize(null, SINGLE_THREADED))
  try {
    const made = [0n]
    check(createInstance(guidBytes(classId), null, IN_PROCESS, guidBytes(interfaceId), made))
    return withPointer(made[0], work)
  } finally {
    uninitialize()
  }
}

/** As Windows keeps it: the first three groups as numbers, the others byte by byte. */
export function guidBytes(guid: string): Buffer {
  const bytes = Buffer.from(guid.replace(/[{}-]/g, ''), 'hex')
  bytes.subarray(0, 4).reverse()
  bytes.subarray(4, 6).reverse()
  bytes.subarray(6, 8).reverse()
  return bytes
}

export function guidText(bytes: Buffer): string {
  const hex = guidBytes(bytes.toString('hex')).toString('hex').toUpperCase()
  return `{${hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')}}`
}

function withPointer<Result>(pointer: bigint | undefined, work: (object: ComObject) => Result): Result {
  function call(place: number, types: readonly string[] = [], args: readonly unknown[] = []): number {
    const table: bigint = koffi.decode(pointer, 'void *')
    const method: bigint = koffi.decode(table, place * POINTER_SIZE, 'void *')
    return koffi.call(method, koffi.proto('__stdcall', 'int32_t', ['void *', ...types]), pointer, ...args)
  }
  try {
    return work({
      call: (place, types, ...args) => check(call(place, types, args)),
      withInterface(interfaceId, work) {
        const found = [0n]
        check(call(QUERY_INTERFACE, ['void *', '_Out_ void **'], [guidBytes(interfaceId), found]))
        return withPointer(found[0], work)
      },
    })
  } finally {
    call(RELEASE)
  }
}

function check(result: number): void {
  if (result < 0) throw new Error(`Windows answered 0x${(result >>> 0).toString(16)}`)
}
