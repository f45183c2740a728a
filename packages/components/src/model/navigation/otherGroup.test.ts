import {homeOfOtherGroup} from './otherGroup'
import type {ScreenState} from './routeState'

const home = ([stack, ...screens]: readonly string[]): ScreenState => {
  const tab = {
    name: stack,
    state: {index: screens.length - 1, routes: screens.map(name => ({name}))},
  }
  return {routes: [{name: 'Home', state: {routes: [tab]}}]}
}

const names = (state: ScreenState): string =>
  state.routes.map(({name, state: inner}) => (inner ? `${name} (${names(inner)})` : name)).join()

const inbox = 'NotificationCenterStack'
const open = home(['GroupSettingsStack', 'GroupSettingsScreen', 'RolesScreen', inbox])

it.each([
  [['TopicsStack', 'TopicsScreen', 'TopicsChatScreen'], `TopicsScreen,${inbox},TopicsChatScreen`],
  [['TopicsStack', 'TopicsScreen'], 'TopicsScreen'],
  [['EventsStack', 'Events', 'EventScreen'], `Events,${inbox},EventScreen`],
  [['EventsStack', 'EventSummaryScreen'], `TopicsScreen,${inbox}),EventsStack (EventSummaryScreen`],
] as const)(
  'opens %j of another group on top of the open personal screens',
  (screens, expected) => {
    const state = homeOfOtherGroup(home(screens), open)
    expect(names(state)).toContain(`Stack (${expected}))`)
  },
)

it.each([
  ['MyAccountScreen', 'TopicsScreen,MyAccountStack'],
  ['MySettingsScreen', 'TopicsScreen,MyAccountStack (MySettingsScreen),MyAccountStack'],
])(
  'going back to %s takes one press after the account has opened for another group',
  (screen, expected) => {
    const account = {name: 'MyAccountStack', state: {index: 0, routes: [{name: screen}]}}
    const state = homeOfOtherGroup(home(['TopicsStack', 'TopicsScreen', 'MyAccountStack']), {
      routes: [{name: 'TopicsStack', state: {index: 1, routes: [{name: 'TopicsScreen'}, account]}}],
    })
    expect(names(state)).toBe(`Home (TopicsStack (${expected}))`)
  },
)
