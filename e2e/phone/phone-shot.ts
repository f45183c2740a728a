/**
 * Takes a screenshot of a screen as on a phone, with the system bars and the keyboard, and lists elements
 * that can't be read or pressed. In the project's root, after `npm run build:phones`:
 *   npx node e2e/phone/phone-shot.ts picture.png /topics/sample-runners/sample-general
 *   npx node e2e/phone/phone-shot.ts picture.png --ios --small --as=member /events/sample-runners \
 *     'Add Event' 'type:Event Name'
 * Steps: a path opens a screen, "type:" focuses a field (by name or index: 0 is the first, -1 the last), and
 * "scroll:" scrolls to the end of the view that contains a text. Anything else is pressed, by its test id,
 * label or text.
 * --as is leader, member, supporter, visitor or nobody.
 */
import {globSync, readFileSync} from 'node:fs'
import {join} from 'node:path'
import {setTimeout as wait} from 'node:timers/promises'
import {startOnFreePorts} from '../../packages/emulators/src/startOnFreePorts.ts'
import {addSamples} from '../../packages/emulators/src/samples/addSamples.ts'
import {root} from '../../scripts/run.ts'
import {openBrowser} from '../browser.ts'
import type {Platform} from './declarations/libraries.ts'
import {type Box, drawnTextOf, runsOf, textOf} from './layout.ts'
import {fontFile} from './characterWidths.ts'
import {startPhone} from './phone.ts'
import {renderedChildren, shown} from './renderer.ts'
import type {View} from './View.ts'

const people = {
  leader: '2025550101',
  member: '2025550102',
  supporter: '2025550104',
  visitor: '2025550103',
}
export type Person = keyof typeof people | 'nobody'

/** Android with three-button navigation and edge-to-edge display; iPhones with and without a home button. */
const models = {
  android: {
    large: {bars: [28, 48], keyboard: 336, size: {height: 844, width: 390}},
    small: {bars: [24, 48], keyboard: 296, size: {height: 640, width: 360}},
  },
  ios: {
    large: {bars: [59, 34], keyboard: 336, size: {height: 844, width: 390}},
    small: {bars: [20, 0], keyboard: 260, size: {height: 667, width: 375}},
  },
} as const

export const shortcutBarHeight = 55

type Options = {
  as?: Person
  bars?: {bottom: number; left: number; right: number; top: number}
  fontScale?: number
  isDark?: boolean
  isSmall?: boolean
  keyboard?: number
  language?: 'en' | 'ja'
  platform?: Platform
  size?: {height: number; width: number}
}
type BackEnd = Awaited<ReturnType<typeof startOnFreePorts>>

