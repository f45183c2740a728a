type EventValue =
  | boolean
  | number
  | string
  | readonly string[]
  | {readonly [name: string]: EventValue}
  | null
  | undefined

/** The parameters of an event. */
export type EventProperties = Readonly<Record<string, EventValue>>
