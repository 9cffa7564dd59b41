/** The part of the browser's DevTools protocol that the runtime speaks: commands, their answers, and events. */

type Nothing = Readonly<Record<string, never>>
/**
 * Ties what a command takes to what it gives back. The answer is unknown unless stated, so its
 * shape has to be declared here before a caller can read it.
 */
type Command<Params, Answer = unknown> = { readonly params: Params; readonly answer: Answer }

export type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen'
/**
 * All fields are optional, since a change names only what it alters: windowState alone to
 * minimise, width and height alone to resize. The browser refuses a minimised, maximised or
 * fullscreen state that comes together with a position or size.
 */
export type Bounds = {
  readonly left?: number
  readonly top?: number
  readonly width?: number
  readonly height?: number
  readonly windowState?: WindowState
}
export type TargetInfo = { readonly targetId: string; readonly type: string; readonly url: string }
export type HeaderEntry = { readonly name: string; readonly value: string }
export type MediaFeature = { readonly name: string; readonly value: string }

/**
 * The keys are the protocol's own method names. The compiler cannot compare them with the browser,
 * so a misspelt one fails only when it is sent.
 */
export type Commands = {
  'Browser.close': Command<Nothing>
  'Browser.getWindowForTarget': Command<
    { readonly targetId: string },
    { readonly windowId: number; readonly bounds: Bounds }
  >
  'Browser.setWindowBounds': Command<{ readonly windowId: number; readonly bounds: Bounds }>
  'Browser.grantPermissions': Command<{ readonly permissions: readonly string[] }>
  'DOM.enable': Command<Nothing>
  'DOM.getFileInfo': Command<{ readonly objectId: string }, { readonly path: string }>
  'Emulation.setDefaultBackgroundColorOverride': Command<{
    /**
     * Red, green and blue run from 0 to 255, but alpha from 0 to 1.
     */
    readonly color: { readonly r: number; readonly g: number; readonly b: number; readonly a: number }
  }>
  'Emulation.setEmulatedMedia': Command<{ readonly features: readonly MediaFeature[] }>
  'Emulation.setScriptExecutionDisabled': Command<{ readonly value: boolean }>
  'Fetch.enable': Command<{
    /**
     * In a pattern, * stands for any run of characters and ? for exactly one.
     */
    readonly patterns: readonly { readonly urlPattern: string; readonly resourceType?: string }[]
  }>
  'Fetch.continueRequest': Command<{ readonly requestId: string }>
  'Fetch.failRequest': Command<{ readonly requestId: string; readonly errorReason: 'Aborted' | 'Failed' }>
  'Fetch.fulfillRequest': Command<{
    readonly requestId: string
    readonly responseCode: number
    readonly responseHeaders: readonly HeaderEntry[]
    /**
     * Has to be in base64, since the protocol's messages are JSON and cannot hold raw bytes.
     */
    readonly body: string
  }>
  'Input.setIgnoreInputEvents': Command<{ readonly ignore: boolean }>
  'Page.addScriptToEvaluateOnNewDocument': Command<{ readonly source: string }>
  'Page.bringToFront': Command<Nothing>
  'Page.captureScreenshot': Command<Nothing, { readonly data: string }>
  'Page.enable': Command<Nothing>
  'Page.handleJavaScriptDialog': Command<{ readonly accept: boolean }>
  'Page.navigate': Command<
    { readonly url: string },
    { readonly loaderId?: string; readonly errorText?: string }
  >
  'Page.printToPDF': Command<
    {
      readonly printBackground: boolean
      readonly preferCSSPageSize: boolean
      /**
       * Both paper sizes are in inches.
       */
      readonly paperWidth: number
      readonly paperHeight: number
    },
    { readonly data: string }
  >
  'Page.reload': Command<{ readonly ignoreCache: boolean }>
  'Page.resetNavigationHistory': Command<Nothing>
  'Page.setLifecycleEventsEnabled': Command<{ readonly enabled: boolean }>
  'Runtime.addBinding': Command<{ readonly name: string }>
  'Runtime.callFunctionOn': Command<
    {
      readonly functionDeclaration: string
      /**
       * Comes from Runtime.executionContextCreated and is of no use once that context is gone, as
       * after a navigation.
       */
      readonly executionContextId: number
      readonly arguments: readonly { readonly value: unknown }[]
    },
    Evaluated
  >
  'Runtime.enable': Command<Nothing>
  'Runtime.evaluate': Command<
    { readonly expression: string; readonly userGesture?: boolean; readonly returnByValue?: boolean },
    Evaluated
  >
  'Runtime.getProperties': Command<
    { readonly objectId: string; readonly ownProperties: boolean },
    { readonly result: readonly { readonly name: string; readonly value?: RemoteObject }[] }
  >
  'Target.attachToTarget': Command<
    { readonly targetId: string; readonly flatten: true },
    { readonly sessionId: string }
  >
  'Target.closeTarget': Command<{ readonly targetId: string }>
  'Target.createTarget': Command<
    { readonly url: string; readonly newWindow: boolean; readonly width?: number; readonly height?: number },
    { readonly targetId: string }
  >
  'Target.openDevTools': Command<{ readonly targetId: string }, { readonly targetId: string }>
  'Target.setDiscoverTargets': Command<{ readonly discover: boolean }>
}

