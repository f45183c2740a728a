/** A native view in the React Native tree. */
export class View {
  readonly children: View[]
  readonly handle: unknown
  readonly name: string
  readonly props: Record<string, any>
  readonly tag: number
  /** Reanimated passes objects with this key on unchanged. */
  readonly REANIMATED_MAGIC_KEY = true

  constructor({children, handle, name, props, tag}: Omit<View, 'REANIMATED_MAGIC_KEY'>) {
    this.children = children
    this.handle = handle
    this.name = name
    this.props = props
    this.tag = tag
  }
}
