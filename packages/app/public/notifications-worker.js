// Service worker that handles clicks on browser notifications: focuses or opens the app.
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
    // Browsers only allow this in response to a real click.
    return page.focus().catch(() => undefined)
  }
  event.waitUntil(open())
})