/** Starts a phone and signs a user in. */
export const openPhone = async (
  {ports}: Pick<BackEnd, 'ports'>,
  {
    as = 'leader',
    bars,
    fontScale,
    isDark,
    isSmall = false,
    keyboard: keys,
    language,
    platform = 'android',
    size,
  }: Options,
) => {
  const usual = models[platform][isSmall ? 'small' : 'large']
  const [top, bottom] = usual.bars
  const model = {keyboard: keys ?? usual.keyboard, size: size ?? usual.size}
  const [script = ''] = globSync(join(root, `.cache/phones/**/${platform}/*.js`))
  const phone = startPhone({
    platform,
    ports: {...ports},
    isDark,
    language,
    screen: {fontScale, insets: bars ?? {bottom, left: 0, right: 0, top}, size: model.size},
    script,
  })
  const {renderer} = phone
  if (as !== 'nobody') {
    await phone.press(language === 'ja' ? 'ログイン' : 'Sign In')
    await phone.type('Login_PhoneNumberInput', people[as])
    await phone.press('Login_PhoneNumberContinueButton')
    await phone.type('Login_PhoneNumberVerificationCodeInput-0', '123456')
  }
  await wait(2000)

  let keyboard = 0
  /** Height of the part of the keyboard that is below the screen. */
  let keyboardBelow = 0
  const all = (views: View[]): View[] => views.flatMap(view => [view, ...all(view.children)])

  /**
   * Sends the events of react-native-keyboard-controller: the position of the focused field, then the
   * keyboard's movement.
   */
  const moveKeyboard = async (height: number, field?: View) => {
    const listener = all(renderer.views()).find(({name}) => name === 'KeyboardControllerView')
    if (!listener) throw new Error('The app has no KeyboardProvider')
    renderer.setKeyboardOpen(height > 0)
    // The keyboard doesn't move if another field gets the focus.
    const moves = height !== keyboard
    keyboard = height
    const target = field?.tag ?? -1
    if (field) {
      const {left, top: fieldTop, ...box} = renderer.boxOf(field)
      const layout = {...box, absoluteX: left, absoluteY: fieldTop}
      const scroller = scrollerAround(pathTo(renderer.views(), field))
      const parentScrollViewTarget = scroller?.tag ?? -1
      const end = {position: 0, x: 0, y: Math.min(box.height, 24)}
      renderer.send(listener, 'topFocusedInputLayoutChanged', {
        layout,
        parentScrollViewTarget,
        target,
      })
      renderer.send(listener, 'topFocusedInputSelectionChanged', {
        selection: {end, start: end},
        target,
      })
    }
    const progress = height > 0 ? 1 : 0
    const sendKeyboardEvent = (name: string) => {
      const event = {duration: 250, height, progress, target}
      renderer.send(listener, `topKeyboardMove${name}`, event)
    }
    const name = height > 0 ? 'Show' : 'Hide'
    const endCoordinates = {
      height,
      screenX: 0,
      screenY: model.size.height - height + (height && keyboardBelow),
      width: model.size.width,
    }
    if (platform === 'ios') phone.emit(`keyboardWill${name}`, {duration: 250, endCoordinates})
    phone.emit(`KeyboardController::keyboardWill${name}`, {height, target})
    sendKeyboardEvent('Start')
    await wait(50)
    if (moves) sendKeyboardEvent('')
    await wait(50)
    sendKeyboardEvent('End')
    phone.emit(`KeyboardController::keyboardDid${name}`, {height, target})
    phone.emit(`keyboardDid${name}`, {duration: 250, endCoordinates})
    await wait(500)
  }

  return {
    ...phone,
    /** While a hardware keyboard is connected, iPads only show the top edge of the other one, with shortcuts. */
    connectKeyboard: () => {
      keyboardBelow = model.keyboard - shortcutBarHeight
    },
    /** Runs steps one after the other. */
    go: async (steps: string[]) => {
      for (const step of steps) {
        const [, kind, wanted = ''] = /^(type|scroll):(.+)$/.exec(step) ?? []
        if (kind === 'type') {
          const field = /^-?\d+$/.test(wanted)
            ? fieldsOf(getTopViews(renderer)).at(Number(wanted))
            : await phone.see(wanted)
          if (!field) throw new Error(`There is no field "${wanted}"`)
          renderer.send(field, 'topFocus')
          await moveKeyboard(model.keyboard, field)
        } else if (kind === 'scroll') {
          const scroller = scrollerAround(pathTo(renderer.views(), await phone.see(wanted)))
          if (scroller) renderer.scroll(scroller, Infinity)
          await wait(500)
        } else if (step.startsWith('/')) {
          phone.openLink(`zorvi:/${step}`)
          await wait(2000)
        } else {
          await phone.press(step)
          await wait(1000)
        }
      }
    },
    hideKeyboard: () => moveKeyboard(0),
    keyboardHeight: model.keyboard,
    look: () => look(phone, keyboard && keyboard - keyboardBelow),
  }
}

/** Whether the view scrolls vertically. */
export const isScroller = ({name, props}: View) =>
  name.endsWith('ScrollView') && !/Horizontal/.test(name) && props.flexDirection !== 'row'

/** Whether the view scrolls horizontally, so that its content may be wider than the screen. */
const isSideways = ({name, props}: View) =>
  /Horizontal|Pager/.test(name) || (name.endsWith('ScrollView') && props.flexDirection === 'row')

/** The closest scroll view around an element, but not one outside the modal that contains it. */
const scrollerAround = (path: View[]) =>
  path.slice(path.findLastIndex(isWindow) + 1).findLast(isScroller)

const pathTo = (views: View[], wanted: View): View[] => {
  for (const view of views) {
    if (view.tag === wanted.tag) return [view]
    const path = pathTo(view.children, wanted)
    if (path.length > 0) return [view, ...path]
  }
  return []
}

const fieldsOf = (views: View[]): View[] =>
  views.flatMap(view => (isField(view) ? [view] : fieldsOf(shown(view))))

/** Modals are shown above everything else, wherever they are in the tree. */
const isWindow = ({name}: View) => name.includes('ModalHostView')
const windowsIn = (views: View[]): View[] =>
  views.flatMap(view => [...(isWindow(view) ? [view] : []), ...windowsIn(view.children)])

const isField = ({name}: View) => /TextInput/.test(name)
const isText = ({name}: View) => name === 'RCTText'
const isPressable = ({props}: View) =>
  Boolean(props.accessible && (props.accessibilityRole ?? props.role))
