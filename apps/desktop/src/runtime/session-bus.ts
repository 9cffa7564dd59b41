import type { EventEmitter } from 'node:events'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { interface as dbus, Message, type MessageBus, MessageType, sessionBus } from '@jellybrick/dbus-next'
import { createListeners, type Remove } from '../base/listeners.ts'

/** An object of another program, and the interface of it that is meant. */
export type BusObject = { readonly name: string; readonly path: string; readonly interface: string }
export type ServedMembers = {
  /** Signature and value. */
  readonly properties: Readonly<Record<string, readonly [string, () => unknown]>>
  /** Signatures of what goes in and out, and the work. Several things out are a list. */
  readonly methods: Readonly<
    Record<string, readonly [string, string, (...args: readonly never[]) => unknown]>
  >
}

/** The bus over which the programs of a Linux desktop talk. */
export type SessionBus = {
  readonly call: (
    to: BusObject,
    member: string,
    signature?: string,
    body?: readonly unknown[],
  ) => Promise<readonly unknown[]>
  readonly onSignal: (from: BusObject, listener: (member: string, body: readonly unknown[]) => void) => Remove
  /** Calls the listener, at once and at each change, with whether a program answers to the name. */
  readonly followName: (name: string, listener: (isThere: boolean) => void) => Remove
  /** Returns a function that releases the name. */
  readonly takeName: (name: string) => Promise<Remove>
  readonly serve: (path: string, interfaceName: string, members: ServedMembers) => Remove
  readonly signal: (
    path: string,
    interfaceName: string,
    member: string,
    signature: string,
    body: readonly unknown[],
  ) => void
  readonly close: () => void
}

/** The bus daemon itself. */
export const BUS_DAEMON: BusObject = {
  name: 'org.freedesktop.DBus',
  path: '/org/freedesktop/DBus',
  interface: 'org.freedesktop.DBus',
}

/** `undefined` where no session bus runs. */
export function openSessionBus(busAddress = sessionBusAddress()): SessionBus | undefined {
  if (!busAddress) return undefined
  try {
    return overBus(sessionBus({ busAddress }))
  } catch {
    return undefined
  }
}

function sessionBusAddress(): string | undefined {
  const usual = join(process.env.XDG_RUNTIME_DIR || '/nowhere', 'bus')
  return process.env.DBUS_SESSION_BUS_ADDRESS || (existsSync(usual) ? `unix:path=${usual}` : undefined)
}

function overBus(bus: MessageBus): SessionBus {
  const signals = createListeners<[Message]>()
  // A lost connection answers no call that is under way.
  const lost = Promise.withResolvers<never>()
  lost.promise.catch(() => {})
  // The library emits this event and leaves it out of its types.
  const events: EventEmitter = bus
  events.on('error', lost.reject)
  bus.on('message', message => {
    // Later, so that whoever waits for the answer to a call gets it before the signals that follow it.
    if (message.type === MessageType.SIGNAL) setImmediate(signals.emit, message)
  })

  async function call(to: BusObject, member: string, signature = '', body: readonly unknown[] = []) {
    const { name: destination, path, interface: interfaceName } = to
    const question = new Message({
      destination,
      path,
      interface: interfaceName,
      member,
      signature,
      body: [...body],
    })
    const answer = await Promise.race([bus.call(question), lost.promise])
    return answer?.body ?? []
  }

  function onSignal(from: BusObject, listener: (member: string, body: readonly unknown[]) => void) {
    const rule = `type='signal',sender='${from.name}',path='${from.path}',interface='${from.interface}'`
    call(BUS_DAEMON, 'AddMatch', 's', [rule]).catch(() => {})
    return signals.add(({ path, interface: interfaceName, member, body }) => {
      if (path === from.path && interfaceName === from.interface) listener(member, body)
    })
  }

  return {
    call,
    onSignal,
    followName(name, listener) {
      const remove = onSignal(BUS_DAEMON, (member, [changed, , owner]) => {
        if (member === 'NameOwnerChanged' && changed === name) listener(owner !== '')
      })
      call(BUS_DAEMON, 'NameHasOwner', 's', [name]).then(
        ([isThere]) => listener(isThere === true),
        () => {},
      )
      return remove
    },
    async takeName(name) {
      await Promise.race([bus.requestName(name, 0), lost.promise])
      return () => bus.releaseName(name).catch(() => {})
    },
    serve(path, interfaceName, members) {
      const served = servedInterface(interfaceName, members)
      bus.export(path, served)
      return () => bus.unexport(path, served)
    },
    signal(path, interfaceName, member, signature, body) {
      bus.send(Message.newSignal(path, interfaceName, member, signature, [...body]))
    },
    close: () => bus.disconnect(),
  }
}

/** The library wants a class for each interface. */
function servedInterface(
  name: string,
  { properties, methods }: ServedMembers,
): InstanceType<typeof dbus.Interface> {
  const Served = class extends dbus.Interface {}
  for (const [member, [, out, work]] of Object.entries(methods)) {
    const answer = (...args: readonly never[]) => (out === '' ? void work(...args) : work(...args))
    Object.assign(Served.prototype, { [member]: answer })
  }
  Served.configureMembers({
    properties: mapped(properties, ([signature]) => ({ signature, access: 'read' })),
    methods: mapped(methods, ([inSignature, outSignature]) => ({ inSignature, outSignature })),
  })
  const served = new Served(name)
  // The library's constructor hides what `configureMembers` put on the prototype behind empty fields.
  for (const field of ['$properties', '$methods', '$signals']) Reflect.deleteProperty(served, field)
  return Object.defineProperties(
    served,
    mapped(properties, ([, read]) => ({ get: read })),
  )
}

function mapped<From, To>(
  record: Readonly<Record<string, From>>,
  change: (value: From) => To,
): Record<string, To> {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, change(value)]))
}
