/*
 * Reads and writes the two ids a shortcut keeps in its property store: the application's id as
 * text and the toast activator as a GUID. A property is addressed by a key of a GUID and a number,
 * and its value travels in a PROPVARIANT whose `kind` says what `content` points to. Writes take
 * effect on the link only with the commit at the end.
 */
import koffi from 'koffi'
import type { Shortcut } from '../runtime.ts'
import { type ComObject, guidBytes, guidText } from './com-object.ts'

type Ids = Pick<Shortcut, 'applicationId' | 'toastActivator'>

export const I_PROPERTY_STORE = '{886D8EEB-8CF2-4446-8D02-CDBA1DBDCF99}'
const STORE = { get: 5, set: 6, commit: 7 }

const APPLICATION_PROPERTIES = '{9F4C2855-9F79-4B39-A8D0-E1D42DE1D5F3}'
const PROPERTIES = { applicationId: 5, toastActivator: 26 }
const TEXT_VALUE = 31
const GUID_VALUE = 72
// Registered under its name, which the signatures below use, so it must come before them.
koffi.struct('PROPVARIANT', {
  kind: 'uint16_t',
  reserved: koffi.array('uint16_t', 3),
  content: 'void *',
  rest: 'void *',
})

const GUID_LENGTH = 16

const clearValue = koffi
  .load('ole32.dll')
  .func('int32_t __stdcall PropVariantClear(_Inout_ PROPVARIANT *value)')
/** One that is missing or can't be read is empty. */
export function readIds(store: ComObject): Ids {
  return {
    applicationId: readProperty(store, PROPERTIES.applicationId, TEXT_VALUE, content =>
      koffi.decode.string16(content),
    ),
    toastActivator: readProperty(store, PROPERTIES.toastActivator, GUID_VALUE, content =>
      guidText(Buffer.from(koffi.view(content, GUID_LENGTH).slice(0))),
    ),
  }
}

/** Leaves as it is what is not given. */
export function writeIds(store: ComObject, { applicationId, toastActivator }: Partial<Ids>): void {
  if (applicationId !== undefined) {
    // Windows reads the text up to a zero, so one is added.
    setProperty(store, PROPERTIES.applicationId, TEXT_VALUE, Buffer.from(`${applicationId}\0`, 'utf16le'))
  }
  if (toastActivator !== undefined) {
    setProperty(store, PROPERTIES.toastActivator, GUID_VALUE, guidBytes(toastActivator))
  }
  // Commits to the link in memory; the caller still has to save the file.
  store.call(STORE.commit, [])
}

function readProperty(
  store: ComObject,
  number: number,
  kind: number,
  read: (content: bigint) => string,
): string {
  const value: { kind?: number; content?: bigint } = {}
  try {
    store.call(STORE.get, ['void *', '_Out_ PROPVARIANT *'], propertyKey(number), value)
  } catch {
    return ''
  }
  // A missing property comes back with another kind, and one of an unexpected kind must not be
  // decoded as this one: both give an empty string.
  const text = value.kind === kind && value.content ? read(value.content) : ''
  // Frees what the store allocated for the value, so `read` has to copy the content first, as both
  // readers do.
  clearValue(value)
  return text
}

function setProperty(store: ComObject, number: number, kind: number, content: Buffer): void {
  // `content` points into a buffer of this process, so `clearValue` must not be used on it.
  const value = { kind, reserved: [0, 0, 0], content, rest: null }
  store.call(STORE.set, ['void *', 'PROPVARIANT *'], propertyKey(number), value)
}

function propertyKey(number: number): Buffer {
  // Twenty bytes: the GUID, then the number as 32 bits with the lowest byte first, so 26 is 1a 00
  // 00 00. Only numbers below 256 fit this way.
  return Buffer.concat([guidBytes(APPLICATION_PROPERTIES), Buffer.from([number, 0, 0, 0])])
}