const isClipping = ({name, props}: View) =>
  name.endsWith('ScrollView') || /hidden|scroll/.test(props.overflow)

const nameOf = (view: View): string =>
  String(
    view.props.accessibilityLabel ||
      textOf(view) ||
      view.props.testID ||
      view.props.placeholder ||
      '',
  )

const colorOf = (value: unknown, other = 'transparent') => {
  if (typeof value !== 'number') return value ? '#9998' : other
  const [alpha, red, green, blue] = [24, 16, 8, 0].map(shift => (value >>> shift) & 255)
  return `rgba(${red},${green},${blue},${(alpha! / 255).toFixed(3)})`
}

const paddingOf = (props: View['props'], side: string) => {
  const axis = /Top|Bottom/.test(side) ? 'Vertical' : 'Horizontal'
  return props[`padding${side}`] ?? props[`padding${axis}`] ?? props.padding ?? 0
}

const escape = (text: string) => text.replace(/[&<]/g, sign => (sign === '&' ? '&amp;' : '&lt;'))
const styleOf = (rules: Record<string, unknown>) =>
  Object.entries(rules)
    .flatMap(([name, value]) => (value === undefined ? [] : `${name}:${value}`))
    .join(';')
const place = ({height, left, top, width}: Omit<Box, 'x' | 'y'>) => ({
  height: `${height}px`,
  left: `${left}px`,
  position: 'absolute',
  top: `${top}px`,
  width: `${width}px`,
})

/** Renders the current screen as HTML, and lists elements that the user can't reach. */
export const look = ({renderer}: ReturnType<typeof startPhone>, keyboard: number) => {
  const {insets, size} = renderer.screen
  const {boxOf, textIn, views} = renderer

  const draw = (view: View, outer: {left: number; top: number}): string => {
    const {name, props} = view
    const box = boxOf(view)
    const {borderRadius, borderWidth = 0, opacity, zIndex = 0} = props
    const sides = ['Top', 'Right', 'Bottom', 'Left']
    const corner = (side: string) => props[`border${side}Radius`] ?? borderRadius ?? 0
    const border = (side: string) => props[`border${side}Width`] ?? borderWidth
    const own = {
      ...place({...box, left: box.left - outer.left, top: box.top - outer.top}),
      background: colorOf(props.backgroundColor),
      'border-color': sides
        .map(side => colorOf(props[`border${side}Color`] ?? props.borderColor, '#000'))
        .join(' '),
      'border-radius': ['TopLeft', 'TopRight', 'BottomRight', 'BottomLeft']
        .map(side => (typeof corner(side) === 'number' ? `${corner(side)}px` : corner(side)))
        .join(' '),
      'border-style': 'solid',
      'border-width': sides.map(side => `${border(side)}px`).join(' '),
      opacity,
      overflow: isClipping(view) ? 'hidden' : undefined,
      'z-index': zIndex,
    }
    const text = isField(view)
      ? textIn(view) || props.placeholder || ''
      : drawnTextOf(view, renderer.screen)
    if (isField(view) || isText(view)) {
      const {numberOfLines, textAlign} = props
      const run =
        runsOf(view, renderer.screen).toSorted(
          (one, other) => other.text.length - one.text.length,
        )[0] ??
        runsOf(
          {...view, children: [{children: [], name: 'RCTRawText', props: {text: ' '}}]} as any,
          renderer.screen,
        )[0]!
      const {lineHeight, size: fontSize} = run
      const written = text.replace(/[\ue000-\uf8ff\u{f0000}-\u{fffff}]/gu, '').trim()
      const isIcon = text !== '' && written === ''
      const letters = {
        ...own,
        background: isIcon ? '#0003' : own.background,
        color: colorOf(props.color, textIn(view) || !isField(view) ? '#000' : '#999'),
        'font-size': `${fontSize}px`,
        'font-weight': run.weight,
        ...(isText(view) && {'text-align': textAlign, width: `${box.width + 2}px`}),
        'line-height': lineHeight ? `${lineHeight}px` : 1.2,
        overflow: 'visible',
        padding: sides.map(side => `${paddingOf(props, side)}px`).join(' '),
        'text-align': textAlign,
        'white-space': numberOfLines === 1 ? 'nowrap' : 'pre-wrap',
        ...(numberOfLines ? {overflow: 'hidden', 'text-overflow': 'ellipsis'} : {}),
      }
      return `<div style="${styleOf(letters)}">${escape(written)}</div>`
    }
    if (/Image|Video|RNSVGSvgView|Map/.test(name)) {
      const isDrawing = name.startsWith('RNSVG')
      return `<div style="${styleOf({...own, background: isDrawing ? '#0003' : '#aaa'})}"></div>`
    }
    const inside = {left: box.left + border('Left'), top: box.top + border('Top')}
    const inner = renderedChildren(view)
      .filter(child => !isWindow(child))
      .map(child => draw(child, inside))
      .join('')
    return `<div style="${styleOf(own)}">${inner}</div>`
  }
  const bar = (top: number, height: number, color: string, text: string) =>
    `<div style="${styleOf({
      ...place({height, left: 0, top, width: size.width}),
      background: color,
      font: '11px sans-serif',
      'text-align': 'center',
      'z-index': 9,
    })}">${text}</div>`
  const side = (left: number, width: number) =>
    `<div style="${styleOf({...place({height: size.height, left, top: 0, width}), background: '#f005', 'z-index': 9})}"></div>`
  const screen = {
    background: '#fff',
    'flex-shrink': 0,
    height: `${size.height}px`,
    isolation: 'isolate',
    overflow: 'hidden',
    position: 'relative',
    width: `${size.width}px`,
  }
  const windows = [...views(), ...windowsIn(views()).filter(renderer.windows.shows)]
    .map(view => draw(view, {left: 0, top: 0}))
    .join('')
  const keys = keyboard && bar(size.height - keyboard, keyboard, '#345c', 'keyboard')
  const picture = `<div style="${styleOf(screen)}">${windows}${bar(0, insets.top, '#f008', '')}${
    keys || bar(size.height - insets.bottom, insets.bottom, '#f008', '')
  }${side(0, insets.left)}${side(size.width - insets.right, insets.right)}</div>`

  return {faults: findFaults(renderer, keyboard), picture}
}

