import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {BrowserContextOptions, Page} from 'playwright-core'
import {openApp} from './app.ts'

const developerApp = process.env.DEVELOPER_APP_URL ?? 'http://localhost:8081'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const openGallery = (query = '', options?: BrowserContextOptions) =>
  app.openPhone(new URL(`/developer/controls${query}`, developerApp).href, options)

const openGroup = (group: string, options?: BrowserContextOptions) =>
  openGallery(`?group=${encodeURIComponent(group)}`, options)

const button = (page: Page, name: string) => page.getByRole('button', {exact: true, name}).first()

const openFromList = async (page: Page, group: string) => {
  await button(page, group).click()
  await page.getByRole('heading', {exact: true, name: group}).first().waitFor()
}

/** Expected lines in the accessibility tree of each group. */
const groups: Record<string, string[]> = {
  buttons: ['button "Join"', 'button "Disabled" [disabled]', 'progressbar'],
  cards: ['button "Create an event"', 'link "our map"', 'button "Read more"'],
  emoji: ['button "Pick an emoji"'],
  flow: ['button "back"', 'button "close"', 'button "Next"'],
  inputs: ['textbox "Name"', 'checkbox "Tell all members" [checked]', 'checkbox "Tell nobody"'],
  layout: ['heading "Event details"', 'button "Continue" [disabled]'],
  listItems: [
    'button "The Hiking Club of the North Side"',
    'textbox "Search by name"',
    'button "Choose a day"',
  ],
  location: ['button "Where?"'],
  menu: ['button "Open rows"'],
  overlays: ['button "sheet"', 'button "toast"'],
  people: ['99+', 'Pending'],
  reorder: ['button "Organizer"'],
  selection: [
    'switch "Waitlist" [checked]',
    'checkbox "Photographers" [checked]',
    'radio "Visible to members" [checked]',
    'button "Open section" [expanded]',
  ],
  tips: ['button "Close"', 'button "Priority access"'],
}

