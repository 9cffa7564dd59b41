/*
 * Reads, writes and removes values under the current user's root through advapi32, as raw bytes.
 * The three methods differ on failure: `read` gives undefined, `write` throws, and `remove` says
 * nothing.
 */
import koffi from 'koffi'
import type { Registry } from '../registry-login.ts'

/** HKEY_CURRENT_USER, a number in the place of a handle. */
const CURRENT_USER = -0x7fffffff
const TYPES = { text: 1, bytes: 3 } as const
const ANY_TYPE = 0xffff
const LONGEST_VALUE = 65_536

const advapi = koffi.load('advapi32.dll')
const getValue = advapi.func(
  'int32_t __stdcall RegGetValueW(intptr_t root, str16 key, str16 name, uint32_t flags, void *type, void *data, _Inout_ uint32_t *size)',
)
const setValue = advapi.func(
  'int32_t __stdcall RegSetKeyValueW(intptr_t root, str16 key, str16 name, uint32_t type, void *data, uint32_t size)',
)
const deleteValue = advapi.func('int32_t __stdcall RegDeleteKeyValueW(intptr_t root, str16 key, str16 name)')

/** The person's own part of the registry. */
export const personalRegistry: Registry = {
  read(key, name) {
    const data = Buffer.alloc(LONGEST_VALUE)
    // Goes in as the room in the buffer and comes back as the bytes used, which is where the
    // result is cut. A value longer than 65,536 bytes is an error, and so reads as undefined like
    // a missing one.
    const size = [data.length]
    const error: number = getValue(CURRENT_USER, key, name, ANY_TYPE, null, data, size)
    return error === 0 ? data.subarray(0, size[0]) : undefined
  },
  write(key, name, type, data) {
    const error: number = setValue(CURRENT_USER, key, name, TYPES[type], data, data.length)
    if (error !== 0) throw new Error(`Windows did not write ${key}\\${name} (${error}).`)
  },
  remove(key, name) {
    // The answer is ignored, so removing a value that is not there does not throw.
    deleteValue(CURRENT_USER, key, name)
  },
}
