/*
 * Plays both sides of a tray over a private bus: one connection serves the icon and its menu,
 * another stands in for the desktop that registers and presses it. The tests run on Linux only and
 * share the bus, which is started before them and stopped after them. The icon is made before a
 * watcher exists, so its registration has to come from following the watcher's name.
 */
import { Variant } from '@jellybrick/dbus-next'
import { afterAll, test as anyTest, beforeAll, expect, vi } from 'vitest'
import { type PrivateBus, startPrivateBus } from './fixtures/private-bus.ts'
import { openSessionBus } from './session-bus.ts'
import { makeBusTray } from './tray.ts'

/** The session bus is Linux's. */
const test = anyTest.runIf(process.platform === 'linux')

const WATCHER = 'org.kde.StatusNotifierWatcher'
let bus: PrivateBus

beforeAll(async () => {
  bus = await startPrivateBus()
})
afterAll(() => bus.stop())

test('the icon comes when the desktop gets a tray, and its menu does what it says', async () => {
  const pressed: string[] = []
  const press = (what: string) => () => pressed.push(what)
  const tray = makeBusTray(bus.connect(), {
    iconPath: '/icons/icon.png',
    tooltip: 'Vellora',
    press: press('icon'),
  })
  tray.setMenu([
    { label: 'Version 1.0.0', enabled: false, press: press('version') },
    { separator: true },
    { label: 'my_page', press: press('open') },
    { label: 'More', items: [{ label: 'Quit Vellora', press: press('quit') }] },
  ])

  const desktop = bus.connect()
  const registered: string[] = []
  desktop.serve('/StatusNotifierWatcher', WATCHER, {
    properties: {},
    methods: { RegisterStatusNotifierItem: ['s', '', (name: string) => void registered.push(name)] },
  })
  // The object is served before the name is taken, because the tray registers as soon as the name
  // has an owner.
  await desktop.takeName(WATCHER)
  await vi.waitFor(() => expect(registered).toHaveLength(1))

  const name = registered[0] ?? ''
  const item = { name, path: '/StatusNotifierItem', interface: 'org.kde.StatusNotifierItem' }
  const [properties] = await desktop.call(
    { ...item, interface: 'org.freedesktop.DBus.Properties' },
    'GetAll',
    's',
    [item.interface],
  )
  expect(properties).toMatchObject({ IconName: { value: '/icons/icon.png' }, Menu: { value: '/MenuBar' } })

  const menu = { name, path: '/MenuBar', interface: 'com.canonical.dbusmenu' }
  const [, layout] = await desktop.call(menu, 'GetLayout', 'iias', [0, -1, []])
  // The separator has no label, and the underscore arrives doubled. The root itself isn't listed.
  expect(labelsBelow(layout)).toEqual(['Version 1.0.0', undefined, 'my__page', 'More', 'Quit Vellora'])

  await desktop.call(item, 'Activate', 'ii', [0, 0])
  // 1 is disabled, 3 is `my_page`, 5 sits in the submenu, and 99 belongs to no item, so two
  // presses come through.
  for (const id of [1, 3, 5, 99])
    await desktop.call(menu, 'Event', 'isvu', [id, 'clicked', new Variant('i', 0), 0])
  expect(pressed).toEqual(['icon', 'open', 'quit'])
})

test('on a bus that does not answer, the icon just does not show', async () => {
  // Opening succeeds although nothing listens there; the failure shows up in the calls that
  // follow.
  const gone = openSessionBus('unix:path=/nowhere')
  if (!gone) throw new Error('Nothing to put the icon on.')
  makeBusTray(gone, { iconPath: '/icons/icon.png', tooltip: 'Vellora' }).setMenu([])
  await expect(gone.takeName('any.name')).rejects.toThrow('ENOENT')
})

/**
 * Lists labels depth first, each item before those below it.
 */
function labelsBelow(node: unknown): unknown[] {
  const [, , children] = Object(node)
  return Array.from(children ?? [], ({ value }) => [value[1].label?.value, ...labelsBelow(value)]).flat()
}