type Renderer = ReturnType<typeof startPhone>['renderer']

/** The top modal, or the screen if there is none. */
const getTopViews = ({topWindow, views}: Renderer) => {
  const top = topWindow()
  const upper = top && windowsIn(views()).find(({tag}) => tag === top.tag)
  return upper ? [upper] : views()
}

const lengthOf = (value: unknown) => (typeof value === 'number' ? value : 0)

/** The innermost view that is wider than its parent. By default, React Native doesn't wrap texts in a row. */
const findOverrun = (path: View[], boxOf: Renderer['boxOf']) =>
  path.findLast((view, index) => {
    const outer = path[index - 1]
    const {
      margin,
      marginHorizontal = margin,
      marginLeft,
      marginRight,
      position,
      transform,
    } = view.props
    if (!outer || position === 'absolute' || transform || isWindow(view)) return false
    const [inside, around] = [boxOf(view), boxOf(outer)]
    const pull = (own: unknown) => Math.min(0, lengthOf(own ?? marginHorizontal))
    const start = around.left + lengthOf(paddingOf(outer.props, 'Left')) + pull(marginLeft)
    const end =
      around.left + around.width - lengthOf(paddingOf(outer.props, 'Right')) - pull(marginRight)
    return inside.left < start - 1 || inside.left + inside.width > end + 1
  })

/**
 * Whether Android cuts off a field's Japanese placeholder. The field's line height only applies to entered text: a
 * placeholder has the line height of the system's font, which puts the lowest strokes 1.25 times the font size
 * below the top.
 */
const isPlaceholderCut = ({name, props}: View, {height}: Box) => {
  if (name !== 'AndroidTextInput' || !/[\u3040-\u9fff]/.test(props.placeholder)) return false
  const padding = paddingOf(props, 'Top') + paddingOf(props, 'Bottom')
  return height - padding - 2 * (props.borderWidth ?? 0) < 1.25 * (props.fontSize ?? 14)
}

type Shown = {box: Box; path: View[]; view: View}

/**
 * Whether screen readers skip a control. VoiceOver treats an accessible view as one element, without what is
 * inside it. Within a text, Android's screen reader only finds links (TextLayoutManager.kt).
 */
const isSkipped = ({path, view}: Shown, platform: string) => {
  const {accessibilityRole, onClick, role = accessibilityRole} = view.props
  return platform === 'ios'
    ? (isField(view) || Boolean(onClick && view.props.accessible)) && path.some(isOneElement)
    : view.name === 'RCTVirtualText' && Boolean(onClick) && role !== 'link'
}
const isOneElement = (view: View) => Boolean(view.props.accessible) && !isText(view)

/**
 * Lists fields, texts and buttons that are behind a system bar or the keyboard, or outside the screen, and
 * controls that screen readers skip.
 */
