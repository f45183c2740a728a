import type {UnknownAction} from '@reduxjs/toolkit'
import type {ComponentType, ReactNode} from 'react'

/** Wraps each story of a group. */
export type Decorator = ComponentType<{children: ReactNode}>

/** A component in all its states. */
export type StoryGroup = {
  /** From the innermost to the outermost. */
  decorators?: readonly Decorator[]
  /** Redux actions dispatched to the store of each story, on top of the shared sample data. */
  initialActions?: readonly UnknownAction[]
  /** By name. " > " separates the steps of a scenario, "; " joins conditions. */
  stories: Readonly<Record<string, ComponentType>>
  /** A path, such as "Content/PageCard". */
  title: string
}
