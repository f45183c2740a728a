import {type Box, drawnTextOf, layOut, type Screen, textOf} from './layout.ts'
import type {Realm} from './realm.ts'
import {View} from './View.ts'
import {isWindow, simulateModals, uncoveredChildren} from './modals.ts'

type DispatchEvent = (handle: unknown, type: string, event: unknown) => void

export const renderedChildren = (view: View) =>
  uncoveredChildren(view).filter(({props}) => props.display !== 'none')

/** The children that the user can press or hear. Covered ones are hidden from screen readers. */
export const shown = (view: View) =>
  renderedChildren(view).filter(
    ({props}) =>
      props.accessibilityElementsHidden !== true &&
      props.importantForAccessibility !== 'no-hide-descendants',
  )

export type Renderer = ReturnType<typeof createRenderer>

/** Fake of React Native's renderer: stores the view tree and sends touch events. */
export const createRenderer = (realm: Realm, screen: Screen, report: (error: unknown) => void) => {
  let dispatch: DispatchEvent = () => undefined
  let boxes: Map<number, Box> | undefined
  let parents: Map<number, View> | undefined
  const roots = new Map<number, View[]>()
  const current = new Map<number, View>()
  const sentLayouts = new Map<number, string>()
  const texts = new Map<number, string>()
  const renderedTexts = new Map<number, string>()
  const eventCounts = new Map<number, number>()
  const offsets = new Map<number, {x: number; y: number}>()
  let correctText: (() => void) | undefined

  let observe = (_tag: number, _name: string, _event: object): void => undefined

  const send = (view: View, type: string, event: object = {}) => {
    observe(view.tag, type.replace('top', 'on'), event)
    const {handle} = current.get(view.tag) ?? view
    try {
      dispatch(handle, type, realm.toRealm({target: view.tag, ...event}))
    } catch (error) {
      report(error)
    }
  }

  /** The view to which the app has moved the screen reader. */
  let screenReaderTag: number | undefined

  const views = () => [...roots.values()].flat()
  const windows = simulateModals(screen.platform, (view, type) => {
    if (current.has(view.tag)) send(view, type)
  })
  /** The top modal receives all touches and hides the rest from screen readers. */
  const getTopViews = () => {
    const window = windows.top()
    return window ? [current.get(window.tag) ?? window] : views()
  }
  const boxOf = (view: View): Box => {
    boxes ??= layOut(views(), screen, offsets)
    return boxes.get(view.tag) ?? {height: 0, left: 0, top: 0, width: 0, x: 0, y: 0}
  }

  /** The part of the system bars that covers a view. */
  const insetsOf = (view: View) => {
    const {height, top} = boxOf(view)
    const {insets, size} = screen
    return {
      ...insets,
      bottom: Math.max(0, insets.bottom + Math.min(0, top + height - size.height)),
      top: Math.max(0, insets.top - top),
    }
  }

  /** A field keeps the typed text until the script renders a different one. */
  const updateText = (view: View) => {
    const text = (view.props.text ?? '') + textOf(view)
    if (renderedTexts.get(view.tag) !== text) texts.set(view.tag, text)
    renderedTexts.set(view.tag, text)
  }

  /** Sends layout events to views whose position or size has changed. */
  const sendLayout = (view: View) => {
    if (/TextInput/.test(view.name)) updateText(view)
    const {height, width, x, y} = boxOf(view)
    const news = `${x} ${y} ${width} ${height}`
    if (sentLayouts.get(view.tag) !== news) {
      sentLayouts.set(view.tag, news)
      if (view.name === 'RNCSafeAreaProvider') {
        send(view, 'topInsetsChange', {frame: {height, width, x, y}, insets: insetsOf(view)})
      }
      if (view.props.onLayout) send(view, 'topLayout', {layout: {height, width, x, y}})
    }
    view.children.forEach(sendLayout)
  }

  /**
   * Implements `maintainVisibleContentPosition`: keeps the first visible row in place when the content above
   * it changes.
   */
  const firstVisibleRows = new Map<number, {tag: number; y: number}>()
  const maintainPosition = (view: View) => {
    const options = view.props.maintainVisibleContentPosition
    if (options) {
      const rows = view.children.at(-1)?.children ?? []
      const before = firstVisibleRows.get(view.tag)
      const row = rows.find(({tag}) => tag === before?.tag)
      const moved = before && row ? boxOf(row).y - before.y : 0
      if (Math.abs(moved) > 0.5) scroll(view, (offsets.get(view.tag)?.y ?? 0) + moved)
      const offset = offsets.get(view.tag)?.y ?? 0
      const isInView = (child: View) => boxOf(child).y + boxOf(child).height > offset
      const first = rows.slice(options.minIndexForVisible).find(isInView) ?? rows.at(-1)
      if (first) firstVisibleRows.set(view.tag, {tag: first.tag, y: boxOf(first).y})
    }
    view.children.forEach(maintainPosition)
  }
  let isScheduled = false
  const handleChange = () => {
    boxes = undefined
    parents = undefined
    if (isScheduled) return
    isScheduled = true
    setTimeout(() => {
      isScheduled = false
      views().forEach(maintainPosition)
      views().forEach(sendLayout)
    })
  }

  const storeView = (fields: Omit<View, 'REANIMATED_MAGIC_KEY'>): View => {
    const view = new View(fields)
    current.set(view.tag, view)
    return view
  }
  /** React Native measures relative to the closest modal (LayoutableShadowNode.cpp, RootNodeKind). */
  const measured = (view: View) => {
    const {height, width, x, y, ...corner} = boxOf(view)
    let outer = parentOf(view)
    while (outer && !isWindow(outer)) outer = parentOf(outer)
    const origin = outer ? boxOf(outer) : {left: 0, top: 0}
    const [left, top] = [corner.left - origin.left, corner.top - origin.top]
    return {inParent: [x, y, width, height, left, top], inWindow: [left, top, width, height]}
  }

  const manager = {
    appendChild: (parent: View, child: View) => (parent.children.push(child), parent),
    appendChildToSet: (set: View[], child: View) => void set.push(child),
    cloneNode: (view: View) => storeView({...view}),
    cloneNodeWithNewChildren: (view: View) => storeView({...view, children: []}),
    cloneNodeWithNewChildrenAndProps: (view: View, props: object) =>
      storeView({...view, children: [], props: {...view.props, ...props}}),
    cloneNodeWithNewProps: (view: View, props: object) =>
      storeView({...view, children: [...view.children], props: {...view.props, ...props}}),
    compareDocumentPosition: () => 0,
    completeRoot: (rootTag: number, set: View[]) => {
      roots.set(rootTag, [...set])
      windows.update(views())
      handleChange()
    },
    configureNextLayoutAnimation: () => undefined,
    createChildSet: () => [],
    createNode: (tag: number, name: string, _root: number, props: object, handle: unknown) =>
      storeView({children: [], handle, name, props: {...props}, tag}),
    dispatchCommand: (view: View, name: string, args: any[]) => {
      if (name === 'focus') send(view, 'topFocus')
      if (name === 'blur') send(view, 'topBlur')
      if (name === 'setTextAndSelection' && typeof args[1] === 'string')
        texts.set(view.tag, args[1])
      if (name === 'scrollTo') scrollByCommand(view, args[0], args[1], args[2])
      if (name === 'scrollToEnd') scrollByCommand(view, Infinity, Infinity, args[0])
    },
    findNodeAtPoint: () => undefined,
    findShadowNodeByTag_DEPRECATED: (tag: number) => current.get(tag),
    getBoundingClientRect: (view: View) => realm.toRealm(measured(view).inWindow),
    measure: (view: View, answer: (...box: number[]) => void) => answer(...measured(view).inParent),
    measureInWindow: (view: View, answer: (...box: number[]) => void) =>
      answer(...measured(view).inWindow),
    measureLayout: (
      view: View,
      from: View,
      _fail: () => void,
      answer: (...box: number[]) => void,
    ) => {
      const [inner, outer] = [boxOf(view), boxOf(from)]
      // Relative to the content, regardless of the scroll position.
      const scrolled = {x: 0, y: 0}
      for (let around = parentOf(view); around; around = parentOf(around)) {
        scrolled.x += offsets.get(around.tag)?.x ?? 0
        scrolled.y += offsets.get(around.tag)?.y ?? 0
        if (around.tag === from.tag) break
      }
      const [left, top] = [inner.left - outer.left, inner.top - outer.top]
      answer(left + scrolled.x, top + scrolled.y, inner.width, inner.height)
    },
    registerEventHandler: (handler: DispatchEvent) => void (dispatch = handler),
    /** Has no effect on views that React Native may leave out. */
    sendAccessibilityEvent: ({props, tag}: View, type: string) => {
      const exists = props.collapsable === false || props.accessibilityViewIsModal
      if (type === 'focus' && exists) screenReaderTag = tag
    },
    setIsJSResponder: () => undefined,
    setNativeProps: (view: View, props: object) => {
      Object.assign(current.get(view.tag)?.props ?? {}, props)
      if (Object.keys(props).some(name => !/^(opacity|transform)$/.test(name))) handleChange()
      else boxes = undefined
    },
    unstable_ContinuousEventPriority: 8,
    unstable_DefaultEventPriority: 32,
    unstable_DiscreteEventPriority: 2,
    unstable_getCurrentEventPriority: () => 32,
    unstable_IdleEventPriority: 268_435_456,
  }

  const parentOf = ({tag}: View) => {
    if (!parents) {
      const found = new Map<number, View>()
      const visit = (view: View) => {
        for (const child of view.children) {
          found.set(child.tag, view)
          visit(child)
        }
      }
      views().forEach(visit)
      parents = found
    }
    return parents.get(tag)
  }

  /** Fake of React Native's DOM API. */
  const dom = {
    compareDocumentPosition: () => 0,
    getBoundingClientRect: (view: View) => measured(view).inWindow,
    getChildNodes: (view: View) => view.children.map(child => child.handle),
    getParentNode: (view: View) => parentOf(view)?.handle ?? null,
    getTagName: (view: View) => view.name,
    getTextContent: textOf,
    isConnected: (view: View) => current.has(view.tag),
    linkRootNode: () => null,
    measure: manager.measure,
    measureInWindow: manager.measureInWindow,
    measureLayout: manager.measureLayout,
    setNativeProps: manager.setNativeProps,
  }

  const visibleChildren = (view: View) =>
    shown(view).filter(child => !isWindow(child) || windows.shows(child))

  /** The innermost matching view; if there are several, the one rendered last. */
  const findIn = (list: View[], fits: (view: View) => boolean): View | undefined => {
    for (const view of list.toReversed()) {
      const found = findIn(visibleChildren(view), fits) ?? (fits(view) ? view : undefined)
      if (found) return found
    }
    return undefined
  }

  /** Finds a view by its test id, label or text. */
  const find = (wanted: string): View | undefined =>
    findIn(getTopViews(), view => {
      const {accessibilityLabel, testID} = view.props
      const isText = /^RCT(Virtual)?Text$/.test(view.name)
      return [accessibilityLabel, testID, isText && textOf(view)].includes(wanted)
    })

  /** Android reports sizes as 32-bit floats, which differ slightly from JavaScript's numbers. */
  const toReportedSize = ({height, width}: {height: number; width: number}) =>
    screen.platform === 'android'
      ? {height: Math.fround(height), width: Math.fround(width)}
      : {height, width}

  /** Swipes to the next page, or back with a negative number. */
  const turnPage = (view: View, pages = 1) => {
    let list: View | undefined = view
    while (list && !list.props.pagingEnabled) list = parentOf(list)
    if (!list) throw new Error('The view is not in a paged list')
    scroll(list, 0, (offsets.get(list.tag)?.x ?? 0) + pages * boxOf(list).width)
  }

  const scroll = (view: View, y: number, x = 0) => {
    const {height, width} = boxOf(view)
    const content = view.children.at(-1) && boxOf(view.children.at(-1)!)
    const {contentInset, contentInsetBottom} = {...parentOf(view)?.props, ...view.props}
    const room = contentInsetBottom ?? contentInset?.bottom ?? 0
    const contentOffset = {
      x: Math.max(0, Math.min(x, (content?.width ?? 0) - width)),
      y: Math.max(0, Math.min(y, (content?.height ?? 0) + room - height)),
    }
    offsets.set(view.tag, contentOffset)
    boxes = undefined
    const event = {
      contentInset: {bottom: 0, left: 0, right: 0, top: 0},
      contentOffset,
      contentSize: {height: content?.height ?? 0, width: content?.width ?? 0},
      layoutMeasurement: toReportedSize({height, width}),
      responderIgnoreScroll: true,
      zoomScale: 1,
    }
    send(view, 'topScroll', event)
    return event
  }

  /**
   * Android runs commands before it lays out what was rendered with them. Those that aren't animated then
   * scroll no further than this.
   */
  const getPreviousEnd = (view: View) => {
    if (screen.platform === 'ios' || !isScheduled) return undefined
    const [content, frame] = [view.children.at(-1), view].map(laidOut => {
      const box = laidOut && sentLayouts.get(laidOut.tag)
      const [, , width = 0, height = 0] = box?.split(' ').map(Number) ?? []
      return {height, width}
    })
    if (!content?.width || !frame) return undefined
    return {
      x: Math.max(0, content.width - frame.width),
      y: Math.max(0, content.height - frame.height),
    }
  }

  /** iOS sends onMomentumScrollEnd after every scroll command, Android only after animated ones. */
  const scrollByCommand = (view: View, x: number, y: number, isAnimated: boolean) => {
    const end = isAnimated ? undefined : getPreviousEnd(view)
    const target = end ? {x: Math.min(x, end.x), y: Math.min(y, end.y)} : {x, y}
    const offset = offsets.get(view.tag)
    if (end && offset?.x === target.x && offset.y === target.y) return
    const event = scroll(view, target.y, target.x)
    if (isAnimated || screen.platform === 'ios') send(view, 'topMomentumScrollEnd', event)
  }

  /** Touches the centre of a view. */
  const press = (view: View) => {
    // Native switches handle touches themselves and report their new value.
    const control = view.name.endsWith('Switch') ? view : undefined
    if (control) {
      const {on, value} = control.props
      return send(control, 'topChange', {value: !(value ?? on)})
    }
    const {height, left, top, width} = boxOf(view)
    const touch = {
      force: 1,
      identifier: 0,
      locationX: width / 2,
      locationY: height / 2,
      pageX: left + width / 2,
      pageY: top + height / 2,
      target: view.tag,
      timestamp: performance.now(),
    }
    send(view, 'topTouchStart', {
      ...touch,
      changedTouches: [touch],
      targetTouches: [touch],
      touches: [touch],
    })
    send(view, 'topTouchEnd', {...touch, changedTouches: [touch], targetTouches: [], touches: []})
    // iOS corrects the last word when the user presses outside the keyboard, and reports it after the press.
    const correct = correctText
    correctText = undefined
    correct?.()
  }

  /** The view that receives a touch at this position. */
  const at = (x: number, y: number) => {
    const visit = (view: View): View | undefined => {
      const {display, pointerEvents} = view.props
      if (pointerEvents === 'none' || display === 'none' || view.props.activityState === 0) return
      const {height, left, top, width} = boxOf(view)
      const isHit = x >= left && x < left + width && y >= top && y < top + height
      const children = pointerEvents === 'box-only' ? [] : view.children
      for (const child of children.toReversed()) {
        const found = visit(child)
        if (found) return found
      }
      return isHit && pointerEvents !== 'box-none' ? view : undefined
    }
    for (const view of getTopViews().toReversed()) {
      const found = visit(view)
      if (found) return found
    }
    return undefined
  }

  /**
   * Swipes back from the left edge of an iPhone. The innermost stack below the finger with more than one screen
   * closes its top screen itself and reports it, unless the script prevents this (RNSScreenStack.mm).
   */
  const swipeBack = () => {
    let view = at(1, screen.size.height / 2)
    const isSwipeable = ({children, name}: View) => name === 'RNSScreenStack' && children.length > 1
    while (view && !isSwipeable(view)) view = isWindow(view) ? undefined : parentOf(view)
    const top = view?.children.at(-1)
    if (!top || top.props.gestureEnabled === false) return
    const isPrevented = top.props.preventNativeDismiss === true
    send(top, isPrevented ? 'topNativeDismissCancelled' : 'topDismissed', {dismissCount: 1})
  }

  /** On iOS, `corrected` replaces the text with the next press. */
  const type = (view: View, text: string, corrected?: string) => {
    if (corrected && screen.platform === 'ios') correctText = () => type(view, corrected)
    const eventCount = (eventCounts.get(view.tag) ?? 0) + 1
    eventCounts.set(view.tag, eventCount)
    texts.set(view.tag, text)
    send(view, 'topFocus')
    send(view, 'topChange', {eventCount, text})
    send(view, 'topSelectionChange', {selection: {end: text.length, start: text.length}})
  }

  /** Lists all visible texts and labels, one per line. */
  const read = () => {
    const lines: string[] = []
    const visit = (view: View) => {
      const {accessibilityLabel} = view.props
      const text = /TextInput/.test(view.name)
        ? `[${accessibilityLabel ?? ''}: ${texts.get(view.tag) ?? ''}]`
        : view.name === 'RCTText'
          ? drawnTextOf(view, screen)
          : undefined
      if (text !== undefined) lines.push(text)
      else {
        if (accessibilityLabel) lines.push(`(${accessibilityLabel})`)
        visibleChildren(view).forEach(visit)
      }
    }
    getTopViews().forEach(visit)
    return lines.join('\n')
  }
  return {
    at,
    boxOf,
    dom,
    find,
    manager,
    positionOf: (tag: number) => {
      const view = current.get(tag)
      if (!view) throw new Error('There is no view with this tag')
      const {height, left, top, width} = boxOf(view)
      return {height, width, x: left, y: top}
    },
    press,
    read,
    /** Scroll views keep their offset, as far as their content allows. */
    resize: (size: Screen['size']) => {
      screen.size = size
      handleChange()
      for (const [tag, {x, y}] of offsets) {
        const view = current.get(tag)
        if (view && parentOf(view)) scroll(view, y, x)
      }
    },
    screen,
    /** The text to which the app has moved the screen reader. */
    screenReaderText: () => {
      const view = screenReaderTag === undefined ? undefined : current.get(screenReaderTag)
      return view && textOf(view)
    },
    scroll,
    send,
    swipeBack,
    setKeyboardOpen: (isOpen: boolean) => {
      screen.isKeyboardOpen = isOpen
      handleChange()
    },
    turnPage,
    textIn: (view: View) => texts.get(view.tag) ?? '',
    type,
    topWindow: windows.top,
    views,
    windows,
    watch: (handle: typeof observe) => void (observe = handle),
  }
}
