/** Calculates the position of each view with Yoga, React Native's layout engine. */
import Yoga, {
  Align,
  BoxSizing,
  Direction,
  Display,
  Edge,
  Errata,
  FlexDirection,
  Gutter,
  Justify,
  MeasureMode,
  type Node,
  Overflow,
  PositionType,
  Wrap,
} from 'yoga-layout'
import {getCharacterWidth} from './characterWidths.ts'
import type {View} from './View.ts'

export type Box = {height: number; left: number; top: number; width: number; x: number; y: number}

const config = Yoga.Config.create()
config.setErrata(Errata.Classic)
config.setPointScaleFactor(3)
/** Android devices round positions to other fractions of a point than iPhones. */
const setDensity = (density: number) => config.setPointScaleFactor(density)

/** Converts a style value to Yoga's constant: "space-between" to SpaceBetween. */
const fromYoga = <T>(list: T, text: string): never =>
  list[text.replace(/(?:^|-)(\w)/g, (_, letter) => letter.toUpperCase()) as keyof T] as never

const edges = {
  Bottom: Edge.Bottom,
  End: Edge.End,
  Horizontal: Edge.Horizontal,
  Left: Edge.Left,
  Right: Edge.Right,
  Start: Edge.Start,
  Top: Edge.Top,
  Vertical: Edge.Vertical,
}

type Setter = (node: Node, value: any) => void

const setters: Record<string, Setter> = {
  alignContent: (node, value) => node.setAlignContent(fromYoga(Align, value)),
  alignItems: (node, value) => node.setAlignItems(fromYoga(Align, value)),
  alignSelf: (node, value) => node.setAlignSelf(fromYoga(Align, value)),
  aspectRatio: (node, value) => node.setAspectRatio(Number(value) || undefined),
  borderWidth: (node, value) => node.setBorder(Edge.All, value),
  bottom: (node, value) => node.setPosition(Edge.Bottom, value),
  boxSizing: (node, value) => node.setBoxSizing(fromYoga(BoxSizing, value)),
  columnGap: (node, value) => node.setGap(Gutter.Column, value),
  display: (node, value) => node.setDisplay(fromYoga(Display, value)),
  end: (node, value) => node.setPosition(Edge.End, value),
  flex: (node, value) => node.setFlex(value),
  flexBasis: (node, value) => node.setFlexBasis(value),
  flexDirection: (node, value) => node.setFlexDirection(fromYoga(FlexDirection, value)),
  flexGrow: (node, value) => node.setFlexGrow(value),
  flexShrink: (node, value) => node.setFlexShrink(value),
  flexWrap: (node, value) =>
    node.setFlexWrap(value === 'nowrap' ? Wrap.NoWrap : fromYoga(Wrap, value)),
  gap: (node, value) => node.setGap(Gutter.All, value),
  height: (node, value) => node.setHeight(value),
  inset: (node, value) => node.setPosition(Edge.All, value),
  justifyContent: (node, value) => node.setJustifyContent(fromYoga(Justify, value)),
  left: (node, value) => node.setPosition(Edge.Left, value),
  margin: (node, value) => node.setMargin(Edge.All, value),
  maxHeight: (node, value) => node.setMaxHeight(value),
  maxWidth: (node, value) => node.setMaxWidth(value),
  minHeight: (node, value) => node.setMinHeight(value),
  minWidth: (node, value) => node.setMinWidth(value),
  overflow: (node, value) => node.setOverflow(fromYoga(Overflow, value)),
  padding: (node, value) => node.setPadding(Edge.All, value),
  position: (node, value) => node.setPositionType(fromYoga(PositionType, value)),
  right: (node, value) => node.setPosition(Edge.Right, value),
  rowGap: (node, value) => node.setGap(Gutter.Row, value),
  start: (node, value) => node.setPosition(Edge.Start, value),
  top: (node, value) => node.setPosition(Edge.Top, value),
  width: (node, value) => node.setWidth(value),
}
for (const [name, edge] of Object.entries(edges)) {
  setters[`margin${name}`] = (node, value) => node.setMargin(edge, value)
  setters[`padding${name}`] = (node, value) => node.setPadding(edge, value)
  setters[`border${name}Width`] = (node, value) => node.setBorder(edge, value)
}

export const textOf = (view: View): string =>
  view.name === 'RCTRawText' ? view.props.text : view.children.map(textOf).join('')