test('every control has a role, a name and a state', async t => {
  const page = await openGallery('', {viewport: {height: 2200, width: 390}})
  const readAccessibilityTree = () => page.locator('body').ariaSnapshot()
  for (const [group, expected] of Object.entries(groups)) {
    await t.test(group, async () => {
      await openFromList(page, group)
      const deadline = Date.now() + 30_000
      let tree = await readAccessibilityTree()
      while (!expected.every(control => tree.includes(control)) && Date.now() < deadline) {
        tree = await readAccessibilityTree()
      }
      for (const control of expected) assert.ok(tree.includes(control), `${control} in\n${tree}`)
      assert.doesNotMatch(tree, /- (button|checkbox|link|radio|switch|textbox)(:| \[|$)/m)
      await page.screenshot({path: `.cache/pictures/${group}.png`})
      await page.goBack()
    })
  }
})

test('labels stay readable when the device switches to dark mode', async () => {
  const page = await openGallery('', {colorScheme: 'light'})
  await button(page, 'buttons').waitFor()
  await page.emulateMedia({colorScheme: 'dark'})
  await openFromList(page, 'buttons')
  await button(page, 'Join').waitFor()
  const unreadable = await page.getByRole('button').evaluateAll(buttons => {
    const brightness = (color: string) => {
      const [red = 0, green = 0, blue = 0, alpha = 1] = (color.match(/[\d.]+/g) ?? []).map(Number)
      // A transparent button has the colour of the page, which stays light.
      return alpha === 0 ? 255 : 0.3 * red + 0.59 * green + 0.11 * blue
    }
    return buttons.flatMap(element => {
      const label = element.querySelector('[dir]')
      if (!label) return []
      const [text, fill] = [
        getComputedStyle(label).color,
        getComputedStyle(element).backgroundColor,
      ]
      return Math.abs(brightness(text) - brightness(fill)) < 60 ? [element.textContent] : []
    })
  })
  assert.deepEqual(unreadable, [])
})

test('full-width digits from a Japanese keyboard are entered once', async () => {
  const page = await openGroup('listItems')
  const field = page.getByPlaceholder('(555) 010-0199').first()
  await field.fill('')
  await field.focus()
  const keyboard = await page.context().newCDPSession(page)
  for (const text of ['５', '５５', '５５５', '５５５０']) {
    await keyboard.send('Input.imeSetComposition', {text, selectionEnd: 4, selectionStart: 4})
  }
  await keyboard.send('Input.insertText', {text: '５５５０'})
  await page.keyboard.type('100')
  assert.equal(await field.inputValue(), '(555) 010-0')
})

test('the warning about a slow connection shows above the open sheet, then on the screen', async () => {
  const page = await openGroup('overlays')
  const sheet = page.getByRole('dialog')
  const warning = page.getByText('Slow Connection', {exact: true})
  await button(page, 'sheet').click()
  await sheet.getByRole('button', {name: 'slow request'}).click()
  await warning.waitFor()
  const {height = 0, y = 0} = (await warning.boundingBox()) ?? {}
  assert.ok(y + height < ((await sheet.boundingBox())?.y ?? 0), 'The warning covers the sheet')

  await page.keyboard.press('Escape')
  await sheet.waitFor({state: 'detached'})
  assert.equal(await warning.count(), 0)
  await button(page, 'slow request').click()
  await warning.waitFor()
})

test("a sheet closes by key, drag and backdrop, unless it can't be dismissed", async () => {
  const page = await openGroup('overlays')
  const sheet = page.getByRole('dialog')
  const openSheet = async (name: string) => {
    await button(page, name).click()
    await sheet.waitFor()
    // Waits for the end of the animation.
    await page.waitForFunction(
      () => document.querySelector('[role=dialog]')!.getBoundingClientRect().bottom <= innerHeight,
    )
  }
  const dragDown = async () => {
    const {x = 0, y = 0} = (await sheet.boundingBox()) ?? {}
    await page.mouse.move(x + 195, y + 8)
    await page.mouse.down()
    await page.mouse.move(x + 195, y + 200, {steps: 8})
    await page.mouse.up()
  }
  const closeActions = {
    'floating sheet': () => page.keyboard.press('Escape'),
    sheet: dragDown,
    'sheet dialog': async () => {
      // The sheet ignores the second tap of a double tap.
      await page.waitForTimeout(300)
      await page.mouse.click(195, 60)
    },
  }
  for (const [name, close] of Object.entries(closeActions)) {
    await openSheet(name)
    await close()
    await sheet.waitFor({state: 'detached'})
  }

  await openSheet('sheet that stays')
  assert.equal(
    await sheet.getByRole('button', {name: 'Close'}).count(),
    1,
    'The sheet has no handle',
  )
  for (const close of Object.values(closeActions)) await close()
  await sheet.getByRole('button', {name: 'Close'}).click()
  await sheet.waitFor({state: 'detached'})
})

test('keyboard focus moves into a dialog, stays inside, and returns when it closes', async () => {
  const page = await openGroup('overlays')
  const opener = button(page, 'dialog')
  const dialog = page.getByRole('dialog', {name: 'Cancel this event?'})
  await opener.press('Enter')
  await dialog.waitFor()
  const tick = dialog.getByRole('checkbox', {name: "Don't show again"})
  await page.keyboard.press('Tab')
  await page.keyboard.press('Space')
  assert.equal(await tick.isChecked(), true)
  for (let stop = 0; stop < 6; stop += 1) {
    await page.keyboard.press('Tab')
    assert.equal(await dialog.locator(':focus').count(), 1)
  }
  await page.keyboard.press('Escape')
  await dialog.waitFor({state: 'detached'})
  await page.waitForFunction(() => document.activeElement?.textContent === 'dialog')
})

test('a modal stays usable if a dialog opens below it', async () => {
  const page = await openGroup('overlays')
  await button(page, 'window').click()
  const modal = page.getByRole('dialog', {name: 'take attendance'})
  await modal.waitFor()
  // Opens the dialog although the modal covers its button.
  await button(page, 'dialog').dispatchEvent('click')
  const below = page.locator('[role=dialog]', {hasText: 'Cancel this event?'})
  await below.waitFor()
  await page.waitForTimeout(100)
  await modal.getByRole('button', {name: 'Close'}).last().click()
  await modal.waitFor({state: 'detached'})
  await below.getByRole('button', {name: 'Keep it'}).click()
  await below.waitFor({state: 'detached'})
})

test('pressing Next twice during a slow step only advances by one step', async () => {
  const page = await openGroup('flow')
  const next = button(page, 'Next')
  await next.click()
  await next.click()
  await page.getByText('Slow step').filter({visible: true}).waitFor()
  await next.click()
  await page.getByText('Last step').filter({visible: true}).waitFor()
})

test('a place is found by name, and two items are swapped', async () => {
  const page = await openGroup('location', {locale: 'ja-JP'})
  const field = page.getByTestId('place')
  await field.click()
  await page.getByTestId('Loc_tionSelector_Input').fill('図書館')
  await page.getByTestId('LocationSelector_Suggestion-1').click()
  await field.getByText('中央図書館').waitFor()

  await button(page, '戻る').click()
  await openFromList(page, 'reorder')
  const items = page.getByRole('button', {name: /^(Organizer|Trail guide|Photographer)$/})
  await items.first().click({delay: 700})
  const [response] = await Promise.all([
    page.waitForResponse(/content-swapItemsOrder/),
    items.last().click(),
  ])
  assert.equal(response.status(), 200)
  assert.deepEqual(await items.allInnerTexts(), ['Photographer', 'Trail guide', 'Organizer'])
})

test('a story opens by its URL, and its dialogs fit on the smallest screen', async () => {
  const viewport = {height: 568, width: 320}
  const page = await openGallery('?group=UI%2FZorviDialog&story=all', {viewport})
  const dialog = page.getByRole('dialog')
  await button(page, 'Lots of text').click()
  await dialog.waitFor()
  const {height = 0, y = -1} = (await dialog.boundingBox()) ?? {}
  assert.ok(y >= 0 && y + height <= viewport.height, `The dialog is between ${y} and ${y + height}`)
  await dialog.getByRole('button', {name: 'OK'}).click()
  await dialog.waitFor({state: 'detached'})
  await button(page, 'Multiple buttons').click()
  await dialog.getByRole('button', {name: 'three'}).click()

  await button(page, 'back').click()
  await page.getByText('Last opened').waitFor()
  assert.equal(new URL(page.url()).search, '')
})
