import {asHtml, asWritten} from './notificationHtml'
import type {PushNotificationPayload} from './PushNotificationPayload'

it('hands words over as HTML, and gets them back as they were written', () => {
  const written: PushNotificationPayload = {
    android: {style: {messages: [{person: {name: 'Tom & Ann'}, text: 'a <b> &lt; c'}], type: 3}},
    body: 'I <3 this\nand you',
    data: {deepLink: 'zorvi://events?a=1&b=2'},
    title: 'Q&A',
  }
  const html = asHtml(written)
  expect(html).toEqual({
    android: {
      style: {messages: [{person: {name: 'Tom & Ann'}, text: 'a &lt;b> &amp;lt; c'}], type: 3},
    },
    body: 'I &lt;3 this<br>and you',
    data: written.data,
    title: 'Q&amp;A',
  })
  expect(asWritten(html)).toEqual(written)
})