export type Run = {size: number; text: string; weight: number; lineHeight: number}
const tables: Record<string, [number[], number[]]> = {
  1.3: [
    [8, 10, 12, 14, 18, 20, 24, 30, 100],
    [10.4, 13, 15.6, 18.8, 21.6, 23.6, 26.4, 30, 100],
  ],
  2: [
    [8, 10, 12, 14, 18, 20, 24, 30, 100],
    [16, 20, 24, 26, 30, 34, 36, 38, 100],
  ],
}
/** Since version 14, Android scales large text less than small text. */
const scaleFontSize = (size: number, scale: number, platform: string) => {
  const table = tables[scale]
  if (platform !== 'android' || !table) return size * scale
  const [from, to] = table
  const next = from.findIndex(one => one >= size)
  if (next < 0) return size
  if (next === 0) return (size * to[0]!) / from[0]!
  const part = (size - from[next - 1]!) / (from[next]! - from[next - 1]!)
  return to[next - 1]! + part * (to[next]! - to[next - 1]!)
}
const scaleOf = (props: View['props'], screen: Screen) => {
  const scale = screen.fontScale ?? 1
  if (scale === 1 || props.allowFontScaling === false) return 1
  return props.maxFontSizeMultiplier >= 1 ? Math.min(scale, props.maxFontSizeMultiplier) : scale
}
/** Applies `textTransform`. Of capitalized words, iOS converts the other letters to lower case. */
const transformText = (text: string, kind: unknown, platform: string) => {
  if (kind === 'uppercase') return text.toUpperCase()
  if (kind !== 'capitalize') return text
  const words = platform === 'ios' ? text.toLowerCase() : text
  return words.replace(/(?:^|\s)\S/g, start => start.toUpperCase())
}
export const runsOf = (view: View, screen: Screen, outer: View['props'] = {}): Run[] => {
  const own: View['props'] = {...outer}
  for (const [name, value] of Object.entries(view.props))
    if (value !== undefined && value !== null) own[name] = value
  if (view.name === 'RCTRawText') {
    const scale = scaleOf(own, screen)
    const base = own.fontSize ?? 14
    const size = scaleFontSize(base, scale, screen.platform)
    const weight = Number(
      own.fontWeight === 'bold' ? 700 : own.fontWeight === 'normal' ? 400 : (own.fontWeight ?? 400),
    )
    return [
      {
        lineHeight: own.lineHeight
          ? scaleFontSize(own.lineHeight, scale, screen.platform)
          : size * 1.172,
        size,
        text: transformText(own.text ?? '', own.textTransform, screen.platform),
        weight,
      },
    ]
  }
  return view.children.flatMap(child => runsOf(child, screen, own))
}
/** The text as the phone draws it. */
export const drawnTextOf = (view: View, screen: Screen) =>
  runsOf(view, screen)
    .map(({text}) => text)
    .join('')
/** Lines break between words, and anywhere in Japanese text. */
const measureRuns = (runs: Run[], numberOfLines: number, limit: number) => {
  let [x, widest, height, lineHeight, lines] = [0, 0, 0, 0, 0]
  const end = () => {
    if (numberOfLines && lines >= numberOfLines) return
    widest = Math.max(widest, x)
    height += lineHeight
    lines++
    x = 0
  }
  for (const {lineHeight: high, size, text, weight} of runs) {
    for (const piece of text.match(
      /\n|[^\S\n]+|[\u2e80-\uffff\u{10000}-\u{10ffff}]|[^\s\u2e80-\uffff\u{10000}-\u{10ffff}]+/gu,
    ) ?? []) {
      lineHeight = Math.max(x ? lineHeight : 0, high)
      if (piece === '\n') {
        end()
        continue
      }
      const width = Array.from(piece).reduce(
        (sum, letter) => sum + size * getCharacterWidth(letter, weight),
        0,
      )
      if (x && x + width > limit + 0.5 && piece.trim()) end()
      if (width > limit + 0.5 && piece.trim()) {
        for (const letter of piece) {
          const one = size * getCharacterWidth(letter, weight)
          if (x + one > limit) end()
          x += one
        }
      } else x += width
    }
  }
  if (x || !lines) end()
  const isCut = Boolean(numberOfLines) && x > 0 && lines >= numberOfLines
  return {
    height: Math.ceil(height),
    isCut,
    lines,
    width: Math.min(limit, Math.ceil(widest * 3) / 3),
  }
}
const measureText = (view: View, text: string, limit: number, screen: Screen) => {
  const {numberOfLines = 0, multiline} = view.props
  const found = runsOf(view, screen)
  const isField = /TextInput/.test(view.name)
  const runs = found.some(run => run.text)
    ? found
    : runsOf(
        {
          ...view,
          children: [{children: [], handle: 0, name: 'RCTRawText', props: {text}, tag: -1} as any],
        } as any,
        screen,
      )
  const size = measureRuns(runs, isField && !multiline ? 1 : numberOfLines, limit)
  return size
}

