/*
 * Puts an icon with a menu on the session bus and tells whether the desktop has a tray. The icon
 * and its menu are served as two objects, and the icon is registered under a name of its own
 * whenever the watcher's name has an owner. Setting a menu rebuilds the tree that the desktop
 * reads and the map that presses are looked up in, then signals the change. Events come back with
 * an item's number, which leads to its `press`.
 */
import { Variant } from '@jellybrick/dbus-next'
import type { MenuItem, Tray } from './runtime.ts'
import type { BusObject, ServedMembers, SessionBus } from './session-bus.ts'

export type BusTraySettings = {
  readonly iconPath: string
  readonly tooltip: string
  readonly press?: () => void
}
type PressableItem = Exclude<MenuItem, { readonly separator: true }>
/** An item's number, its properties and the items below it, as menus travel over the bus. */
type MenuNode = readonly [number, Readonly<Record<string, Variant>>, readonly Variant<MenuNode>[]]

const WATCHER: BusObject = {
  name: 'org.kde.StatusNotifierWatcher',
  path: '/StatusNotifierWatcher',
  interface: 'org.kde.StatusNotifierWatcher',
}
const ITEM = 'org.kde.StatusNotifierItem'
const ITEM_PATH = '/StatusNotifierItem'
const MENU = 'com.canonical.dbusmenu'
const MENU_PATH = '/MenuBar'
/**
 * The signature of a `MenuNode`: its number, its properties by name, and its children, each
 * wrapped in a variant.
 */
const NODE = '(ia{sv}av)'

/** An icon in the tray of a Linux desktop. It comes as soon as the desktop has a tray, also after a restart of it. */
export function makeBusTray(bus: SessionBus, settings: BusTraySettings): Tray {
  // Both objects are served before the name is requested, so that whoever finds the name finds
  // them too.
  const menu = serveMenu(bus)
  const unserve = bus.serve(ITEM_PATH, ITEM, itemMembers(settings))
  const name = `${ITEM}-${process.pid}-1`
  const taken = bus.takeName(name)
  // On a bus that does not answer, the icon just does not show.
  taken.catch(() => {})
  // Runs for the present state and again at each change of owner. A desktop that restarts its tray
  // gives false, then true, and the second registers the icon anew. Waiting for `taken` keeps the
  // registration from going out before the name is held.
  const unfollow = bus.followName(WATCHER.name, isThere => {
    if (!isThere) return
    taken.then(() => bus.call(WATCHER, 'RegisterStatusNotifierItem', 's', [name])).catch(() => {})
  })
  return {
    setMenu: menu.set,
    remove() {
      unfollow()
      unserve()
      menu.remove()
      // Waits for a request that may still be under way; where it failed, there is nothing to
      // release.
      taken.then(release => release()).catch(() => {})
    },
  }
}

/** Returns a function that tells whether the desktop has a tray now. */
export function followTray(bus: SessionBus | undefined): () => boolean {
  // Stays false until the bus has answered, and for good without a bus.
  let isThere = false
  bus?.followName(WATCHER.name, now => {
    isThere = now
  })
  return () => isThere
}

function itemMembers({ iconPath, tooltip, press }: BusTraySettings): ServedMembers {
  const pressed = () => press?.()
  return {
    properties: {
      Category: ['s', () => 'ApplicationStatus'],
      Id: ['s', () => tooltip],
      Title: ['s', () => tooltip],
      Status: ['s', () => 'Active'],
      WindowId: ['i', () => 0],
      IconName: ['s', () => iconPath],
      ToolTip: ['(sa(iiay)ss)', () => ['', [], tooltip, '']],
      ItemIsMenu: ['b', () => press === undefined],
      Menu: ['o', () => MENU_PATH],
    },
    methods: {
      Activate: ['ii', '', pressed],
      SecondaryActivate: ['ii', '', pressed],
      ContextMenu: ['ii', '', () => {}],
      Scroll: ['is', '', () => {}],
    },
  }
}

function serveMenu(bus: SessionBus) {
  let revision = 1
  let items = new Map<number, PressableItem>()
  // The root is there before the first `set`, so a desktop that asks early gets an empty menu.
  let root = menuNode([], items)

  function happened(id: number, event: string) {
    const item = items.get(id)
    // A disabled item is checked here too, as the desktop may send a click for it anyway. Numbers
    // without an item, such as those of separators, do nothing.
    if (event === 'clicked' && item?.enabled !== false) item?.press?.()
  }

  const remove = bus.serve(MENU_PATH, MENU, {
    properties: {
      Version: ['u', () => 3],
      Status: ['s', () => 'normal'],
      TextDirection: ['s', () => 'ltr'],
      IconThemePath: ['as', () => []],
    },
    methods: {
      GetLayout: ['iias', `u${NODE}`, (id: number) => [revision, nodeOf(root, id) ?? root]],
      GetGroupProperties: [
        'aias',
        'a(ia{sv})',
        (ids: readonly number[]) =>
          ids.flatMap(id => {
            // Unknown numbers are left out of the answer instead of failing the whole group.
            const node = nodeOf(root, id)
            return node ? [[id, node[1]]] : []
          }),
      ],
      GetProperty: [
        'is',
        'v',
        (id: number, name: string) => nodeOf(root, id)?.[1][name] ?? new Variant('s', ''),
      ],
      Event: ['isvu', '', happened],
      EventGroup: [
        'a(isvu)',
        'ai',
        (events: readonly (readonly [number, string])[]) => {
          for (const [id, event] of events) happened(id, event)
          return []
        },
      ],
      AboutToShow: ['i', 'b', () => false],
      AboutToShowGroup: ['ai', 'aiai', () => [[], []]],
    },
  })

  return {
    remove,
    set(next: readonly MenuItem[]) {
      // `menuNode` fills the new map while it builds the tree, so the numbers in both match. The
      // revision goes up before the signal, which carries it: the first `set` announces 2. The 0
      // after it is the root's number, meaning that the whole menu changed.
      items = new Map()
      root = menuNode(next, items)
      revision++
      bus.signal(MENU_PATH, MENU, 'LayoutUpdated', 'ui', [revision, 0])
    },
  }
}

/** Numbers the items in their order and notes each under its number. */
function menuNode(items: readonly MenuItem[], numbers: Map<number, PressableItem>): MenuNode {
  // An item takes its number before those below it, and separators use one up as well. For A, a
  // separator, B with C inside, and D, the numbers are 1, 2, 3, 4 and 5.
  let last = 0
  function below(list: readonly MenuItem[]): readonly Variant<MenuNode>[] {
    return list.map(item => {
      const id = ++last
      if ('separator' in item) return new Variant(NODE, [id, { type: new Variant('s', 'separator') }, []])
      // Separators have returned by now, so they never get into the map.
      numbers.set(id, item)
      const properties = {
        // A single underscore would mark the letter after it as the item's key.
        label: new Variant('s', item.label.replaceAll('_', '__')),
        enabled: new Variant('b', item.enabled !== false),
        ...(item.items && { 'children-display': new Variant('s', 'submenu') }),
      }
      return new Variant<MenuNode>(NODE, [id, properties, below(item.items ?? [])])
    })
  }
  return [0, { 'children-display': new Variant('s', 'submenu') }, below(items)]
}

/**
 * Searches depth first from the given node, which may itself be the match: 0 finds the root.
 */
function nodeOf(node: MenuNode, id: number): MenuNode | undefined {
  if (node[0] === id) return node
  for (const { value } of node[2]) {
    const found = nodeOf(value, id)
    if (found) return found
  }
  return undefined
}