/**
 * A primitive comes in value. An object comes as an objectId, which DOM.getFileInfo and
 * Runtime.getProperties accept, unless returnByValue asked for a copy.
 */
export type RemoteObject = { readonly objectId?: string; readonly value?: unknown }
type Evaluated = { readonly result: RemoteObject }

/**
 * The browser holds such a request back until its requestId is used to continue, fail or fulfil
 * it; left unanswered, it hangs.
 */
export type PausedRequest = {
  readonly requestId: string
  readonly request: {
    readonly url: string
    readonly method: string
    readonly headers: Readonly<Record<string, string>>
    readonly postData?: string
  }
  readonly frameId: string
  readonly resourceType: string
}

/**
 * What the browser sends unasked. Page, Runtime and Fetch events start with the enable command of
 * their domain, and news of targets with Target.setDiscoverTargets. Lifecycle events need
 * Page.setLifecycleEventsEnabled too.
 */
export type Events = {
  'Fetch.requestPaused': PausedRequest
  'Page.frameNavigated': {
    /**
     * Only a frame inside another one has a parentId. The main frame has the id of its target,
     * which is how watchLeaving tells it from the rest.
     */
    readonly frame: { readonly id: string; readonly parentId?: string; readonly url: string }
  }
  'Page.frameRequestedNavigation': { readonly frameId: string; readonly disposition: string }
  'Page.frameStartedLoading': { readonly frameId: string }
  'Page.frameStoppedLoading': { readonly frameId: string }
  'Page.javascriptDialogOpening': { readonly type: string }
  'Page.lifecycleEvent': { readonly frameId: string; readonly loaderId: string; readonly name: string }
  'Page.loadEventFired': unknown
  'Page.navigatedWithinDocument': { readonly frameId: string; readonly url: string }
  'Runtime.bindingCalled': {
    readonly name: string
    /**
     * A binding takes one string, so the page has to serialise anything with more structure.
     */
    readonly payload: string
    readonly executionContextId: number
  }
  'Runtime.executionContextCreated': {
    readonly context: {
      readonly id: number
      readonly origin: string
      /**
       * One frame can have several contexts; isDefault marks the one in which the page's own
       * scripts run.
       */
      readonly auxData: { readonly frameId: string; readonly isDefault: boolean }
    }
  }
  'Runtime.executionContextsCleared': Nothing
  'Target.detachedFromTarget': { readonly sessionId: string }
  'Target.targetCrashed': { readonly targetId: string; readonly status: string }
  'Target.targetCreated': { readonly targetInfo: TargetInfo }
  'Target.targetInfoChanged': { readonly targetInfo: TargetInfo }
  'Target.targetDestroyed': { readonly targetId: string }
}
