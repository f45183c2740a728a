import type {RouteProp} from '@react-navigation/native'
import type {NativeStackNavigationOptions} from '@react-navigation/native-stack'
import type {ComponentType} from 'react'
import type {LinkQuery} from './links/pathSegments'
import type {StackName} from './stackRoots'

/** Every screen of the app: each area adds its own to this list, beside its table of them. */
export type ScreenName = keyof ReactNavigation.RootParamList

type WithParams<Name, Params> = undefined extends Params
  ? {params?: Params; screen: Name}
  : {params: Params; screen: Name}

type OpenedScreen = {
  [Name in ScreenName]: WithParams<Name, ReactNavigation.RootParamList[Name]>
}[ScreenName]

/** A stack is opened with one of its screens, or with its first one. */
type StackParams = OpenedScreen | {params?: OpenedScreen; screen: StackName} | undefined

/** Every place that the app can go to. */
export type PlaceName = 'Home' | ScreenName | StackName
export type ParamsOf<Name extends PlaceName> = Name extends ScreenName
  ? ReactNavigation.RootParamList[Name]
  : StackParams

/** What a screen reads of its own place: `useRoute<RouteOf<'GroupPageScreen'>>()`. */
export type RouteOf<Name extends ScreenName> = RouteProp<{[Own in Name]: ParamsOf<Own>}, Name>

type IdsOf<Pattern extends string> = Pattern extends `${string}:${infer Id}/${infer Rest}`
  ? Id | IdsOf<`/${Rest}`>
  : Pattern extends `${string}:${infer Id}`
    ? Id
    : never

type NeededIds<Params> = {
  [Name in keyof Params]-?: undefined extends Params[Name] ? never : Name
}[keyof Params]

/** A path that opens a screen, with the stack where it opens. */
type ScreenLink<Ids = never> = {
  /** What the screen gets beside the ids of the path. */
  params?: Readonly<Record<string, boolean | string>>
  pattern: string
  stack: StackName
  /** Never there; it lets the check see that the path names all that the screen needs. */
  names?: (id: Ids) => void
}

export const link = <Pattern extends string, Fixed extends string = never>(
  stack: StackName,
  pattern: Pattern,
  params?: Readonly<Record<Fixed, boolean | string>>,
): ScreenLink<IdsOf<Pattern> | NoInfer<Fixed>> => ({params, pattern, stack})

export type Screen<Link extends ScreenLink = ScreenLink> = {
  /** Answered by a function, so that a screen's code runs when the screen first opens. */
  component: () => ComponentType
  /** The first one is what the address bar shows. */
  links?: readonly Link[]
  options?: NativeStackNavigationOptions
  /**
   * What its links may bring beside the ids of their paths. Anybody can write a link: it tells where to
   * go, and never what is true.
   */
  query?: LinkQuery
  /**
   * The stacks that hold it, beside those where its links open; "everywhere" are all that open above a
   * group's tabs or beside them.
   */
  stacks: readonly ('everywhere' | StackName)[]
}

/** Each of a screen's paths names all that the screen can't do without. */
export type ScreenNamed<Name extends ScreenName> = Screen<ScreenLink<NeededIds<ParamsOf<Name>>>> & {
  query?: LinkQuery<NonNullable<ParamsOf<Name>>>
}

/** What an area tells of its screens: where each stands, what it draws, which paths open it. */
export type ScreenTable = {[Name in ScreenName]?: ScreenNamed<Name>}