const findFaults = (renderer: Renderer, keyboard: number) => {
  const {boxOf, screen} = renderer
  const {insets, size} = screen
  const bottom = size.height - (keyboard || insets.bottom)
  const list: Shown[] = []
  const visit = (view: View, path: View[]) => {
    const box = boxOf(view)
    if (view.props.opacity === 0 || (isClipping(view) && box.height === 0)) return
    list.push({box, path, view})
    shown(view).forEach(child => visit(child, [...path, view]))
  }
  for (const view of getTopViews(renderer)) visit(view, [])

  const faults: string[] = []
  for (const {box, path, view} of list) {
    const isWanted = isField(view) || isPressable(view) || (isText(view) && !path.some(isPressable))
    const name = nameOf(view).trim().slice(0, 40)
    const isAside = box.left + box.width <= 0 || box.left >= size.width
    if (!isWanted || !name || isAside || box.width < 1 || box.height < 1) continue
    const scroller = scrollerAround(path)
    let [low, high] = [0, 0]
    if (scroller) {
      // How far the view can still be scrolled in each direction.
      const last = scroller.children.at(-1)
      const content = last && boxOf(last)
      const outer = boxOf(scroller)
      const {contentInset, contentInsetBottom} = {
        ...path[path.indexOf(scroller) - 1]?.props,
        ...scroller.props,
      }
      const room = contentInsetBottom ?? contentInset?.bottom ?? 0
      if (content) {
        high = Math.max(0, content.top + content.height + room - outer.top - outer.height)
        low = Math.max(0, outer.top - content.top)
      }
    }
    const end = box.top + box.height
    const sideways = path.some(isSideways)
    const wrong =
      end - high > bottom + 1
        ? `ends at ${Math.round(end - high)}, ${keyboard ? 'the keyboard' : 'the bar'} begins at ${bottom}`
        : box.top + low < insets.top - 1
          ? `begins at ${Math.round(box.top + low)}, the status bar ends at ${insets.top}`
          : !sideways &&
              (box.left < insets.left - 1 || box.left + box.width > size.width - insets.right + 1)
            ? `from ${Math.round(box.left)} to ${Math.round(box.left + box.width)} of ${insets.left}-${size.width - insets.right}`
            : undefined
    if (wrong) faults.push(`${name}: ${wrong}${scroller ? ', also when scrolled' : ''}`)
    if (isPlaceholderCut(view, box)) faults.push(`${name}: the placeholder is cut off`)
  }
  for (const item of list) {
    if (isSkipped(item, screen.platform)) {
      faults.push(`${nameOf(item.view).trim().slice(0, 40)}: skipped by screen readers`)
    }
  }
  for (const {path, view} of list) {
    const isRead = isField(view) || isPressable(view) || isText(view)
    const wide = isRead && !path.some(isSideways) && findOverrun([...path, view], boxOf)
    const name = nameOf(view).trim().slice(0, 40)
    if (!wide || !name) continue
    const {left, width} = boxOf(wide)
    faults.push(
      `${name}: from ${Math.round(left)} to ${Math.round(left + width)}, wider than its row`,
    )
  }
  return [...new Set(faults)]
}

/** Saves several screens as one image. */
export const savePicture = async (file: string, pictures: string[], columns = pictures.length) => {
  const browser = await openBrowser()
  const page = await browser.newPage({deviceScaleFactor: 1})
  await page.setContent(
    `<style>${[400, 500, 600, 700].map(weight => `@font-face{font-family:Roboto;font-weight:${weight};src:url(data:font/ttf;base64,${readFileSync(fontFile(weight)).toString('base64')})}`).join('')}*{box-sizing:border-box}</style><body style="background:#444;display:inline-grid;grid-template-columns:repeat(${columns},max-content);font-family:Roboto,sans-serif;gap:12px;margin:0">${pictures.join('')}`,
  )
  await page.locator('body').screenshot({path: file})
  await browser.close()
}

if (import.meta.main) {
  const args = process.argv.slice(2)
  const [file = 'phone.png', ...steps] = args.filter(arg => !arg.startsWith('--'))
  const backEnd = await startOnFreePorts()
  await addSamples(backEnd.world)
  const phone = await openPhone(backEnd, {
    as: args.find(arg => arg.startsWith('--as='))?.slice(5) as Person | undefined,
    isSmall: args.includes('--small'),
    platform: args.includes('--ios') ? 'ios' : 'android',
  })
  await phone.go(steps)
  const {faults, picture} = phone.look()
  await savePicture(file, [picture])
  console.log([...phone.failures, ...faults].join('\n') || 'Everything is in reach.')
  process.exit()
}
