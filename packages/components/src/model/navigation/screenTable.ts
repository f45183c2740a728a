import type {RouteProp} from '@react-navigation/native'
import type {NativeStackNavigationOptions} from '@react-navigation/native-stack'
import type {ComponentType} from 'react'
import type {LinkQuery} from './links/pathSegments'
import type {StackName} from './stackRoots'

/**
 * Every screen of the app. Each feature adds its screens to RootParamList, next to its screen
 * table.
 */
export type ScreenName = keyof ReactNavigation.RootParamList

type WithParams<Name, Params> = undefined extends Params
  ? {params?: Params; screen: Name}
  : {params: Params; screen: Name}

type OpenedScreen = {
  [Name in ScreenName]: WithParams<Name, ReactNavigation.RootParamList[Name]>
}[ScreenName]

/** A stack opens with the given screen, or with its first one. */
type StackParams = OpenedScreen | {params?: OpenedScreen; screen: StackName} | undefined

/** Every screen or stack that the app can navigate to. */
export type DestinationName = 'Home' | ScreenName | StackName
export type ParamsOf<Name extends DestinationName> = Name extends ScreenName
  ? ReactNavigation.RootParamList[Name]
  : StackParams

/** The type of a screen's own route: `useRoute<RouteOf<'GroupPageScreen'>>()`. */
export type RouteOf<Name extends ScreenName> = RouteProp<{[Own in Name]: ParamsOf<Own>}, Name>

type IdsOf<Pattern extends string> = Pattern extends `${string}:${infer Id}/${infer Rest}`
  ? Id | IdsOf<`/${Rest}`>
  : Pattern extends `${string}:${infer Id}`
    ? Id
    : never

type NeededIds<Params> = {
  [Name in keyof Params]-?: undefined extends Params[Name] ? never : Name
}[keyof Params]

/** A path that opens a screen, and the stack in which it opens. */
type ScreenLink<Ids = never> = {
  /** Fixed params, in addition to the ids in the path. */
  params?: Readonly<Record<string, boolean | string>>
  pattern: string
  stack: StackName
  /**
   * Never set. Lets the type check ensure that the path contains every id that the screen requires.
   */
  names?: (id: Ids) => void
}

export const link = <Pattern extends string, Fixed extends string = never>(
  stack: StackName,
  pattern: Pattern,
  params?: Readonly<Record<Fixed, boolean | string>>,
): ScreenLink<IdsOf<Pattern> | NoInfer<Fixed>> => ({params, pattern, stack})

export type Screen<Link extends ScreenLink = ScreenLink> = {
  /** A function, so that the screen's code is loaded when the screen first opens. */
  component: () => ComponentType
  /** The address bar shows the first one. */
  links?: readonly Link[]
  options?: NativeStackNavigationOptions
  /**
   * The query parameters that links may pass. Anybody can write a link, so use them to choose what
   * to show, never as trusted facts.
   */
  query?: LinkQuery
  /**
   * Stacks that contain the screen, in addition to those of its links. "everywhere" means all
   * stacks that open on top of a group's tabs or beside them.
   */
  stacks: readonly ('everywhere' | StackName)[]
}

/** A screen whose paths must contain every param that it requires. */
export type ScreenNamed<Name extends ScreenName> = Screen<ScreenLink<NeededIds<ParamsOf<Name>>>> & {
  query?: LinkQuery<NonNullable<ParamsOf<Name>>>
}

/** The screens of a feature: their component, stacks and paths. */
export type ScreenTable = {[Name in ScreenName]?: ScreenNamed<Name>}
