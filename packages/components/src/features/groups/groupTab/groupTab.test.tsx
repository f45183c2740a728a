/*
 * Renders GroupSettings on prepared data and checks what different members see and what their
 * presses do. Each test goes through openTab, which fills the query cache, builds the store's
 * state, wraps the tab in its providers and returns two mocks, one for logged events and one for
 * navigation. The cases cover the short link, the admin's checklist and the milestone badges.
 */
import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {setStringAsync} from 'expo-clipboard'
import {PaperProvider} from 'react-native-paper'
import {Provider} from 'react-redux'
import {Hosts} from '@/config/settings'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {LoggingContext} from '@/model/analytics/LoggingContext'
import {LoggingService} from '@/model/analytics/LoggingService'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {CommunityContext} from '@/model/groups/CommunityContext'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {
  type CommunityChecklistItem,
  CommunityChecklistQueryKey,
} from '@/model/groups/useFetchCommunityChecklist'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import type {RolePermissions} from '@/model/roles/roleRecords'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {GroupSettings} from './GroupSettings'

// Resolves to true like a successful copy, which the confirmation after copying depends on.
jest.mock('expo-clipboard', () => ({setStringAsync: jest.fn(async () => true)}))
// Keeps the tests off the database, so the data comes from the cache and the state prepared below.
jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))
// These sections load their own data.
jest.mock('@/features/content/benefits/Benefits', () => ({Benefits: () => null}))
jest.mock('@/features/content/pages/Documents', () => ({Documents: () => null}))

/**
 * The tests share one client, so its cache is cleared after each of them to keep their data apart.
 */
const client = createQueryClient()
afterEach(() => clearQueryCache(client))

/**
 * By default the user is a plain member without permissions, in a group with a short link and no
 * checklist.
 */
const openTab = async ({
  checklist = [],
  member = {},
  rolePermissions = {},
  vanityUrl = 'owls',
}: {
  checklist?: CommunityChecklistItem[]
  member?: CommunityMemberRecord
  rolePermissions?: RolePermissions
  vanityUrl?: string
}) => {
  // Filled before rendering, so the queries have data from the start and the tab can skip its
  // skeleton.
  client.setQueryData(CommunityStateQueryKey('run'), {rolePermissions})
  client.setQueryData(CommunityChecklistQueryKey('run'), {checklist})
  const profile = {communityId: 'run', communityName: 'Night Owls', vanityUrl}
  // The group id "run" must be the same in the query keys, this state and the context, or the tab
  // would look up data that isn't there.
  const state = {
    auth: {activeUserId: 'me'},
    communities: {
      FIELD_ACTIVE_COMMUNITY_ID: 'run',
      FIELD_COMMUNITY_MEMBERS: {run: {me: member}},
    },
    communityProfiles: {FIELD_COMMUNITY_PROFILES: {run: profile}},
    photos: {},
    stripe: {},
    ui: {},
    userSettings: {},
  }
  const logger = new LoggingService()
  // The spy records the calls and still runs the real method.
  const logEvent = jest.spyOn(logger, 'logEvent')
  // One mock serves three navigation methods, so a test can count what was opened whichever way it
  // was done.
  const opened = jest.fn()
  const navigation = partialNavigation({
    goToDeepLink: opened,
    goToExternalUri: opened,
    goToGroup_Events: opened,
  })
  // The reducer returns the same state for every action, so nothing that is dispatched changes
  // what the tab shows.
  await render(
    <QueryClientProvider client={client}>
      <Provider store={configureStore({reducer: () => state})}>
        <LoggingContext value={logger}>
          <ZorviNavigationProvider value={navigation}>
            <CommunityContext value={{communityId: 'run', communityProfile: profile}}>
              <PaperProvider>
                <SnackbarDispatchContext value={jest.fn()}>
                  <GroupSettings focused />
                </SnackbarDispatchContext>
              </PaperProvider>
            </CommunityContext>
          </ZorviNavigationProvider>
        </LoggingContext>
      </Provider>
    </QueryClientProvider>,
  )
  return {logEvent, opened}
}

/**
 * The link as it is displayed, without a scheme. The copied text is expected to have one.
 */
const link = `${Hosts.groupLink}/owls`

it('shows the short link to members who may invite, and copies its full URL', async () => {
  const {logEvent} = await openTab({rolePermissions: {invitesCreate: true}})
  // The press lands on the text, and fireEvent looks up the tree for the nearest handler, which
  // belongs to the row around it.
  await fireEvent.press(await screen.findByText(link))
  expect(setStringAsync).toHaveBeenCalledWith(`https://${link}`)
  expect(await screen.findByText('Link copied!')).toBeVisible()
  expect(logEvent).toHaveBeenCalledWith(AnalyticsEvent.VanityUrl_Copied, {context: 'groupTab'})
})

