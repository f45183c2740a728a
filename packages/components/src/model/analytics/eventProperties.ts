type EventValue =
  | boolean
  | number
  | string
  | readonly string[]
  | {readonly [name: string]: EventValue}
  | null
  | undefined

/** The properties of an analytics event. */
export type EventProperties = Readonly<Record<string, EventValue>>
