// Shows the app's notifications in browsers, and brings the page back when one is pressed.
self.addEventListener('notificationclick', event => {
  const {data, tag} = event.notification
  event.notification.close()
  const open = async () => {
    const [page] = await self.clients.matchAll({includeUncontrolled: true, type: 'window'})
    if (!page) return self.clients.openWindow(data?.data?.deepLink || '/')
    page.postMessage({pressedNotification: {...data, id: tag}})
    // Only a real press may bring a page to the front.
    return page.focus().catch(() => undefined)
  }
  event.waitUntil(open())
})