// The last column says whether the invite button stays. Lacking permission hides the whole row,
// while lacking a short link hides just the link.
it.each([
  ['a member who may not invite', {}, 'owls', false],
  ['a group without a short link', {invitesCreate: true}, '', true],
])('shows no link for %s', async (_, rolePermissions, vanityUrl, canInvite) => {
  await openTab({rolePermissions, vanityUrl})
  expect(screen.queryByText(new RegExp(Hosts.groupLink))).toBeNull()
  expect(screen.queryAllByTestId('GroupSettings_Invite')).toHaveLength(canInvite ? 1 : 0)
})

describe('the checklist', () => {
  // One step for each case: finished, without a link, with both links, and with a deep link alone.
  const checklist = [
    {completed: true, deepLink: '/done', id: 'done', title: 'Done'},
    {id: 'bare', title: 'Without a link'},
    {deepLink: '/two', externalLink: 'https://example.com', id: 'both', title: 'Two links'},
    {deepLink: 'groupSettings/run/welcome', id: 'open', title: 'Greet'},
  ]

  it('opens the links of unfinished steps for admins', async () => {
    // `isLead` is what makes the member an admin here.
    const {logEvent, opened} = await openTab({checklist, member: {isLead: true}})
    // Comparing the whole list of calls also proves that the view was logged once and nothing else
    // was.
    expect(logEvent.mock.calls).toEqual([[AnalyticsEvent.GroupAdmin_Checklist_Viewed]])
    // Leaves just the clicks for the last check.
    logEvent.mockClear()
    // All four titles are pressed, but "Done" is finished and "Without a link" has nowhere to go,
    // so two presses have an effect.
    for (const {title} of checklist) await fireEvent.press(screen.getByText(title))
    // Compares the first argument of each call, since the target is all that matters here. The
    // step with two links opens the external one.
    expect(opened.mock.calls.map(([target]) => target)).toEqual([
      'https://example.com',
      'groupSettings/run/welcome',
    ])
    expect(logEvent.mock.calls).toEqual([
      [AnalyticsEvent.GroupAdmin_ChecklistItem_Clicked, {item: 'both'}],
      [AnalyticsEvent.GroupAdmin_ChecklistItem_Clicked, {item: 'open'}],
    ])
  })

  it('is hidden, like the settings button, from members who only have an admin role', async () => {
    // The admin permission of a role is not enough without `isLead`.
    await openTab({checklist, rolePermissions: {admin: true}})
    expect(screen.queryByTestId('GroupSettings_Checklist')).toBeNull()
    expect(screen.queryByTestId('admin-settings-button')).toBeNull()
  })
})

// Each row holds the metrics, the expected badges and the link texts. A badge with "_GoToEvent" is
// still open, and one without it is reached. Attended and hosted events add up: 7 and 2 make 9,
// which leaves 1 to the tenth check-in. Missing metrics leave the first badge open.
it.each([
  [undefined, '_GoToEvent-firstCheckIn', ['Join events']],
  [{allTimeHostCount: 1}, '-firstCheckIn _GoToEvent-tenthCheckIn', ['9 more to go']],
  [
    {allTimeEventAttendanceCount: 7, allTimeHostCount: 2},
    '-firstCheckIn _GoToEvent-tenthCheckIn',
    ['1 more to go'],
  ],
  [{allTimeEventAttendanceCount: 10}, '-firstCheckIn -tenthCheckIn', []],
])(
  'with metrics %j, shows the badges %s and links %j to the events',
  async (metrics, badges, nextSteps) => {
    const {opened} = await openTab({member: {metrics}})
    const testId = 'GroupSettings_CheckInMilestones'
    // The pattern asks for a hyphen after the prefix, so an id that is just the prefix is left
    // out.
    const shown = screen.getAllByTestId(new RegExp(`^${testId}.*-`))
    // Cutting off the prefix turns "GroupSettings_CheckInMilestones-firstCheckIn" into
    // "-firstCheckIn". Joining the rest checks the order of the badges too.
    expect(shown.map(({props}) => props.testID.slice(testId.length)).join(' ')).toBe(badges)
    const steps = screen.queryAllByText(/Join events|more to go/)
    expect(steps.map(({props}) => props.children)).toEqual(nextSteps)
    for (const step of steps) await fireEvent.press(step)
    // Each link text must open something exactly once. With 10 check-ins there are no links, so
    // nothing may be opened.
    expect(opened).toHaveBeenCalledTimes(nextSteps.length)
  },
)
