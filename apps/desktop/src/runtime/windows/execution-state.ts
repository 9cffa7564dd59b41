import koffi from 'koffi'

const CONTINUOUS = 0x80000000
const SYSTEM_REQUIRED = 0x00000001

const setState = koffi.load('kernel32.dll').func('uint32_t __stdcall SetThreadExecutionState(uint32_t flags)')

/** Holds until it is called again, or this process ends. The screen may still go dark. */
export function keepSystemAwake(isWanted: boolean): void {
  const before: number = setState(isWanted ? CONTINUOUS + SYSTEM_REQUIRED : CONTINUOUS)
  if (before === 0) throw new Error('Windows refused.')
}
