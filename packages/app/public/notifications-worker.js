// Shows the app's notifications in browsers, and brings the page back when one is pressed.
self.addEventListener('notificationclick', event => {
  const {data, tag} = event.notification
  event.notification.close()
  const open = async () => {
    const [page] = await self.clients.matchAll({includeUncontrolled: true, type: 'window'})
    if (!page) {
      const {pathname, search} = new URL(data?.data?.deepLink || '/', self.location.origin)
      return self.clients.openWindow(pathname + search)
    }
    page.postMessage({pressedNotification: {...data, id: tag}})
    // Only a real press may bring a page to the front.
    return page.focus().catch(() => undefined)
  }
  event.waitUntil(open())
})
