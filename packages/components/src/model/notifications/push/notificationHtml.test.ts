import {asHtml, fromHtml} from './notificationHtml'
import type {PushNotificationPayload} from './PushNotificationPayload'

it('escapes texts as HTML and restores them', () => {
  const original: PushNotificationPayload = {
    android: {style: {messages: [{person: {name: 'Tom & Ann'}, text: 'a <b> &lt; c'}], type: 3}},
    body: 'I <3 this\nand you',
    data: {deepLink: 'zorvi://events?a=1&b=2'},
    title: 'Q&A',
  }
  const html = asHtml(original)
  expect(html).toEqual({
    android: {
      style: {messages: [{person: {name: 'Tom & Ann'}, text: 'a &lt;b> &amp;lt; c'}], type: 3},
    },
    body: 'I &lt;3 this<br>and you',
    data: original.data,
    title: 'Q&amp;A',
  })
  expect(fromHtml(html)).toEqual(original)
})
