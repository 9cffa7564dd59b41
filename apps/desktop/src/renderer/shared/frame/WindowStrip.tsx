import './WindowStrip.css'

/** The room that the system's window buttons take over the page, by which the window is dragged. */
export function WindowStrip() {
  return <div className="window-strip" />
}
