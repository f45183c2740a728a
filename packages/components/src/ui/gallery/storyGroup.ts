import type {UnknownAction} from '@reduxjs/toolkit'
import type {ComponentType, ReactNode} from 'react'

/** Stands around each story of a group. */
export type Decorator = ComponentType<{children: ReactNode}>

/** One component in all its states. */
export type StoryGroup = {
  /** The first one lies innermost. */
  decorators?: readonly Decorator[]
  /** What the store of each story has heard beside the samples that all begin with. */
  given?: readonly UnknownAction[]
  /** By name; " > " separates the steps of a scenario, "; " joins conditions. */
  stories: Readonly<Record<string, ComponentType>>
  /** A path of names, as in "Content/PageCard". */
  title: string
}
