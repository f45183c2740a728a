/** What stands for a native view in the script. */
export class View {
  readonly children: View[]
  readonly handle: unknown
  readonly name: string
  readonly props: Record<string, any>
  readonly tag: number
  /** By this the animations' library knows native things, which it hands on as they are. */
  readonly REANIMATED_MAGIC_KEY = true

  constructor({children, handle, name, props, tag}: Omit<View, 'REANIMATED_MAGIC_KEY'>) {
    this.children = children
    this.handle = handle
    this.name = name
    this.props = props
    this.tag = tag
  }
}
