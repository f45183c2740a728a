/*
 * Checks in the running app that large groups and many roles don't slow down the member screens.
 * addGroup writes groups of a chosen size into the database, and pages signed in as their leader
 * then open them. One export counts the requests of a page load, the other times searching,
 * opening a role editor and loading the list. Pairs of results are passed on with the small group
 * first, which compare relies on.
 */
import type {Page} from 'playwright-core'
import {createGroup} from '../packages/emulators/src/records/createGroup.ts'
import {compareTimes, median, type Ratio, timeOf} from './ratio.ts'
import {type App, withApp} from './withApp.ts'

export {prepare} from './withApp.ts'

const leader = {phoneNumber: '+12025550101', userId: 'sample-leader'}

type GroupSize = {memberCount: number; roleCount: number}

/** All members have the first role. */
const addGroup = ({world: {database}}: App, {memberCount, roleCount}: GroupSize) => {
  // The name contains both sizes, which tells the groups apart when several belong to the same
  // leader.
  const name = `${memberCount} members, ${roleCount} roles`
  const groupId = createGroup(database, {name, ownerId: leader.userId})
  const members = Object.fromEntries(
    Array.from({length: memberCount}, (_, id) => [
      `runner-${id}`,
      {
        aboutMe: `${['Coffee', 'Tea', 'Hills', '朝'][id % 4]} and a long run on day ${id}`,
        fullName: `${['Aiko', 'Ben', 'Carmen', 'Élise'][id % 4]} ${(id * 7919) % 5000}`,
        joinTimestamp: Date.now() - id * 60_000_000,
        // Inactive members would be hidden during the test.
        lastActiveTimestamp: Date.now(),
        updatedAt: Date.now() - id,
      },
    ]),
  )
  // The other functions wait for "Role 0", so a group needs at least one role. Only role-0 gets
  // members, and the leader isn't among them.
  const roles = Array.from({length: roleCount}, (_, order) => ({
    communityId: groupId,
    createdAt: 1,
    id: `role-${order}`,
    name: `Role ${order}`,
    order: order + 1,
    roleType: 'custom',
    updatedAt: 1,
  }))
  // The member lists are written as a whole, so the leader's record that createGroup left behind
  // is read first and written along with the others.
  const {[leader.userId]: own} =
    database.read<Record<string, unknown>>(`communityActiveMembers/${groupId}`) ?? {}
  database.write({
    [`communityActiveMembers/${groupId}`]: {...members, [leader.userId]: own},
    [`communityMembers/${groupId}`]: {...members, [leader.userId]: own},
    [`communityRoleMembers/${groupId}/role-0`]: Object.fromEntries(
      Object.keys(members).map(userId => [userId, true]),
    ),
    ...Object.fromEntries(roles.map(role => [`communityRoles/${groupId}/${role.id}`, role])),
    [`userSettings/${leader.userId}/groupSettings/${groupId}/onboardingRequired`]: null,
  })
  return groupId
}

/** Runs in the page: measures the time from typing a letter to the rendered search results. */
const typeLetters = async () => {
  // The function is sent to the page as text, so it can't use variables or imports from this
  // module.
  const field = document.querySelector<HTMLInputElement>('[data-testid=Members_FilterInput]')
  if (!field) throw new Error('The member list has no search field')
  // React ignores input events if the value was set through the field itself.
  const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set
  const nextFrame = () => new Promise(resolve => requestAnimationFrame(resolve))
  const times: number[] = []
  // Each letter has different results.
  for (const text of ['c', 'b', 'a', 'e']) {
    // Looked up again for each letter, in case the search has replaced the element.
    const list = document.querySelector('[data-testid=members-scrollview]')
    const before = list?.textContent
    const start = performance.now()
    setValue?.call(field, text)
    field.dispatchEvent(new Event('input', {bubbles: true}))
    // Ends with the first change of the list's text, or after 3 seconds if nothing changes. A
    // search without a visible effect therefore counts as about 3,000 ms instead of hanging.
    while (list?.textContent === before && performance.now() - start < 3000) await nextFrame()
    // Waits one more frame so that the new results can be drawn. This adds the same small amount
    // to both group sizes.
    await nextFrame()
    times.push(performance.now() - start)
  }
  return times
}

const openTab = async (app: App, groupId: string) => {
  const page = await app.openPhone(`/members/${groupId}`, {signedInAs: leader.phoneNumber})
  await page.getByTestId('members-role-members-1').first().waitFor()
  return page
}

