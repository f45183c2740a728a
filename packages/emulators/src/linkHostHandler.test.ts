import {startOnFreePorts} from './startOnFreePorts.ts'

let backEnd: Awaited<ReturnType<typeof startOnFreePorts>>
beforeAll(async () => {
  backEnd = await startOnFreePorts()
  backEnd.world.pageOrigin = 'http://localhost:8080'
})
afterAll(() => backEnd.stop())

const longLink = (target: string) => {
  const preview = {
    sd: 'Bring "water"',
    si: 'javascript:alert(1)',
    st: '<script>Run</script> & 走る',
  }
  return `https://link.example/?${new URLSearchParams({link: target, ...preview})}`
}

const shorten = async (link: string) => {
  const response = await fetch(`${backEnd.world.origin}/v1/shortLinks`, {
    body: JSON.stringify({longDynamicLink: link}),
    headers: {origin: 'https://evil.example'},
    method: 'POST',
  })
  return ((await response.json()) as {shortLink: string}).shortLink
}

const open = (address: string, userAgent = 'Mozilla/5.0 (Linux; Android 13; CUBOT X30)') =>
  fetch(new URL(address, backEnd.world.origin), {
    headers: {'user-agent': userAgent},
    redirect: 'manual',
  })

it('opens links in the app only, whatever site they name', async () => {
  const link = longLink('https://evil.example/g/run?a=1')
  for (const [address, path] of [
    [await shorten(link), '/g/run?a=1'],
    [new URL(link).search, '/g/run?a=1'],
    ['/join', '/newGroup'],
    ['/harbour-runners', '/g/sample-runners'],
    ['/Harbour-Runners/', '/g/sample-runners'],
  ] as const) {
    const {headers} = await open(address)
    expect(headers.get('location')).toBe(`http://localhost:8080${path}`)
  }
  expect((await open('/s/unknown')).status).toBe(404)
})

it('gives messengers the preview, with its texts escaped', async () => {
  const messenger = 'Mozilla/5.0 (Macintosh) facebookexternalhit/1.1 Facebot Twitterbot/1.0'
  const page = await open(await shorten(longLink('https://app.example/g/run')), messenger)
  const html = await page.text()
  expect(html).toContain('<meta property="og:description" content="Bring &#34;water&#34;">')
  expect(html).toContain('content="&#60;script&#62;Run&#60;/script&#62; &#38; 走る"')
  expect(html).not.toMatch(/<script|javascript:/)
  expect(await (await open('/harbour-runners', messenger)).text()).toMatch(
    /og:image" content="http.*og:title" content="Harbour Morning Runners"/,
  )
})
