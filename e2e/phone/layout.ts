/** Where each view stands on the screen, by the layout engine that phones use. */
import Yoga, {
  Align,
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
import type {View} from './View.ts'

export type Box = {height: number; left: number; top: number; width: number; x: number; y: number}

const config = Yoga.Config.create()
config.setErrata(Errata.Classic)
config.setPointScaleFactor(3)

/** "space-between" is "SpaceBetween" there. */
const pick = <T>(list: T, text: string): never =>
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
  alignContent: (node, value) => node.setAlignContent(pick(Align, value)),
  alignItems: (node, value) => node.setAlignItems(pick(Align, value)),
  alignSelf: (node, value) => node.setAlignSelf(pick(Align, value)),
  aspectRatio: (node, value) => node.setAspectRatio(Number(value) || undefined),
  borderWidth: (node, value) => node.setBorder(Edge.All, value),
  bottom: (node, value) => node.setPosition(Edge.Bottom, value),
  columnGap: (node, value) => node.setGap(Gutter.Column, value),
  display: (node, value) => node.setDisplay(pick(Display, value)),
  end: (node, value) => node.setPosition(Edge.End, value),
  flex: (node, value) => node.setFlex(value),
  flexBasis: (node, value) => node.setFlexBasis(value),
  flexDirection: (node, value) => node.setFlexDirection(pick(FlexDirection, value)),
  flexGrow: (node, value) => node.setFlexGrow(value),
  flexShrink: (node, value) => node.setFlexShrink(value),
  flexWrap: (node, value) => node.setFlexWrap(value === 'nowrap' ? Wrap.NoWrap : pick(Wrap, value)),
  gap: (node, value) => node.setGap(Gutter.All, value),
  height: (node, value) => node.setHeight(value),
  inset: (node, value) => node.setPosition(Edge.All, value),
  justifyContent: (node, value) => node.setJustifyContent(pick(Justify, value)),
  left: (node, value) => node.setPosition(Edge.Left, value),
  margin: (node, value) => node.setMargin(Edge.All, value),
  maxHeight: (node, value) => node.setMaxHeight(value),
  maxWidth: (node, value) => node.setMaxWidth(value),
  minHeight: (node, value) => node.setMinHeight(value),
  minWidth: (node, value) => node.setMinWidth(value),
  overflow: (node, value) => node.setOverflow(pick(Overflow, value)),
  padding: (node, value) => node.setPadding(Edge.All, value),
  position: (node, value) => node.setPositionType(pick(PositionType, value)),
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

/** Letters of a middling font: Japanese ones are as wide as they are high. */
const measureText = (view: View, text: string, limit: number) => {
  const {fontSize = 14, lineHeight = Math.ceil(fontSize * 1.2), numberOfLines = 0} = view.props
  const widths = text
    .split('\n')
    .map(line =>
      Array.from(line).reduce((sum, letter) => sum + fontSize * (letter > '\u2e80' ? 1 : 0.5), 0),
    )
  const lines = widths.reduce((sum, width) => sum + Math.max(1, Math.ceil(width / limit)), 0)
  return {
    height: lineHeight * (numberOfLines ? Math.min(lines, numberOfLines) : lines),
    width: Math.min(limit, Math.max(...widths)),
  }
}

const textual = new Set([
  'AndroidTextInput',
  'RCTText',
  'RCTSinglelineTextInputView',
  'RCTMultilineTextInputView',
])

const build = (view: View): Node => {
  const node = Yoga.Node.createWithConfig(config)
  for (const [name, value] of Object.entries(view.props)) {
    if (value !== null && value !== undefined) setters[name]?.(node, value)
  }
  if (textual.has(view.name)) {
    node.setMeasureFunc((width, widthMode, height, heightMode) => {
      const limit = widthMode === MeasureMode.Undefined ? Infinity : width
      const text = textOf(view) || view.props.text || view.props.placeholder || ' '
      const size = measureText(view, text, limit)
      return {
        height: heightMode === MeasureMode.Exactly ? height : size.height,
        width: widthMode === MeasureMode.Exactly ? width : size.width,
      }
    })
  } else {
    view.children.forEach((child, index) => node.insertChild(build(child), index))
  }
  return node
}

export const layOut = (views: View[], size: {height: number; width: number}) => {
  const boxes = new Map<number, Box>()
  const place = (view: View, node: Node | undefined, outer: Box) => {
    const {height, left, top, width} = node?.getComputedLayout() ?? {...outer, left: 0, top: 0}
    const box = {height, left: outer.left + left, top: outer.top + top, width, x: left, y: top}
    boxes.set(view.tag, box)
    view.children.forEach((child, index) =>
      place(child, textual.has(view.name) ? undefined : node?.getChild(index), box),
    )
  }
  const root = Yoga.Node.createWithConfig(config)
  views.forEach((view, index) => root.insertChild(build(view), index))
  root.calculateLayout(size.width, size.height, Direction.LTR)
  views.forEach((view, index) =>
    place(view, root.getChild(index), {...size, left: 0, top: 0, x: 0, y: 0}),
  )
  root.freeRecursive()
  return boxes
}