const textual = new Set([
  'AndroidTextInput',
  'RCTText',
  'RCTSinglelineTextInputView',
  'RCTMultilineTextInputView',
])

export type Screen = {
  fontScale?: number
  isKeyboardOpen?: boolean
  insets: {bottom: number; left: number; right: number; top: number}
  platform: string
  size: {height: number; width: number}
}

/** The size of iOS' `UISwitch` in React Native. Android's is similar. */
const switchSize = {height: 31, width: 53}

const isWindow = ({name}: View) => name.includes('ModalHostView')

/**
 * The frame of a modal. On iPhones, page sheets leave the top edge of the screen visible. On iPads, they are
 * centred, and iOS moves them up while the keyboard is open.
 */
const frameOf = ({props}: View, {insets, isKeyboardOpen, platform, size}: Screen) => {
  const isSheet = platform === 'ios' && props.presentationStyle.endsWith('Sheet')
  const gap = insets.top + 10
  if (!isSheet) return {...size, left: 0, top: 0}
  if (size.width < 700) return {height: size.height - gap, left: 0, top: gap, width: size.width}
  const width = 704
  const top = isKeyboardOpen ? gap : gap + 20
  return {height: size.height - 2 * (gap + 20), left: (size.width - width) / 2, top, width}
}

const build = (view: View, screen: Screen): Node => {
  const node = Yoga.Node.createWithConfig(config)
  for (const [name, value] of Object.entries(view.props)) {
    if (value !== null && value !== undefined) setters[name]?.(node, value)
  }
  if (isWindow(view)) {
    const {height, width} = frameOf(view, screen)
    node.setWidth(width)
    node.setHeight(height)
  }
  if (textual.has(view.name)) {
    node.setMeasureFunc((width, widthMode, height, heightMode) => {
      const limit = widthMode === MeasureMode.Undefined ? Infinity : width
      const text = textOf(view) || view.props.text || view.props.placeholder || ' '
      const size = measureText(view, text, limit, screen)
      return {
        height: heightMode === MeasureMode.Exactly ? height : size.height,
        width: widthMode === MeasureMode.Exactly ? width : size.width,
      }
    })
  } else if (view.name.endsWith('Switch')) {
    node.setMeasureFunc(() => switchSize)
  } else {
    view.children.forEach((child, index) => node.insertChild(build(child, screen), index))
  }
  return node
}

/** The translation of a view by its `transform`. */
const shiftOf = ({props: {transform}}: View, {height, width}: {height: number; width: number}) => {
  const shift = {x: 0, y: 0}
  for (const step of Array.isArray(transform) ? transform : []) {
    const read = (value: unknown, whole: number) =>
      typeof value === 'string' ? (parseFloat(value) / 100) * whole : Number(value ?? 0)
    shift.x += read(step.translateX, width)
    shift.y += read(step.translateY, height)
  }
  return shift
}

type Offsets = Map<number, {x: number; y: number}>

export const layOut = (views: View[], screen: Screen, offsets: Offsets = new Map()) => {
  const {size} = screen
  const boxes = new Map<number, Box>()
  const place = (view: View, node: Node | undefined, around: Box) => {
    const outer = isWindow(view) ? {...around, ...frameOf(view, screen)} : around
    const {height, width, ...corner} = node?.getComputedLayout() ?? {...outer, left: 0, top: 0}
    const {left, top} = isWindow(view) ? {left: 0, top: 0} : corner
    const shift = shiftOf(view, {height, width})
    const box = {
      height,
      left: outer.left + left + shift.x,
      top: outer.top + top + shift.y,
      width,
      x: left,
      y: top,
    }
    boxes.set(view.tag, box)
    const {x, y} = offsets.get(view.tag) ?? {x: 0, y: 0}
    const scrolled = {...box, left: box.left - x, top: box.top - y}
    view.children.forEach((child, index) =>
      place(child, textual.has(view.name) ? undefined : node?.getChild(index), scrolled),
    )
  }
  setDensity(screen.platform === 'android' ? 2.625 : 3)
  const root = Yoga.Node.createWithConfig(config)
  views.forEach((view, index) => root.insertChild(build(view, screen), index))
  root.calculateLayout(size.width, size.height, Direction.LTR)
  views.forEach((view, index) =>
    place(view, root.getChild(index), {...size, left: 0, top: 0, x: 0, y: 0}),
  )
  root.freeRecursive()
  return boxes
}