/** Loads the app on the member list and waits for the roles. */
const startAt = async (page: Page, groupId: string) => {
  // This is a full page load, even if the page already shows this address. The origin comes from
  // the current address, so the page has to be in the app already.
  await page.goto(new URL(`/members/${groupId}`, page.url()).href)
  await page.getByText('Role 0 (').waitFor()
}

export const count = () =>
  withApp(async (app): Promise<Ratio[]> => {
    const countRequests = async (roleCount: number) => {
      const groupId = addGroup(app, {memberCount: 50, roleCount})
      const page = await app.openPhone('/', {signedInAs: leader.phoneNumber})
      // The first visit may repeat a request when the app learns that the user leads the group.
      await startAt(page, groupId)
      // Lets the requests of the first visit end before counting starts, so that none of them are
      // added to the second visit.
      await page.waitForLoadState('networkidle')
      let requests = 0
      page.on('request', request => {
        if (request.url().includes('api-fetch')) requests += 1
      })
      await startAt(page, groupId)
      await page.waitForLoadState('networkidle')
      await page.context().close()
      return requests
    }
    const few = await countRequests(4)
    const many = await countRequests(40)
    // The limit of 1 means that 40 roles may not cause a single request more than 4 roles: 11
    // requests compared to 10 would give 1.1.
    return [
      {
        atMost: 1,
        detail: `${many} compared to ${few}`,
        ratio: many / few,
        label: 'Requests of a member list with 40 roles, compared to 4',
      },
    ]
  })

export const measure = () =>
  withApp(async (app): Promise<Ratio[]> => {
    const small = addGroup(app, {memberCount: 50, roleCount: 4})
    const large = addGroup(app, {memberCount: 5000, roleCount: 4})
    const manyRoles = addGroup(app, {memberCount: 50, roleCount: 40})

    const search = async () => {
      // Both pages stay open during the whole search, but the letters are typed in one page at a
      // time.
      const pages = await Promise.all([openTab(app, small), openTab(app, large)])
      const [few, many] = pages
      // Waits until the new pages have finished rendering.
      await few.waitForTimeout(1500)
      const times = {few: [] as number[], many: [] as number[]}
      // The first search prepares the texts for all following ones.
      for (const page of pages) await page.evaluate(typeLetters)
      // Alternates between both pages, so that other load on the machine affects both.
      for (let round = 0; round < 5; round += 1) {
        // Five rounds of four letters give 20 times per page. Each round starts with "c" after the
        // "e" of the previous one, so its first letter changes the results too.
        times.few.push(...(await few.evaluate(typeLetters)))
        times.many.push(...(await many.evaluate(typeLetters)))
      }
      for (const page of pages) await page.context().close()
      return [median(times.few), median(times.many)] as const
    }
    const openEditor = async (groupId: string) => {
      const page = await openTab(app, groupId)
      // Waits until the new page has finished rendering.
      await page.waitForTimeout(1500)
      // The exact match skips longer texts that merely contain the name, such as "Role 0 (".
      await page.getByText('Role 0', {exact: true}).first().click()
      await page.getByTestId('MemberRoles_ManageRole').click()
      // Only the step from the edit button to the member picker is timed. Loading the page and
      // reaching the role happen before.
      const time = await timeOf(async () => {
        await page.getByTestId('MemberRoles_EditRole').click()
        await page.getByTestId('MemberPicker_Open').waitFor()
      })
      await page.context().close()
      return time
    }
    const openWithRoles = async (groupId: string) => {
      // Both measurements start from the small group, so they begin with the same page and differ
      // only in the group that is loaded next.
      const page = await openTab(app, small)
      const time = await timeOf(() => startAt(page, groupId))
      await page.context().close()
      return time
    }

    const letters = await search()
    // Awaited one after another, so that the two pages don't compete for the processor.
    const editors = [await openEditor(small), await openEditor(large)] as const
    const tabs = [await openWithRoles(small), await openWithRoles(manyRoles)] as const
    const compare = (label: string, [few, many]: readonly [number, number]): Ratio => ({
      ...compareTimes(many, few),
      atMost: 1.5,
      label,
    })
    return [
      compare('Searching for a letter among 5,000 members, compared to 50', letters),
      compare('Opening the editor of a role with 5,000 members, compared to 50', editors),
      compare('Opening the member list with 40 roles, compared to 4', tabs),
    ]
  })
